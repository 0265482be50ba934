import { createHash } from 'node:crypto';
import { isRecord } from '@shared/core/guards';
import { type ConsentEpochs, epochOf } from '@shared/health/health-consent';
import type { MirrorRow } from '../../persistence/sdk-storage';
import { instantOf } from '../../persistence/store/instants';
import { latest, latestStamp } from './stamps';

export type ChangeOperation = 'insert' | 'update' | 'delete';

/** The server's result for a change, or the lack of a response. */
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
  /** Distinguishes it from what another computer did to the same version of the row. */
  readonly origin?: string;
  /** Increases with every fold; a response settles only the revision that was sent. */
  readonly revision?: number;
  readonly fkWaitCount?: number;
  /**
   * Increases when a rejection was definite, since the server would replay it under the same key.
   */
  readonly idempotencyRenewCount?: number;
  /** The server may hold the row already. */
  readonly insertAttempted?: boolean;
  readonly deleteAfterInsert?: boolean;
  /** Edits made after that insert had left; only a restore of the row still needs them. */
  readonly withdrawn?: MirrorRow;
  /** This delete undoes an insert that may have arrived. */
  readonly compensatingInsertDelete?: boolean;
  readonly lastError?: Verdict;
  readonly firstFailedAt?: string;
  readonly keepOnTerminalReject?: boolean;
  readonly healthConsentEpochs?: ConsentEpochs;
  readonly healthActorId?: string;
  /** This exact revision has been sent to the server, and no response has come back yet. */
  readonly sent?: boolean;
  /**
   * A revision that was sent but got no response, when there are newer edits. They stay separate
   * until it is settled, because its response carries the timestamp that they must exceed.
   */
  readonly earlier?: PendingChange;
  /** Stamp of the newest server version that pulls have kept out of the mirror for this change. */
  readonly heldBack?: string;
}

/** Whether the user has deleted the row, whatever still has to be sent before. */
export const isDeletedHere = (change: PendingChange | undefined): boolean =>
  change?.operation === 'delete' || change?.deleteAfterInsert === true;

export const revisionOf = (change: PendingChange): number => change.revision ?? 0;

/** Bringing a row back from the recycle bin, which no queued delete may swallow. */
const isExplicitRestore = (change: PendingChange): boolean =>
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

const settled = (change: PendingChange): PendingChange => without(change, 'sent', 'earlier');

/** A deletion is sent immediately, so an edit without a response may still be beneath it. */
const inDoubt = (change: PendingChange): PendingChange | undefined =>
  change.sent ? without(change, 'sent') : change.earlier;

/** Every field that waits to be sent, with its newest value. */
export const waitingFields = (change: PendingChange | undefined): MirrorRow =>
  change ? { ...waitingFields(change.earlier), ...change.data } : {};

/** The change that both leave behind, or null when the row never has to reach the server. */
export function foldPendingChange(prev: PendingChange, next: PendingChange): PendingChange | null {
  if (next.sent || next.earlier) return foldBeneath(prev, next);
  const insert = prev.earlier?.operation === 'insert' ? { ...prev.earlier, sent: true } : prev;
  if (next.operation === 'delete' && insert.operation === 'insert') {
    if (!insert.insertAttempted) return null;
    const withdrawn = insert === prev ? prev.withdrawn : prev.data;
    return { ...insert, deleteAfterInsert: true, ...(withdrawn && { withdrawn }) };
  }
  const earlier = inDoubt(prev);
  const heldBack = latest(prev.heldBack, next.heldBack);
  return {
    ...settled(next.operation === 'update' ? foldUpdate(prev, next) : foldReplacement(prev, next)),
    retryCount: 0,
    revision: revisionOf(prev) + 1,
    idempotencyRenewCount: 0,
    ...(earlier && { earlier }),
    ...(heldBack && { heldBack }),
  };
}

/** What waits under a delete was never sent with it, unless the delete undoes an insert. */
const unsentData = (change: PendingChange): MirrorRow => ({
  ...(change.compensatingInsertDelete ? undefined : change.data),
  ...change.withdrawn,
});

