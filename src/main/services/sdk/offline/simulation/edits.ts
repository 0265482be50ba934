import type { SyncDeadLetterEvent } from '@shared/bridge/dead-letter';
import { asArray } from '@shared/core/guards';
import { wholeOf } from '@shared/sdk/schema/references';
import { joinedColumnsOf, textColumnsOf } from '@shared/sdk/schema/tables';
import type { MirrorRow } from '../../../persistence/sdk-storage';
import { instantOf, isLater } from '../../../persistence/store/instants';
import type { PendingChange } from '../change/pending-change';
import type { Device } from './device';
import { type FieldPath, valueAt } from './document-items';
import type { ModelServer } from './model-server';

export type EditKind = 'create' | 'update' | 'delete' | 'restore';

/** One thing that a user has done, and that must not get lost. */
export interface Edit {
  readonly device: string;
  readonly table: string;
  readonly rowId: string;
  readonly kind: EditKind;
  /** Every written value occurs once in a history, so that it can be found again. */
  readonly values: Readonly<Record<string, string>>;
  /** The positions in the server's log and the device's announcements at that time. */
  readonly sequence: number;
  readonly announced: number;
  /** Set when the server held no live row at that time. */
  readonly goneBefore: boolean;
  /** The row as the user saw it before, and in `seen` the text of all that they could see. */
  readonly before: MirrorRow;
}

/** What the rows of a table are parts of, if that is one of `tables`. */
export function wholeAmong(tables: readonly string[], table: string) {
  const whole = wholeOf(table);
  return whole && tables.includes(whole.table) ? whole : undefined;
}

/** What is stored while a request is on its way, or held back from pulls, can't be known to its sender. */
const UNDER_WAY_MS = 120_000;

const holds = (data: MirrorRow | undefined, field: FieldPath, value: string): boolean =>
  valueAt(data, field) === value;

const changeHolds = (change: PendingChange, field: string, value: string): boolean =>
  holds(change.data, field, value) ||
  (change.earlier !== undefined && changeHolds(change.earlier, field, value));

/** Follows what became of every edit. */
export class EditBook {
  readonly edits: Edit[] = [];
  /** Changes that the user has given up. */
  readonly discarded: PendingChange[] = [];

  /** Rows that live on under a new identity. */
  private readonly copies = new Map<string, string>();

  constructor(private readonly server: ModelServer) {}

  copied(rowId: string, copyId: string): void {
    this.copies.set(copyId, this.identityOf(rowId));
  }

  private identityOf(rowId: string): string {
    return this.copies.get(rowId) ?? rowId;
  }

  note(device: Device, edit: Pick<Edit, 'table' | 'rowId' | 'kind' | 'values' | 'before'>): void {
    this.edits.push({
      ...edit,
      device: device.name,
      sequence: this.server.applied.length,
      announced: device.announcements.length,
      goneBefore: this.server.rows(edit.table).get(edit.rowId)?.deleted_at != null,
    });
  }

  /** What went wrong, as text. */
  *losses(devices: readonly Device[]): Generator<string> {
    for (const device of devices) {
      const own = this.edits.filter((edit) => edit.device === device.name);
      for (const [at, edit] of own.entries()) {
        const later = own.slice(at + 1).filter((next) => this.isSameRow(next.rowId, edit));
        const whole = edit.before[wholeOf(edit.table)?.column ?? ''];
        // What was to be stored within a new row goes with it.
        const isGivenUp = this.discarded.some(({ id }) => id === whole);
        const refused = isGivenUp || this.wasRefused(device, edit);
        if (edit.kind === 'delete') {
          if (!refused && !this.deleteCounts(device, edit, later)) yield describe(edit);
        } else {
          for (const [field, value] of Object.entries(edit.values)) {
            if (refused || this.valueCounts(device, edit, later, field, value)) continue;
            yield `${describe(edit)}: ${field} = ${value}`;
          }
        }
      }
    }
  }

  private valueCounts(
    device: Device,
    edit: Edit,
    later: readonly Edit[],
    field: string,
    value: string,
  ): boolean {
    const arrived = this.isShared(edit, field)
      ? this.isKept(edit, field, value)
      : this.server.applied.some(({ mutation }) => holds(mutation.payload, field, value));
    return (
      arrived ||
      later.some((next) => Object.hasOwn(next.values, field)) ||
      this.wentWithRow(edit, later) ||
      (this.wentWithWhole(edit) && this.wholeFor(edit.table, edit.before)?.deleted_at !== null) ||
      this.decisionsAbout(device, edit).some((change) => changeHolds(change, field, value))
    );
  }

