/*
 * Runs the daily metric mirror against a real SQLite store and compares what reads of
 * `metric_entries` return as cached days replace raw readings. The helpers build readings and
 * snapshots for one client and pass the store's current revisions, so that a case differs only in
 * what it varies. `account` is shared mutable state: the store asks for it through a callback, and
 * a case switches users by assigning it.
 */
import { testId } from '@main/testing/test-id';
import { addDays, eachDay } from '@shared/days/civil-day';
import type { DailyMirrorScope } from '@shared/metrics/daily-mirror';
import { beforeEach, describe, expect, it } from 'vitest';
import { applyAdvancedQuery } from '../query/memory-query';
import { buildSqlPage } from '../query/page-query';
import type { MirrorRow } from '../sdk-storage';
import { eachTestStore } from '../testing/each-test-store';
import { MetricDailyCache } from './daily-cache';
import type { MetricDailySnapshot, MetricSourceDay } from './snapshot';

const [TRAINER, COLLEAGUE, STUDIO, CLIENT, OTHER] = [1, 2, 3, 4, 5].map(testId) as [
  string,
  string,
  string,
  string,
  string,
];
const scope: DailyMirrorScope = { actorId: TRAINER, companyId: STUDIO };

/**
 * `n` sets both the id and the value, so a list of values tells which readings are visible.
 */
const reading = (n: number, measured_at: string, own: MirrorRow = {}): MirrorRow => ({
  id: testId(100 + n),
  user_id: CLIENT,
  company_id: STUDIO,
  metric_key: 'steps',
  measured_at,
  value_number: n,
  source_type: 'device',
  ...own,
});

const day = (date: string, value: number): MetricSourceDay => ({
  day: date,
  value,
  lastValue: 7,
  count: 3,
  sourceType: 'device',
  sourceId: 'watch',
  sourceTypes: ['device'],
});

/**
 * `to` is the first day after the range. Berlin is two hours ahead of UTC in September, so this
 * range runs from 2026-08-31T22:00Z up to, but not including, 2026-09-02T22:00Z.
 */
const snapshot = (own: Partial<MetricDailySnapshot> = {}): MetricDailySnapshot => ({
  from: '2026-09-01',
  to: '2026-09-03',
  subject_timezone: 'Europe/Berlin',
  as_of: '2026-09-03T08:00:00Z',
  withheld: [],
  days: { steps: [day('2026-09-01', 9000), day('2026-09-02', 8000)] },
  ...own,
});

const held = eachTestStore();
let account: DailyMirrorScope | null = scope;

// The mirror serves an account only if its user is also the bound owner, so both are set to the
// same trainer.
beforeEach(() => {
  account = scope;
  held.store.setAccountSource(() => account);
  held.store.bindOwner(TRAINER);
});

const install = (given: MetricDailySnapshot, subject = CLIENT): number =>
  held.store.installMetricDailyMirror(
    scope,
    subject,
    given,
    held.store.getAnalyticsInputRevision(subject) ?? '',
    held.store.getAnalyticsScopeRevision(),
  );

/**
 * The revision can be passed in, which lets a case present one that was read before the inputs
 * changed.
 */
const rebuild = (
  snapshots: readonly MetricDailySnapshot[],
  revision = held.store.getAnalyticsInputRevision(CLIENT) ?? '',
): number =>
  held.store.installMetricDailyMirrorBatch(
    scope,
    CLIENT,
    snapshots,
    revision,
    held.store.getAnalyticsScopeRevision(),
  );

const deny = (asOf: string, ...withheld: string[]): boolean =>
  held.store.applyMetricDailyMirrorDenials(
    scope,
    CLIENT,
    snapshot({ as_of: asOf, withheld }),
    held.store.getAnalyticsScopeRevision(),
  );

const values = (): unknown[] => held.store.getRows('metric_entries').map((row) => row.value_number);

