import { z } from 'zod';
import type { UnknownRecord } from '../core/guards';
import type { AiAction } from './action-payloads';
import type { AiErrorCode, AiOperationError } from './ai-error';
import { AI_DOMAINS, type AiDomain } from './domain-sources';

/** Everything that is stored records who made it and is invisible to anybody else. */
export interface AiIdentity {
  readonly actorId: string;
  readonly companyId: string;
  readonly roles: readonly string[];
  readonly brand: string;
}

/** `integrated` is the chat inside the application. */
export type AiProvider = 'integrated' | 'claude' | 'chatgpt';

export interface AiConnection {
  readonly id: string;
  readonly provider: AiProvider;
  readonly name: string;
  readonly identity: AiIdentity;
  readonly createdAt: string;
  readonly lastUsedAt: string | null;
  readonly revoked: boolean;
}

export interface AiGrant {
  readonly connectionId: string;
  readonly clientId: string;
  readonly contractId: string;
  readonly domains: readonly AiDomain[];
}

/** An id that the AI service issued. */
export const uid = z.guid();

export const grantSchema = z.strictObject({
  connectionId: uid,
  clientId: uid,
  contractId: uid,
  domains: z.array(z.enum(AI_DOMAINS)),
});

/** One client contract, opened by one connection for some of its granted domains. */
export interface AiClientContext extends AiGrant {
  readonly id: string;
  readonly identity: AiIdentity;
  readonly purpose: string;
  /** The hash of the grant under which it was opened. */
  readonly scopeRevision: string;
  readonly createdAt: string;
}

export interface AiChangeStep {
  /** Also the id of the row that a `create` step makes, so later steps can point to it. */
  readonly id: string;
  /** For a `special` step, the action. */
  readonly table: string;
  readonly operation: 'create' | 'update' | 'delete' | 'special';
  readonly label?: string;
  readonly values: UnknownRecord;
  readonly targetId?: string;
  readonly expectedVersion?: string;
  readonly before?: UnknownRecord;
}

/** A row as an assistant was shown it, under the opaque id by which it names the row. */
export interface AiRecordReference {
  readonly id: string;
  readonly contextId: string;
  readonly domain: AiDomain;
  readonly table: string;
  readonly rowId: string;
  readonly version: string;
}

export interface AiProposal {
  readonly id: string;
  readonly revision: string;
  readonly connectionId: string;
  readonly clientId: string;
  readonly identity: AiIdentity;
  readonly action: AiAction;
  readonly state: 'draft' | 'awaiting_approval' | 'discarded' | 'applied';
  readonly payload: UnknownRecord;
  readonly targetRef?: string | undefined;
  /** Those that the payload names: an assistant's own end with its session. */
  readonly references: readonly AiRecordReference[];
  readonly steps: readonly AiChangeStep[];
  /** The digest of what the steps rest on without saying it. */
  readonly basis: string;
  readonly evidence: readonly string[];
  readonly rationale: string;
  readonly context: AiClientContext;
  readonly policyVersion: string;
  readonly executionVersion: number;
  readonly createdAt: string;
  readonly expiresAt: string;
}

export const isOpenProposal = ({ state }: AiProposal): boolean =>
  state === 'draft' || state === 'awaiting_approval';

export type AiOperationStatus =
  | 'awaiting_approval'
  | 'running'
  | 'sync_pending'
  | 'partial'
  | 'completed'
  | 'failed'
  | 'rejected';

/** The request to apply a proposal, and what became of it. */
export interface AiOperation {
  readonly id: string;
  readonly proposalId: string;
  readonly connectionId: string;
  readonly contextId: string;
  readonly clientId: string;
  readonly contractId: string;
  readonly identity: AiIdentity;
  readonly status: AiOperationStatus;
  readonly error: AiOperationError | null;
  readonly inputHash: string;
  readonly completedStepIds: readonly string[];
  readonly updatedAt: string;
}

export interface AiState {
  readonly connections: readonly AiConnection[];
  readonly grants: readonly AiGrant[];
  readonly proposals: readonly AiProposal[];
  readonly operations: readonly AiOperation[];
}

export interface AiClient {
  readonly id: string;
  readonly name: string;
  readonly contractIds: readonly string[];
}

export interface AiUiState extends AiState {
  /** Whether the local tool server listens. */
  readonly running: boolean;
  readonly clients: readonly AiClient[];
  readonly domains: readonly AiDomain[];
}

export type AiToolResult =
  | { readonly status: 'ok'; readonly data: UnknownRecord }
  | {
      readonly status: 'error';
      readonly error: { readonly code: AiErrorCode; readonly message: string };
    };

export interface AiToolDefinition {
  readonly name: string;
  readonly title: string;
  readonly description: string;
  readonly inputSchema: UnknownRecord;
  readonly outputSchema: UnknownRecord;
  readonly annotations: Readonly<
    Record<'readOnlyHint' | 'destructiveHint' | 'openWorldHint', boolean>
  >;
}
