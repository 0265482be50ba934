import { mostPermissiveRole, PermissionChecker } from '@shared/sdk/permission-checker';
import { parentLinksFor } from '@shared/sdk/schema/references';
import { isTableName, type TableName } from '@shared/sdk/schema/tables';
import type { Caller } from '../people/caller';
import { type Database, definitionOf } from './database';
import type { Relations, Ties } from './relations';
import { type FilterContext, parseRowFilter } from './row-filter';
import type { Row } from './stored-table';

type RowTest = (row: Row) => boolean;

/** Columns that name the person to whom a row without a company belongs. */
const PERSONS = ['user_id', 'recipient_id', 'created_by', 'author_id', 'uploaded_by'] as const;

const readFilterOf = ({ roles }: Caller, table: TableName) =>
  PermissionChecker.getRowFilter(table, mostPermissiveRole(roles));

/** Which rows a caller may read and change: those of the own company that the matrix opens. */
export class RowAccess {
  readonly #filters = new Map<string, ReturnType<typeof parseRowFilter>>();

  constructor(
    private readonly database: Database,
    private readonly relations: Relations,
  ) {}

  /** With `ties`: as if the caller had those instead of the present ones. */
  reader(caller: Caller, table: TableName, ties?: Ties): RowTest {
    return this.#test(caller, table, readFilterOf(caller, table), ties);
  }

  /** Whether the caller reads less of the table than the company has. */
  isFiltered(caller: Caller, table: TableName): boolean {
    return readFilterOf(caller, table) !== undefined;
  }

  /** What everybody shares is nobody's to change. */
  writer(caller: Caller, table: TableName): RowTest {
    const role = mostPermissiveRole(caller.roles);
    const test = this.#test(caller, table, PermissionChecker.getWriteRowFilter(table, role));
    return (row) => this.ownerOf(table, row) !== null && test(row);
  }

  /** The company of a row, or the person when there is none; null for what everybody shares. */
  ownerOf(table: TableName, row: Row): string | null {
    if (table === 'companies') return String(row.id);
    if (typeof row.company_id === 'string') return row.company_id;
    if (table === 'profiles') return this.relations.companyOf(row.id) ?? String(row.id);
    const client = definitionOf(table).scope?.client;
    for (const column of client ? [client, ...PERSONS] : PERSONS) {
      const person = row[column];
      if (typeof person === 'string') return this.relations.companyOf(person) ?? person;
    }
    for (const { column, table: parent } of parentLinksFor(table)) {
      const above = isTableName(parent) ? this.database.get(parent, row[column]) : undefined;
      const owner = above && isTableName(parent) ? this.ownerOf(parent, above) : null;
      if (owner !== null) return owner;
    }
    return null;
  }

  #test(caller: Caller, table: TableName, filter: string | undefined, ties?: Ties): RowTest {
    const inside = this.insideCompany(caller, table);
    if (filter === undefined) return inside;
    const passes = this.#filter(filter);
    const readers = new Map<TableName, RowTest>();
    const context: FilterContext = {
      userId: caller.userId,
      ties: ties ?? this.relations.tiesOf(caller.userId),
      mayRead: (other, key) => {
        const row = isTableName(other) ? this.database.get(other, key) : undefined;
        if (!row || !isTableName(other)) return false;
        const reads = readers.get(other) ?? this.reader(caller, other, ties);
        readers.set(other, reads);
        return reads(row);
      },
    };
    return (row) => inside(row) && passes(row, context);
  }

  /** Rows of the caller's company, of the caller alone, and those that everybody shares. */
  insideCompany({ companyId, userId }: Caller, table: TableName): RowTest {
    return (row) => {
      const owner = this.ownerOf(table, row);
      return owner === null || owner === companyId || owner === userId;
    };
  }

  #filter(text: string) {
    const known = this.#filters.get(text) ?? parseRowFilter(text);
    this.#filters.set(text, known);
    return known;
  }
}