function foldUpdate(prev: PendingChange, next: PendingChange): PendingChange {
  const restored = isExplicitRestore(next);
  if (prev.sent && (prev.operation !== 'delete' || restored)) {
    const { keepOnTerminalReject } = prev;
    const unsent = prev.operation === 'delete' ? unsentData(prev) : prev.withdrawn;
    return {
      ...next,
      ...(unsent && {
        data: { ...unsent, ...next.data },
        healthConsentEpochs: mergeHealthEpochs(prev.healthConsentEpochs, next.healthConsentEpochs),
      }),
      ...(keepOnTerminalReject && { keepOnTerminalReject }),
    };
  }
  return {
    ...without(prev, 'lastError', 'firstFailedAt', 'withdrawn'),
    operation: prev.operation === 'delete' && restored ? 'update' : prev.operation,
    data: { ...unsentData(prev), ...next.data },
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
  const isInDoubt = prev.sent && prev.operation === 'update';
  const unsent = { ...(isInDoubt ? undefined : unsentData(prev)), ...next.data };
  return Object.keys(unsent).length > 0 ? { ...next, data: unsent } : next;
}

/**
 * Puts an older change under one that may have reached the server. That one must stay as it was
 * sent, so what it doesn't cover goes on top.
 */
function foldBeneath(older: PendingChange, live: PendingChange): PendingChange | null {
  if (isSameRevision(live, older) || isSameRevision(live.earlier, older)) return live;
  if (older.operation === 'insert') {
    // An edit of a row that the server had already shown: this insert has arrived.
    const hasArrived = older.sent && live.operation === 'update';
    return hasArrived ? live : foldPendingChange(older, settled(live));
  }
  const covered = waitingFields(live);
  const left = Object.entries(older.data ?? {}).filter(([name]) => !Object.hasOwn(covered, name));
  if (older.operation === 'update' && left.length === 0) return live;
  return foldPendingChange(live, {
    ...settled(older),
    data: { ...Object.fromEntries(left), updated_at: covered.updated_at },
    timestamp: live.timestamp,
  });
}

/** The same change, bringing its row back should it be deleted. */
export const asRestore = (change: PendingChange): PendingChange => ({
  ...change,
  data: { ...change.data, deleted_at: null },
});

/**
 * An older change under one that was made since, without knowing of it. Whoever has edited a row
 * saw it, so an older deletion of it no longer counts.
 */
export function foldUnder(older: PendingChange, live: PendingChange): PendingChange | null {
  const revived = isDeletedHere(older) && live.operation === 'update';
  if (!revived) return foldPendingChange(older, live);
  return live.sent || live.earlier ? live : foldPendingChange(older, asRestore(live));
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

/**
 * The newer edits of a row once the server has stored the earlier ones under its own stamp. Any
 * unconfirmed revision beneath those comes next, under the key it was sent with.
 */
export function afterEarlier(change: PendingChange, serverStamp: unknown): PendingChange {
  const beneath = change.earlier?.earlier;
  const above = (stamp: unknown) =>
    latestStamp(instantOf(stamp ?? change.timestamp), instantOf(serverStamp) + 1);
  return {
    ...without(change, 'earlier'),
    ...(change.data && {
      data: { ...change.data, updated_at: above(change.data.updated_at) },
    }),
    timestamp: above(change.timestamp),
    revision: revisionOf(change) + 1,
    ...(beneath && { earlier: beneath }),
  };
}

/** The newer edits together with the earlier ones, which the server doesn't hold after all. */
export function withoutEarlier(change: PendingChange): PendingChange | null {
  const { earlier, ...newer } = change;
  const folded = earlier ? foldPendingChange(earlier, newer) : newer;
  return folded && { ...folded, revision: revisionOf(change) + 1 };
}

/**
 * The text by which one revision of a change is recognised, made from stored fields alone: it
 * has to survive a restart and a forced sign-out. Times don't tell two computers apart: where
 * clocks are behind, both stamp their edits just after the version that they have seen.
 */
export const idempotencyKeyFor = (change: PendingChange): string =>
  JSON.stringify([
    change.table,
    change.id,
    change.origin,
    change.operation,
    change.timestamp,
    revisionOf(change),
    change.idempotencyRenewCount ?? 0,
  ]);

/** Whether a response to one of them also applies to the other. */
export const isSameRevision = (a: PendingChange | undefined, b: PendingChange): boolean =>
  a !== undefined && idempotencyKeyFor(a) === idempotencyKeyFor(b);

/**
 * A change as if its request had never been sent, `before` being what it was until then. Null when
 * a deletion that came meanwhile has nothing to undo.
 */
export function asIfNeverSent(live: PendingChange, before: PendingChange): PendingChange | null {
  if (isSameRevision(live.earlier, before)) return withoutEarlier({ ...live, earlier: before });
  if (!isSameRevision(live, before)) return live;
  const undone = live.deleteAfterInsert && !before.deleteAfterInsert && !before.insertAttempted;
  return undone ? null : { ...live, sent: false, insertAttempted: before.insertAttempted };
}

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