describe('queries of metric entries', () => {
  it('see certified days in place of the sensor readings that they summarise', () => {
    // Only 2 and 3 fall to the range: 2 lies exactly on its start, and 3 is 21:59:59 UTC, a second
    // before its end. 1 is a millisecond early and 4 lies on the excluded end. 5 to 8 differ in
    // source, metric, client or company, and 9 has a time without a zone.
    held.store.storeRows('metric_entries', [
      reading(1, '2026-08-31T21:59:59.999Z'),
      reading(2, '2026-08-31T22:00:00Z'),
      reading(3, '2026-09-02T23:59:59+02:00'),
      reading(4, '2026-09-02T22:00:00Z'),
      reading(5, '2026-09-01T10:00:00Z', { source_type: 'manual' }),
      reading(6, '2026-09-01T10:00:00Z', { metric_key: 'distance_cycling' }),
      reading(7, '2026-09-01T10:00:00Z', { user_id: OTHER }),
      reading(8, '2026-09-01T10:00:00Z', { company_id: testId(9) }),
      reading(9, '2026-09-01 10:00'),
    ]);
    expect(install(snapshot())).toBe(2);
    // The view negates the row numbers of cached days: 9000 gets -1 and 8000 gets -2, so in
    // ascending order 8000 comes first and the raw rows follow.
    expect(values()).toEqual([8000, 9000, 1, 4, 5, 6, 7, 8, 9]);

    // Whatever wrote this cache belongs to the viewer and the company it was fetched for.
    account = { ...scope, companyId: testId(9) };
    // Under the other company neither the range nor the cached days match the active context, so
    // all nine raw rows return.
    expect(values()).toEqual([1, 2, 3, 4, 5, 6, 7, 8, 9]);
  });

  it('give one page from the database and from memory, daily values included', () => {
    held.store.storeRows('metric_entries', [
      reading(1, '2026-08-20T10:00:00Z'),
      reading(2, '2026-09-01T10:00:00Z'),
    ]);
    install(snapshot());
    const query = {
      filters: [
        { field: 'user_id', type: 'text', op: 'eq', value: CLIENT },
        { field: 'metric_key', type: 'text', op: 'eq', value: 'steps' },
      ],
      orderBy: 'measured_at',
    } as const;
    // The page compiled to SQL must agree with the same query evaluated in memory over all rows,
    // including order and paging fields.
    const page = buildSqlPage('metric_entries', query);
    if (!page?.boundedKeySql) throw new Error('The page must compile');
    const answer = held.store.getPageSql('metric_entries', page);
    expect(answer.items.map((row) => row.value_number)).toEqual([8000, 9000, 1]);
    expect(answer).toEqual(applyAdvancedQuery(held.store.getRows('metric_entries'), query));
    const [newest] = answer.items;
    // A cached day carries a time of its own, noon in the client's zone, which is 10:00 UTC here.
    // That gives it a place when sorting by `measured_at`.
    expect(newest).toMatchObject({
      measured_at: '2026-09-02T10:00:00.000Z',
      __dailyMirrorDay: '2026-09-02',
      __dailyMirrorAggregation: 'sum',
    });
    // Cached days must also be found by id, as raw entries are.
    expect(held.store.getRowById('metric_entries', String(newest?.id))).toEqual(newest);
  });

  it('write nothing, which would invalidate every cache', () => {
    held.store.storeRows('metric_entries', [reading(1, '2026-09-01T10:00:00Z')]);
    install(snapshot());
    // The first read may still have to write, for instance to activate the scope, so the revision
    // is taken after it.
    values();
    const revision = held.store.getLocalReadRevision();
    values();
    expect(held.store.getLocalReadRevision()).toBe(revision);
  });

  it('leave out every reading of a key that the server withholds', () => {
    held.store.storeRows('metric_entries', [
      reading(1, '2026-09-01T10:00:00Z', { source_type: 'manual' }),
      reading(2, '2026-09-01T10:00:00Z', { metric_key: 'hrv_sdnn_ms' }),
    ]);
    install(snapshot());
    // The denial deletes the cached days and hides raw readings whatever their source, so the
    // manual one disappears too.
    expect(deny('2026-09-03T09:00:00Z', 'steps')).toBe(true);
    expect(values()).toEqual([2]);
  });
});

it('marks a client as used without emptying the query caches each time', () => {
  install(snapshot());
  const revision = held.store.getLocalReadRevision();
  // Reading the coverage touches the client, but the write is skipped because the installation
  // already left it as the most recently used.
  held.store.getMetricDailyMirrorCoverage(CLIENT);
  expect(held.store.getLocalReadRevision()).toBe(revision);
});

it('counts as a change only if queries return something else', () => {
  held.store.storeRows('metric_entries', [reading(1, '2026-09-04T10:00:00Z')]);
  const later = { as_of: '2026-09-03T09:00:00Z' };
  // Reports whether the client's input revision moved, which is the signal that derived results
  // must be computed again.
  const changes = (given: Partial<MetricDailySnapshot>): boolean => {
    const before = held.store.getAnalyticsInputRevision(CLIENT);
    install(snapshot({ ...later, ...given }));
    return held.store.getAnalyticsInputRevision(CLIENT) !== before;
  };
  expect(changes({})).toBe(true);
  const revision = held.store.getLocalReadRevision();
  // Newer evidence with identical days mustn't move either revision.
  expect(changes({ as_of: '2026-09-03T10:00:00Z' })).toBe(false);
  expect(held.store.getLocalReadRevision()).toBe(revision);
  // This evidence is dated 09:00 again and is still accepted, since the identical snapshot of
  // 10:00 wrote nothing. It lacks 2 September, so that value goes.
  expect(changes({ days: { steps: [day('2026-09-01', 9000)] } })).toBe(true);

  // A range without days, before the only raw reading and then around it.
  const empty = { days: { steps: [] } };
  // The reading is from 4 September. The first range ends before that day, the second hides the
  // reading, and the third covers it again without altering any result.
  expect(changes({ ...empty, from: '2026-09-03', to: '2026-09-04' })).toBe(false);
  expect(changes({ ...empty, from: '2026-09-04', to: '2026-09-05' })).toBe(true);
  expect(changes({ ...empty, from: '2026-09-03', to: '2026-09-05' })).toBe(false);
});

