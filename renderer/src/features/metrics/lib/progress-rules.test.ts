/*
 * Pins the rules behind typed metric entries, consent verdicts, metric settings and focus ranks.
 * Tables feed one case per row to a rule, and the row's values go into the test's name. Nothing is
 * rendered or sent: focus writes go to a callback that records them, and the clock is replaced
 * where the result depends on the current time. Expected instants are in UTC, so a row for Denver
 * or Auckland has to be read with that zone's offset.
 */
import { correctingInstant, measuredAtFor, typedValueProblem } from '@shared/metrics/typed-entry';
import { describe, expect, it, vi } from 'vitest';
import { canLogManualEntry, valuesModeFor } from './entry-rules';
import { consentVerdictForAll, photoVerdict, readHealthConsentState } from './health-consent-state';
import { focusConflictFrom, focusMapFromRows, planFocusChange, runFocusPlan } from './metric-focus';
import { metricSettingPatch, newMetricSettingRow, selectMetricSettingRow } from './metric-settings';

/**
 * Each source becomes one entry that carries nothing but its type, so a probe without sources is a
 * series without entries.
 */
const probe = (metricKey: string, ...sources: string[]) => ({
  metricKey,
  entries: sources.map((sourceType) => ({ sourceType })),
});

// One entry from a device or health app is enough to bar typing: body_weight from manual and
// survey may be typed, but not once apple_health stands beside manual. Without entries the key
// alone decides, as for steps_daily. For an unknown key the sources also decide what is listed.
it.each([
  [probe('steps_daily'), false, 'dayValues'],
  [probe('resting_hr_bpm'), true, 'dayValues'],
  [probe('body_weight', 'manual', 'survey'), true, 'entries'],
  [probe('body_weight', 'manual', 'apple_health'), false, 'entries'],
  [probe('blood_glucose', 'device'), false, 'entries'],
  [probe('unheard_of', 'trainer'), true, 'entries'],
  [probe('unheard_of', 'trainer', 'device'), false, 'dayValues'],
])('%j may be typed: %s, and lists %s', (series, mayType, mode) => {
  expect([canLogManualEntry(series), valuesModeFor('by_class', series)]).toEqual([mayType, mode]);
});

// Rows that haven't been read (undefined) must stay apart from an empty list, which is a definite
// no. One revoked category spoils the verdict for both, and a row without a category does no harm.
it.each([
  [undefined, 'unknown'],
  [[], 'notShared'],
  [[{ category: 'sleep' }, { category: 'vitals', revoked_at: '2026-01-01' }], 'notShared'],
  [[{ category: 'sleep' }, { category: 'vitals' }, {}], 'shared'],
])('consent rows %j make sleep and vitals %s', (rows, verdict) => {
  expect(consentVerdictForAll(readHealthConsentState(rows), ['sleep', 'vitals'])).toBe(verdict);
});

// Without any media row the shared body decides. Once there are some, a single unrevoked one
// outweighs those that were revoked.
it.each([
  [[], 'shared'],
  [[{ revoked_at: '2026-01-01' }], 'notShared'],
  [[{ revoked_at: '2026-01-01' }, {}], 'shared'],
])('with the body shared, consents %j for media make its photos %s', (media, verdict) => {
  const rows = media.map((row) => ({ category: 'media_body', ...row }));
  expect(photoVerdict(readHealthConsentState([{ category: 'body' }, ...rows]))).toBe(verdict);
});

describe('a typed entry', () => {
  // Noon UTC is the usual instant for a weight, but in Auckland that is already midnight of 2
  // July. The expected 21:00 UTC of 30 June is 09:00 there on 1 July, the picked day.
  it.each([
    ['body_weight', 'Europe/Berlin', '2026-07-01T12:00:00.000Z'],
    ['body_weight', 'Pacific/Auckland', '2026-06-30T21:00:00.000Z'],
    ['sleep_score', 'Europe/Berlin', '2026-07-01T07:00:00.000Z'],
    ['sleep_score', 'America/Denver', '2026-07-01T12:00:00.000Z'],
  ])('of %s in %s stays on the picked day', (key, zone, instant) => {
    expect(measuredAtFor('2026-07-01', key, zone)).toBe(instant);
  });

  it.each([
    ['body_weight', '06:00', '06:00'],
    ['sleep_score', '06:00', '06:00'],
    ['body_weight', '13:00', '12:00'],
  ])('of %s, made today at %s UTC, leaves the client the last word', (key, now, time) => {
    // Only Date is faked, so real timers keep running. At 06:00 UTC noon is still to come and the
    // entry gets the current time; at 13:00 noon has passed and stands.
    vi.useFakeTimers({ now: new Date(`2026-07-01T${now}:00Z`), toFake: ['Date'] });
    expect(measuredAtFor('2026-07-01', key, 'Europe/Berlin')).toBe(`2026-07-01T${time}:00.000Z`);
    vi.useRealTimers();
  });

  // Denver is six hours behind UTC here, so its 1 July ends at 06:00Z on 2 July, and a reading at
  // that instant belongs to the next day. A reading at or after the proposed instant pushes the
  // entry one second past it: 05:30:00Z gives 05:30:01Z. In the last row that second would leave
  // the day, so the instant stays at the day's final millisecond.
  it.each([
    [[], '2026-07-01T12:00:00.000Z'],
    [['2026-07-01T06:00:00Z', '2026-07-02T06:00:00Z'], '2026-07-01T12:00:00.000Z'],
    // Half past eleven in the evening in Denver.
    [['2026-07-02T05:30:00Z', '2026-07-01T20:00:00Z'], '2026-07-02T05:30:01.000Z'],
    [['2026-07-01T12:00:00Z'], '2026-07-01T12:00:01.000Z'],
    [['2026-07-02T05:59:59.999Z'], '2026-07-02T05:59:59.999Z'],
  ])('beside readings at %j counts as the last of its day', (instants, instant) => {
    const readings = instants.map((measured_at) => ({ measured_at }));
    expect(
      correctingInstant('2026-07-01T12:00:00.000Z', 'body_weight', 'America/Denver', readings),
    ).toBe(instant);
  });

  it.each([
    ['body_weight', '', 'needsNumber'],
    ['body_weight', '-5', 'negative'],
    ['mood', '11', 'outsideScale'],
    ['body_fat_pct', '166', 'outsideScale'],
    ['metric_balance', '-5', null],
  ])('of %s reading %j has the problem %s', (key, text, problem) => {
    expect(typedValueProblem(key, text)).toBe(problem);
  });
});

