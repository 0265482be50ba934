/*
 * Checks what writes to the store leave behind: which rows are stored, skipped, protected or
 * removed, and what remains after a transaction fails. The tests act through `test.store` and turn
 * to `test.db` where they need plain SQL to plant a marker, provoke a failure or read a setting.
 * They go from single writes and transactions to server rows that compete with unsent edits, and
 * end with deleting and wiping. The outbox is simulated by storing rows in `_pending_changes` and
 * `_unsent_changes`.
 */
import { isTableName } from '@shared/sdk/schema/tables';
import { beforeEach, describe, expect, it } from 'vitest';
import { setMetricDailyRawListener } from '../daily-metrics/raw-changes';
import type { MirrorRow } from '../sdk-storage';
import { eachTestStore } from '../testing/each-test-store';

const test = eachTestStore();

/**
 * Lists ids as `getRows` returns them, so a row marked as deleted is missing here although
 * `getRawRowById` still finds it.
 */
const ids = (table: string) => test.store.getRows(table).map(({ id }) => id);

/** The queue row in which the outbox keeps a table's unsent edits. */
const queue = (table: string, changes: readonly MirrorRow[], part = '') =>
  test.store.storeRows('_pending_changes', [
    { id: `${table}${part}`, table_name: table, changes: JSON.stringify(changes) },
  ]);

describe('storeRows', () => {
  it('updates in place, so that edited rows keep their order', () => {
    test.store.storeRows('tasks', [{ id: 'a' }, { id: 'b' }, { id: 'c' }]);
    // Deleting `a` and inserting it again could move it behind `c`; an update leaves it in first
    // place.
    test.store.storeRows('tasks', [{ id: 'a', title: 'new', updated_at: '2020-01-01T00:00:00Z' }]);
    expect(test.store.getRows('tasks')).toEqual([
      { id: 'a', title: 'new', updated_at: '2020-01-01T00:00:00Z' },
      { id: 'b' },
      { id: 'c' },
    ]);
  });

  it("doesn't rewrite an unchanged row", () => {
    const task = { id: 'a', title: 'old', updated_at: '2026-01-01T00:00:00Z' };
    test.store.storeRows('tasks', [task]);
    // Plants a marker behind the store's back. A rewrite of the row replaces it, so its survival
    // proves that nothing was written.
    test.db.exec("UPDATE tasks SET _indexed_at = 'untouched'");
    const touched = (row: MirrorRow) => {
      test.store.storeRows('tasks', [row]);
      return test.db.prepare('SELECT _indexed_at FROM tasks').pluck().get() !== 'untouched';
    };
    // The order matters: the unchanged row has to come first, because the second call overwrites
    // the marker.
    expect(touched(task)).toBe(false);
    expect(touched({ ...task, title: 'new' })).toBe(true);
  });

  it('keeps no column that nobody may read', () => {
    const profile = { id: 'a', first_name: 'Anna' };
    // Both ways of writing must drop the column. For server rows the returned row shows it, for
    // local ones the row read back from the table.
    const [written] = test.store.storeServerRows('profiles', [{ ...profile, password_hash: 'x' }]);
    expect(written).toEqual(profile);
    test.store.storeRows('profiles', [{ ...profile, password_hash: 'x' }]);
    expect(test.store.getRawRowById('profiles', 'a')).toEqual(profile);
  });

  it('skips rows without a key and stores the rest', () => {
    test.store.storeRows('tasks', [{ id: 'a' }, { title: 'lost' }, { id: 'b', deleted_at: 'x' }]);
    // `b` has a key and is accepted, but its `deleted_at` keeps it out of this list and out of the
    // row count below. The one warning is for the row without an id.
    expect(ids('tasks')).toEqual(['a']);
    expect(test.store.getMetadata('tasks').rowCount).toBe(1);
    expect(test.log.lines('warn')).toEqual([
      '[SdkStorage] Skipping tasks row without a usable primary key',
    ]);
  });

  // SQLite can't bind a table name as a parameter, so a name becomes part of the statement's text
  // and has to be checked before that.
  it.each(['bad-name', 'x; DROP TABLE tasks', 'a'.repeat(65), '1a', ''])(
    'refuses the table name "%s" and reads it as missing',
    (name) => {
      expect(() => test.store.storeRows(name, [{ id: 'a' }])).toThrow(
        `Invalid table name: ${name}`,
      );
      expect(test.store.getRows(name)).toEqual([]);
      expect(test.store.getRowsSince(name, '')).toEqual([]);
      expect(test.store.getRowById(name, 'a')).toBeNull();
      expect(test.store.getRawRowById(name, 'a')).toBeNull();
      // These two return nothing to compare; they would fail the test by throwing.
      test.store.deleteRows(name, ['a']);
      test.store.clearTable(name);
      expect(test.store.fingerprintStoredRows(name, [{ id: 'a' }])).toEqual(new Map());
    },
  );
});

