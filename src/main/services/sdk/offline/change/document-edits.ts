/**
 * Edits remember the version on which they are based, are only accepted on top of that one, and are
 * merged with whatever others have stored since.
 */
import { isUnreadable, UNREADABLE_DOCUMENT } from '@shared/core/json-column';
import {
  mergeField,
  mergeRows,
  type Version,
  valuesOf,
  wholeColumns,
} from '@shared/sdk/merge-rows';
import { feedOf } from '@shared/sdk/schema/references';
import { documentColumnsOf, joinedColumnsOf } from '@shared/sdk/schema/tables';
import type { MirrorRow } from '../../../persistence/sdk-storage';
import { isLater } from '../../../persistence/store/instants';
import { type PendingChange, revisionOf, waitingFields } from './pending-change';
import { hasMark } from './row-marks';
import { stampAfter } from './stamps';

/** For a row that the server may never have had like this: whatever it holds is newer. */
export const BEFORE_ANY_VERSION = new Date(0).toISOString();

export type BasedChange = PendingChange & { readonly base: MirrorRow; readonly data: MirrorRow };

/**
 * Whether the server may only accept the edit on top of the version that it replaces. Others' versions
 * come with the table's own pull: modules have none, since they arrive inside their courses.
 */
export const isBased = (change: PendingChange | undefined): change is BasedChange =>
  change?.operation === 'update' &&
  change.base !== undefined &&
  change.data !== undefined &&
  feedOf(change.table) === change.table;

/**
 * Whoever else fills in the same thing makes the same row: its id is derived from what it is about. One
 * that takes the place of a deleted row is new all the same.
 */
export const isAnybodys = ({ id, operation, renewsRow }: PendingChange): boolean =>
  operation === 'insert' && id.charAt(14) === '5' && renewsRow !== false;

/** The stamp with which a change is sent: the server refuses one that is older than its row. */
export function stampToSend(change: PendingChange): unknown {
  if (change.deleteAfterInsert || isAnybodys(change)) return BEFORE_ANY_VERSION;
  return isBased(change) ? change.base.updated_at : change.data?.updated_at;
}

/** A new row that somebody else had made already, as an edit of what was empty. */
export function asEditOfTheirs(change: PendingChange): BasedChange | null {
  const { insertAttempted: _, renewsRow: __, ...insert } = change;
  if (!insert.data || !isAnybodys(change)) return null;
  // The row stays its first author's.
  const { created_at: ___, created_by: ____, ...data } = insert.data;
  const empty = { updated_at: BEFORE_ANY_VERSION, deleted_at: insert.timestamp };
  return { ...insert, operation: 'update', data, ...basisOf(empty, data) };
}

const namesOf = (fields: MirrorRow): string[] =>
  Object.keys(fields).filter((name) => name !== 'updated_at');

const pick = (row: MirrorRow, names: readonly string[]): MirrorRow =>
  Object.fromEntries(names.map((name) => [name, row[name] ?? null]));

/** The stamp of the server's version that a row shows, and there what these fields are in it. */
export function basisOf(
  row: MirrorRow,
  fields: MirrorRow = {},
): Required<Pick<PendingChange, 'base'>> {
  const known = hasMark(row, 'unconfirmed') ? undefined : row.updated_at;
  return { base: { ...pick(row, namesOf(fields)), updated_at: known ?? BEFORE_ANY_VERSION } };
}

/** Throws when an edit would take the place of a document that is there but can't be read. */
export function assertReadable(table: string, row: MirrorRow, fields: MirrorRow): void {
  const lost = documentColumnsOf(table).find(
    (name) => Object.hasOwn(fields, name) && isUnreadable(row[name]),
  );
  if (!lost) return;
  const message = `The stored ${lost} can't be read and stays as it is`;
  throw Object.assign(new Error(message), { code: UNREADABLE_DOCUMENT });
}

/** Notes the newest version that others have stored, as far as the change touches it. */
export function withVersion(change: BasedChange, version: MirrorRow): BasedChange {
  const names = namesOf(waitingFields(change));
  // Who fills in what others have filled in and removed again meets nothing of theirs.
  const isEmpty = version.deleted_at && change.base.updated_at === BEFORE_ANY_VERSION;
  const theirs = pick(isEmpty ? change.base : version, names);
  return { ...change, theirs: { ...theirs, updated_at: version.updated_at } };
}

