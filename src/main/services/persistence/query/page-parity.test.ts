/*
 * Holds the compiled SQL pages against the in-memory query, over the same rows in a real SQLite
 * database. Fixed cases pin down what the right answer is, and generated queries then check that
 * both ways agree on rows, order and total. Queries that can't be compiled are left out of the
 * comparison. The tables are filled once before all tests and only read afterwards.
 */
import { testId } from '@main/testing/test-id';
import type { PageFilter, PageParams, PageQuery } from '@shared/mirror/page-query';
import Database from 'better-sqlite3-multiple-ciphers';
import fc from 'fast-check';
import { afterAll, beforeAll, describe, expect, it } from 'vitest';
import { registerSqlFunctions } from '../mirror/sql-functions';
import { validateRows } from '../schema/validate-rows';
import type { StoreDatabase } from '../store/connection';
import { basicPage, selectBasicPage } from './basic-page';
import { applyAdvancedQuery } from './memory-query';
import { buildSqlPage } from './page-query';

type Row = Record<string, unknown>;

/** Profiles have declared columns, `weight_kg` among them as decimal text; notes may hold anything. */
const TABLES: Readonly<Record<string, readonly Row[]>> = {
  profiles: [
    { first_name: 'Zoë', weight_kg: '72.5', hr_max: 190, is_coach: true, updated_at: '2026-03-01' },
    {
      first_name: 'Ärger',
      weight_kg: '100',
      hr_max: 90,
      is_coach: false,
      fitness_goals: ['a', 'b'],
    },
    { first_name: 'anna', weight_kg: 9.5, hr_max: null, is_coach: null, fitness_goals: [] },
    { first_name: 'Anna', weight_kg: '', hr_max: 100, updated_at: '2026-03-01T08:00:00Z' },
    { first_name: null, weight_kg: null, hr_max: 0, date_of_birth: '1990-01-01' },
    { first_name: '3', hr_max: 3, unknown_column: 'anna' },
    { first_name: 'null', hr_max: 1.5, is_coach: true },
    { first_name: 'STRASSE', hr_max: 1e21 },
    { first_name: 'straße', deleted_at: '2026-02-01T08:00:00.000Z' },
    { first_name: 'Jana', deleted_at: '2026-02-01T06:00:00Z' },
  ].map((row) => ({ unit_system: 'metric', show_unverified_foods: false, ...row })),
  loose_notes: [
    { name: 'Anna', value: 3 },
    { name: 'anna', value: '3' },
    { name: 'İzmir', value: 3.5 },
    { name: 'izmir', value: '10' },
    { name: 'null', value: null },
    { name: null, value: true },
    { value: 'true' },
    { name: 'b', value: ['b'] },
    { name: 'B', value: ['a', null, 2] },
    { name: '', value: { b: 1 } },
    { name: '\u{1F600}', value: '' },
    { name: '\uFF5E', value: 'x' },
    { name: 'x', value: 1e21 },
    { name: 'x', value: false },
    { name: 'x', value: '2026-01-01T00:00:00Z', deleted_at: '2026-02-01T00:00:00Z' },
  ],
};

let db: StoreDatabase;

/**
 * Insertion order is what the in-memory query keeps for equal values, and compiled pages break
 * ties by the same `_rowid_`. Both sides pass their rows through validateRows, so they compare
 * what reads return: the stored '72.5' of weight_kg counts as 72.5.
 */
function storedRows(table: string): Row[] {
  const texts = db.prepare<[], string>(`SELECT data FROM ${table} ORDER BY _rowid_`).pluck().all();
  return validateRows(
    table,
    texts.map((text) => JSON.parse(text)),
  );
}

/**
 * Gives null when the query has no compiled form, which callers must tell apart from an empty
 * page.
 */
function answerInSql(table: string, query: PageQuery) {
  const page = buildSqlPage(table, query);
  if (!page) return null;
  const { values, limit, offset } = page;
  // The statement ends in LIMIT ? OFFSET ?, so these two are bound after the values, in this
  // order. The count below has neither placeholder and takes the values alone.
  const texts = db
    .prepare<unknown[], string>(page.sql)
    .pluck()
    .all(...values, limit, offset);
  return {
    items: validateRows(
      table,
      texts.map((text) => JSON.parse(text)),
    ),
    total: db
      .prepare<unknown[], number>(page.countSql)
      .pluck()
      .get(...values),
  };
}

