import { isTableName, type TableName, tableNames } from '@shared/sdk/generated/tables';
import { groupBy } from '../group-by';
import { type Database, definitionOf, isLive } from '../tables/database';
import type { Row } from '../tables/stored-table';

/** Parents that leave out what was removed; all others hand it on with its deletion mark. */
const OMITS_DELETED: ReadonlySet<TableName> = new Set(['supplement_plans'] as const);

/** Tables whose rows also travel inside others; on their own they carry no children. */
const EMBEDDED: ReadonlySet<string> = new Set(
  tableNames.flatMap((table) => Object.values(definitionOf(table).embeds ?? {}).map(([t]) => t)),
);

/** Puts the rows of child tables into their parents, as deep as the tables nest. */
export const withEmbeddedRows = (database: Database, table: TableName, rows: readonly Row[]) =>
  EMBEDDED.has(table) ? rows : embed(database, table, rows);

function embed(database: Database, table: TableName, rows: readonly Row[]): readonly Row[] {
  const { embeds } = definitionOf(table);
  if (!embeds || rows.length === 0) return rows;
  const members = Object.entries(embeds).map(([member, [child, column]]) => ({
    member,
    children: isTableName(child) ? childrenOf(database, table, child, column) : new Map(),
  }));
  return rows.map((row) => {
    const lists = members.map(({ member, children }) => [member, children.get(row.id) ?? []]);
    return { ...row, ...Object.fromEntries(lists) };
  });
}

/** The rows of a child table by the parent that their column names. */
function childrenOf(database: Database, parent: TableName, child: TableName, column: string) {
  const rows = [...database.table(child).rows()];
  const shown = OMITS_DELETED.has(parent) ? rows.filter(isLive) : rows;
  return groupBy(embed(database, child, shown), (row) => row[column]);
}
