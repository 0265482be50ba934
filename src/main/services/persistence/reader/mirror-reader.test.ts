/*
 * Runs a MirrorReader over a test store and checks that its different kinds of query agree on
 * which rows they show. Before each test the owner is bound and health protection installed, and
 * then the reader is made over that same store. Most tests store rows through a helper that
 * numbers them from 1, and name the expected rows by these numbers. Where the way to a result
 * matters too, they look at query plans, spied store calls, turns of the event loop or logged
 * warnings.
 */
import { testId } from '@main/testing/test-id';
import { DAILY_MIRROR_SOURCES } from '@shared/metrics/daily-mirror';
import type { TableName } from '@shared/sdk/schema/tables';
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { z } from 'zod';
import { HealthErasureState } from '../health/erasure-state';
import { installHealthProtection } from '../health/install';
import { withTablesRead } from '../mirror/tables-read';
import type { MirrorRow } from '../sdk-storage';
import { eachTestStore } from '../testing/each-test-store';
import { queryStepsOf } from '../testing/query-steps';
import { MirrorReader } from './mirror-reader';
import type { Where } from './query';

const [TRAINER, COMPANY, ANNA, BEN] = [testId(9001), testId(9002), testId(9003), testId(9004)];
/**
 * Turns ids back into the numbers they were made from, so testId(3) gives 3 and expectations stay
 * short.
 */
const numbersOf = (rows: readonly { id: string }[]) => rows.map(({ id }) => Number(id.slice(-12)));

const test = eachTestStore();
let reader: MirrorReader;

/** Stores rows with the ids 1, 2, 3 and so on. */
const given = (table: string, rows: readonly MirrorRow[]) =>
  test.store.storeRows(
    table,
    rows.map((row, index) => ({ id: testId(index + 1), ...row })),
  );

/**
 * Each entry joins a person's id and a category of health data with a slash, as in `${ANNA}/body`.
 * The state is stored under the id of the bound owner.
 */
const withdraw = (...sharingDenied: string[]) =>
  test.store.storeRows('_legal_health_state', [{ id: TRAINER, sharingDenied }]);

beforeEach(() => {
  test.store.bindOwner(TRAINER);
  const unheard = { changes: () => undefined, unsentChanged: () => undefined };
  installHealthProtection(test.store, new HealthErasureState(test.store, unheard));
  reader = new MirrorReader(test.store);
});

it('tells which tables were read, with every kind of query', async () => {
  const { tables } = await withTablesRead(() => {
    reader.rows('tasks');
    reader.get('habits', ANNA);
    reader.fields('epics', ['title']);
    reader.aggregate({
      from: { profiles: {}, surveys: {} },
      sql: 'SELECT count(*) FROM profiles JOIN surveys',
      row: z.unknown(),
    });
  });
  const asked = ['epics', 'habits', 'profiles', 'surveys', 'tasks'];
  // Other tables may be recorded as well, but these five must be among them.
  expect(tables).toEqual(expect.arrayContaining(asked));
});

it('finds what belongs to nothing by its owner, not among all that belong to nothing', async () => {
  const where = { user_id: { in: [ANNA, BEN] }, matched_session_id: null };
  const steps = await queryStepsOf(test, () => reader.rows('external_workouts', { where }));
  // Starting from the null session instead would visit the unmatched workouts of everybody.
  expect(steps.join()).toContain('je_user_id_started_at');
});

