/*
 * Pins down what the queries return: tables never synced, tombstones and paging, the refusal of
 * statements that write, health admission and the statement cache. A store bound to anna is set up
 * before each test; the cases on projected days and on prepared statements build their own objects
 * and leave it alone.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import { buildSqlPage } from '../query/page-query';
import type { MirrorRow } from '../sdk-storage';
import { PreparedStatements } from '../store/prepared-statements';
import { eachTestStore } from '../testing/each-test-store';
import { HealthAdmission } from './health-admission';

const test = eachTestStore();

beforeEach(() => {
  test.store.bindOwner('anna');
});

/**
 * `buildSqlPage` may return nothing; the throw makes that a clear failure and narrows the type.
 */
const page = (table: string, limit = 50) => {
  const built = buildSqlPage(table, { offset: 0, limit });
  if (!built) throw new Error('The page should compile');
  return test.store.getPageSql(table, built);
};

it('reads a table that was never synced as an empty one', () => {
  expect(test.store.getRows('tasks')).toEqual([]);
  expect(test.store.getRowsSince('tasks', '')).toEqual([]);
  expect(test.store.getRowById('tasks', 'a')).toBeNull();
  expect(test.store.getRawRowById('tasks', 'a')).toBeNull();
  expect(page('tasks')).toEqual({ items: [], total: 0 });
  expect(test.store.getBasicPageSql('tasks', {})).toEqual({ items: [], total: 0 });
});

it('leaves out tombstones unless asked, and continues from a timestamp', () => {
  // Stored in neither id nor time order, so each expected string shows which order a query used:
  // `cab` is the order of storing, `bc` that of `updated_at`.
  const rows = [
    { id: 'c', updated_at: '2026-01-03T00:00:00Z' },
    { id: 'a', updated_at: '2026-01-01T00:00:00Z' },
    { id: 'b', updated_at: '2026-01-02T00:00:00Z' },
    { id: 'd', updated_at: '2026-01-04T00:00:00Z', deleted_at: '2026-01-04T00:00:00Z' },
  ];
  test.store.storeRows('tasks', rows);
  const ids = (found: readonly MirrorRow[]) => found.map(({ id }) => id).join('');
  expect(ids(test.store.getRows('tasks'))).toBe('cab');
  expect(ids(test.store.getRows('tasks', true))).toBe('cabd');
  // The bound is exclusive: a has exactly this timestamp and is left out, as is the tombstone d.
  expect(ids(test.store.getRowsSince('tasks', '2026-01-01T00:00:00Z'))).toBe('bc');
  // The total counts the three live rows, not the two on the page.
  expect(page('tasks', 2)).toEqual({ items: rows.slice(0, 2), total: 3 });
  // Sorted by id the live rows are a, b, c; skipping one leaves b and c, which are `rows[2]` and
  // `rows[0]`.
  expect(test.store.getBasicPageSql('tasks', { orderBy: 'id', limit: 2, offset: 1 })).toEqual({
    items: [rows[2], rows[0]],
    total: 3,
  });
});

it('runs nothing that writes through rawSelect', () => {
  test.store.storeRows('tasks', [{ id: 'a' }]);
  expect(test.store.rawSelect('SELECT COUNT(*) FROM tasks WHERE id = ?', ['a'])).toEqual([[1]]);
  // The last one fails on its leading comment already: the text must begin with SELECT or WITH.
  for (const sql of ['DELETE FROM tasks', 'PRAGMA user_version = 1', '-- x\nDROP TABLE tasks']) {
    expect(() => test.store.rawSelect(sql)).toThrow('read-only SELECT/WITH statements only');
  }
  // This passes the check of the first word, so it is SQLite's read-only flag that stops it, hence
  // the other message.
  expect(() =>
    test.store.rawSelect('WITH gone AS (SELECT 1) DELETE FROM tasks RETURNING id'),
  ).toThrow('read-only statements only');
  expect(test.store.getRows('tasks')).toHaveLength(1);
});