  /** Where nobody may replace what they haven't seen. */
  private isShared({ table }: Edit, field: FieldPath): boolean {
    return (
      field.includes('/') || [...textColumnsOf(table), ...joinedColumnsOf(table)].includes(field)
    );
  }

  /**
   * An item of a document may travel along with the edits of others, so it isn't enough that it has
   * once arrived. Only somebody who has seen it, or a shared text, may replace it.
   */
  private isKept(edit: Edit, field: FieldPath, value: string): boolean {
    const stored = [...this.server.rows(edit.table)];
    return (
      stored.some(([id, row]) => this.isSameRow(id, edit) && holds(row, field, value)) ||
      this.edits.some(
        (other) =>
          this.isSameRow(other.rowId, edit) &&
          Object.hasOwn(other.values, field) &&
          holds(other.before, field, value),
      )
    );
  }

  /** What was written on a row goes with it, unless the row came back before its deletion left. */
  private wentWithRow(edit: Edit, later: readonly Edit[]): boolean {
    const fate = later.findLast(({ kind }) => kind === 'delete' || kind === 'restore');
    return fate?.kind === 'delete' || (fate !== undefined && this.deletionArrived(edit));
  }

  private deletionArrived({ rowId, sequence: since }: Edit): boolean {
    return (
      this.server.goneAlready.has(rowId) ||
      this.server.applied.some(
        ({ sequence, mutation: { operation, payload } }) =>
          // A row may also arrive as a deleted one.
          sequence >= since &&
          payload.id === rowId &&
          (operation === 'delete' || payload.deleted_at),
      )
    );
  }

  private deleteCounts(device: Device, edit: Edit, later: readonly Edit[]): boolean {
    const stored = this.server.rows(edit.table).get(edit.rowId);
    return (
      !stored ||
      edit.goneBefore ||
      Boolean(stored.deleted_at) ||
      later.length > 0 ||
      this.deletionArrived(edit) ||
      this.wentWithWhole(edit) ||
      this.decisionsAbout(device, edit).some(({ operation }) => operation === 'delete')
    );
  }

  /** Of a part that was deleted as well as its whole, the user decides with that one. */
  private wentWithWhole({
    device,
    table,
    rowId,
    before,
  }: Pick<Edit, 'device' | 'table' | 'rowId'> & Partial<Pick<Edit, 'before'>>): boolean {
    const part = this.server.rows(table).get(rowId) ?? before;
    const wholeId = part?.[wholeOf(table)?.column ?? ''];
    return this.edits.some(
      (other) => other.device === device && other.kind === 'delete' && other.rowId === wholeId,
    );
  }

  /** The server's row that another is a part of. */
  private wholeFor(table: string, part: MirrorRow | undefined): MirrorRow | undefined {
    const whole = wholeOf(table);
    return whole && this.server.rows(whole.table).get(String(part?.[whole.column]));
  }

  /** A row that stays keeps all of its parts that nobody has deleted by themselves. */
  *tornApart(): Generator<string> {
    const deleted = new Set(
      this.edits.flatMap(({ kind, rowId }) => (kind === 'delete' ? [rowId] : [])),
    );
    for (const [id, row] of this.server.rows('workout_exercises')) {
      const whole = this.wholeFor('workout_exercises', row);
      if (row.deleted_at && !whole?.deleted_at && !deleted.has(id))
        yield `${id} was deleted without ${whole?.id}`;
    }
  }

  /** What waits for the user's decision, or was given up by it. */
  private decisionsAbout(device: Device, edit: Edit): PendingChange[] {
    return [...device.ledger.map(({ change }) => change), ...this.discarded].filter(
      (change) => change.table === edit.table && this.isSameRow(change.id, edit),
    );
  }

  private isSameRow(rowId: string, edit: Edit): boolean {
    return this.identityOf(rowId) === this.identityOf(edit.rowId);
  }

