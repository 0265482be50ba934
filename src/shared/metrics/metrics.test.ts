/*
 * Checks the metric modules against each other and against worked examples. It goes from the
 * catalogue and its key spellings to the personal band, then to the civil day that a reading is
 * filed under, to the fold of a day's readings into one value and last to the consent for a single
 * metric. The blocks share no mutable state and need no order. Most cases are table rows whose
 * expected values fix a boundary, so changing a row changes a rule.
 */
import { describe, expect, it } from 'vitest';
import { startOfZonedDay, zonedParts } from '../days/zoned-clock';
import { HEALTH_CONSENT_CATEGORIES } from '../sdk/health-consent';
import { emptyMetricBand, metricBandAt, metricBandPlacement, metricDaysUntilBand } from './band';
import {
  dailyAggFor,
  HEALTH_CONSENT_MAP,
  METRIC_NAMES,
  metricDefinition,
  sensorKeys,
} from './catalogue';
import { type MetricConsentRequest, resolveMetricConsent } from './consent';
import { aggregateDailyHealth, type DailySample, isMeanOfDay } from './daily-fold';
import { DAILY_MIRROR_V2_KEYS } from './daily-mirror';
import { dayKeyFnFor, localDayKey } from './day-keys';
import { METRICS } from './definitions';
import { HEALTH_METRIC_DEFAULTS } from './device-defaults';
import { metricDisplayFor, resolveMetricDetailPage } from './display';
import { allKeysFor, canonicalMetricKey } from './keys';
import { METRIC_DISPLAY_PAGES } from './pages';

describe('the catalogue', () => {
  it('is complete: every health metric has a consent category, every page its metrics', () => {
    const health = METRICS.filter(({ key }) => key.startsWith('health.'));
    // Collects the offenders instead of asserting one by one, so a failure prints the definitions
    // that lack a valid category.
    expect(
      health.filter(({ consent }) => !consent || !HEALTH_CONSENT_CATEGORIES.includes(consent)),
    ).toEqual([]);
    // Records are looked up by key, so of two definitions with one key the later would silently
    // replace the earlier.
    expect(new Set(METRICS.map(({ key }) => key)).size).toBe(METRICS.length);
    for (const page of Object.values(METRIC_DISPLAY_PAGES)) {
      for (const key of [...page.keys, ...page.tileOrder, ...page.stageKeys]) {
        // A detail page takes its profile from the page, while the display profile comes from the
        // metric itself. The two agree only as long as each listed key carries its page's profile.
        // The key must also be canonical already, since the record returns the canonical one.
        expect(metricDisplayFor(key)).toMatchObject({ key, page: page.id, profile: page.profile });
      }
    }
  });

  it('agrees with the vocabulary of the devices and of the daily mirror', () => {
    for (const [key, { aggregation }] of Object.entries(HEALTH_METRIC_DEFAULTS)) {
      // The key sits on both sides so that a failure names it. For a key without a definition the
      // pair holds no aggregation, and the comparison fails.
      expect([key, metricDefinition(key) && dailyAggFor(key)]).toEqual([key, aggregation]);
    }
    // Order matters here: heart rate leads, and the mirror's ten keys follow in the mirror's own
    // sequence.
    expect(sensorKeys.slice(0, 11)).toEqual(['heart_rate', ...DAILY_MIRROR_V2_KEYS]);
    expect(DAILY_MIRROR_V2_KEYS.filter((key) => !HEALTH_CONSENT_MAP[key])).toEqual([]);
  });

  // A bare key shared by several domains goes to `health`, so `protein_g` never means the
  // nutrition metric, which has to be spelled out. Lookup is case-sensitive, and an unknown key
  // comes back unchanged, which leaves it without a name.
  it.each([
    ['steps', 'health.steps', 'Schritte'],
    ['health.steps_daily', 'health.steps', 'Schritte'],
    ['body_weight_kg', 'health.body_weight', 'Körpergewicht'],
    ['protein_g', 'health.protein_g', 'Protein'],
    ['nutrition.protein_g', 'nutrition.protein_g', 'Protein'],
    ['adherence', 'supplement.adherence', 'Einnahmetreue Supplemente'],
    ['workout-adherence', 'workout.adherence', 'Trainingstreue'],
    ['Health.Sleep_Deep_Min', 'Health.Sleep_Deep_Min', undefined],
    ['health.grip_strength_kg', 'health.grip_strength_kg', undefined],
  ])('reads the key %s as %s', (key, canonical, name) => {
    expect(canonicalMetricKey(key)).toBe(canonical);
    expect(METRIC_NAMES[canonical]?.nameDe).toBe(name);
    expect(allKeysFor(key)).toContain(key);
  });

  it('leads each key to its trend page', () => {
    // A bare key is asked for, yet the highlight is canonical. Comparing with `slice(1)` also
    // requires the primary key to stand first in the page's own list.
    expect(resolveMetricDetailPage('sleep_deep_min')).toMatchObject({
      pageId: 'sleep',
      profileId: 'P4',
      highlightKey: 'health.sleep_deep_min',
      keys: ['health.sleep_asleep_min', ...METRIC_DISPLAY_PAGES.sleep.keys.slice(1)],
    });
    // The page's primary key leads, not the key that was asked for.
    expect(resolveMetricDetailPage('bp_diastolic')?.keys[0]).toBe('health.blood_pressure_systolic');
    expect(resolveMetricDetailPage('metric_7f')).toMatchObject({
      pageId: null,
      keys: ['metric_7f'],
    });
    // Null covers both a key without a display record and one whose profile is `none`.
    expect(resolveMetricDetailPage('heart_rate')).toBeNull();
    expect(resolveMetricDetailPage('unheard_of')).toBeNull();
    const isHandLogged = ['steps', 'body_weight', 'metric_7f'].map(
      (key) => metricDisplayFor(key)?.handLogged,
    );
    expect(isHandLogged).toEqual([false, true, true]);
  });
});