describe('evidence', () => {
  it('counts by its own time, not by its arrival', () => {
    held.store.storeRows('metric_entries', []);
    // This is 08:00 UTC, so the refusal of 07:59:59 UTC is older, although its text shows the
    // smaller hour for another reason: its zone.
    install(snapshot({ as_of: '2026-09-03T10:00:00+02:00' }));
    expect(deny('2026-09-03T07:59:59Z', 'steps')).toBe(false);
    expect(deny('2026-09-03T08:00:00.5Z', 'steps')).toBe(true);
    // Written differently, this is the same instant as the refusal before it. Refusals of equal
    // age count as known, so nothing changes.
    expect(deny('2026-09-03T10:00:00.500+02:00', 'steps')).toBe(false);
    // A late response from before the refusal doesn't bring the values back, a newer one does.
    expect(install(snapshot({ as_of: '2026-09-03T08:00:00Z' }))).toBe(0);
    expect(install(snapshot({ as_of: '2026-09-03T08:00:01Z' }))).toBe(2);
  });

  // The second element is a function because it has to run after the first installation and after
  // the revision was read; some cases change the account or the readings there.
  it.each<[string, () => readonly MetricDailySnapshot[]]>([
    ['Daily mirror rebuild has no snapshots', () => []],
    [
      'Daily mirror evidence superseded',
      () => [snapshot(), snapshot({ as_of: '2026-09-02T08:00:00Z' })],
    ],
    [
      'Daily mirror account changed',
      () => {
        account = { actorId: COLLEAGUE, companyId: STUDIO };
        return [snapshot()];
      },
    ],
    [
      'Daily mirror inputs changed',
      () => {
        // Storing a reading moves the input revision, so the one read earlier no longer matches.
        held.store.storeRows('metric_entries', [reading(1, '2026-09-01T10:00:00Z')]);
        return [snapshot()];
      },
    ],
  ])('refuses a rebuild: %s', (message, prepare) => {
    install(snapshot());
    const revision = held.store.getAnalyticsInputRevision(CLIENT) ?? '';
    const snapshots = prepare();
    expect(() => rebuild(snapshots, revision)).toThrow(message);
    // Coverage is looked up for the signed-in account, so the original one has to be back before
    // checking that the old range survived.
    account = scope;
    expect(held.store.hasMetricDailyMirrorCoverage(CLIENT, '2026-09-01', '2026-09-03')).toBe(true);
  });

  it('replaces the whole client when the days were computed in another time zone', () => {
    install(snapshot());
    // Evidence of the same time may replace held coverage, as only strictly newer coverage blocks
    // it. Midnight in Tokyo is 15:00 UTC of the day before, and the Berlin range must be gone
    // entirely.
    rebuild([
      snapshot({ subject_timezone: 'Asia/Tokyo', from: '2026-09-02', days: { steps: [] } }),
    ]);
    expect(held.store.getMetricDailyMirrorCoverage(CLIENT)).toEqual([
      {
        from_day: '2026-09-02',
        to_day: '2026-09-03',
        utc_start: '2026-09-01T15:00:00.000000000Z',
        utc_end: '2026-09-02T15:00:00.000000000Z',
        timezone: 'Asia/Tokyo',
      },
    ]);
  });
});

it('replaces a client who withholds a metric, and goes on withholding it', () => {
  held.store.storeRows('metric_entries', [
    reading(1, '2026-09-01T10:00:00Z', { source_type: 'manual', metric_key: 'hrv_sdnn_ms' }),
  ]);
  install(snapshot());
  const moved = snapshot({
    subject_timezone: 'Asia/Tokyo',
    as_of: '2026-09-04T08:00:00Z',
    withheld: ['hrv_sdnn_ms'],
  });
  // The refusals of a response are taken before it is known that it replaces the client.
  deny(moved.as_of, ...moved.withheld);
  // The refusal has the same time as the replacement and would block it, but keys that the new
  // evidence withholds as well are exempt.
  expect(rebuild([moved])).toBe(2);
  expect(values()).toEqual([8000, 9000]);
  // Without that key in `withheld`, the stored refusal of equal age contradicts the evidence.
  expect(() => rebuild([{ ...moved, withheld: [] }])).toThrow('Daily mirror evidence superseded');
});

