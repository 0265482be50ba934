import { createHash } from 'node:crypto';
import { isRecord } from '@shared/guards';
import { type ConsentEpochs, epochOf } from '@shared/health-consent';
import type { MirrorRow } from '../../persistence/sdk-storage';

export type ChangeOperation = 'insert' | 'update' | 'delete';

/** What the server, or the lack of its answer, said about a change. */
export interface Verdict {
  readonly code: string;
  readonly message: string;
  readonly permission_reason?: string;
  /** Stamp of the version that won against this change. */
  readonly server_updated_at?: string;
}

/**
 * What the server still has to learn about one row. There is at most one for each row: two
 * mutations of a row would compete, because the server stamps the first with its own time and
 * then takes the second for the older one.
 */
export interface PendingChange {
  /** The row's id. */
  readonly id: string;
  readonly table: string;
  readonly operation: ChangeOperation;
  /** The whole row of an insert, the changed fields of an update; a delete never sends them. */
  readonly data?: MirrorRow;
  /** When the user made the latest edit that is folded in here. */
  readonly timestamp: string;
  readonly retryCount: number;
  /** Rises with every fold; an answer settles only the revision that was sent. */
  readonly revision?: number;
  readonly fkWaitCount?: number;
  /** Rises when a refusal was clear, since the server would replay it under the same key. */
  readonly idempotencyRenewCount?: number;
  /** The server may hold the row already. */
  readonly insertAttempted?: boolean;
  readonly deleteAfterInsert?: boolean;
  /** This delete undoes an insert that may have arrived. */
  readonly compensatingInsertDelete?: boolean;
  readonly lastError?: Verdict;
  readonly firstFailedAt?: string;
  readonly keepOnTerminalReject?: boolean;
  readonly healthConsentEpochs?: ConsentEpochs;
  readonly healthActorId?: string;
  /** This very revision has left for the server, and no answer has come back yet. */
  readonly sent?: boolean;
  /**
   * The last revision that left without an answer, when newer edits were folded on top of it.
   * It is settled first: its answer tells the stamp that the newer edits have to pass.
   */
  readonly earlier?: PendingChange;
}

export const revisionOf = (change: PendingChange): number => change.revision ?? 0;

/** Bringing a row back from the recycle bin, which no queued delete may swallow. */
export const isExplicitRestore = (change: PendingChange): boolean =>
  change.operation === 'update' &&
  isRecord(change.data) &&
  Object.hasOwn(change.data, 'deleted_at') &&
  change.data.deleted_at === null;

/** The smaller epoch of each scope, so that older data never passes under a newer consent. */
export function mergeHealthEpochs(
  older: ConsentEpochs | undefined,
  newer: ConsentEpochs | undefined,
): ConsentEpochs {
  const [a, b] = [older ?? {}, newer ?? {}];
  return Object.fromEntries(
    Object.keys(a)
      .map((scope) => [scope, Math.min(epochOf(a, scope), epochOf(b, scope))] as const)
      .filter(([, epoch]) => epoch > 0),
  );
}

const without = <K extends keyof PendingChange>(
  change: PendingChange,
  ...fields: readonly K[]
): Omit<PendingChange, K> => {
  const copy = { ...change };
  for (const field of fields) delete copy[field];
  return copy;
};

const unanswered = (change: PendingChange): PendingChange | undefined =>
  change.sent ? without(change, 'sent', 'earlier') : change.earlier;

/** The change that both leave behind, or null when the row never has to reach the server. */
export function foldPendingChange(prev: PendingChange, next: PendingChange): PendingChange | null {
  if (next.operation === 'delete' && prev.operation === 'insert') {
    return prev.insertAttempted ? { ...prev, deleteAfterInsert: true } : null;
  }
  const earlier = unanswered(next) ?? unanswered(prev);
  const folded: PendingChange = {
    ...without(
      next.operation === 'update' ? foldUpdate(prev, next) : foldReplacement(prev, next),
      'sent',
      'earlier',
    ),
    retryCount: 0,
    revision: revisionOf(prev) + 1,
    idempotencyRenewCount: 0,
  };
  return earlier ? { ...folded, earlier } : folded;
}

