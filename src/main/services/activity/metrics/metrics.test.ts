import { testId } from '@main/testing/test-id';
import { addDays, DAY_MS } from '@shared/days/civil-day';
import { correctingInstant } from '@shared/metrics/typed-entry';
import { beforeEach, expect, it, vi } from 'vitest';
import { tileReading } from '@/features/cockpit/lib/tile-reading';
import { progressEntriesOf } from '../../analytics/client/progress-entries';
import { computeProgressAnalytics } from '../../analytics/client/progress-section';
import { buildStatusRail } from '../rails/status-rail';
import { COMPANY, eachClient } from '../testing/each-client';
import { loadMetricBands } from './metric-bands';
import { loadMetricDetail } from './metric-detail';
import { metricEntriesPage } from './metric-entries';
import type { MetricSources } from './metric-sources';
import { loadNightStages } from './night-stages';
import type { Viewer } from './viewer';

const { given, frame } = eachClient();
/**
 * This role depends on the client's consent. Tests that aren't about consent spread this viewer
 * and set the role to owner.
 */
const trainer: Viewer = {
  userId: testId(1),
  companyId: COMPANY,
  role: 'trainer',
  // Does nothing, as if the account stayed the same throughout. The test about another account
  // replaces it with one that throws.
  assertCurrent() {},
};
const granted_at = '2026-01-01T00:00:00Z';
/**
 * A function, so that the rejected promise exists only once somebody calls for it. One made up
 * front would be reported as unhandled in tests that never use it.
 */
const offline = () => Promise.reject(new Error('offline'));

const sources = (own: Partial<MetricSources> = {}): MetricSources => ({
  ensureDailyMirror: async () => {},
  // Without a cached zone the detail page cuts its days in the client's own zone. A differing one
  // would make it return before it asks the server.
  dailyMirrorTimeZone: () => undefined,
  // Saying no here keeps the shortcut for cached days closed, so a load of daily values alone goes
  // on to the server.
  hasDailyMirror: () => false,
  fetchDaily: offline,
  fetchRawEntries: offline,
  // Being a generator, it fails when the first page is pulled and not when it is called.
  async *fetchWindow() {
    yield await offline();
  },
  ...own,
});
/**
 * Replaces the daily values only. Single readings still fail as offline, which the detail page
 * turns into a truncated result.
 */
const serving = (series: object, withheld: string[] = []) =>
  sources({ fetchDaily: async () => ({ series: { ...series }, withheld, subject_timezone: '' }) });
const detail = (metricKey: string, from = sources(), viewer = trainer) =>
  loadMetricDetail(from, frame(), viewer, { metricKey });

beforeEach(() => {
  // Body is left out on purpose: weight starts as not shared, and tests that need it add the grant
  // themselves.
  given(
    'health_data_consent',
    ...['activity', 'sleep'].map((category) => ({ company_id: COMPANY, category, granted_at })),
  );
  // Two days for each key, all with the value 70, so any other number in a result comes from the
  // test itself or from its server.
  for (const metric_key of ['steps', 'body_weight', 'sleep_asleep_min', 'sleep_deep_min']) {
    given(
      'metric_entries',
      ...['2026-08-10', '2026-08-11'].map((day) => ({
        metric_key,
        measured_at: `${day}T15:00:00Z`,
        value_number: 70,
      })),
    );
  }
});

it("needs a grant to the viewer's own company, except for an owner", async () => {
  // The category is right but the company is not the trainer's, so this grant must change nothing.
  given('health_data_consent', { company_id: testId(2), category: 'body', granted_at });
  expect(await detail('body_weight')).toMatchObject({
    withheld: true,
    consentCategory: 'body',
    keys: [],
  });
  const fetchDaily = vi.fn(offline);
  expect(
    await detail('body_weight', sources({ fetchDaily }), { ...trainer, role: 'owner' }),
  ).toMatchObject({ withheld: false, coverageStart: '2026-08-10' });
  // The page makes do with the mirror here, even though its weights begin only on 2026-08-10.
  expect(fetchDaily).not.toHaveBeenCalled();
});