describe('atomicWrite', () => {
  it('waits for the disk, except for what the server can send again', () => {
    // SQLite reports 1 for NORMAL and 2 for FULL. With a write-ahead log, NORMAL doesn't wait for
    // the disk at each commit.
    const level = () => test.db.pragma('synchronous', { simple: true });
    const whole = level();
    expect(test.store.atomicWrite(level, { isRepeatable: true })).toBe(1);
    // A failing write must restore the level too, or later edits would be committed without
    // waiting for the disk.
    expect(() =>
      test.store.atomicWrite(() => test.db.exec('no statement'), { isRepeatable: true }),
    ).toThrow();
    expect([whole, level()]).toEqual([2, 2]);
    // One edit makes its whole transaction durable.
    const withEdit = () => test.store.atomicWrite(level, { isRepeatable: true });
    // The inner write asks for level 1 but runs at 2, because the outer one isn't repeatable.
    // SQLite doesn't let the level change inside a transaction, so the outermost write decides.
    expect(test.store.atomicWrite(withEdit)).toBe(2);
  });

  it('leaves nothing of a write that fails, nested ones included', () => {
    test.store.storeRows('tasks', [{ id: 'a', title: 'old' }]);
    const write = () =>
      test.store.atomicWrite(() => {
        // This nested write succeeds, yet the failure of the outer one has to undo it. If it
        // committed by itself, the title would stay `new`.
        test.store.atomicWrite(() => test.store.storeRows('tasks', [{ id: 'a', title: 'new' }]));
        test.store.storeRows('new_table', [{ id: 'b' }]);
        test.store.deleteRows('tasks', ['a'], false);
        throw new Error('no');
      });
    expect(write).toThrow('no');
    expect(test.store.getRows('tasks')).toEqual([{ id: 'a', title: 'old' }]);
    // SQLite rolls back the creation of a table like any other change, and what the store reports
    // about its tables has to agree with that.
    expect(test.store.hasTable('new_table')).toBe(false);
    expect(test.store.getMetadata('new_table').lastSyncAt).toBeNull();
  });

  it('commits what it holds when a nested write was caught', () => {
    test.store.atomicWrite(() => {
      test.store.storeRows('tasks', [{ id: 'a' }]);
      // The error is caught inside the outer write, so it takes back `b` alone, and `a` is still
      // committed.
      expect(() =>
        test.store.atomicWrite(() => {
          test.store.storeRows('tasks', [{ id: 'b' }]);
          throw new Error('no');
        }),
      ).toThrow();
    });
    expect(ids('tasks')).toEqual(['a']);
  });
});

it('reports changed readings once, when all of it is committed', () => {
  const heard: unknown[] = [];
  const release = setMetricDailyRawListener((changes) =>
    heard.push(changes.map(({ measuredAt }) => measuredAt)),
  );
  const steps = (id: string) => ({
    id,
    user_id: 'anna',
    metric_key: 'steps',
    source_type: 'device',
    measured_at: `${id} o'clock`,
  });
  test.store.atomicWrite(() => {
    test.store.storeRows('metric_entries', [steps('1')]);
    test.store.atomicWrite(() => test.store.storeRows('metric_entries', [steps('2')]));
    // Nothing is heard yet although the nested write has ended: its changes wait for the outer
    // commit and then arrive together with those of the first write.
    expect(heard).toEqual([]);
  });
  // The deletion is rolled back, so it must not be reported, neither now nor along with a later
  // commit.
  expect(() =>
    test.store.atomicWrite(() => {
      test.store.deleteRows('metric_entries', ['1']);
      throw new Error('no');
    }),
  ).toThrow();
  // This row equals the stored one, so it counts as no change. The deletion after it is real and
  // makes the second and last report, `["2 o'clock"]`.
  test.store.storeRows('metric_entries', [steps('1')]);
  test.store.deleteRows('metric_entries', ['2'], false);
  release();
  expect(heard).toEqual([["1 o'clock", "2 o'clock"], ["2 o'clock"]]);
});

