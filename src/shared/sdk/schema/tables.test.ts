/*
 * Checks the catalogue for slips that its string-typed column lists hide from the compiler: a
 * column named twice in a table, or a link to a table or column that doesn't exist. Both tests
 * collect the offenders and expect an empty list, so a failure names them.
 */
import { describe, expect, it } from 'vitest';
import { parentLinksFor } from './references';
import {
  documentColumnsOf,
  isTableName,
  TABLES,
  tableColumnAllowSets,
  tableColumns,
  tableNames,
  textColumnsOf,
} from './tables';

/**
 * An unknown table fails outright, while a known one without listed columns has no allow set and
 * accepts any name.
 */
const has = (table: string, column: string): boolean =>
  isTableName(table) && (tableColumnAllowSets.get(table)?.has(column) ?? true);

describe('the table catalogue', () => {
  it('names every column once', () => {
    const twice = [...tableColumns].flatMap(([table, columns]) => {
      const names = columns.map(({ name }) => name);
      // In `id, title, id` the last `id` sits at 2 but is first found at 0, so it is reported.
      return names
        .filter((name, at) => names.indexOf(name) !== at)
        .map((name) => `${table}.${name}`);
    });
    expect(twice).toEqual([]);
  });

  it('links only existing tables through existing columns', () => {
    const links = tableNames.flatMap((table) => {
      const { scope = {}, embeds = {}, references = {}, author, words = {} } = TABLES[table];
      const { client, contract, parent, sharedWhen, sharedWithout } = scope;
      const own = [client, contract, sharedWhen, sharedWithout, author].filter(
        (c) => c !== undefined,
      );
      // Everything is flattened to table and column pairs; `embeds` values already have that
      // shape.
      return [
        ...[
          ...own,
          ...Object.keys(words),
          ...documentColumnsOf(table),
          ...textColumnsOf(table),
        ].map((c) => [table, c]),
        ...(parent
          ? [
              [table, parent[0]],
              [parent[1], 'id'],
            ]
          : []),
        ...Object.values(embeds),
        ...Object.entries(references).flatMap(([column, to]) => [
          [table, column],
          [to, 'id'],
        ]),
        ...parentLinksFor(table).flatMap((link) => [
          [table, link.column],
          [link.table, 'id'],
        ]),
      ] as [string, string][];
    });
    expect(links.filter(([table, column]) => !has(table, column))).toEqual([]);
  });
});
