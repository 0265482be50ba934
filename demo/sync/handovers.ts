import { serverTables, type TableName } from '@shared/sdk/schema/tables';
import type { Instant } from '../clock';
import type { Caller } from '../people/caller';
import type { Database } from '../tables/database';
import type { Relations, Ties } from '../tables/relations';
import type { RowAccess } from '../tables/row-access';
import type { Row } from '../tables/stored-table';

/** The moment at which a user took over clients, and whom they had before. */
interface Handover {
  readonly at: Instant;
  readonly before: Ties;
  readonly tables: readonly TableName[];
}

interface Reader {
  readonly caller: Caller;
  ties: Ties;
  readonly handovers: Handover[];
}

/**
 * Ships the history of clients whom a trainer takes over, by an assignment or as a substitute.
 * Those rows are behind the trainer's cursors, and restamping them would count as an edit.
 */
export class Handovers {
  /** Only a user who has pulled before holds a cursor. */
  readonly #readers = new Map<string, Reader>();

  constructor(
    private readonly database: Database,
    private readonly relations: Relations,
    private readonly access: RowAccess,
    private readonly hint: (userId: string, tables: readonly TableName[]) => void,
  ) {}

  /** Call after every commit. */
  follow(): void {
    for (const reader of this.#readers.values()) {
      const { caller, ties: before } = reader;
      reader.ties = this.relations.tiesOf(caller.userId);
      if (reader.ties === before) continue;
      if ([...reader.ties.contracts].every((id) => before.contracts.has(id))) continue;
      const tables = serverTables.filter(
        (table) => !this.#gained(caller, table, before).next().done,
      );
      reader.handovers.push({ at: this.database.clock.stamp(), before, tables });
      this.hint(caller.userId, tables);
    }
  }

  /** When the table last gained rows for this user. */
  latest({ userId }: Caller, table: TableName): Instant | undefined {
    return this.#readers.get(userId)?.handovers.findLast(({ tables }) => tables.includes(table))
      ?.at;
  }

  /** The rows behind the cursor `from` that were handed over between it and `to`. */
  rowsDue(caller: Caller, table: TableName, from: Instant, to: Instant): Row[] {
    const handovers = this.#readers.get(caller.userId)?.handovers ?? [];
    const ties = this.relations.tiesOf(caller.userId);
    this.#readers.set(caller.userId, { caller, ties, handovers });
    const rows = handovers
      .filter(({ at, tables }) => from < at && at <= to && tables.includes(table))
      .flatMap(({ before }) => [...this.#gained(caller, table, before)]);
    return [...new Set(rows)].filter(({ updated_at }) => updated_at <= from);
  }

  *#gained(caller: Caller, table: TableName, before: Ties): Generator<Row> {
    if (!this.access.isFiltered(caller, table)) return;
    const mayRead = this.access.reader(caller, table);
    const couldRead = this.access.reader(caller, table, before);
    for (const row of this.database.table(table).rows()) {
      if (mayRead(row) && !couldRead(row)) yield row;
    }
  }
}