function answerInMemory(table: string, query: PageQuery) {
  const withDeleted = query.filters?.some(({ field }) => field === 'deleted_at');
  // The in-memory query doesn't hide deleted rows itself, so they are removed here, unless a
  // filter names deleted_at. The compiled page has to make the same exception.
  const rows = storedRows(table).filter((row) => withDeleted || !row.deleted_at);
  return applyAdvancedQuery(rows, query, table);
}

beforeAll(() => {
  db = new Database(':memory:');
  // Compiled pages call functions such as qvd_text_filter, and SQLite refuses to prepare a
  // statement with a function it doesn't know.
  registerSqlFunctions(db);
  for (const [table, rows] of Object.entries(TABLES)) {
    db.exec(
      `CREATE TABLE ${table} (id TEXT PRIMARY KEY, data TEXT NOT NULL, updated_at TEXT, deleted_at TEXT)`,
    );
    const insert = db.prepare(`INSERT INTO ${table} VALUES (?, ?, ?, ?)`);
    for (const [index, row] of rows.entries()) {
      // The numbers fall while the rows are inserted, from 10 to 1 for the profiles, so numbering
      // runs against insertion order and a mix-up of the two can show.
      const id = testId(rows.length - index);
      const stored = JSON.stringify({ id, ...row });
      // A delete made here, which has milliseconds, is stored in the column in the database's own
      // form.
      const deletedAt = String(row.deleted_at ?? '').replace(/T(.*)\.000Z$/, ' $1') || null;
      // The column gets '2026-02-01 08:00:00' while the JSON keeps '2026-02-01T08:00:00.000Z'. A
      // space sorts before T, so comparing the column would put this delete before the one at
      // '2026-02-01T06:00:00Z', which has no milliseconds and stays as it is. Rows without a
      // delete end up with null, not with an empty text, because live rows are found by IS NULL.
      insert.run(id, stored, row.updated_at ?? null, deletedAt);
    }
  }
});
afterAll(() => db.close());

const asked = (table: string, query: PageQuery, field: string): unknown[] =>
  answerInMemory(table, query).items.map((row) => row[field]);

// Each case gives a name, the field to look at, the query and that field's values in the expected
// order. In the range from 0 to 90 the row with a null is absent, so null doesn't count as 0. The
// unequal value does find rows without one: false, null and four rows that lack the field.
it.each<[string, string, PageQuery, readonly unknown[]]>([
  [
    'decimal text by its number',
    'weight_kg',
    { filters: [{ field: 'weight_kg', type: 'number', op: 'gt', value: 80 }] },
    [100],
  ],
  [
    'a range without rows that have no value',
    'hr_max',
    { filters: [{ field: 'hr_max', type: 'number', op: 'between', value: [0, 90] }] },
    [90, 0, 3, 1.5],
  ],
  ['accented letters in any case', 'first_name', { search: 'ZOË' }, ['Zoë']],
  [
    'a day as earlier than its times',
    'updated_at',
    { filters: [{ field: 'updated_at', type: 'date', op: 'gt', value: '2026-03-01' }] },
    ['2026-03-01T08:00:00Z'],
  ],
  [
    'nothing in an empty list',
    'first_name',
    { filters: [{ field: 'first_name', type: 'text', op: 'in', value: [] }] },
    [],
  ],
  [
    'an unequal value in rows without one',
    'is_coach',
    { filters: [{ field: 'is_coach', type: 'boolean', op: 'neq', value: true }] },
    [false, null, undefined, undefined, undefined, undefined],
  ],
  [
    'deleted rows only when asked for them',
    'first_name',
    { filters: [{ field: 'deleted_at', type: 'date', op: 'isNotNull' }] },
    ['straße', 'Jana'],
  ],
  [
    'the latest delete first, made here or elsewhere',
    'first_name',
    {
      filters: [{ field: 'deleted_at', type: 'date', op: 'gte', value: '2026-02-01T06:00:00Z' }],
      orderBy: 'deleted_at',
    },
    ['straße', 'Jana'],
  ],
])('finds %s', (_, field, query, found) => {
  expect(asked('profiles', query, field)).toEqual(found);
  const inSql = answerInSql('profiles', query);
  // Some cases have no compiled form, the empty list for one, and are then checked in memory only.
  if (inSql) expect(inSql.items.map((row) => row[field])).toEqual(found);
});