it('keeps what was logged by hand of a metric that the client does not share', async () => {
  const { today } = frame();
  // The trainer's row is 91.2 at 10:00 and the device's 90.2 at 11:00. The device's is the newer,
  // so it would show up as the latest entry if it slipped through.
  given(
    'metric_entries',
    ...(['trainer', 'device'] as const).map((source_type, index) => ({
      ...{ metric_key: 'body_weight', measured_at: `${today}T1${index}:00:00Z`, source_type },
      value_number: 91.2 - index,
    })),
  );
  const fetchDaily = vi.fn(offline);
  expect(await detail('body_weight', sources({ fetchDaily }))).toMatchObject({
    withheld: false,
    consent: 'notShared',
    keys: [{ daily: [{ day: today, value: 91.2 }], entries: [{ value: 91.2 }] }],
  });
  // A key restricted to certain sources is dropped from the server request, and with no key left
  // to ask for the page returns its local detail.
  expect(fetchDaily).not.toHaveBeenCalled();
});

it.each([
  ['hip_cm', 'hip_cm'],
  ['hip_cm', 'waist_circumference'],
  ['waist_circumference', 'hip_cm'],
])('shows the %s that was logged by hand on the page of the %s', async (metric_key, opened) => {
  const measured_at = `${frame().today}T10:00:00Z`;
  // No body consent is given, so the row can appear only because a trainer entered it. The page
  // may list further keys, hence the loose match on the array.
  given('metric_entries', { metric_key, measured_at, source_type: 'trainer', value_number: 98 });
  expect(await detail(opened)).toMatchObject({
    withheld: false,
    keys: expect.arrayContaining([
      expect.objectContaining({ metricKey: `health.${metric_key}`, daily: [expect.anything()] }),
    ]),
  });
});

it('reads every reading of an instant that many share, and the older ones', async () => {
  const of = (day: string) => ({
    metric_key: 'mood',
    measured_at: `${day}T15:00:00Z`,
    value_number: 5,
  });
  // With the pages of 1000 in local-readings, the second page brings back the same rows, so the
  // size doubles to 2000, and later to 4000. That page returns all 2101 rows, falls short of its
  // size and ends the loop. A cursor that skipped the shared instant would lose 1100 of them.
  given('metric_entries', ...Array(2100).fill(of('2026-08-10')), of('2026-08-01'));
  expect(await detail('mood', sources(), { ...trainer, role: 'owner' })).toMatchObject({
    keys: [{ daily: [{ sampleCount: 1 }, { sampleCount: 2100 }] }],
  });
});

it('counts back from the last day that is known, like the feed', async () => {
  given('metric_entries', {
    metric_key: 'mood',
    measured_at: '2026-05-01T15:00Z',
    value_number: 5,
  });
  const moodAsOf = async (lastKnownDay: string) => {
    const args = { metricKey: 'mood', days: 30 };
    // Only the last known day differs between the two loads. Thirty days back from 20 May take in
    // the reading of 1 May, while thirty back from today do not.
    const client = { ...frame(), lastKnownDay };
    const { keys } = await loadMetricDetail(sources(), client, { ...trainer, role: 'owner' }, args);
    return keys[0]?.daily.map(({ value }) => value);
  };
  expect([await moodAsOf('2026-05-20'), await moodAsOf(frame().today)]).toEqual([[5], []]);
});

it("lays the server's days over the mirror's, and keeps the mirror's offline", async () => {
  const steps = [
    { day: '2026-06-01', value: 1 },
    { day: '2026-08-11', value: 2 },
  ];
  // The server's 2 replaces the local 70 on 11 August, because the later point for a day wins the
  // merge, and a sample count of 0 marks it as the server's. 10 August stays local, which makes
  // the source mixed, and the server's 1 June moves the start of the coverage back.
  expect(await detail('steps', serving({ steps }))).toMatchObject({
    source: 'mixed',
    coverageStart: '2026-06-01',
    keys: [{ daily: [{ value: 1 }, { value: 70, sampleCount: 1 }, { value: 2, sampleCount: 0 }] }],
  });
  expect(await detail('steps')).toMatchObject({
    source: 'mirror',
    keys: [{ daily: { length: 2 } }],
  });
});

