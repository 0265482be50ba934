import { groupBy } from '@shared/core/group-by';
import { feedOf } from '@shared/sdk/schema/references';
import { isTableName, type TableName, tableNames } from '@shared/sdk/schema/tables';
import { type Commit, type Database, definitionOf, isLive } from '../tables/database';
import type { Row } from '../tables/stored-table';

/** Parents that leave out what was removed; all others include it with its deletion mark. */
const OMITS_DELETED: ReadonlySet<TableName> = new Set(['supplement_plans'] as const);

/** Which rows travel inside which. */
const NESTS = tableNames.flatMap((parent) =>
  Object.values(definitionOf(parent).embeds ?? {}).map(([child, column]) => ({
    parent,
    child,
    column,
  })),
);

/** Tables whose rows also travel inside others; on their own they carry no children. */
const EMBEDDED: ReadonlySet<string> = new Set(NESTS.map(({ child }) => child));

/** Whether the rows travel in another way too. */
export const hasFeed = (table: string): boolean => feedOf(table) === table;

/** Serves a parent again when something changed that only it brings along. */
export function stampParents(database: Database, commits: readonly Commit[]): void {
  const parents = new Map<unknown, TableName>();
  for (const { parent, child, column } of NESTS.filter(({ child }) => !hasFeed(child))) {
    for (const { table, row } of commits) if (table === child) parents.set(row[column], parent);
  }
  for (const [id, parent] of parents) if (database.live(parent, id)) database.write(parent, { id });
}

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