describe('storeServerRows', () => {
  const edited = '2026-01-01T10:00:00.000Z';
  const later = '2026-01-01T10:00:01.000Z';

  beforeEach(() => test.store.storeRows('tasks', [{ id: 'a', title: 'mine' }]));

  // The server row wins only when its time is strictly later than that of the edit: 10:00:01
  // replaces the title, while 10:00:00, 09:00:00 and a missing time leave it alone.
  it.each([
    ['the time of the edit', edited, 'mine'],
    ['an earlier time', '2026-01-01T09:00:00.000Z', 'mine'],
    ['no time', undefined, 'mine'],
    ['a later time', later, 'theirs'],
  ])('compares the unsent edit with a server row of %s', (_, updated_at, title) => {
    // The stored row has no `updated_at`, so the time to compare with can come only from the
    // queued change.
    queue('tasks', [{ id: 'a', timestamp: edited }]);
    test.store.storeServerRows('tasks', [{ id: 'a', title: 'theirs', updated_at }]);
    expect(test.store.getRowById('tasks', 'a')?.title).toBe(title);
  });

  it('protects edits in every part of a long queue and parked ones, but no loser of a conflict', () => {
    // These server rows are a second older than the edits below, so an edit that counts is certain
    // to keep its row.
    const row = { title: 'theirs', updated_at: edited };
    test.store.storeRows('tasks', [
      { id: 'b', title: 'mine' },
      { id: 'c', title: 'mine' },
    ]);
    // The queue row's id is `tasks#2`, and there is no row with the plain id `tasks`. The edit is
    // found nevertheless, so a part counts without the first one.
    queue('tasks', [{ id: 'a', timestamp: later }], '#2');
    test.store.storeRows('_unsent_changes', [
      { id: '1', table: 'tasks', row_id: 'b', kind: 'rejected', change: { timestamp: later } },
      { id: '2', table: 'tasks', row_id: 'c', kind: 'conflict', change: { timestamp: later } },
      { id: '3', table: 'epics', row_id: 'a', kind: 'rejected', change: { timestamp: later } },
    ]);
    const written = test.store.storeServerRows('tasks', [
      { id: 'a', ...row },
      { id: 'b', ...row },
      { id: 'c', ...row },
      { id: 'd', ...row },
    ]);
    // `a` is protected by the queue and `b` by its rejected edit. `c` lost a conflict and `d` has
    // no edit, so the server rows replace or add these two.
    expect(written.map(({ id }) => id)).toEqual(['c', 'd']);
  });

  it('keeps a confirmed workout row from older copies until it changes again', () => {
    const table = 'workout_session_exercises';
    // The first three fractions used below agree up to the millisecond, so a `Date` would see .123
    // in all of them. Comparing the text fails too: `.123456Z` sorts after `.123456789Z`, because
    // `Z` comes after `7`.
    const at = (fraction: string) => ({ id: 'x', updated_at: `2026-01-01T12:00:00.${fraction}Z` });
    const stored = () => test.store.getRawRowById(table, 'x')?.updated_at;
    test.store.storeServerRows(table, [at('123456789')]);
    test.store.confirmWorkoutRows(table, ['x']);

    // .123456 is 789 nanoseconds older than the confirmed .123456789, so the stored row stays.
    test.store.storeServerRows(table, [at('123456')]);
    expect(stored()).toBe(at('123456789').updated_at);
    // A change to the row would end its protection, but this one is rolled back. The older copy is
    // therefore sent once more and must still be refused.
    expect(() =>
      test.store.atomicWrite(() => {
        test.store.storeRows(table, [at('5')]);
        throw new Error('rolled back');
      }),
    ).toThrow();
    test.store.storeServerRows(table, [at('123456')]);
    expect(stored()).toBe(at('123456789').updated_at);

    // .123457 is 211 nanoseconds later than .123456789, so it is stored and ends the protection.
    test.store.storeServerRows(table, [at('123457')]);
    expect(stored()).toBe(at('123457').updated_at);
    // .1 is older than what is stored, yet it is accepted now, since the row is no longer
    // confirmed and has no unsent edit.
    test.store.storeServerRows(table, [at('1')]);
    expect(stored()).toBe(at('1').updated_at);
  });
});

