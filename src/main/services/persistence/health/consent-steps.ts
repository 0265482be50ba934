/*
 * Computes the next consent state from server answers and the user's own steps, copying the given
 * state instead of changing it. A scope is held back by `withdrawals` while a withdrawal awaits
 * confirmation, and by `blocked` afterwards, until a grant lifts it. Confirming a withdrawal finds
 * its scope through `receipts`, so the receipt must have been remembered before.
 */
import { type ConsentEpochs, epochOf, type HealthScope } from '@shared/sdk/health-consent';
import { isLater } from '../store/instants';
import type { HealthState, PendingWithdrawal } from './health-state';
import type {
  Erasure,
  HealthRequirement,
  HealthStatus,
  LegalAcceptance,
  LegalDocument,
} from './legal-status';

/*
 * Transitions of one user's consent state. Each step returns the next state; nothing is stored or
 * erased here.
 */

const union = <T>(known: readonly T[], more: readonly T[]) => [...new Set([...known, ...more])];
const without = <T>(known: readonly T[], gone: T) => known.filter((item) => item !== gone);

/** Merges the server's status; it only ever raises epochs and cutoffs. */
export function takeStatus(state: HealthState, actor: string, status: HealthStatus): HealthState {
  const { requirements, erasures } = status;
  // Merged first, because the grants below are measured against the new cutoffs.
  const cutoffs = latestCutoffs(state.cutoffs, erasures);
  const receipts = requirements.flatMap(({ acceptance, scope }) =>
    acceptance?.actor_id === actor ? [[acceptance.id, scope] as const] : [],
  );
  const withdrawn = requirements.filter(({ status }) => status === 'withdrawn');
  // A scope with a pending withdrawal doesn't count as granted, even if the server still reports
  // it as accepted.
  const granted = requirements
    .filter((requirement) => isStandingGrant(requirement, actor, cutoffs))
    .map(({ scope }) => scope)
    .filter((scope) => !state.withdrawals.some((withdrawal) => withdrawal.scope === scope));
  // Scopes blocked earlier stay in the list when the status doesn't mention them; only a standing
  // grant takes them out below.
  const blocked = union(
    state.blocked,
    withdrawn.map(({ scope }) => scope),
  );
  // Unlike the merged fields, `processing` is taken from this status alone: without erasures it
  // becomes false.
  return {
    ...state,
    epochs: largerEpochs(state.epochs, status.epochs),
    receipts: { ...state.receipts, ...Object.fromEntries(receipts) },
    blocked: blocked.filter((scope) => !granted.includes(scope)),
    processing: erasures.some(({ status }) => status !== 'completed'),
    cutoffs,
  };
}

function largerEpochs(known: ConsentEpochs, latest: ConsentEpochs): ConsentEpochs {
  // A known epoch of 3 stays 3 when the server reports 2, and becomes 4 when it reports 4. Scopes
  // that the server leaves out keep their epoch.
  const larger = Object.entries(latest).map(
    ([scope, epoch]) => [scope, Math.max(epoch, epochOf(known, scope))] as const,
  );
  return { ...known, ...Object.fromEntries(larger) };
}

function latestCutoffs(known: HealthState['cutoffs'], erasures: readonly Erasure[]) {
  const cutoffs = { ...known };
  for (const { scope, cutoff_at: cutoff } of erasures) {
    // Compares with the cutoff reached so far, so the order of several erasures of one scope
    // doesn't matter: from 10:00, erasures at 12:00 and 09:00 both end at 12:00.
    if (!cutoffs[scope] || isLater(cutoff, cutoffs[scope])) cutoffs[scope] = cutoff;
  }
  return cutoffs;
}

/**
 * Both must match: accepting the same document with another content doesn't count.
 */
const isReceiptFor = (document: LegalDocument, acceptance: LegalAcceptance): boolean =>
  acceptance.document_id === document.id && acceptance.document_hash === document.sha256;

/** The actor accepted this very document, after the last erasure of its scope. */
function isStandingGrant(
  { status, scope, document, acceptance }: HealthRequirement,
  actor: string,
  cutoffs: HealthState['cutoffs'],
): boolean {
  // An acceptance from before an erasure can't lift a block again. Without a cutoff, the start of
  // 1970 stands in.
  return (
    status === 'accepted' &&
    !!document &&
    acceptance?.actor_id === actor &&
    isReceiptFor(document, acceptance) &&
    !acceptance.withdrawn_at &&
    isLater(acceptance.accepted_at, cutoffs[scope] ?? '1970-01-01T00:00:00Z')
  );
}

export function rememberReceipts(
  state: HealthState,
  actor: string,
  receipts: readonly LegalAcceptance[],
): HealthState {
  // Receipts of other users, of other kinds or without a scope are left out.
  const own = receipts.flatMap(({ id, actor_id: owner, kind, scope }) =>
    owner === actor && kind === 'health_consent' && scope ? [[id, scope] as const] : [],
  );
  return { ...state, receipts: { ...state.receipts, ...Object.fromEntries(own) } };
}

export function withPendingWithdrawal(
  state: HealthState,
  withdrawal: PendingWithdrawal,
): HealthState {
  // Appended without merging, so one scope can have several pending withdrawals, told apart by
  // their `sequence`.
  return { ...state, withdrawals: [...state.withdrawals, withdrawal] };
}

export function confirmedWithdrawal(state: HealthState, acceptanceId: string): HealthState {
  const scope = state.receipts[acceptanceId];
  // The scope enters `blocked` in the same step in which its pending withdrawal goes, so there is
  // no state between in which neither holds it back.
  return {
    ...state,
    blocked: scope === undefined ? state.blocked : union(state.blocked, [scope]),
    withdrawals: state.withdrawals.filter((pending) => pending.acceptanceId !== acceptanceId),
  };
}

/**
 * `previous` are the withdrawals that were pending when the acceptance was sent: a user who
 * withdrew again since then has not consented.
 */
export function confirmedGrant(
  state: HealthState,
  scope: HealthScope,
  previous: readonly string[],
): HealthState {
  const pending = state.withdrawals.filter((withdrawal) => withdrawal.scope === scope);
  // If only sequence 4 was pending at sending and 4 and 7 are now, 7 is newer than the consent:
  // the state stays as it is, and both withdrawals remain.
  if (pending.some(({ sequence }) => !previous.includes(sequence))) return state;
  return {
    ...state,
    blocked: without(state.blocked, scope),
    withdrawals: state.withdrawals.filter((withdrawal) => withdrawal.scope !== scope),
  };
}

export const withDeniedMedia = (
  state: HealthState,
  references: readonly string[],
): HealthState => ({
  ...state,
  deniedMedia: union(state.deniedMedia, references),
});

/**
 * Recording the same erasure twice leaves a single entry.
 */
export const withCompletedErasure = (state: HealthState, erasureId: string): HealthState => ({
  ...state,
  completed: union(state.completed, [erasureId]),
});