it('says that a tile shows a mean, also where the server has made it', async () => {
  const { today } = frame();
  given(
    'metric_entries',
    ...[5, 6, 10].map((value_number, hour) => ({
      ...{ metric_key: 'blood_glucose', source_type: 'manual', value_number },
      measured_at: `${today}T0${hour}:00:00Z`,
    })),
  );
  const args = { metricKey: 'blood_glucose', dailyOnly: true };
  // The mean of 5, 6 and 10. A server point has a sample count of 0, so the tile can't tell from
  // the count that several readings went into it.
  const blood_glucose = [{ day: today, value: 7 }];
  for (const from of [sources(), serving({ blood_glucose })]) {
    const read = await loadMetricDetail(from, frame(), { ...trainer, role: 'owner' }, args);
    expect(tileReading(read, 'blood_glucose')).toMatchObject({ value: 7, isMean: true });
  }
});

it("asks only for a metric's own days when nothing else is shown", async () => {
  const args = { metricKey: 'sleep_deep_min', dailyOnly: true };
  // The spy wraps the refusing server, so that the keys it was asked for can be read from the call
  // afterwards.
  const fetchDaily = vi.fn(serving({}, ['sleep_deep_min']).fetchDaily);
  const load = (from: MetricSources) => loadMetricDetail(from, frame(), trainer, args);
  expect((await load(sources())).keys).toMatchObject([
    { metricKey: 'health.sleep_deep_min', daily: { length: 2 }, entries: [] },
  ]);
  const refused = await load(sources({ fetchDaily }));
  expect(refused).toMatchObject({ withheld: true, consent: 'notShared', keys: [] });
  // The bare key alone is sent. Had its sibling sleep metrics been sent too, this list would be
  // longer.
  expect(fetchDaily.mock.calls[0]?.[1]).toEqual(['sleep_deep_min']);
});

it('knows the latest value, however old, for whoever asks for no more', async () => {
  const measured_at = '2025-03-01T15:00:00Z';
  given(
    'metric_entries',
    { metric_key: 'mood', measured_at, value_number: 5 },
    { metric_key: 'calorie_goal_hit', measured_at, value_boolean: true },
  );
  const latest = async (metricKey: string) => {
    const owner = { ...trainer, role: 'owner' };
    const read = await loadMetricDetail(sources(), frame(), owner, { metricKey, dailyOnly: true });
    return tileReading(read, metricKey);
  };
  expect(await latest('mood')).toMatchObject({ day: '2025-03-01', value: 5 });
  expect(await latest('calorie_goal_hit')).toMatchObject({ day: '2025-03-01', value: true });
});

it('shows the latest cached day without waiting for the server, unless the days are old', async () => {
  const cachedUntil = (last: string) => {
    const { today } = frame();
    // The loader asks about the day before today. A cache that ends today says yes and the
    // mirror's detail is returned at once; one that ends in January says no, and the server's 5 is
    // merged in.
    const hasDailyMirror = (_: string, day: string) => day <= last;
    const fetchDaily = async () => ({
      series: { steps: [{ day: today, value: 5 }] },
      withheld: [],
      subject_timezone: '',
    });
    const args = { metricKey: 'steps', dailyOnly: true };
    return loadMetricDetail(sources({ hasDailyMirror, fetchDaily }), frame(), trainer, args);
  };
  expect(await cachedUntil(frame().today)).toMatchObject({ source: 'mirror' });
  expect(await cachedUntil('2026-01-01')).toMatchObject({ source: 'mixed' });
});

it('drops the local values of what the server withholds', async () => {
  const { keys, truncated } = await detail('sleep_deep_min', serving({}, ['sleep_deep_min']));
  // Deep sleep was opened, but the page's primary key is time asleep. Refusing deep sleep
  // therefore empties that one series, while refusing time asleep below withholds the whole page.
  expect(keys.filter(({ entries }) => entries.length).map(({ metricKey }) => metricKey)).toEqual([
    'health.sleep_asleep_min',
  ]);
  // The days arrived but the single readings could not be fetched, and the page has to say so.
  expect(truncated).toBe(true);
  expect(await detail('sleep_deep_min', serving({}, ['sleep_asleep_min']))).toMatchObject({
    withheld: true,
    keys: [],
    source: 'server',
  });
  const bands = await loadMetricBands(serving({}, ['steps']), frame(), trainer, {
    metricKeys: ['steps'],
  });
  // The mirror does hold steps of 70, so a null value shows that a refusal isn't filled in from
  // local rows.
  expect(bands.keys).toMatchObject([{ withheld: true, consent: 'notShared', value: null }]);
});