describe('deleting', () => {
  it('marks rows without touching the server time, and removes them only when told', () => {
    const updated_at = '2026-01-01T00:00:00Z';
    test.store.storeRows('tasks', [{ id: 'a', updated_at }, { id: 'b' }]);
    // An id that isn't in the table is passed over without an error and without creating a row.
    test.store.deleteRows('tasks', ['a', 'unknown']);
    expect(ids('tasks')).toEqual(['b']);
    expect(test.store.getRowById('tasks', 'a')).toBeNull();
    expect(test.store.getRawRowById('tasks', 'a')).toEqual({
      id: 'a',
      updated_at,
      deleted_at: expect.stringMatching(/^\d{4}-.*Z$/),
    });
    // With `false` the row itself is removed, even one that is already marked as deleted.
    test.store.deleteRows('tasks', ['a'], false);
    expect(test.store.getRawRowById('tasks', 'a')).toBeNull();
  });

  it('clears a table quietly when it is missing and loudly when it cannot', () => {
    test.store.clearTable('never_synced');
    expect(test.log.lines('error')).toEqual([]);
    test.store.storeRows('tasks', [{ id: 'a' }]);
    // The trigger makes any deletion from `tasks` fail. `clearTable` is expected to log that error
    // and not to throw it, so the call below stands without `expect`.
    test.db.exec(`CREATE TRIGGER keep BEFORE DELETE ON tasks
      BEGIN SELECT RAISE(ABORT, 'locked'); END`);
    test.store.clearTable('tasks');
    expect(test.log.lines('error')).toEqual(['[SdkStorage] Could not clear tasks:']);
  });
});

describe('clearAll', () => {
  // The tables outside the catalogue. `flat` turns the one-column rows into a plain list of names.
  const localTables = () =>
    test.store
      .rawSelect("SELECT name FROM sqlite_master WHERE type = 'table' ORDER BY name")
      .flat()
      .filter((name) => !isTableName(String(name)));

  // Puts something into each kind of storage that a wipe treats in its own way: a catalogue table,
  // the consent state, a sync cursor and the outbox, all in a mirror that belongs to `anna`.
  beforeEach(() => {
    test.store.bindOwner('anna');
    test.store.storeRows('tasks', [{ id: 'a' }]);
    test.store.storeRows('_legal_health_state', [{ id: 'anna' }]);
    test.store.setSyncCursor('tasks', 'x');
    queue('tasks', [{ id: 'a', timestamp: 'x' }]);
  });

  it('leaves the bookkeeping, the migrations and the consent state', () => {
    test.store.clearAll();
    // `_pending_changes` was filled above and is gone here. The two `sqlite_stat` tables are the
    // engine's own, where ANALYZE keeps its statistics.
    expect(localTables()).toEqual([
      '_account_page_items',
      '_client_summaries',
      '_client_totals',
      '_legal_health_state',
      '_local_migrations',
      '_sync_cursors',
      '_sync_metadata',
      'sqlite_stat1',
      'sqlite_stat4',
    ]);
    // The table of cursors remains but has to be empty, or the next sync would start from a
    // position whose rows are gone.
    expect(test.store.getAllSyncCursors()).toEqual(new Map());
    expect(test.store.getStats().tables).toEqual([]);
    expect(test.store.getMirrorOwner()).toBeNull();
    // The store must stay usable after a wipe, and the old row `a` must not come back with the
    // table.
    test.store.storeRows('tasks', [{ id: 'b' }]);
    expect(ids('tasks')).toEqual(['b']);
  });

  it('drops nothing when it cannot finish', () => {
    test.store.storeRows('_program_adoptions', [{ id: 'p' }]);
    // Its indexes can read this, JSON.parse can't.
    test.db.exec("UPDATE _program_adoptions SET data = '{id: 1}'");
    // `anna` owns the mirror, so the wipe has to read her unsent rows in order to keep them, and
    // the broken one makes it throw.
    expect(() => test.store.clearAll({ keepOutboxFor: 'anna' })).toThrow();
    expect(test.store.getMirrorOwner()).toBe('anna');
    expect(ids('tasks')).toEqual(['a']);
    // Rows that were set aside before the failure must be taken back as well, or they would exist
    // twice: in the mirror and among the kept ones.
    expect(test.store.countKeptOutboxRows()).toBe(0);
  });

  it("keeps unsent work only for the mirror's own account", () => {
    test.store.storeRows('_unsent_changes', [{ id: 'parked' }]);
    test.store.keepRowsFor('ben', 'chat', [{ id: 'earlier' }]);
    // The mirror belongs to `anna`, so naming `ben` here must not hand him her unsent rows. They
    // are kept under her name, and he finds just what was kept for him earlier.
    test.store.clearAll({ keepOutboxFor: 'ben' });
    const keptFor = (user: string) => test.store.takeKeptOutbox(user).rows.map(({ row }) => row.id);
    expect(keptFor('ben')).toEqual(['earlier']);
    expect(keptFor('anna')).toContain('parked');
  });
});