describe('a diary', () => {
  // The rows get the numbers 1 to 5. They mix decimals stored as text and as numbers, a day with
  // and without a time, and fields that are null or absent; row 5 is deleted and must stay out of
  // every selection below.
  beforeEach(() =>
    given('nutrition_entries', [
      { entry_date: '2026-01-04', calories: '90.5', meal_type: 'lunch', is_favorite: true },
      { entry_date: '2026-01-05T00:00:00Z', calories: 400, meal_type: 'dinner' },
      { entry_date: '2026-01-05', calories: '1000', meal_type: null, is_favorite: false },
      { entry_date: '2026-01-06' },
      { entry_date: '2026-01-05', calories: 7, deleted_at: '2026-01-07T00:00:00Z' },
    ]),
  );

  // Days match whatever time is stored after them, so row 2 equals 2026-01-05 and isn't later than
  // it. An undefined bound is ignored. Decimals compare as numbers: from 100 to below 1000 only
  // 400 fits, although the text "90.5" sorts after "100". Unlike in plain SQL, not and notIn keep
  // rows whose value is missing, such as 3 and 4 for notIn lunch.
  it.each<[Where<'nutrition_entries'>, number[]]>([
    [{ entry_date: '2026-01-05' }, [2, 3]],
    [{ entry_date: { gte: undefined, lte: '2026-01-05' } }, [1, 2, 3]],
    [{ entry_date: { gt: '2026-01-05' } }, [4]],
    [{ entry_date: { in: ['2026-01-05'] } }, [2, 3]],
    [{ calories: { gte: 100, lt: 1000 } }, [2]],
    [{ meal_type: null }, [3, 4]],
    [{ meal_type: { not: null } }, [1, 2]],
    [{ meal_type: { notIn: ['lunch'] } }, [2, 3, 4]],
    [{ meal_type: { in: [] } }, []],
    [{ is_favorite: false }, [3]],
    [{ is_favorite: { not: true } }, [2, 3, 4]],
    [{ anyOf: [{ meal_type: 'lunch' }, { calories: 1000 }], is_favorite: true }, [1]],
  ])('selects %j the same way for rows, fields, count and scan', async (where, expected) => {
    expect(numbersOf(reader.rows('nutrition_entries', { where }))).toEqual(expected);
    // The statement behind fields has no ORDER BY, so its ids are sorted before the comparison.
    // Sorting numbers as text does no harm while they have one digit.
    expect(numbersOf(reader.fields('nutrition_entries', ['calories'], { where })).sort()).toEqual(
      expected,
    );
    expect(reader.count('nutrition_entries', { where })).toBe(expected.length);
    expect(numbersOf(await reader.collect('nutrition_entries', { where }))).toEqual(expected);
  });

  // By number the order is 90.5, 400, 1000; as text it would be 1000, 400, 90.5. Row 4 has no
  // calories and comes last in both directions.
  it('orders decimal text by its number, missing values last', () => {
    const ordered = (calories: 'asc' | 'desc') =>
      numbersOf(reader.rows('nutrition_entries', { orderBy: { calories } }));
    expect([ordered('asc'), ordered('desc')]).toEqual([
      [1, 2, 3, 4],
      [3, 2, 1, 4],
    ]);
  });

  // Unlike the columns of an aggregate, a decimal stays the text that was stored and a boolean
  // stays a boolean. The row has no notes, which shows as null.
  it('returns single fields as they are stored', () => {
    const where = { id: testId(3) };
    expect(
      reader.fields('nutrition_entries', ['calories', 'is_favorite', 'notes'], { where }),
    ).toEqual([{ id: testId(3), calories: '1000', is_favorite: false, notes: null }]);
  });

  it('returns deleted rows only when asked', () => {
    expect(reader.byIds('nutrition_entries', [testId(5)]).size).toBe(0);
    expect(reader.byIds('nutrition_entries', [testId(5)], { includeDeleted: true }).size).toBe(1);
  });

  it('aggregates the selected live rows and checks the result', () => {
    // The statement's own WITH is joined to the generated list of CTEs, and its values are bound
    // after those of the selection. The time of row 2 is cut off by substr, so rows 2 and 3 form
    // one day: 400 + 1000 = 1400.
    const days = {
      from: { nutrition_entries: { entry_date: { gte: '2026-01-05' } } },
      sql: `WITH days AS (SELECT substr(entry_date, 1, 10) AS day, calories FROM nutrition_entries)
        SELECT day, sum(calories) AS calories FROM days GROUP BY day ORDER BY day LIMIT ?`,
      row: z.object({ day: z.string(), calories: z.number() }),
    };
    expect(reader.aggregate({ ...days, values: [1] })).toEqual([
      { day: '2026-01-05', calories: 1400 },
    ]);
    // The second day is 2026-01-06, whose only row has no calories. Its sum is NULL, which the row
    // schema refuses.
    expect(() => reader.aggregate({ ...days, values: [2] })).toThrow('calories');
  });
});

