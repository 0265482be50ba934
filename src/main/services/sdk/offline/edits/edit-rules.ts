import { resolveClientZone, todayInZone } from '@shared/days/client-day';
import type { TableName } from '@shared/sdk/schema/tables';
import type { TableRow } from '@shared/sdk/table-row';
import { MirrorReader } from '../../../persistence/reader/mirror-reader';
import type { MirrorRow } from '../../../persistence/sdk-storage';
import { clientOf } from '../change/row-defaults';
import type { TableCore } from '../table-core';

/** `before` is null for a new row. */
export interface RowEdit<Row = MirrorRow> {
  readonly before: Row | null;
  readonly change: Partial<Row>;
  /** A new row that its client must not see yet. */
  readonly isDraft?: boolean;
}

/** What the rules may read while an edit is made. */
export interface Moment {
  readonly reader: MirrorReader;
  readonly now: string;
  clientOf(row: object): string | null;
  /** The calendar of the client to whom a row belongs. */
  calendarOf(row: object): { readonly today: string; readonly zone: string };
}

export interface Identified {
  readonly id: string;
}

/**
 * What an edit of a table's rows brings with it, whichever screen, tool or assistant makes it. Each
 * table that has such rules keeps them in a file of its own.
 */
export interface EditRules<Row = MirrorRow> {
  /** Throws for a row that nobody may write. */
  check?(row: MirrorRow): void;
  /** A row of the server in the form in which this program writes it. */
  received?(row: Row): Row;
  /** The stored row in whose place a new one comes. */
  renewed?(row: Row, moment: Moment): Row | null;
  /** The change with what is stored besides. */
  completed?(edit: RowEdit<Row>, moment: Moment): MirrorRow;
  /** Whether the client has done today what the row asks for: then it asks for that until tomorrow. */
  isDoneToday?(row: Row, moment: Moment, next: Row): boolean;
  /** Until when the copy of a row says that it was asked for (see `pastRowId`), if not for whole days. */
  keptUntil?(row: Row, moment: Moment): string;
  /** How a copy keeps the row, if not as it was. */
  kept?(row: Row): Row;
  /** The new fields of further rows of the table, which are stored with it. */
  others?(id: string, edit: RowEdit<Row>, moment: Moment): readonly Identified[];
  /** Rows of the table that are deleted once the server has agreed to a new one. If it refuses, they stay. */
  replaced?(row: Row, moment: Moment): readonly Identified[];
}

/** Stored rows have passed their table's schema, and edits name only its columns. */
export const rulesOf = <T extends TableName>(rules: EditRules<TableRow<T>>) => rules as EditRules;

/** `now` is the stamp that the edited row gets. A refused row is taken back as of the day it was made. */
export function momentOf(core: TableCore, now = core.stampText()): Moment {
  const { store, table } = core;
  const read = (table: string, id: string) => store.getRowById(table, id);
  const ownerOf = (row: object) => clientOf(table, { ...row }, read);
  return {
    reader: new MirrorReader(store),
    now,
    clientOf: ownerOf,
    calendarOf(row) {
      const client = ownerOf(row);
      const profile = client ? read('profiles', client) : null;
      const zone = resolveClientZone(profile?.timezone).timezone;
      return { zone, today: todayInZone(zone, now) };
    },
  };
}
