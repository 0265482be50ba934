/*
 * Pins down the statements that page queries compile to: their text, their bound values and the
 * cases in which there is no statement at all. A second group covers the bounded form for one
 * client's metrics, first when it is offered and then that it returns the same rows as the plain
 * form. Most tests only inspect the compiled page; those that run SQL open a database in memory
 * and register the SQL functions first.
 */
import type { PageFilter, PageQuery } from '@shared/mirror/page-query';
import Database from 'better-sqlite3-multiple-ciphers';
import { describe, expect, it } from 'vitest';
import { registerSqlFunctions } from '../mirror/sql-functions';
import { buildSqlPage } from './page-query';

/**
 * Without changes this is a key filter for 'steps'; each test overrides just what it is about.
 */
const filter = (own: Partial<PageFilter>): PageFilter => ({
  field: 'metric_key',
  type: 'text',
  op: 'eq',
  value: 'steps',
  ...own,
});
const client = filter({ field: 'user_id', value: 'client' });
const keys = (count: number) => Array.from({ length: count }, (_, n) => `key${n}`);

describe('a compiled page', () => {
  it('binds every value and uses only validated names', () => {
    // The search binds two values, the table and the folded term, ahead of those of the filters.
    // An offset of -3 becomes 0 and an absent limit 50. Both stay out of `values`, because the
    // count takes the same values without them.
    expect(
      buildSqlPage('profiles', {
        search: 'ANNA',
        filters: [
          filter({ field: 'language', type: 'enum', op: 'in', value: ['de', 'en'] }),
          filter({ field: 'hr_max', type: 'number', op: 'gte', value: 150 }),
        ],
        orderBy: 'updated_at',
        offset: -3,
      }),
    ).toEqual({
      sql: expect.stringMatching(
        /^SELECT data FROM "profiles" WHERE deleted_at IS NULL AND \(qvd_entity_search\(.*\) = 1\) AND json_extract\(data, '\$\.language'\) IN \(\?, \?\) AND .* >= \? ORDER BY updated_at DESC NULLS LAST, _rowid_ ASC LIMIT \? OFFSET \?$/,
      ),
      countSql: expect.stringMatching(/^SELECT COUNT\(1\) AS cnt FROM "profiles" WHERE .* >= \?$/),
      values: ['profiles', 'anna', 'de', 'en', 150],
      limit: 50,
      offset: 0,
    });
  });

  it('counts the rows whose key ends alike without reading them', () => {
    const filters = [filter({ field: 'id', op: 'endsWith', value: 'f0a1b2c3d4e5' })];
    // The id has its own column, and its type is written as a constant instead of being read from
    // the JSON, so the count needn't touch `data`.
    expect(buildSqlPage('workouts', { filters })?.countSql).not.toMatch(/\bdata\b/);
  });

  it.each([
    [400, 401],
    [401, 2],
  ])('binds a list of %i members as %i values with the client', (members, bound) => {
    // Up to 400 members get a placeholder each, which makes 401 values with the client. One member
    // more and the whole list travels as a single JSON text, which leaves 2.
    const filters = [client, filter({ op: 'in', value: keys(members) })];
    expect(buildSqlPage('metric_entries', { filters })?.values).toHaveLength(bound);
  });

  // The cases lean on the defaults of `filter`, so the first one is hr_max `eq` 3 as a number. The
  // text '3' fails for another reason: a number column has no text form in SQL to compare with.
  // Names that aren't plain field or table names must give null, since names become part of the
  // statement's text.
  it.each<[string, PageQuery, string?]>([
    ['a number that equals', { filters: [filter({ field: 'hr_max', type: 'number', value: 3 })] }],
    ['a text that equals a number', { filters: [filter({ field: 'hr_max', value: '3' })] }],
    ['a null that equals', { filters: [filter({ field: 'email', value: null })] }],
    [
      'an exclusion by anything but the id',
      { filters: [filter({ field: 'email', op: 'notIn', value: ['a'] })] },
    ],
    ['an empty list', { filters: [filter({ field: 'email', op: 'in', value: [] })] }],
    ['an order by what reads convert', { orderBy: 'weight_kg' }],
    ['a field that reads drop', { orderBy: 'password_hash' }],
    ['a field that is none', { filters: [filter({ field: "email') OR 1=1 --" })] }],
    ['an order that is none', { orderBy: 'email; DROP TABLE profiles' }],
    ['a table that is none', {}, 'profiles" --'],
  ])('falls back to the in-memory query for %s', (_, query, table = 'profiles') => {
    expect(buildSqlPage(table, query)).toBeNull();
  });
});