describe('the personal band', () => {
  // Files the values on consecutive days from 1 September on. The padding keeps the days in the
  // form `2026-09-01`, and more than 30 values would run past the month.
  const days = (values: readonly number[]) =>
    new Map(values.map((value, index) => [`2026-09-${String(index + 1).padStart(2, '0')}`, value]));

  it('comes from the days before, never from the day itself', () => {
    // The 999 lands on the anchor day itself and must not count. The bounds match linear
    // interpolation at 20 and 80 percent of the ten sorted values: 1 + 0.2 × 9 = 2.8 and 1 + 0.8 ×
    // 9 = 8.2. The window has 28 days, so 18 are missing.
    const band = metricBandAt(days([1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 999]), '2026-09-11');
    expect(band).toEqual({
      lower: expect.closeTo(2.8),
      upper: expect.closeTo(8.2),
      centre: 5.5,
      valuesUsed: 10,
      missingCount: 18,
    });
    // A value on the upper bound is still inside, and a missing value has no placement.
    expect([8.2, 8.3, 2.7, null].map((value) => metricBandPlacement(value, band))).toEqual([
      'inside',
      'above',
      'below',
      null,
    ]);
  });

  it('counts the days that it still needs', () => {
    // Zeros are real values: nine of them count as nine days, one short of the ten that a band
    // needs.
    const nine = metricBandAt(days([0, 0, 0, 0, 0, 0, 0, 0, 0]), '2026-09-10');
    expect([nine.lower, metricDaysUntilBand(nine)]).toEqual([null, 1]);
    expect(metricDaysUntilBand(metricBandAt(new Map(), '2026-09-10'))).toBe(10);
    expect(metricDaysUntilBand(emptyMetricBand())).toBe(0);
    expect(metricBandAt(new Map(), localDayKey('not-a-time', null)).missingCount).toBe(28);
  });
});