export interface Rebased {
  /** What is left to send, or null. */
  readonly change: PendingChange | null;
  /** What gave way because somebody else has changed the same: their version is its base. */
  readonly lost: PendingChange | null;
  /** The fields as they are now to be shown. */
  readonly shown: MirrorRow;
}

/**
 * The change on top of the newest version of others. Null while there is none, or while the server
 * may still say that it has stored the change before.
 */
export function rebased(change: PendingChange | undefined): Rebased | null {
  if (!isBased(change) || !change.theirs || change.sent || change.earlier) return null;
  const { theirs, lastError: _, firstFailedAt: __, ...rest } = change;
  if (!isLater(theirs.updated_at, change.base.updated_at)) return null;
  const { table, base, data } = change;
  const isOlder = isLater(theirs.updated_at, change.timestamp);
  const edited = pick(data, namesOf(data));
  // What has taken the place of others is to be on, however it was switched meanwhile.
  const wasOff = data.is_active && change.switchedOff ? { is_active: false } : {};
  const known = { ...base, ...wasOff };
  const others = { ...base, ...theirs, ...wasOff };
  const { fields, left, lost } = mergeRows(table, edited, known, others, { isOlder });
  const stamp = stampAfter(change.timestamp, theirs.updated_at);
  const next = { ...rest, revision: revisionOf(change) + 1, retryCount: 0 };
  const editOf = (part: typeof fields, own: Version, latest: Version, timestamp: string) =>
    part.length === 0
      ? null
      : {
          ...next,
          timestamp,
          data: { ...valuesOf(part, own), updated_at: stamp },
          base: { ...valuesOf(part, latest), updated_at: theirs.updated_at },
        };
  const updated_at = left.length > 0 ? stamp : theirs.updated_at;
  return {
    change: editOf(left, 'merged', 'latest', stamp),
    // Never sent again as it is, so it keeps the time at which the user made it.
    lost: editOf(lost, 'wanted', 'merged', change.timestamp),
    shown: { ...theirs, ...valuesOf(fields, 'merged'), updated_at },
  };
}

/**
 * What had given way once its user has edited the same row again: an item or a figure that was typed
 * anew is no longer offered as it was before.
 */
export function withoutRetyped(clash: PendingChange, edit: PendingChange): PendingChange {
  if (!isBased(clash) || !isBased(edit)) return clash;
  const { table, data, base } = edit;
  const whole = wholeColumns(table, clash.data, data);
  const apart = joinedColumnsOf(table).filter((name) => !whole.includes(name));
  const names = [...documentColumnsOf(table), ...apart].filter(
    (name) => Object.hasOwn(data, name) && Object.hasOwn(clash.data, name),
  );
  if (names.length === 0) return clash;
  const onTopOf = (version: MirrorRow): MirrorRow => ({
    ...version,
    ...Object.fromEntries(
      names.map((name) => [
        name,
        mergeField(table, name, [data[name], base[name], version[name]], 'own'),
      ]),
    ),
  });
  return { ...clash, data: onTopOf(clash.data), base: onTopOf(clash.base) };
}

/** Two edits that gave way one after the other, as one against the later version. */
export function joinedClashes(
  older: PendingChange,
  newer: PendingChange,
): Pick<PendingChange, 'data' | 'base'> {
  if (!isBased(older) || !isBased(newer)) return {};
  const { table, data, base } = newer;
  const whole = wholeColumns(table, older.data, data);
  const shared = namesOf(older.data).filter(
    (name) => Object.hasOwn(data, name) && !whole.includes(name),
  );
  const joined = shared.map((name) => {
    const again = [older.data[name], older.base[name], base[name]] as const;
    const onLatest = mergeField(table, name, again, 'own');
    return [name, mergeField(table, name, [data[name], base[name], onLatest], 'own')];
  });
  return {
    data: { ...older.data, ...data, ...Object.fromEntries(joined) },
    base: { ...older.base, ...base },
  };
}