it('refuses queries that would mislead, leak or write', () => {
  const aggregate = (sql: string) => () =>
    reader.aggregate({ from: { workout_sessions: {} }, sql, row: z.unknown() });
  // An equality with undefined is an error, not an absent condition, which would select the tasks
  // of every client.
  expect(() => reader.rows('tasks', { where: { client_id: undefined } })).toThrow('undefined');
  // @ts-expect-error The catalogue has no such column.
  expect(() => reader.rows('tasks', { where: { staus: 'open' } })).toThrow('Unknown column');
  expect(() => reader.rows('profiles', { orderBy: { weight_kg: 'asc' } })).toThrow('consent');
  expect(() => reader.fields('profiles', ['weight_kg'])).toThrow('consent');
  // The generated CTE leaves out columns that consent can blank, so SQLite itself doesn't know
  // this one.
  expect(aggregate('SELECT sum(calories_burned) FROM workout_sessions')).toThrow('no such column');
  expect(aggregate('SELECT count(*) FROM metric_entries')).toThrow("doesn't list");
  // RETURNING makes the update hand back rows like a query, and no table follows FROM or JOIN
  // here, so the refusal has to come from the check for read-only statements.
  expect(aggregate('UPDATE tasks SET data = 1 RETURNING id')).toThrow('read-only');
});

describe('measurements', () => {
  // Each value is 1, so a total is also the number of readings that were counted.
  const entry = (user_id: string, metric_key: string) => ({
    user_id,
    metric_key,
    company_id: COMPANY,
    source_type: 'device',
    measured_at: '2026-09-01T08:00:00Z',
    value_number: 1,
  });
  const totals = () =>
    reader.aggregate({
      from: { metric_entries: { user_id: { in: [ANNA, BEN] } } },
      sql: 'SELECT user_id, sum(value_number) AS total FROM metric_entries GROUP BY 1 ORDER BY 1',
      row: z.object({ user_id: z.string(), total: z.number() }),
    });

  it('leave out what one client withholds, and nothing else, in every kind of query', async () => {
    const withheld = Array.from({ length: 5 }, () => entry(ANNA, 'body_weight'));
    given('metric_entries', [...withheld, entry(ANNA, 'steps'), entry(BEN, 'body_weight')]);
    withdraw(`${ANNA}/body`);
    // The five withheld rows come first. A limit applied before admission would use itself up on
    // them and return nothing; it has to count admitted rows only.
    expect(numbersOf(reader.rows('metric_entries', { limit: 1 }))).toEqual([6]);
    expect(numbersOf(reader.rows('metric_entries', { limit: 3 }))).toEqual([6, 7]);
    expect(numbersOf(await reader.collect('metric_entries'))).toEqual([6, 7]);
    expect(numbersOf(reader.fields('metric_entries', ['value_number'])).sort()).toEqual([6, 7]);
    expect(reader.count('metric_entries')).toBe(2);
    // One reading is left for each: the steps of Anna and the weight of Ben.
    expect(totals().map(({ total }) => total)).toEqual([1, 1]);
  });

  /** The server's daily values: 9000 steps of Anna's, unless it withholds them. */
  function installSteps(as_of: string, withheld: readonly 'steps'[] = []) {
    const { store } = test;
    const scope = { actorId: TRAINER, companyId: COMPANY };
    store.setAccountSource(() => scope);
    // The value differs from lastValue and count, so a result of 9000 can't come from either of
    // those.
    const day = { day: '2026-09-01', value: 9000, lastValue: 7, count: 3, sourceId: 'watch' };
    const steps = [{ ...day, sourceType: 'device' as const, sourceTypes: ['device' as const] }];
    const [from, to] = ['2026-09-01', '2026-09-02'];
    // Both revisions are read at the moment of installation, after the test has stored its
    // readings.
    store.installMetricDailyMirror(
      scope,
      ANNA,
      {
        ...{ from, to, as_of, withheld: [...withheld], subject_timezone: 'Europe/Berlin' },
        days: withheld.length > 0 ? {} : { steps },
      },
      store.getAnalyticsInputRevision(ANNA) ?? '',
      store.getAnalyticsScopeRevision(),
    );
  }

  it("show the server's daily values in place of the readings", async () => {
    given('metric_entries', [entry(ANNA, 'steps')]);
    installSteps('2026-09-03T08:00:00Z');
    const ofAnna = { where: { user_id: ANNA } };
    // The reading itself is worth 1, so 9000 rather than 9001 shows that it was replaced, not
    // added to.
    expect(totals()).toEqual([{ user_id: ANNA, total: 9000 }]);
    expect(reader.rows('metric_entries', ofAnna)).toMatchObject([{ value_number: 9000 }]);
    expect(await reader.collect('metric_entries', ofAnna)).toMatchObject([{ value_number: 9000 }]);
    expect(reader.fields('metric_entries', ['value_number'], ofAnna)).toMatchObject([
      { value_number: 9000 },
    ]);
    // Steps fall under activity. The withdrawal hides the daily value, and the reading behind it
    // must not reappear in its place.
    withdraw(`${ANNA}/activity`);
    expect(totals()).toEqual([]);
  });

  it('show what people typed as it is beside daily values, unless the server withholds it', () => {
    const typed = (key: string) => ({ ...entry(ANNA, key), source_type: 'manual' });
    given('metric_entries', [typed('steps'), typed('body_weight'), entry(ANNA, 'steps')]);
    // Leaves out the sources that daily values stand for, hence the device reading, and keeps the
    // two typed rows.
    const where = { user_id: ANNA, source_type: { notIn: DAILY_MIRROR_SOURCES } };
    const keys = () =>
      reader.fields('metric_entries', ['metric_key'], { where }).map((row) => row.metric_key);
    installSteps('2026-09-03T08:00:00Z');
    expect(keys().sort()).toEqual(['body_weight', 'steps']);
    // A later answer from the server withholds steps, which now hides the typed steps too, while
    // body weight isn't affected.
    installSteps('2026-09-04T08:00:00Z', ['steps']);
    expect(keys()).toEqual(['body_weight']);
  });
});