describe('metric settings', () => {
  it('track what is shared, and keep tracking what no longer is', () => {
    expect(newMetricSettingRow('client_can_view', true)).toEqual({
      is_enabled: true,
      client_can_view: true,
      client_can_log: false,
    });
    // The patch leaves out is_enabled, so hiding a metric from the client doesn't stop its
    // tracking.
    expect(metricSettingPatch('client_can_view', false)).toEqual({ client_can_view: false });
  });

  it('use the newest row, and of equal ones the greater id, in any order', () => {
    // 'aaa' and 'bbb' tie on time, so the id decides. 'ccc' has no time and loses to both, and
    // 'ddd' is newer but belongs to another metric.
    const rows = [
      { id: 'aaa', metric_id: 'm', updated_at: '2026-01-01T00:00:00Z' },
      { id: 'bbb', metric_id: 'm', updated_at: '2026-01-01T00:00:00Z' },
      { id: 'ccc', metric_id: 'm' },
      { id: 'ddd', metric_id: 'other', updated_at: '2026-02-01T00:00:00Z' },
    ];
    for (const list of [rows, rows.toReversed()]) {
      expect(selectMetricSettingRow(list, 'm')?.id).toBe('bbb');
    }
  });
});

describe('focus ranks', () => {
  const map = focusMapFromRows([
    { metric_id: 'weight', focus_rank: 1 },
    { metric_id: 'steps', focus_rank: 2 },
    { metric_id: 'sleep', focus_rank: 3 },
  ]);

  // Columns are the metric, its wanted rank, the positions of the writes that fail (counted from
  // 1), the writes expected in order, and the outcome. To move steps to 1, its own rank is cleared
  // first, so that weight can take 2 before steps takes 1 and no two metrics share a rank. If the
  // third write fails, the two applied ones are undone in reverse; if an undo fails as well, the
  // remaining one is still tried.
  it.each([
    ['weight', 1, [], '', { ok: true }],
    ['weight', null, [], 'weight:null', { ok: true }],
    ['sleep', 1, [], 'weight:null sleep:1', { ok: true }],
    ['steps', 1, [], 'steps:null weight:2 steps:1', { ok: true }],
    [
      'steps',
      1,
      [3],
      'steps:null weight:2 steps:1 weight:1 steps:2',
      { ok: false, applied: 2, rollbackFailed: false },
    ],
    [
      'steps',
      1,
      [3, 4],
      'steps:null weight:2 steps:1 weight:1 steps:2',
      { ok: false, rollbackFailed: true },
    ],
  ] as const)(
    '%s to %s with writes %j failing: %s',
    async (metric, rank, failing, writes, result) => {
      const seen: string[] = [];
      const outcome = await runFocusPlan(planFocusChange(map, metric, rank), async (id, next) => {
        // push returns the new length, which is the number of this write. It is recorded before
        // the throw, so refused writes show up in the expected list too.
        const nth = seen.push(`${id}:${next}`);
        if (failing.some((failure) => failure === nth)) throw new Error('refused');
      });
      expect(seen.join(' ')).toBe(writes);
      expect(outcome).toMatchObject(result);
    },
  );

  it('knows a conflict only by its status and code', () => {
    const refusal = { success: false, status: 409, details: { focus_rank: 2 } } as const;
    expect(focusConflictFrom({ ...refusal, code: 'other' })).toBeNull();
    expect(focusConflictFrom({ ...refusal, code: 'focus_limit_exceeded' })).toEqual({
      heldByMetricId: null,
      rank: 2,
    });
  });
});
