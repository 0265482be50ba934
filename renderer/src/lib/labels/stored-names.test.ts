/*
 * Holds the words for tables and columns against the shared schema, so that a schema change
 * without matching words fails here.
 */
import { TABLES, tableColumns, tableNames } from '@shared/sdk/schema/tables';
import { DESKTOP_STAFF_ROLES } from '@shared/sdk/staff-roles';
import { expect, it } from 'vitest';
import { columnWords } from './column-words';
import { tableWords } from './table-words';

/**
 * One desktop role with a right beyond "view" is enough; a role without an entry for the table
 * counts as having none.
 */
const staffMayChange = tableNames.filter((table) =>
  DESKTOP_STAFF_ROLES.some((role) => TABLES[table].access[role]?.some((right) => right !== 'view')),
);
const columnsOf = (tables: readonly string[]) =>
  new Set(tables.flatMap((table) => (tableColumns.get(table) ?? []).map(({ name }) => name)));

it.each([
  ['table', tableWords, new Set<string>(staffMayChange), new Set<string>(tableNames)],
  ['column', columnWords, columnsOf(staffMayChange), columnsOf(tableNames)],
])(
  'has words for every %s that staff can change, and for no unknown one',
  (_, words, all, known) => {
    // Comparing lists instead of sizes makes a failure print the names concerned.
    expect([...all].filter((name) => !words.names.includes(name))).toEqual([]);
    expect(words.names.filter((name) => !known.has(name))).toEqual([]);
  },
);