describe('what a device keeps', () => {
  it('is as many ranges as the days take, however often a client is opened', () => {
    const days = eachDay('2026-09-01', '2026-09-12');
    held.store.storeRows(
      'metric_entries',
      days.map((date, index) => reading(index, `${date}T10:00:00Z`)),
    );
    // Each range spans three days and starts a day after the last, so they overlap heavily.
    // Leaving out the last two start days keeps the final range within the readings.
    for (const from of days.slice(0, -2)) {
      install(snapshot({ from, to: addDays(from, 3), days: { steps: [] } }));
    }
    expect(held.store.getMetricDailyMirrorCoverage(CLIENT)).toHaveLength(4);
    // Ranges without days hide the sensor readings and put nothing in their place.
    expect(values()).toEqual([]);
  });

  it('evicts the least recently used client, never the requested one', () => {
    install(snapshot(), OTHER);
    install(snapshot());
    const cache = new MetricDailyCache(held.db);
    const subjects = () =>
      held.db.prepare('SELECT DISTINCT subject FROM _metric_daily_rows').pluck().all();
    // Two clients with two rows each make four, which a limit of four still allows. At three the
    // other client goes, although it was installed later, because the call first marks the
    // requested one as used.
    expect(cache.enforceBudget(scope, OTHER, { rows: 4, bytes: 1e6 })).toBe(0);
    expect(cache.enforceBudget(scope, OTHER, { rows: 3, bytes: 1e6 })).toBe(1);
    expect(subjects()).toEqual([OTHER]);
    // Only the requested client is left, so nothing can be evicted to get below 100 bytes.
    expect(() => cache.enforceBudget(scope, OTHER, { rows: 4, bytes: 100 })).toThrow(
      'Requested metric view exceeds device cache budget',
    );
  });

  it('loses what consent no longer covers, for the current account or for everybody', () => {
    held.store.storeRows('metric_entries', [reading(1, '2026-09-01T10:00:00Z')]);
    install(snapshot());
    // An empty list of keys means no key, whereas leaving the list out means all of them.
    held.store.purgeMetricDailyMirror(CLIENT, []);
    held.store.purgeMetricDailyMirror(CLIENT, ['hrv_sdnn_ms']);
    held.store.purgeMetricDailyMirrorImport(CLIENT, 'apple_health');
    expect(values()).toEqual([8000, 9000]);
    held.store.purgeMetricDailyMirrorImport(CLIENT, 'device');
    // Purging an import deletes days but not the range, so the raw reading stays hidden and
    // nothing is returned.
    expect(values()).toEqual([]);

    account = null;
    // With nobody signed in, a purge for one client has no scope to act on and leaves the range
    // alone; the purge without a client below reaches every scope.
    held.store.purgeMetricDailyMirror(CLIENT);
    account = scope;
    expect(held.store.getMetricDailyMirrorCoverage(CLIENT)).toHaveLength(1);
    account = null;
    held.store.purgeMetricDailyMirror();
    account = scope;
    expect(held.store.getMetricDailyMirrorCoverage(CLIENT)).toEqual([]);
  });

  it("loses the values of several clients in one step, and nobody else's", () => {
    const [third, coverageOf] = ['third', held.store.getMetricDailyMirrorCoverage];
    for (const client of [CLIENT, OTHER, third]) install(snapshot(), client);
    held.store.purgeMetricDailyMirror([CLIENT, OTHER], ['steps']);
    expect([CLIENT, OTHER, third].map((client) => coverageOf(client).length)).toEqual([0, 0, 1]);
  });

  it('loses days and the range that certifies them together or not at all', () => {
    held.store.storeRows('metric_entries', [reading(1, '2026-09-01T10:00:00Z')]);
    install(snapshot());
    // Rows are deleted before coverage, so the failure comes when the days are already gone, and
    // only a rollback brings them back.
    held.db.exec(`CREATE TRIGGER broken BEFORE DELETE ON _metric_daily_coverage
      BEGIN SELECT RAISE(ABORT, 'disk full'); END`);
    expect(() => held.store.purgeMetricDailyMirror(CLIENT)).toThrow('disk full');
    expect(values()).toEqual([8000, 9000]);
  });

  it('starts over after the mirror was wiped', () => {
    // The second round shows that tables and view are created anew after the wipe, and that no day
    // or range of the first session remains.
    for (let session = 1; session <= 2; session += 1) {
      held.store.bindOwner(TRAINER);
      held.store.storeRows('metric_entries', [reading(session, '2026-09-01T10:00:00Z')]);
      expect(values()).toEqual([session]);
      install(snapshot());
      expect(values()).toEqual([8000, 9000]);
      held.store.clearAll();
      // A view without its tables would make every later ALTER TABLE fail.
      expect(held.store.rawSelect("SELECT name FROM sqlite_master WHERE type = 'view'")).toEqual(
        [],
      );
    }
  });
});
