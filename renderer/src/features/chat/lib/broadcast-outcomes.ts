/*
 * Turns the server's rows for a broadcast into one outcome per recipient and works out who must
 * not get the message again. `outcomeOf` reads a single recipient, `mergeOutcomes` lays the result
 * of a retry over what is shown, and `blockedRecipients` is derived from that list. Whatever isn't
 * proven undelivered counts as not retryable.
 */
import type { ChatBroadcastRecipientResult } from '@shared/chat/records';

export interface Recipient {
  readonly id: string;
  readonly name: string;
}

export interface BroadcastOutcome extends Recipient {
  readonly status: 'sent' | 'skipped' | 'failed' | 'unknown';
  readonly reasonKey?: ReasonKey;
  /** Proven not to have been delivered. */
  readonly retryable: boolean;
}

type ReasonKey =
  | 'checkFailed'
  | 'notCoached'
  | 'notInCompany'
  | 'conversationError'
  | 'deliveryFailed'
  | 'deliveryUnknown'
  | 'skipped';

/**
 * Gives codes such as `tx_error` and `lock_error`.
 */
const WRITE_FAILURES = [
  'tx',
  'lock',
  'seq',
  'insert',
  'update',
  'summary',
  'recipients',
  'event',
].map((step) => `${step}_error`);

/** These occur before the server commits. `commit_error` and all others prove nothing. */
const RETRYABLE_FAILURES = new Set<unknown>(['conversation_error', ...WRITE_FAILURES]);

const BROADCAST_REASON_KEYS = new Map<unknown, ReasonKey>([
  ['check_failed', 'checkFailed'],
  ['not_coached', 'notCoached'],
  ['not_in_company', 'notInCompany'],
  ['conversation_error', 'conversationError'],
  ['commit_error', 'deliveryUnknown'],
  ...WRITE_FAILURES.map((code) => [code, 'deliveryFailed'] as const),
]);

export function outcomeOf(
  recipient: Recipient,
  results: readonly ChatBroadcastRecipientResult[],
): BroadcastOutcome {
  const rows = results.filter(({ recipient_user_id }) => recipient_user_id === recipient.id);
  // No row proves nothing, and several rows for one recipient may contradict each other; both end
  // as `unknown`.
  const row = rows.length === 1 ? rows[0] : undefined;
  const reasonKey = BROADCAST_REASON_KEYS.get(row?.error_code);
  if (row?.status === 'sent') return { ...recipient, status: 'sent', retryable: false };
  if (row?.status === 'skipped') {
    return { ...recipient, status: 'skipped', retryable: true, reasonKey: reasonKey ?? 'skipped' };
  }
  const hasFailed = row?.status === 'failed';
  if (hasFailed && RETRYABLE_FAILURES.has(row.error_code)) {
    return { ...recipient, status: 'failed', retryable: true, reasonKey };
  }
  // A failure with a known code keeps its reason here: `check_failed` gives `checkFailed`, though
  // the status is `unknown`.
  return {
    ...recipient,
    status: 'unknown',
    retryable: false,
    reasonKey: (hasFailed && reasonKey) || 'deliveryUnknown',
  };
}

export const hasUnresolved = (outcomes: readonly BroadcastOutcome[]) =>
  outcomes.some(({ status }) => status !== 'sent');

/**
 * If Ben is unknown and only Anna is retried, Ben's outcome stays and Anna's new one follows it.
 * Once all that is shown was sent, the latest outcomes replace the list.
 */
export const mergeOutcomes = (
  shown: readonly BroadcastOutcome[],
  latest: readonly BroadcastOutcome[],
) =>
  hasUnresolved(shown)
    ? [...shown.filter(({ id }) => !latest.some((each) => each.id === id)), ...latest]
    : latest;

/** Those who have, or may have, the message that is still on screen. */
export const blockedRecipients = (shown: readonly BroadcastOutcome[]): ReadonlySet<string> =>
  new Set(
    hasUnresolved(shown) ? shown.filter(({ retryable }) => !retryable).map(({ id }) => id) : [],
  );