describe('civil days', () => {
  // Steps follow the local calendar day: 15:20 UTC is 00:20 the next day in Tokyo. Sleep stages
  // from local noon on belong to the next day, so 12:30 in Tokyo moves on while 05:30 in Berlin
  // stays. `sleep_hours` isn't shifted, even at 20:00. Without a zone UTC applies, and a plain
  // date is kept as it is.
  it.each([
    ['steps', '2026-09-03T15:20:00Z', 'Asia/Tokyo', '2026-09-04'],
    ['steps', '2026-09-03T15:20:00Z', 'Europe/Berlin', '2026-09-03'],
    ['steps', '2026-09-03T23:30:00-02:00', null, '2026-09-04'],
    ['steps', '2026-09-03T15:20:00Z', 'Nowhere/Land', '2026-09-03'],
    ['steps', '2026-09-04', 'Asia/Tokyo', '2026-09-04'],
    ['sleep_deep_min', '2026-09-05T03:30:00Z', 'Asia/Tokyo', '2026-09-06'],
    ['sleep_deep_min', '2026-09-05T03:30:00Z', 'Europe/Berlin', '2026-09-05'],
    ['health.sleep_rem_min', '2026-08-31T21:00:00Z', 'Europe/Berlin', '2026-09-01'],
    ['sleep_deep_min', '2026-09-05T12:00:00Z', null, '2026-09-06'],
    ['sleep_hours', '2026-09-05T18:00:00Z', 'Europe/Berlin', '2026-09-05'],
    // Midnight is hour 0: read as 24, it would file the night under the next day.
    ['sleep_deep_min', '2026-09-04T22:00:00Z', 'Europe/Berlin', '2026-09-05'],
  ])('files %s at %s in %s under %s', (key, timestamp, zone, day) => {
    expect(dayKeyFnFor(key, zone)(timestamp)).toBe(day);
  });

  it('cut an invalid timestamp to its first ten characters', () => {
    expect(localDayKey('not-an-instant-at-all', 'Asia/Tokyo')).toBe('not-an-ins');
    expect(zonedParts(Number.NaN, 'Asia/Tokyo')).toBeNull();
  });

  // The offset must be the one in force at that midnight: Berlin starts 29 March at UTC+1 and 30
  // March at UTC+2, so the day between has 23 hours. A midnight that is skipped, comes twice or
  // lies in an unknown zone gives no start.
  it.each([
    ['2026-09-04', 'Europe/Berlin', '2026-09-03T22:00:00.000Z'],
    ['2026-09-04', 'Pacific/Auckland', '2026-09-03T12:00:00.000Z'],
    ['2026-03-29', 'Europe/Berlin', '2026-03-28T23:00:00.000Z'],
    ['2026-03-30', 'Europe/Berlin', '2026-03-29T22:00:00.000Z'],
    // Clocks go from 00:00 to 01:00 there on that day.
    ['2026-09-06', 'America/Santiago', undefined],
    // Clocks went from 01:00 back to 00:00, so midnight came twice.
    ['2021-10-29', 'Asia/Amman', undefined],
    ['2026-09-04', 'Nowhere/Land', undefined],
  ])('begin on %s in %s at %s', (day, zone, start) => {
    expect(startOfZonedDay(day, zone)?.toISOString()).toBe(start);
  });
});

describe('the daily fold', () => {
  // Every sample shares one instant and one source unless a case overrides them, so cases without
  // a timestamp of their own are ties.
  const sample = (value: number, own: Partial<DailySample> = {}): DailySample => ({
    timestamp: '2026-09-04T10:00:00Z',
    value,
    sourceId: 'watch',
    sourceType: 'apple_health',
    ...own,
  });
  const device = { sourceType: 'device' } as const;

  // The source decides how readings combine. Counts are added within a source and the larger
  // source wins, whereas a `device` reading states a total that a later one replaces. A mean
  // without a weight weighs 1: (3 × 60 + 80) / 4 = 65. A trainer's newer entry replaces the
  // trainer's older one before anything is combined: 2000 + 250 = 2250, and (120 + 130) / 2 = 125.
  it.each([
    ['adds what one source counted', 'steps', [sample(100), sample(50)], 150],
    [
      'takes the larger count of two sources',
      'steps',
      [sample(100), sample(120, { sourceId: 'phone' })],
      120,
    ],
    [
      'adds what people entered',
      'daily_water_ml',
      [sample(250, { sourceId: null }), sample(500)],
      750,
    ],
    [
      'takes the later total of a device',
      'steps',
      [sample(900, device), sample(400, { ...device, timestamp: '2026-09-04T09:00:00Z' })],
      900,
    ],
    [
      'takes the larger of two totals at one time',
      'steps',
      [sample(900, device), sample(950, device)],
      950,
    ],
    ['prefers counted steps to a stated total', 'steps', [sample(900, device), sample(10)], 10],
    ['weighs means', 'resting_hr_bpm', [sample(60, { meanWeight: 3 }), sample(80)], 65],
    [
      'adds a total that a trainer has typed again once, however large it was before',
      'daily_water_ml',
      [
        sample(20_000, { sourceType: 'trainer' }),
        sample(2000, { sourceType: 'trainer' }),
        sample(250, { sourceType: 'manual' }),
      ],
      2250,
    ],
    [
      'forgets a mean that a trainer has typed again',
      'bp_systolic',
      [
        sample(1210, { sourceType: 'trainer' }),
        sample(120, { sourceType: 'trainer' }),
        sample(130),
      ],
      125,
    ],
    [
      'takes the last value that a sample stands for',
      'body_weight',
      [sample(80, { latestValue: 79 })],
      79,
    ],
    ['lets the one added later win a tie', 'body_weight', [sample(80), sample(81)], 81],
  ])('%s', (_, key, samples, value) => {
    // `others` must be empty: all samples of a case fall on one day and yield one point.
    const [point, ...others] = aggregateDailyHealth(samples, key, 'Europe/Berlin');
    expect([point?.value, others]).toEqual([value, []]);
  });

  it.each([
    ['manual', 148, true],
    ['trainer', 144, false],
  ])('takes two pressures that a %s entered for %d, a mean: %s', (sourceType, value, isMean) => {
    const key = 'blood_pressure_systolic';
    // The index becomes the second digit of the hour, so 152 is taken at 10:00 and 144 at 11:00.
    // Manual entries average to 148; the trainer's later entry replaces the earlier one, so 144 is
    // no mean.
    const samples = [152, 144].map((typed, hour) =>
      sample(typed, { sourceType, timestamp: `2026-09-04T1${hour}:00:00Z` }),
    );
    const [point] = aggregateDailyHealth(samples, key, null);
    expect([point?.value, point && isMeanOfDay(key, point)]).toEqual([value, isMean]);
  });

  it('leaves out invalid readings, and puts the days in order', () => {
    // `civilDay` outranks the timestamp, which would say 4 September. The infinite value must not
    // even leave an empty 1 September behind, and a sample without a count of its own counts as
    // one.
    const samples = [
      sample(1, { civilDay: '2026-09-05', sampleCount: 7 }),
      sample(Number.POSITIVE_INFINITY, { civilDay: '2026-09-01' }),
      sample(1, { timestamp: '' }),
      sample(2),
    ];
    expect(aggregateDailyHealth(samples, 'steps', null)).toEqual([
      { day: '2026-09-04', value: 2, sampleCount: 1 },
      { day: '2026-09-05', value: 1, sampleCount: 7 },
    ]);
  });
});