  private wasRefused(
    device: Device,
    {
      table,
      rowId,
      announced,
      values = {},
    }: Pick<Edit, 'table' | 'rowId' | 'announced'> & Partial<Pick<Edit, 'values'>>,
  ): boolean {
    return device.announcements.slice(announced).some(({ event, payload }) => {
      if (event !== 'sync:dead-letter') return false;
      const letter = payload as SyncDeadLetterEvent;
      // What was to be stored within a new row comes back in the notice of that one.
      const words = letter.text?.split('\n') ?? [];
      const isItsOwn = letter.table === table && letter.id === rowId;
      return isItsOwn || Object.values(values).some((value) => words.includes(value));
    });
  }

  /**
   * An edit that is not refused must not give way to what it replaced, not even for a moment.
   * Newer versions of others may take its place, and so may a conflict that is already lost.
   */
  *flashbacks(device: Device): Generator<string> {
    // Work that the disk would not restore yet is not shown yet.
    if (!device.signedIn || device.store.countKeptWorkFor(device.person.userId) > 0) return;
    const own = this.edits.filter((edit) => edit.device === device.name);
    const latest = new Map(own.map((edit) => [edit.rowId, edit]));
    for (const edit of latest.values()) {
      if (this.decisionsAbout(device, edit).length > 0 || this.wasRefused(device, edit)) continue;
      const shown = device.liveRow(edit.table, edit.rowId);
      if (edit.kind === 'delete' && shown && !this.wasRevived(edit) && !this.wentWithWhole(edit)) {
        yield `${device.name} sees ${edit.table}/${edit.rowId.slice(0, 8)} come back`;
      }
      if (edit.kind !== 'update') continue;
      const queued = device.store.getPendingChangeTimestamps(edit.table).get(edit.rowId);
      const isLosing = queued !== undefined && String(shown?.updated_at) > queued;
      if (!shown || isLosing) continue;
      for (const [field, value] of Object.entries(edit.values)) {
        const now = valueAt(shown, field);
        if (value !== now && now === valueAt(edit.before, field)) {
          yield `${device.name} sees ${edit.table}/${edit.rowId.slice(0, 8)} fall back from "${value}" to "${now}"`;
        }
      }
    }
  }

  /**
   * What nobody has deleted stays on screen, whatever becomes of an edit of it. A part is only seen
   * with its whole: `hiddenParts` asks whether its author knows.
   */
  *disappearances(device: Device): Generator<string> {
    if (!device.signedIn || device.wasEmptied) return;
    const deleted = new Set(
      this.edits.flatMap(({ kind, rowId }) => (kind === 'delete' ? [rowId] : [])),
    );
    for (const { device: author, table, rowId } of this.edits) {
      if (author !== device.name || deleted.has(rowId) || device.liveRow(table, rowId)) continue;
      const stored = this.server.rows(table).get(rowId);
      const whole = this.wholeFor(table, stored);
      const isGone = whole?.deleted_at || deleted.has(String(whole?.id));
      // Refused here, a row that others have made as well has yet to come from them.
      const makers = this.edits.filter((edit) => edit.kind === 'create' && edit.rowId === rowId);
      if (stored && !stored.deleted_at && !isGone && makers.length < 2) {
        yield `${device.name} no longer sees ${table}/${rowId.slice(0, 8)}`;
      }
    }
  }

  /**
   * Nobody should have to decide between two edits of their own, unless nothing here tells whose they are:
   * after a refusal, once the row was removed from the recycle bin for good, or where a field looked empty
   * after a forced sign-out and was filled in again.
   */
  *needlessConflicts(device: Device): Generator<string> {
    for (const { id, table, row_id: rowId, server_updated_at: stamp } of device.ledger) {
      const isRefused = this.wasRefused(device, { table, rowId, announced: 0 });
      const own = this.edits.filter((edit) => edit.device === device.name && edit.rowId === rowId);
      const isRepeated = (repeated: EditKind) =>
        own.filter(({ kind }) => kind === repeated).length > 1;
      const isForgotten = isRepeated('delete') || (device.wasEmptied && isRepeated('create'));
      const isGivenUp = this.discarded.some((change) => change.id === rowId);
      if (isRefused || isGivenUp || isForgotten) continue;
      if (stamp && this.server.writerOf(rowId, stamp) === device.name) {
        yield `${device.name}'s edit of ${id} lost to an own one`;
      }
    }
  }

  /** A row that is gone already was deleted all the same. */
  *needlessRefusals({ announcements, name }: Device): Generator<string> {
    for (const { event, payload } of announcements) {
      if (event !== 'sync:dead-letter') continue;
      const { code, id, operation } = payload as SyncDeadLetterEvent;
      if (operation === 'delete' && code === 'conflict_not_found') {
        yield `${name} was told that the deletion of ${id} had failed`;
      }
    }
  }

