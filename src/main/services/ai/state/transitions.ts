import type { AiOperationError } from '@shared/ai/ai-error';
import {
  type AiConnection,
  type AiIdentity,
  type AiOperation,
  type AiProposal,
  type AiState,
  isOpenProposal,
} from '@shared/ai/records';
import { DAY_MS } from '@shared/days/civil-day';
import type { IsLost } from '../ai-deps';
import { sameIdentity } from '../identity';

// Every function here returns the state it was given when there is nothing to change.

/** Raise it when stored steps would no longer be executed as their preview showed. */
export const EXECUTION_VERSION = 3;
const RETENTION_MS = 30 * DAY_MS;

export const EMPTY_STATE: AiState = { connections: [], grants: [], proposals: [], operations: [] };

const EMPTIED = {
  ...{ payload: {}, references: [], steps: [], basis: '' },
  ...{ evidence: [], rationale: '' },
} as const;

export function patchOperations(
  state: AiState,
  matches: (operation: AiOperation) => boolean,
  patch: Partial<AiOperation>,
): AiState {
  if (!state.operations.some(matches)) return state;
  const updatedAt = new Date().toISOString();
  const operations = state.operations.map((operation) =>
    matches(operation) ? { ...operation, ...patch, updatedAt } : operation,
  );
  return { ...state, operations };
}

export function patchProposals(
  state: AiState,
  matches: (proposal: AiProposal) => boolean,
  patch: Partial<AiProposal>,
): AiState {
  if (!state.proposals.some(matches)) return state;
  const proposals = state.proposals.map((each) => (matches(each) ? { ...each, ...patch } : each));
  return { ...state, proposals };
}

const idsOf = (proposals: readonly AiProposal[]) => new Set(proposals.map(({ id }) => id));

/** Discards the open proposals that match and rejects the operations that wait for them. */
export function discardOpen(
  state: AiState,
  matches: (proposal: AiProposal) => boolean,
  error: AiOperationError,
  patch: Partial<AiProposal> = {},
): AiState {
  const ids = idsOf(
    state.proposals.filter((proposal) => isOpenProposal(proposal) && matches(proposal)),
  );
  return patchOperations(
    patchProposals(state, ({ id }) => ids.has(id), { ...patch, state: 'discarded' }),
    ({ proposalId, status }) => ids.has(proposalId) && status === 'awaiting_approval',
    { status: 'rejected', error },
  );
}

const isUnsettled = ({ status }: AiOperation) =>
  status === 'running' || status === 'sync_pending' || status === 'partial';

/** Empties what an older build prepared, or what was prepared under another health consent. */
export function migrated(stored: AiState, policyOf: (proposal: AiProposal) => string): AiState {
  const current = discardOpen(
    stored,
    ({ executionVersion }) => executionVersion !== EXECUTION_VERSION,
    'implementation_changed',
    EMPTIED,
  );
  const ids = idsOf(
    current.proposals.filter(
      (each) => each.steps.length > 0 && each.policyVersion !== policyOf(each),
    ),
  );
  // Nothing of a proposal that waits was written. Of one that was approved, something may have been.
  const state = discardOpen(current, ({ id }) => ids.has(id), 'privacy_changed', EMPTIED);
  return patchOperations(
    patchProposals(state, ({ id }) => ids.has(id), { ...EMPTIED, state: 'discarded' }),
    (operation) => ids.has(operation.proposalId) && isUnsettled(operation),
    { status: 'partial', error: 'privacy_changed' },
  );
}

export function expiredAndPruned(stored: AiState, now: number): AiState {
  const state = discardOpen(
    stored,
    ({ expiresAt }) => Date.parse(expiresAt) <= now,
    'approval_expired',
  );
  const unsettled = new Set(state.operations.filter(isUnsettled).map((each) => each.proposalId));
  const proposals = state.proposals.filter(
    (each) =>
      isOpenProposal(each) ||
      unsettled.has(each.id) ||
      now - Date.parse(each.createdAt) <= RETENTION_MS,
  );
  if (proposals.length === state.proposals.length) return state;
  const kept = idsOf(proposals);
  const operations = state.operations.filter(({ proposalId }) => kept.has(proposalId));
  return { ...state, proposals, operations };
}

/** What an earlier process left running may have reached the server, so it is never run again. */
export const withoutInterrupted = (state: AiState, identity: AiIdentity): AiState =>
  patchOperations(
    state,
    (each) => each.status === 'running' && sameIdentity(each.identity, identity),
    { status: 'partial', error: 'interrupted_acknowledgement_unknown' },
  );

/** Nothing stays of what was read or prepared about a client whom the trainer no longer coaches. */
export function withoutClients(state: AiState, isLost: IsLost): AiState {
  const grants = state.grants.filter((each) => !isLost(each));
  const proposals = state.proposals.filter(({ context }) => !isLost(context));
  if (grants.length === state.grants.length && proposals.length === state.proposals.length)
    return state;
  const operations = state.operations.filter((each) => !isLost(each));
  return { ...state, grants, proposals, operations };
}

/** What belongs to the connections that match. */
export function ofConnections(
  state: AiState,
  matches: (connection: AiConnection) => boolean,
): AiState {
  const connections = state.connections.filter(matches);
  const isOfThem = ({ connectionId }: { readonly connectionId: string }) =>
    connections.some(({ id }) => id === connectionId);
  return {
    connections,
    grants: state.grants.filter(isOfThem),
    proposals: state.proposals.filter(isOfThem),
    operations: state.operations.filter(isOfThem),
  };
}
