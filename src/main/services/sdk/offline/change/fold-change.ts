/** How several changes of one row become the one that the server still has to learn. */
import { type ConsentEpochs, epochOf } from '@shared/sdk/health-consent';
import { isSameDocument } from '@shared/sdk/merge-documents';
import { isDocument, mergeField } from '@shared/sdk/merge-rows';
import type { MirrorRow } from '../../../persistence/sdk-storage';
import { isSameRevision } from './change-identity';
import { isForeign } from './foreign-version';
import { isDeletedHere, type PendingChange, revisionOf, waitingFields } from './pending-change';
import { latest, stampAfter } from './stamps';

/** Bringing a row back from the recycle bin, which no queued delete may swallow. */
export const isExplicitRestore = (change: PendingChange): boolean =>
  change.operation === 'update' && change.data?.deleted_at === null;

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

/**
 * A deletion is sent immediately, so an edit without a response may still be beneath it. Of a row that
 * comes back, the first request is repeated as it was.
 */
const inDoubt = (change: PendingChange): PendingChange | undefined =>
  change.sent ? without(change, 'sent', 'deleteAfterInsert') : change.earlier;

/** The stamp of a version that others have stored, and that the edited row doesn't show yet. */
const unseenVersion = (change: PendingChange): string | undefined =>
  change.theirs && isForeign(change.table, change.theirs, null, change)
    ? String(change.theirs.updated_at)
    : undefined;

/** The change that both leave behind, or null when the row never has to reach the server. */
export function foldPendingChange(prev: PendingChange, next: PendingChange): PendingChange | null {
  if (next.sent || next.earlier) return foldUnderSent(prev, next);
  const insert = prev.earlier?.operation === 'insert' ? { ...prev.earlier, sent: true } : prev;
  if (next.operation === 'delete' && insert.operation === 'insert') {
    if (!insert.insertAttempted) return null;
    const withdrawn = insert === prev ? prev.withdrawn : prev.data;
    return { ...insert, deleteAfterInsert: true, ...(withdrawn && { withdrawn }) };
  }
  const earlier = inDoubt(prev);
  const heldBack = latest(prev.heldBack, next.heldBack);
  const theirs = next.operation === 'update' && (next.theirs ?? prev.theirs);
  const { knownUntil, overtaken = unseenVersion(prev) } = next.knownUntil ? next : prev;
  const { switchedOff = prev.switchedOff } = next;
  return {
    ...settled(next.operation === 'update' ? foldUpdate(prev, next) : foldReplacement(prev, next)),
    retryCount: 0,
    revision: revisionOf(prev) + 1,
    idempotencyRenewCount: 0,
    ...(earlier && { earlier }),
    ...(heldBack && { heldBack }),
    ...(theirs && { theirs }),
    ...(knownUntil && { knownUntil }),
    ...(overtaken && { overtaken }),
    ...(switchedOff && { switchedOff }),
  };
}

/** What was edited after an insert had left is based on that insert, which its deletion still holds. */
function baseOf({ base, data, withdrawn, ...change }: PendingChange): MirrorRow | undefined {
  const isInsert = change.operation === 'insert' && change.sent;
  if (!isInsert && !change.compensatingInsertDelete) return base;
  const { deleted_at: _, ...edited } = withdrawn ?? {};
  return Object.fromEntries(Object.keys(edited).map((name) => [name, data?.[name] ?? null]));
}

/** The version below both edits: the older one's, except for fields that only the newer touches. */
function foldBase(prev: PendingChange, next: PendingChange): Pick<PendingChange, 'base'> {
  const base = baseOf(prev);
  return base && next.base ? { base: { ...next.base, ...base } } : {};
}

/** What waits under a delete was never sent with it, unless the delete undoes an insert. */
const unsentData = (change: PendingChange): MirrorRow => ({
  ...(change.compensatingInsertDelete ? undefined : change.data),
  ...change.withdrawn,
});

function foldUpdate(prev: PendingChange, next: PendingChange): PendingChange {
  const restored = isExplicitRestore(next);
  if (prev.sent && (prev.operation !== 'delete' || restored)) {
    const unsent = prev.operation === 'delete' ? unsentData(prev) : prev.withdrawn;
    return {
      ...next,
      ...(unsent && {
        base: foldBase(prev, next).base,
        data: { ...unsent, ...next.data },
        healthConsentEpochs: mergeHealthEpochs(prev.healthConsentEpochs, next.healthConsentEpochs),
      }),
    };
  }
  return {
    ...without(prev, 'lastError', 'firstFailedAt', 'withdrawn', 'base', 'overtaken'),
    ...foldBase(prev, next),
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
    // Of two inserts, the first knows whether the server had the row.
    const isFirst = prev.operation === 'insert';
    const renewsRow = prev.operation === 'update' || (isFirst ? prev : next).renewsRow === true;
    return held ? { ...next, insertAttempted: true, renewsRow } : next;
  }
  // A restore that follows must bring the unsent edits back with the row.
  const isInDoubt = prev.sent && prev.operation === 'update';
  const unsent = { ...(isInDoubt ? undefined : unsentData(prev)), ...next.data };
  const based = isInDoubt || !prev.base ? next : { ...next, base: { ...next.base, ...prev.base } };
  return Object.keys(unsent).length === 0 ? based : { ...based, data: unsent };
}