  /** Whether anybody else has brought the row back since, or changed it before it was gone. */
  private wasRevived(edit: Edit): boolean {
    return this.server.applied
      .slice(edit.sequence)
      .some(
        ({ mutation }) => mutation.payload.id === edit.rowId && mutation.operation !== 'delete',
      );
  }

  /**
   * Nobody's work goes with a row that was deleted, or with what it is a part of, without being seen.
   * After a forced sign-out only stamps tell of it, and they can't tell of every edit whose it was.
   */
  *unseenDeletions({ name, wasEmptied }: Device): Generator<string> {
    if (wasEmptied) return;
    const own = this.edits.filter(({ device }) => device === name);
    for (const { mutation, from, at } of this.server.applied) {
      const { id } = mutation.payload;
      const gone = this.server.rows(mutation.table).get(String(id));
      if (from !== name || mutation.operation !== 'delete' || !gone?.deleted_at) continue;
      for (const edit of this.edits) {
        const row = this.server.rows(edit.table).get(edit.rowId);
        const wentAlong =
          edit.rowId === id || (!row?.deleted_at && this.wholeFor(edit.table, row)?.id === id);
        if (edit.device === name || !wentAlong) continue;
        for (const [field, value] of Object.entries(edit.values)) {
          const isLost = holds(row, field, value) && this.wasKnown(edit.rowId, at - UNDER_WAY_MS);
          if (isLost && !own.some((each) => this.hasMet(each, edit, field)))
            yield `${name} has deleted "${value}" without having seen it`;
        }
      }
    }
  }

  /**
   * Whoever adds to a row that others have deleted is told, since the server keeps it where nobody sees
   * it. What was stored just before the application ended is forgotten with it.
   */
  *hiddenParts(device: Device): Generator<string> {
    for (const table of ['goal_milestones', 'workout_exercises'])
      for (const row of this.server.liveRows(table)) {
        const edit = { device: device.name, table, rowId: String(row.id), announced: 0 };
        const isOwn = this.server.writerOf(edit.rowId, row.updated_at) === device.name;
        if (!isOwn || !isLater(row.updated_at, this.wholeFor(table, row)?.deleted_at)) continue;
        const isKnown = this.wentWithWhole(edit) || this.wasRefused(device, edit);
        if (!isKnown && instantOf(row.updated_at) > device.endedAt)
          yield `${device.name} doesn't know that ${table}/${row.id} is stored where nobody sees it`;
      }
  }

  /** Whether everybody who was connected then could see the row as it is. */
  private wasKnown(rowId: string, at: number): boolean {
    const last = this.server.applied.findLast(
      ({ mutation }) => mutation.payload.id === rowId && mutation.operation !== 'delete',
    );
    return last !== undefined && last.at < at;
  }

  /** Whether the author of one edit saw what another had written, or was to replace it unseen. */
  private hasMet({ before, rowId, values }: Edit, other: Edit, field: FieldPath): boolean {
    const value = other.values[field] ?? '';
    const isReplaced = rowId === other.rowId && field in values && !this.isShared(other, field);
    return isReplaced || asArray(before.seen).includes(value) || holds(before, field, value);
  }

  /** A value that arrived twice has overwritten whatever came between. */
  *repetitions(): Generator<string> {
    const arrivals = new Set<string>();
    for (const { mutation } of this.server.applied) {
      // What stands together arrives together, whichever of it was edited.
      const joined = joinedColumnsOf(mutation.table);
      const whole = joined.flatMap((name) => mutation.payload[name] ?? []).join();
      const apart = Object.entries(mutation.payload).filter(([name]) => !joined.includes(name));
      for (const value of [whole, ...apart.map(([, each]) => each)]) {
        if (typeof value !== 'string' || !value.startsWith('edit ')) continue;
        // A template that was saved as a new one rightly brings its texts along.
        const arrival = `${mutation.payload.id} ${value}`;
        if (arrivals.has(arrival)) yield `"${value}" was applied twice`;
        arrivals.add(arrival);
      }
    }
  }
}

const describe = ({ device, kind, table, rowId }: Edit): string =>
  `${device}'s ${kind} of ${table}/${rowId.slice(0, 8)} is lost`;