describe('the consent of one metric', () => {
  const granted = [{ category: 'sleep', granted_at: '2026-01-01T00:00:00Z', revoked_at: null }];
  // The base case that is shared; each row below overrides only what it names, and `rows` is
  // replaced as a whole.
  const trainer: MetricConsentRequest = {
    metricKey: 'sleep_deep_min',
    category: 'sleep',
    viewerIsSubject: false,
    viewerRole: 'trainer',
    companyId: 'studio',
    rows: granted,
  };
  const revoked = [{ category: 'sleep', granted_at: '2026-01-01', revoked_at: '2026-02-01' }];

  // Verdict and entitlement are separate answers: an owner stays entitled where the verdict is
  // `notShared` or `unknown`, and null means that entitlement is undecided. A row without
  // `granted_at` is no grant. A missing category is `unknown` unless the key or the source type
  // shows that consent doesn't apply.
  it.each<[string, Partial<MetricConsentRequest>, string, boolean | null]>([
    ['a trainer with a grant', {}, 'shared', true],
    ['a trainer after the grant was revoked', { rows: revoked }, 'notShared', false],
    [
      'a trainer with a grant that was never given',
      { rows: [{ category: 'sleep' }] },
      'notShared',
      false,
    ],
    ['a trainer without a company', { companyId: null }, 'unknown', null],
    ['the client', { viewerIsSubject: true, rows: [], companyId: null }, 'shared', true],
    ['an owner without a grant', { viewerRole: 'owner', rows: [] }, 'notShared', true],
    ['an owner without a company', { viewerRole: 'owner', companyId: null }, 'unknown', true],
    ['a trainer, for an unknown metric', { metricKey: 'odd', category: null }, 'unknown', null],
    [
      'a trainer, for an invented metric',
      { metricKey: 'metric_1', category: null },
      'notApplicable',
      true,
    ],
    [
      'a trainer, for a training count',
      { metricKey: 'workout.volume', category: null },
      'notApplicable',
      true,
    ],
    [
      'a trainer, for an answer',
      { metricKey: 'odd', category: null, sourceType: 'survey' },
      'notApplicable',
      true,
    ],
  ])('for %s', (_, own, verdict, entitled) => {
    expect(resolveMetricConsent({ ...trainer, ...own })).toEqual({ verdict, entitled });
  });
});