describe('health admission', () => {
  const photo = { id: 'p', user_id: 'ben', note: 'private' };

  beforeEach(() => {
    test.store.storeRows('body_photos', [photo, { id: 'hidden', user_id: 'ben' }]);
    test.store.storeRows('_local', [photo]);
    test.store.storeRows('tasks', [photo]);
  });

  // Drops one row and strips `note` from the others, so a query that skipped admission would show
  // by either sign.
  const admit = (_table: string, row: MirrorRow) =>
    row.id === 'hidden' ? null : { id: row.id, user_id: row.user_id };

  it('applies the rules to every query, except on local tables', () => {
    const actors: string[] = [];
    test.store.setHealthAdmission(
      admit,
      (actor) => {
        actors.push(actor);
        return admit;
      },
      () => true,
      () => true,
    );
    const redacted = { id: 'p', user_id: 'ben' };
    expect(test.store.getRows('body_photos')).toEqual([redacted]);
    expect(test.store.getRowById('body_photos', 'p')).toEqual(redacted);
    expect(test.store.getRowById('body_photos', 'hidden')).toBeNull();
    expect(page('body_photos').items).toEqual([redacted]);
    expect(test.store.getBasicPageSql('body_photos', {})?.items).toEqual([redacted]);
    expect(test.store.getRows('_local')).toEqual([photo]);
    // The third argument bypasses admission, so the hidden row is there too.
    expect(test.store.getRows('body_photos', false, true)).toHaveLength(2);
    // Compared as a set, since the batch rule is asked again for each query and anna is recorded
    // several times.
    expect(new Set(actors)).toEqual(new Set(['anna']));
  });

  it('withholds health rows while the mirror belongs to nobody', () => {
    test.store.setHealthAdmission(
      admit,
      () => admit,
      () => true,
      () => true,
    );
    // Clears the owner along with the rows, which is why they are stored again.
    test.store.clearAll();
    test.store.storeRows('body_photos', [photo]);
    test.store.storeRows('tasks', [photo]);
    expect(test.store.getRows('body_photos')).toEqual([]);
    expect(test.store.getRows('tasks')).toEqual([photo]);
    // The installed rules would say yes, but without an owner they aren't asked at all.
    expect(test.store.canPageBeforeHealthAdmission('tasks')).toBe(false);
    expect(test.store.canFilterBeforeHealthAdmission('tasks', ['id'])).toBe(false);
  });

  it('trusts a certificate only when the rules say yes', () => {
    // No rules are installed yet, so nothing can be dropped and SQL may page.
    expect(test.store.canPageBeforeHealthAdmission('tasks')).toBe(true);
    test.store.setHealthAdmission(
      admit,
      () => admit,
      () => {
        // A rule that throws counts as a no and doesn't reach the caller.
        throw new Error('no state');
      },
      () => false,
    );
    expect(test.store.canPageBeforeHealthAdmission('tasks')).toBe(false);
    expect(test.store.canFilterBeforeHealthAdmission('tasks', ['id'])).toBe(false);
    // No rule names the people who lose rows either, so anybody's might be dropped and the page
    // can't be chosen in SQL.
    expect(test.store.getBasicPageSql('tasks', {})).toBeNull();
  });

  it('withholds a projected day when one of its sources is closed', () => {
    const day = { id: 'x', __dailyMirror: true, __dailyMirrorSourceTypes: ['device', 'manual'] };
    const open = new Set(['device', 'manual']);
    const admission = new HealthAdmission();
    // Only the rule for single rows is given; the gate asks it about one source after another,
    // each put as `source_type` into a copy of the day.
    admission.install((_table, row) => (open.has(String(row.source_type)) ? row : null));
    const admitted = () => admission.admitHealthRows('metric_entries', [day], () => 'anna');
    expect(admitted()).toEqual([day]);
    open.delete('manual');
    expect(admitted()).toEqual([]);
  });
});

it('keeps a bounded number of prepared statements, the recently used ones', () => {
  const prepared: string[] = [];
  const statements = new PreparedStatements((sql) => prepared.push(sql), 2);
  // With room for two, c pushes out b, because a was used again in between; a is then still there,
  // and the last b has to be prepared anew.
  for (const sql of ['a', 'b', 'a', 'c', 'a', 'b']) statements.get(sql);
  expect(prepared).toEqual(['a', 'b', 'c', 'b']);
});