/**
 * Puts an older change under one that may have reached the server. That one must stay as it was
 * sent, so what it doesn't cover goes on top.
 */
function foldUnderSent(older: PendingChange, live: PendingChange): PendingChange | null {
  if (isSameRevision(live, older) || isSameRevision(live.earlier, older)) return live;
  if (older.operation === 'insert') {
    // An edit of a row that the server had already shown: this insert has arrived.
    const hasArrived = older.sent && live.operation === 'update';
    return hasArrived ? live : foldPendingChange(older, settled(live));
  }
  const covered = waitingFields(live);
  const left = Object.keys(older.data ?? {}).flatMap((name) => {
    const value = Object.hasOwn(covered, name)
      ? withOlderEdits(older, { ...live, data: covered }, name)
      : older.data?.[name];
    return value === covered[name] ? [] : [[name, value] as const];
  });
  if (older.operation === 'update' && left.length === 0) return live;
  return foldPendingChange(live, {
    ...settled(older),
    data: { ...Object.fromEntries(left), updated_at: covered.updated_at },
    timestamp: live.timestamp,
    ...(older.base && { base: { ...older.base, ...covered } }),
  });
}

/** A field as the newer change has it; a document also keeps what only the older one has edited. */
function withOlderEdits(older: PendingChange, newer: PendingChange, name: string): unknown {
  const value = newer.data?.[name];
  const isShared = older.data && Object.hasOwn(older.data, name) && isDocument(newer.table, name);
  if (!isShared || !newer.base) return value;
  const { table, base } = newer;
  // The newer one may be based on a version that the older one has never seen.
  const edited = older.base
    ? mergeField(table, name, [older.data[name], older.base[name], base[name]], 'latest')
    : older.data[name];
  const merged = mergeField(table, name, [value, base[name], edited], 'own');
  return isSameDocument(merged, value) ? value : merged;
}

/** The same change, bringing its row back should it be deleted. */
export const asRestore = (change: PendingChange): PendingChange => ({
  ...change,
  data: { ...change.data, deleted_at: null },
  ...(change.base && { base: { deleted_at: change.timestamp, ...change.base } }),
});

/**
 * An older change under one that was made since, without knowing of it. Whoever has edited a row
 * saw it, so an older deletion of it no longer counts.
 */
export function foldUnder(older: PendingChange, live: PendingChange): PendingChange | null {
  const revived = isDeletedHere(older) && live.operation === 'update';
  if (live.sent || live.earlier) return revived ? live : foldPendingChange(older, live);
  if (revived) return foldPendingChange(older, asRestore(live));
  if (!live.data) return foldPendingChange(older, live);
  const data = Object.keys(live.data).map((name) => [name, withOlderEdits(older, live, name)]);
  return foldPendingChange(older, { ...live, data: Object.fromEntries(data) });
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
  const renewsRow = change.operation === 'insert' && !isDeletedHere(change.earlier);
  // A deletion is stored on top of any version, also of one that the edits restored here don't know.
  const hasEdits = Object.keys(change.base ?? {}).some(
    (name) => name !== 'deleted_at' && name !== 'updated_at',
  );
  const knowsStored = serverStamp && !(hasEdits && change.earlier?.operation === 'delete');
  const above = (stamp: unknown) => stampAfter(stamp ?? change.timestamp, serverStamp);
  return {
    ...without(change, 'earlier'),
    ...(change.data && {
      data: { ...change.data, updated_at: above(change.data.updated_at) },
    }),
    ...(change.base && {
      base: { ...change.base, updated_at: knowsStored ? serverStamp : change.base.updated_at },
    }),
    timestamp: above(change.timestamp),
    revision: revisionOf(change) + 1,
    ...(renewsRow && { renewsRow }),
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
 * A change as if its request had never been sent, `before` being what it was until then. Null when
 * a deletion that came meanwhile has nothing to undo.
 */
export function asIfNeverSent(live: PendingChange, before: PendingChange): PendingChange | null {
  if (isSameRevision(live.earlier, before)) return withoutEarlier({ ...live, earlier: before });
  if (!isSameRevision(live, before)) return live;
  const undone = live.deleteAfterInsert && !before.deleteAfterInsert && !before.insertAttempted;
  return undone ? null : { ...live, sent: false, insertAttempted: before.insertAttempted };
}