function foldUpdate(prev: PendingChange, next: PendingChange): PendingChange {
  const restored = isExplicitRestore(next);
  return {
    ...without(prev, 'lastError', 'firstFailedAt'),
    operation: prev.operation === 'delete' && restored ? 'update' : prev.operation,
    data: { ...prev.data, ...next.data },
    timestamp: next.timestamp,
    fkWaitCount: 0,
    healthConsentEpochs: mergeHealthEpochs(prev.healthConsentEpochs, next.healthConsentEpochs),
    ...(restored ? { deleteAfterInsert: false, compensatingInsertDelete: false } : {}),
  };
}

function foldReplacement(prev: PendingChange, next: PendingChange): PendingChange {
  if (next.operation === 'insert') {
    const held = prev.operation !== 'insert' || prev.insertAttempted || next.insertAttempted;
    return held ? { ...next, insertAttempted: true } : next;
  }
  // A restore that follows must bring the unsent edits back with the row.
  return prev.data ? { ...next, data: prev.data } : next;
}

/** Takes an insert back that may have reached the server. */
export function compensatingDeleteFor(change: PendingChange, now = Date.now()): PendingChange {
  return {
    ...without(
      change,
      'insertAttempted',
      'deleteAfterInsert',
      'lastError',
      'firstFailedAt',
      'keepOnTerminalReject',
      'sent',
      'earlier',
    ),
    operation: 'delete',
    compensatingInsertDelete: true,
    timestamp: new Date(now).toISOString(),
    revision: revisionOf(change) + 1,
    retryCount: 0,
    fkWaitCount: 0,
    idempotencyRenewCount: 0,
  };
}

const sameValue = (a: unknown, b: unknown): boolean =>
  Object.is(a, b) || JSON.stringify(a) === JSON.stringify(b);

/** The fields that the server doesn't have yet, when it has just stored `known`. */
function unknownFields(data: MirrorRow, known: MirrorRow): MirrorRow {
  return Object.fromEntries(
    Object.entries(data).filter(
      ([name, value]) =>
        name !== 'updated_at' && !(Object.hasOwn(known, name) && sameValue(known[name], value)),
    ),
  );
}

/** The instant of a stamp in milliseconds, or nothing when it is no instant. */
export function instantOf(stamp: unknown): number | null {
  const instant = typeof stamp === 'string' ? Date.parse(stamp) : Number.NaN;
  return Number.isNaN(instant) ? null : instant;
}

/**
 * What is left of a change once the server has stored its earlier revision: the newer edits,
 * stamped above the row that the server now holds. Null when nothing is left to send.
 */
export function remainderAfterEarlier(
  change: PendingChange,
  serverStamp: unknown,
  now = Date.now(),
): PendingChange | null {
  const { earlier } = change;
  if (!earlier || change.operation === 'delete') return without(change, 'earlier');
  if (change.deleteAfterInsert) return compensatingDeleteFor(change, now);
  const revived = earlier.operation === 'delete';
  const fields = unknownFields(change.data ?? {}, revived ? {} : (earlier.data ?? {}));
  if (Object.keys(fields).length === 0) return null;
  const floor = (instantOf(serverStamp) ?? 0) + 1;
  const above = (stamp: unknown) => new Date(Math.max(instantOf(stamp) ?? 0, floor)).toISOString();
  return {
    ...without(change, 'earlier', ...(revived ? [] : (['insertAttempted'] as const))),
    operation: revived ? change.operation : 'update',
    data: { ...fields, updated_at: above(change.data?.updated_at) },
    timestamp: above(change.timestamp),
    revision: revisionOf(change) + 1,
  };
}

/**
 * The text by which one revision of a change is recognised, made from stored fields alone: it
 * has to survive a restart and a forced sign-out.
 */
export const idempotencyKeyFor = (change: PendingChange): string =>
  JSON.stringify([
    change.table,
    change.id,
    change.operation,
    change.timestamp,
    revisionOf(change),
    change.idempotencyRenewCount ?? 0,
  ]);

/** The mutation id on the wire, shaped like a UUID. */
export function mutationIdFor(change: PendingChange): string {
  const digits = createHash('sha256').update(idempotencyKeyFor(change)).digest('hex');
  return [
    digits.slice(0, 8),
    digits.slice(8, 12),
    `4${digits.slice(13, 16)}`,
    `a${digits.slice(17, 20)}`,
    digits.slice(20, 32),
  ].join('-');
}

/** Reads one stored change; texts of an older release may lack optional fields. */
export const isPendingChange = (value: unknown): value is PendingChange =>
  isRecord(value) &&
  typeof value.id === 'string' &&
  value.id !== '' &&
  (value.operation === 'insert' || value.operation === 'update' || value.operation === 'delete');