describe('a large table', () => {
  // The 2500 tasks are dealt out in turn, so each client has 250: the first one has rows 1, 11, 21
  // and so on.
  const clients = Array.from({ length: 10 }, (_, n) => testId(8000 + n));
  const warnings = () => test.log.lines('warn').filter((line) => line.includes('scans all of'));

  beforeEach(() =>
    given(
      'tasks',
      Array.from({ length: 2500 }, (_, n) => ({ client_id: clients[n % 10], status: 'open' })),
    ),
  );

  // The second case names each client twice, which must not return any row twice.
  it.each<Where<'tasks'>>([{}, { client_id: { in: [...clients, ...clients] } }])(
    'is scanned to its end, each row once, while other work runs (%#)',
    async (where) => {
      const seen: number[] = [];
      let isWaiting = false;
      for await (const page of reader.scan('tasks', { where })) {
        expect(isWaiting).toBe(false);
        // Proves that there is more than one page; with a single one the check of isWaiting would
        // prove nothing.
        expect(page.length).toBeLessThan(2500);
        seen.push(...numbersOf(page));
        // Only a later turn of the event loop resets the flag. If the next page came without
        // letting other work run, the check at the top of the loop would fail.
        isWaiting = true;
        setImmediate(() => {
          isWaiting = false;
        });
      }
      expect([seen.length, new Set(seen).size]).toEqual([2500, 2500]);
    },
  );

  it.each<Where<'tasks'>>([{}, { client_id: { in: clients.slice(1) } }])(
    'is read in parts of limited size, each match once and in order (%#)',
    async (where) => {
      const sizes: number[] = [];
      const read = () => {
        // The callback reads one part at a time, and its part has to be passed on to the query, or
        // each step would read everything.
        const steps = reader.inParts('tasks', (part) => {
          const rows = reader.columns('tasks', ['id'], { where, part });
          sizes.push(rows.length);
          return rows;
        });
        // Drives the generator to its end without pausing. Its return value is the joined list of
        // all parts.
        for (;;) {
          const { done, value } = steps.next();
          if (done) return value;
        }
      };
      // Row 7 belongs to the seventh client, so both cases have to cope with a deletion among
      // their rows.
      test.store.deleteRows('tasks', [testId(7)], false);
      expect(read()).toEqual(reader.columns('tasks', ['id'], { where }));
      expect(Math.max(...sizes)).toBeLessThanOrEqual(1000);
    },
  );

  it.each<[TableName, object]>([
    ['tasks', { client_id: ANNA }],
    ['workout_session_exercises', { workout_session_id: ANNA }],
    ['workout_session_sets', { workout_session_exercise_id: ANNA }],
  ])(
    'finds the rows of one parent in an index alone, whatever was deleted (%s)',
    async (...given) => {
      const [table, where] = given;
      // Captures the statement with which collect finds its rows, so that its plan can be asked
      // for with the same bound values.
      const find = vi.spyOn(test.store, 'rawSelect');
      await reader.collect(table, { where });
      const [[sql, values = []] = ['']] = find.mock.calls;
      find.mockRestore();
      const plan = test.store.selectRecords(`EXPLAIN QUERY PLAN ${sql}`, values);
      // Each row would have to be decrypted, and each instant of a deletion be looked up.
      expect(JSON.stringify(plan)).toMatch(/USING COVERING INDEX \w+ \(<expr>=\?\)/);
    },
  );

  it("reads no other client's rows for alternatives", async () => {
    const read = vi.spyOn(test.store, 'getRowsSql');
    // Row 1 belongs to this client as well, so both alternatives match it. The result is 250 rows,
    // not 251.
    const anyOf = [{ client_id: { in: clients.slice(0, 1) } }, { id: { in: [testId(1)] } }];
    expect(await reader.collect('tasks', { where: { anyOf } })).toHaveLength(250);
    expect(read).toHaveBeenCalledTimes(2);
    read.mockRestore();
  });

  it.each([
    ['identity', () => test.store.clearAll()],
    ['protection', () => withdraw(`${ANNA}/body`)],
  ])('ends a scan as superseded by a change of %s', async (reason, change) => {
    const pages = reader.scan('tasks');
    // The first page is read before the change. The scan must then fail instead of continuing with
    // rows from a different state, and the error names the kind of change.
    await pages.next();
    change();
    await expect(pages.next()).rejects.toMatchObject({ reason });
  });

  it('is scanned by several at once without adding up their pages in one turn of the loop', async () => {
    let turn = 0;
    // Schedules itself again each time, so turn counts the turns of the event loop while the scans
    // run.
    let next = setImmediate(function again() {
      turn += 1;
      next = setImmediate(again);
    });
    const turns: number[] = [];
    // Taken before the spy is installed, because the mock would otherwise call itself.
    const read = test.store.getRowsSql.bind(test.store);
    vi.spyOn(test.store, 'getRowsSql').mockImplementation((...args) => {
      turns.push(turn);
      return read(...args);
    });
    const scans = [1, 2, 3].map(async () => {
      for await (const _ of reader.scan('tasks'));
    });
    await Promise.all(scans);
    // The counter would go on rescheduling itself if it weren't stopped.
    clearImmediate(next);
    // The three scans start together before the first turn is counted, so reads at turn 0 are left
    // out.
    const later = turns.filter((at) => at > 0);
    expect(later.length).toBeGreaterThan(6);
    // No two reads share a turn, whichever scans they belong to.
    expect(new Set(later).size).toBe(later.length);
  });

  it('is reported once for a query without an index, and not for one with', () => {
    reader.rows('tasks', { where: { status: 'todo' }, orderBy: { due_date: 'asc' }, limit: 5 });
    // The tasks have no condition of their own, but the join looks them up by client. The plus
    // before profiles.id lets SQLite use the index on the tasks for that.
    reader.aggregate({
      from: { profiles: { id: ANNA }, tasks: {} },
      sql: 'SELECT count(*) FROM profiles JOIN tasks ON tasks.client_id = +profiles.id',
      row: z.unknown(),
    });
    // No epics are stored, so scanning them costs nothing worth a warning.
    reader.rows('epics', { where: { title: 'Too small to matter' } });
    expect(warnings()).toEqual([]);
    // The two queries differ only in a bound value and count as one, so there is a single warning.
    for (const title of ['a', 'b']) reader.rows('tasks', { where: { title } });
    expect(warnings()).toHaveLength(1);
    // A different statement that scans the same table is reported separately.
    reader.aggregate({
      from: { tasks: {} },
      sql: 'SELECT max(t.title) FROM tasks AS t',
      row: z.unknown(),
    });
    expect(warnings()).toHaveLength(2);
  });
});