describe("the bounded form of a client's metrics", () => {
  // Exactly these four filters, ordered by ascending id, make up the calendar's query, which gets
  // the bounded form without naming a metric key. The sources must be the complete active set.
  const calendar: readonly PageFilter[] = [
    client,
    filter({
      field: 'source_type',
      type: 'enum',
      op: 'in',
      value: ['formula', 'manual', 'trainer'],
    }),
    filter({ field: 'measured_at', type: 'date', op: 'gte', value: '2026-09-01' }),
    filter({ field: 'measured_at', type: 'date', op: 'lte', value: '2026-09-30' }),
  ];
  const byId = { orderBy: 'id', orderDir: 'ASC' } as const;

  it.each<[string, boolean, PageQuery]>([
    ['one key', true, { filters: [client, filter({})] }],
    ['400 keys', true, { filters: [client, filter({ op: 'in', value: keys(400) })] }],
    ['401 keys', false, { filters: [client, filter({ op: 'in', value: keys(401) })] }],
    ['a key without a client', false, { filters: [filter({})] }],
    [
      'deleted entries',
      false,
      { filters: [client, filter({}), filter({ field: 'deleted_at', op: 'isNull' })] },
    ],
    ["the calendar's entries", true, { ...byId, filters: calendar }],
    [
      'the calendar and one filter more',
      false,
      { ...byId, filters: [...calendar, filter({ field: 'unit' })] },
    ],
    ['the calendar in another order', false, { ...byId, orderDir: 'DESC', filters: calendar }],
  ])('for %s: %s', (_, isBounded, query) => {
    // The form is an extra beside the ordinary statement: with 401 keys the page still compiles
    // but has no boundedKeySql.
    expect(typeof buildSqlPage('metric_entries', query)?.boundedKeySql === 'string').toBe(
      isBounded,
    );
  });

  it('gives the same page', () => {
    const db = new Database(':memory:');
    registerSqlFunctions(db);
    db.exec('CREATE TABLE metric_entries (id TEXT PRIMARY KEY, data TEXT, deleted_at TEXT)');
    const insert = db.prepare('INSERT INTO metric_entries (id, data) VALUES (?, ?)');
    // Two equal values test the tie, the null tests its place at the end, and m4 belongs to
    // another client and must not appear.
    for (const [n, value_number] of [5, 1, 5, null, 3].entries()) {
      const row = {
        id: `m${n}`,
        user_id: n === 4 ? 'other' : 'client',
        metric_key: 'steps',
        value_number,
      };
      insert.run(row.id, JSON.stringify(row));
    }
    const page = buildSqlPage('metric_entries', {
      filters: [client, filter({})],
      orderBy: 'value_number',
    });
    // An absent statement becomes an empty text, which `prepare` rejects, so the test can't pass
    // without a bounded form. The 50 and 0 are limit and offset.
    const ids = (sql = '') =>
      db
        .prepare<unknown[], string>(sql)
        .pluck()
        .all(...(page?.values ?? []), 50, 0)
        .map((data) => JSON.parse(data).id);
    // Descending by default: 5, 5, 1, null. m0 comes before m2 because equal values keep the order
    // of their row ids.
    expect(ids(page?.boundedKeySql)).toEqual(['m0', 'm2', 'm1', 'm3']);
    expect(ids(page?.sql)).toEqual(ids(page?.boundedKeySql));
    db.close();
  });
});

// Equality is compiled to = or IN and never reaches this function, so 'eq' has to fail loudly
// instead of matching nothing. The statement itself prepares; the error comes when it runs.
it('rejects an unknown text operator', () => {
  const db = new Database(':memory:');
  registerSqlFunctions(db);
  const test = db.prepare("SELECT qvd_text_filter('a', 'text', 'eq', 'a')");
  expect(() => test.get()).toThrow('Unsupported scalar text filter');
  db.close();
});