it('sorts missing values last in both directions of the advanced page', () => {
  // Four of the eight live rows have a weight, the empty text counting as 0. A limit of 5
  // therefore shows these four and the first row without a value, whichever way the numbers run.
  // Only memory is asked, since an order by a converted field isn't compiled.
  const sorted = (orderDir: 'ASC' | 'DESC') =>
    asked('profiles', { orderBy: 'weight_kg', orderDir, limit: 5 }, 'weight_kg');
  expect(sorted('ASC')).toEqual([0, 9.5, 72.5, 100, null]);
  expect(sorted('DESC')).toEqual([100, 72.5, 9.5, 0, null]);
});

/**
 * unknown_column is stored in a profile without being declared, so reads drop it; no_such_field
 * occurs in no row. Both ways must treat such names alike.
 */
const FIELDS = {
  profiles: [
    ...['id', 'first_name', 'weight_kg', 'hr_max', 'is_coach', 'fitness_goals', 'date_of_birth'],
    ...['updated_at', 'deleted_at', 'unknown_column', 'no_such_field'],
  ],
  loose_notes: ['id', 'name', 'value', 'updated_at', 'deleted_at', 'no_such_field'],
} as const;

/**
 * Many constants are chosen to meet the text of another value: 'a,,2' is what the list ['a', null,
 * 2] becomes, and '[object Object]' is any plain object. The last two texts sort differently by
 * UTF-16 units, as JavaScript compares, than by UTF-8 bytes, as SQLite does by default.
 */
const scalar = fc.oneof(
  fc.constantFrom<unknown>(
    ...['Anna', 'ANNA', 'ä', 'a', 'B', 'true', 'null', 'undefined', '', '3', '10', '2026-02', 'ß'],
    ...['[object Object]', 'a,,2', '\uFF5E', '\u{1F600}', 3, 3.5, 0, 100, 1e21, true, false, null],
  ),
  fc.string({ unit: 'binary', maxLength: 3 }),
  fc.double({ noNaN: true, noDefaultInfinity: true }),
);

/**
 * Field, type, operator and value are drawn independently, so senseless combinations such as
 * `between` with a single value occur too.
 */
const filterOn = (fields: readonly string[]): fc.Arbitrary<PageFilter> =>
  fc.record({
    field: fc.constantFrom(...fields),
    type: fc.constantFrom('text', 'number', 'date', 'enum', 'boolean'),
    op: fc.constantFrom(
      ...(['eq', 'neq', 'in', 'notIn', 'contains', 'startsWith', 'endsWith'] as const),
      ...(['gt', 'gte', 'lt', 'lte', 'between', 'isNull', 'isNotNull'] as const),
    ),
    value: fc.oneof(scalar, fc.array(scalar, { maxLength: 3 })),
  });

/**
 * No key is required, so the defaults for an absent limit, offset or direction are tested along
 * with given ones.
 */
const pageOf = (fields: readonly string[]): fc.Arbitrary<PageParams> =>
  fc.record(
    {
      offset: fc.nat(4),
      limit: fc.nat(6),
      search: fc.constantFrom('', 'an', 'ANNA', 'ß', 'i', '3'),
      orderBy: fc.constantFrom(...fields),
      orderDir: fc.constantFrom('ASC', 'DESC'),
    },
    { requiredKeys: [] },
  );

describe.each(Object.entries(FIELDS))('pages of %s', (table, fields) => {
  it('hold the same rows from the database and from memory', () => {
    const queries = fc
      .tuple(pageOf(fields), fc.array(filterOn(fields), { maxLength: 2 }))
      .map(([page, filters]): PageQuery => ({ ...page, filters }));
    fc.assert(
      fc.property(queries, (query) => {
        const inSql = answerInSql(table, query);
        // A query without compiled form is discarded and another drawn in its place, so it doesn't
        // count towards the runs.
        fc.pre(inSql !== null);
        // Compares the rows in their order as well as the total, which must not depend on limit
        // and offset.
        expect(inSql).toEqual(answerInMemory(table, query));
      }),
      { numRuns: 3000 },
    );
  });

  it('hold the same rows when selected by id and when sorted in memory', () => {
    fc.assert(
      fc.property(pageOf(fields), (params) => {
        const selection = selectBasicPage(db, table, params);
        fc.pre(selection !== null);
        // basicPage is given live rows only, as the selection by id has to leave deleted ones out
        // by itself.
        const live = storedRows(table).filter((row) => !row.deleted_at);
        const { items, total } = basicPage(live, params, table);
        expect(selection).toEqual({ ids: items.map(({ id }) => id), total });
      }),
      { numRuns: 500 },
    );
  });
});