it('does not fall back to the local detail for another account', async () => {
  // The offline error is caught first and replaced by the local detail. The account check runs
  // after that catch, so its own error gets out and the old account's data does not.
  const assertCurrent = () => {
    throw new Error('changed');
  };
  await expect(detail('steps', sources(), { ...trainer, assertCurrent })).rejects.toThrow(
    'changed',
  );
});

it('anchors a band on the latest day that is over', async () => {
  // The index serves as the value, so 11 August has 0. That also proves that a zero counts as a
  // value and isn't taken for a missing one.
  const steps = ['2026-08-11', '2026-08-12', '2026-08-13'].map((day, value) => ({ day, value }));
  const { keys } = await loadMetricBands(serving({ steps }), frame(), trainer, {
    metricKeys: ['steps_daily', 'steps'],
  });
  // Two spellings of one metric give a single band, which keeps the spelling that was asked for
  // first.
  expect(keys).toMatchObject([{ requestedKey: 'steps_daily', day: '2026-08-11', value: 0 }]);
});

it('pages entries under every spelling, and finds the one that no person made', () => {
  const entry = (day: number, metric_key: string, source_type: string) => ({
    ...{ metric_key, source_type, value_number: day },
    measured_at: `2026-07-0${day}T07:00:00Z`,
  });
  // Stored out of order, with the day of the month as the value, so the expected 3, 2, 1 can come
  // only from sorting by time.
  given(
    'metric_entries',
    entry(1, 'stress', 'device'),
    entry(3, 'stress_level', 'manual'),
    entry(2, 'health.stress_level', 'trainer'),
  );
  const { reader, userId } = frame();
  const page = (own: { offset?: number; limit: number; exceptSourceTypes?: string[] }) => {
    const { items, total } = metricEntriesPage(reader, {
      clientUserId: userId,
      metricKeys: ['stress'],
      ...own,
    });
    return [items.map(({ value_number }) => value_number), total];
  };
  expect(page({ limit: 2 })).toEqual([[3, 2], 3]);
  // The page ends at 4 and there are 3 matches, so the rows found already give the total and no
  // separate count is needed.
  expect(page({ limit: 2, offset: 2 })).toEqual([[1], 3]);
  expect(page({ limit: 1, exceptSourceTypes: ['manual', 'trainer'] })).toEqual([[1], 1]);
});

it('pages keys with cached days and others as one list, from the recent rows to the old', () => {
  const keys = ['mood', 'hrv_rmssd_ms'];
  given(
    'metric_entries',
    ...[0, 1, 2, 30, 200, 400].map((age, index) => ({
      metric_key: keys[index % 2],
      value_number: age,
      measured_at: new Date(Date.now() - age * DAY_MS).toISOString(),
    })),
  );
  const { reader, userId: clientUserId } = frame();
  // Each group reads up to the end of the page, not just its length, since one group alone might
  // fill every place before it. The offset is applied after the groups are merged.
  const pages = [0, 2, 4].map((offset) =>
    metricEntriesPage(reader, { clientUserId, metricKeys: keys, offset, limit: 2 }),
  );
  expect(pages.flatMap(({ items }) => items.map((row) => row.value_number))).toEqual([
    0, 1, 2, 30, 200, 400,
  ]);
  expect(pages.map(({ total }) => total)).toEqual([6, 6, 6]);
});

it("loads one night's stages between the client's noons, and none after a refusal", async () => {
  const stage = {
    id: testId(3),
    metric_key: 'sleep_deep_min',
    measured_at: '2026-06-01T05:00:00Z',
  };
  const night = (withheld: string[]) => {
    const fetchWindow = vi.fn<MetricSources['fetchWindow']>(async function* () {
      yield { data: [stage], withheld };
    });
    const loaded = loadNightStages(sources({ fetchWindow }), frame(), trainer, {
      night: '2026-06-01',
    });
    return { fetchWindow, loaded };
  };
  const { fetchWindow, loaded } = night([]);
  expect(await loaded).toMatchObject([{ metricKey: 'health.sleep_deep_min', day: '2026-06-01' }]);
  expect(fetchWindow.mock.calls).toMatchObject([
    [{ from: '2026-05-31T18:00:00.000Z', to: '2026-06-01T18:00:00.000Z' }],
  ]);
  // The refusal names another stage than the one delivered, and still the whole night comes back
  // empty.
  expect(await night(['sleep_rem_min']).loaded).toEqual([]);
});

