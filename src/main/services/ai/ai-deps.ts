import type { AiAction } from '@shared/ai/action-payloads';
import type { AiDomain } from '@shared/ai/domain-sources';
import type {
  AiChangeStep,
  AiClient,
  AiClientContext,
  AiGrant,
  AiIdentity,
  AiProposal,
  AiState,
} from '@shared/ai/records';
import type { UnknownRecord } from '@shared/core/guards';
import type { Release } from '@shared/core/release';
import type { AiDataset, AiReadSession, ReadDeps } from './reads/read-session';
import type { AiReferences } from './references';

export type StepResult = 'completed' | 'sync_pending';
export type StepStatus = StepResult | 'failed';

/** Checks again that the approval holds. Called before anything is written. */
export type Authorize = () => AiClientContext;

/** Records the steps that were executed. Rows are written in one transaction with it. */
export type Settle = (status: StepResult, steps: readonly AiChangeStep[]) => void;

export interface Preparation {
  readonly action: AiAction;
  readonly payload: unknown;
  /** The record that the action changes, if it changes one. */
  readonly targetRef?: string | undefined;
  readonly refs: AiReferences;
  readonly reads: AiReadSession;
  /** What the trainer saw, when it is built anew for the approval. */
  readonly shown?: AiProposal;
}

export type PreparedChange = Pick<AiProposal, 'references' | 'steps' | 'basis' | 'createdAt'>;

/** A change that the server refused for good. */
export interface DeadLetter {
  readonly table: string;
  readonly id: string;
}

/** Whether the trainer has just lost the client to whom a contract belongs. */
export type IsLost = (reference: Pick<AiGrant, 'clientId' | 'contractId'>) => boolean;

/** All that the AI service sees of the rest of the main process. */
export interface AiDeps extends ReadDeps {
  load(): AiState;
  save(state: AiState): void;
  onChanged(): void;
  onDeadLetter(listener: (letter: DeadLetter) => void): Release;
  onClientLost(listener: (isLost: IsLost) => void): Release;
  policyVersion(ctx: AiClientContext): string;
  datasetSchema(
    ctx: { readonly identity: AiIdentity },
    domain: AiDomain,
    dataset: AiDataset,
  ): UnknownRecord;
  clients(): Promise<AiClient[]>;
  catalogRecord(ctx: AiClientContext, table: string, id: string): Promise<UnknownRecord>;
  catalog(
    ctx: AiClientContext,
    kind: string,
    templateKind: string | undefined,
    query: string,
  ): Promise<AiDataset>;
  buildSteps(preparation: Preparation): Promise<PreparedChange>;
  execute(proposal: AiProposal, authorize: Authorize, settle: Settle): Promise<void>;
  reconcile(proposal: AiProposal): Promise<StepStatus>;
}