it.each([
  ['first', [81, 80]],
  ['last', [80, 81]],
])('counts the value that was typed last for a day, stored %s', async (_, values) => {
  const measured_at = `${frame().today}T12:00:00Z`;
  given('health_data_consent', { company_id: COMPANY, category: 'body', granted_at });
  // 81 is created at second 31 and 80 at second 30. Both share the measured instant, so creation
  // time alone can put 81 first, whichever row was stored first.
  const created_at = (value: number) => `2026-08-12T12:00:${value - 50}Z`;
  given(
    'metric_entries',
    ...values.map((value) => ({
      ...{ metric_key: 'body_weight', source_type: 'trainer', measured_at },
      ...{ value_number: value, created_at: created_at(value) },
    })),
  );
  const { reader, userId } = frame();
  const query = { clientUserId: userId, metricKeys: ['body_weight'], limit: 1 };
  const { keys } = await detail('body_weight');
  const analysed = progressEntriesOf(reader.rows('metric_entries'));
  // Five separate readers must settle the tie alike, or the same day would show 80 in one place
  // and 81 in another.
  expect({
    list: metricEntriesPage(reader, query).items[0]?.value_number,
    page: keys[0]?.entries.slice(0, 2).map(({ value }) => value),
    day: keys[0]?.daily.at(-1)?.value,
    rail: buildStatusRail(frame()).latestMetrics[0]?.value_number,
    analytics: analysed.at(-1)?.value,
  }).toEqual({ list: 81, page: [81, 80], day: 81, rail: 81, analytics: 81 });
});

it('lists a correction before the reading that was stored without a fraction of its second', () => {
  const { reader, timeZone, userId } = frame();
  const measured_at = '2026-08-11T12:00:00Z';
  const entry = { metric_key: 'hip_cm', source_type: 'trainer' } as const;
  // As plain text, 12:00:00Z sorts after 12:00:00.001Z, because Z comes after the dot. Ordering by
  // text would therefore list the old 108 as the newest.
  const corrected = correctingInstant(measured_at, entry.metric_key, timeZone, [{ measured_at }]);
  given(
    'metric_entries',
    { ...entry, measured_at, value_number: 108 },
    { ...entry, measured_at: corrected, value_number: 80 },
  );
  const query = { clientUserId: userId, metricKeys: ['hip_cm'], limit: 1 };
  expect(metricEntriesPage(reader, query).items).toMatchObject([{ value_number: 80 }]);
});

it('fetches the cached days of a client only for a metric that has them', async () => {
  const ensureDailyMirror = vi.fn(async () => {});
  const bandOf = (key: string) =>
    loadMetricBands(sources({ ensureDailyMirror }), frame(), trainer, { metricKeys: [key] });
  await bandOf('mood');
  expect(ensureDailyMirror).not.toHaveBeenCalled();
  // The load itself fails, since steps also need the server's days. The refresh comes before that
  // request, so the spy has been called by then.
  await bandOf('steps').catch(() => {});
  expect(ensureDailyMirror).toHaveBeenCalledOnce();
});

it('keeps one history of a metric that a new application stores under another spelling', () => {
  given('health_data_consent', { company_id: COMPANY, category: 'body', granted_at });
  const { today, reader, timeZone } = frame();
  // Each pair is a value and its distance from today in days: 80 yesterday under one spelling, 81
  // today under the other.
  const weights = { body_weight: [80, -1], body_weight_kg: [81, 0] } as const;
  given(
    'metric_entries',
    ...Object.entries(weights).map(([metric_key, [value_number, days]]) => ({
      ...{ metric_key, value_number, source_type: 'manual' },
      measured_at: `${addDays(today, days)}T12:00:00Z`,
    })),
  );
  expect(buildStatusRail(frame()).latestMetrics).toMatchObject([
    { value_number: 81, rolling_avg_7d: 80.5 },
  ]);
  const typed = reader.rows('metric_entries', { where: { source_type: 'manual' } });
  // A date without a time is parsed as midnight UTC, which ties the analytics to the frame's day
  // and not to the real clock.
  const calendar = { now: Date.parse(today), today, timeZone };
  expect(computeProgressAnalytics(progressEntriesOf(typed), calendar).trends).toMatchObject([
    { startValue: 80, currentValue: 81 },
  ]);
});
