/*
 * Tests the pack from loading to wording. The first group drives `PackTab` against a stubbed
 * bridge and counts the reads, to pin down when figures are fetched, kept or dropped. The other
 * groups render single domain components with a complete payload, override a few fields per case
 * and match the visible German text. The last test reads the word files themselves.
 */
import type { InsightsBelastungPayload } from '@shared/analytics/belastung';
import type { InsightsRiverezuPayload } from '@shared/analytics/riverezu';
import type { BehaviourPair } from '@shared/insights/behaviour';
import type { FitnessAgePayload } from '@shared/insights/fitness-age';
import type { ErholungContributor, InsightsErholungPayload } from '@shared/insights/recovery';
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { beforeAll, beforeEach, describe, expect, it, vi } from 'vitest';
import { showLanguage } from '@/i18n';
import { wordFiles } from '@/i18n/word-files';
import { stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import type { PackDomain } from '../lib/pack-domains';
import { FitnessAgeCard } from './fitness-age';
import { InsightsBehaviourDomain } from './insights-behaviour-domain';
import { PackTab } from './pack-tab';
import { InsightsBelastungDomain } from './pillars/insights-belastung-domain';
import { InsightsErholungDomain } from './pillars/insights-erholung-domain';
import { InsightsRiverezuDomain } from './pillars/insights-riverezu-domain';

signedIn();
// The expected texts and the decimal commas below are German.
beforeAll(() => showLanguage('de'));
// Vitest runs a function returned by `beforeEach` as a cleanup, and a spy is a function; `void`
// keeps it from being returned.
beforeEach(() => void vi.spyOn(console, 'error').mockImplementation(() => {}));

/**
 * The client stays the same throughout, so two tabs differ by domain and period alone.
 */
const tab = (domain: PackDomain, preset: '7d' | '4w' = '7d') => (
  <PackTab domain={domain} clientId="c" selection={{ preset }} />
);
const failure = (status: number) => ({ success: false, error: 'Refused', status });

describe('the queries', () => {
  // 7 of 9 doses give the 78% that the tests look for. The lists are null as a reply may have
  // them, and the figures must still render.
  const doses = () => ({
    success: true,
    data: { supplements: { total_scheduled: 9, total_taken: 7, buckets: null, items: null } },
  });

  function serve() {
    const load = vi.fn<() => Promise<object>>(async () => doses());
    stubBridge({
      getStaffAdherenceInsights: load,
      // Needed because one test switches to the behaviour tab and back.
      getStaffBehaviourInsights: async () => failure(500),
    });
    const cache = withCache();
    return { load, cache, view: render(tab('adherence'), cache) };
  }

  it('refetches for another period or on a retry, but not on coming back', async () => {
    const { load, view } = serve();
    await screen.findByText('78%');
    // Leaving the tab and coming back with the same period must reuse the first read.
    view.rerender(tab('behaviour'));
    view.rerender(tab('adherence'));
    await screen.findByText('78%');
    expect(load).toHaveBeenCalledTimes(1);

    // Fails just the next read, the one for the new period; the retry then gets the normal reply.
    // With the first read that makes three calls.
    load.mockResolvedValueOnce(failure(500));
    view.rerender(tab('adherence', '4w'));
    fireEvent.click(await screen.findByRole('button'));
    await screen.findByText('78%');
    expect(load).toHaveBeenCalledTimes(3);
  });

  it('keeps the figures through a failed refresh, and drops them for good at a 403', async () => {
    const { load, cache } = serve();
    const refresh = async (status: number) => {
      // Queued before the cache is invalidated, so that the refetch triggered below is the one
      // that fails.
      load.mockResolvedValueOnce(failure(status));
      await act(() => cache.cache.invalidateQueries());
    };
    await screen.findByText('78%');
    // A passing failure leaves the earlier figures on screen.
    await refresh(500);
    screen.getByText('78%');
    await refresh(403);
    await screen.findByText('Kein Zugriff auf diese Einblicke');
    expect(screen.queryByRole('button')).toBeNull();
    // A later 500 must not bring the old figures back: the 403 has removed them, so the error with
    // its retry button is shown.
    await refresh(500);
    await waitFor(() => screen.getByRole('button'));
    expect(screen.queryByText('78%')).toBeNull();
  });
});

describe('the recovery tab', () => {
  // 402 against a goal of 480 gives the expected -78,0, and 402 lies under `band_lower` at 410,
  // hence “unter dem Bereich”.
  const contributor: ErholungContributor = {
    key: 'sleep_asleep_min',
    value: 402,
    reference: 480,
    reference_kind: 'goal',
    weight: 1,
    contribution: 40,
    state: 'below',
    values_used: 20,
    band_lower: 410,
    band_upper: 470,
  };
  const today = {
    day: '2026-06-01',
    score: 40,
    reason: 'ok',
    nights: 20,
    contributors: [contributor],
  };
  const pack: InsightsErholungPayload = {
    today,
    series: [today],
    days: 90,
    min_nights: 10,
    formula_version: 1,
    hrv_key: '',
    sleep_goal_minutes: 480,
    subject_timezone: 'UTC',
    withheld: false,
    missing_consent: [],
    recovery_basis: 'rhr_and_sleep',
  };
  // Has 99 values although `min_nights` is 10. The text must still ask for at least one more night
  // instead of a negative number.
  const calibrating = { ...contributor, state: 'calibrating', values_used: 99, reference: 0 };

  // Each case gives its name, the fields to override, a pattern that must appear and one that must
  // not. In the last case the pack still carries its figures, and none may show once it is
  // withheld.
  it.each<[string, Partial<InsightsErholungPayload>, RegExp, RegExp]>([
    [
      'a contributor',
      {},
      /Bereich ab 10 Nächten.*ohne HRV.*402,0-78,0Ziel 480,0unter dem Bereich/,
      /Median/,
    ],
    [
      'one that calibrates',
      { today: { ...today, contributors: [calibrating] } },
      /noch 1 Nacht/,
      /402|Ziel/,
    ],
    [
      'too few nights',
      { today: { ...today, reason: 'needs_nights', nights_needed: 3 } },
      /Noch 3 Nächte/,
      /Uhr/,
    ],
    ['no watch', { today: { ...today, reason: 'needs_wearable' } }, /Verbinde eine Uhr/, /Noch \d/],
    [
      'no consent',
      { withheld: true, missing_consent: ['vitals', 'sleep'] },
      /Vitalwerte, Schlaf/,
      /402|HRV|Uhr/,
    ],
  ])('shows %s', (_, fields, shown, absent) => {
    const { container } = render(<InsightsErholungDomain pack={{ ...pack, ...fields }} />);
    expect(container.textContent).toMatch(shown);
    expect(container.textContent).not.toMatch(absent);
  });
});

describe('the load of the sessions', () => {
  // An acute load of 3000 is above `bandUpper`, so the text says “über”; the case with 100 falls
  // below `bandLower` at 1390. The strength row differs from its reference by 1200 - 1736.9,
  // rounded to -537. Of the two days one is outside the band and one has no band to compare with.
  const pack: InsightsBelastungPayload = {
    reason: 'ok',
    entryCount: 9,
    acuteAu: 3000,
    chronicWeeklyAu: 1736.9,
    bandLower: 1390,
    bandUpper: 2258,
    insideBand: false,
    acute: [],
    weeks: [],
    rows: [
      { key: 'kraft_au', value: 1200, reference: 1736.9, unit: 'au', fraction: 0.5 },
      { key: 'tonnage', value: 12_400, reference: null, unit: 'kg', fraction: null },
    ],
    days: [
      { day: '2026-06-01', au: 0, insideBand: null },
      { day: '2026-06-02', au: 300, insideBand: false },
    ],
  };

  // The second pattern of the first case keeps the tonnage row off the card. Without a chronic
  // basis, neither “über” nor “unter” may be claimed.
  it.each<[Partial<InsightsBelastungPayload>, RegExp, RegExp]>([
    [
      {},
      /über dem gewohnten.*1\.200 AU-537chronisch 1\.737 AU.*1 Tag außerhalb.* 1 ohne/,
      /12,4|synchronisieren/,
    ],
    [{ acuteAu: 100 }, /unter dem gewohnten/, /über dem/],
    [
      { reason: 'no_basis', insideBand: null },
      /fehlt noch die chronische Basis/,
      /(über|unter) dem/,
    ],
    [
      { reason: 'no_data', insideBand: null, rows: [] },
      /Noch keine Einheiten erfasst/,
      /chronische/,
    ],
  ])('words %o', (fields, shown, absent) => {
    const { container } = render(<InsightsBelastungDomain pack={{ ...pack, ...fields }} />);
    expect(container.textContent).toMatch(shown);
    expect(container.textContent).not.toMatch(absent);
  });

  it('calls recordings that the client keeps back not shared, instead of missing', () => {
    // The same empty pack would otherwise say that no sessions were recorded; `withheld` has to
    // change that wording.
    const nothing = { ...pack, reason: 'no_data', insideBand: null, rows: [] } as const;
    const { container } = render(
      <InsightsBelastungDomain pack={nothing} withheld={['activity']} />,
    );
    expect(container.textContent).toMatch(/Aktivität/);
    expect(container.textContent).not.toMatch(/Noch keine Einheiten/);
  });
});

describe('the consistency tab', () => {
  const pack: InsightsRiverezuPayload = {
    score: 71,
    previousScore: 65,
    reason: 'ok',
    hasData: true,
    isNewAccount: false,
    weightUsed: 20,
    windowDays: 30,
    minWindowDays: 3,
    graceDays: 14,
    axes: [],
    series: [],
    weeks: [],
  };

  // 71 against 65 gives +6. When either score is null there is no difference to state, and a dash
  // takes its place.
  it.each<[Partial<InsightsRiverezuPayload>, RegExp]>([
    [{}, /höher als davorVorperiode65\+6 Punkte/],
    [{ previousScore: null }, /keine früheren DatenVorperiode—keine früheren Daten/],
    [{ score: null, reason: 'no_data' }, /Noch nichts erfasstVorperiode65—/],
  ])('compares %o with the period before', (fields, shown) => {
    const { container } = render(<InsightsRiverezuDomain pack={{ ...pack, ...fields }} />);
    expect(container.textContent).toMatch(shown);
  });
});

describe('the fitness age', () => {
  const pack: FitnessAgePayload = {
    available: true,
    reason: '',
    fitness_age: 34,
    age_lo: 30,
    age_hi: 38,
    chronological_age: 41,
    source: 'cooper',
    measured_on: '2026-09-12',
    edge: '',
    edge_low_label_age: 20,
    edge_high_label_age: 80,
    comparison_age: 52,
    trend_years: null,
    min_age_years: 20,
    withheld: false,
    missing_consent: [],
  };

  // At the low edge the age reads “20 oder jünger” instead of 34. A source without a wording of
  // its own appears as its raw code, and an unlisted reason falls back to the missing measurement.
  // The `\D*` in the last case proves that no figure leaks from a withheld pack.
  it.each<[Partial<FitnessAgePayload>, RegExp]>([
    [{}, /^Fitnessalter3430 bis 38 · kalendarisch 41 · aus Cooper-Test 12\. Sept\.So wird/],
    [{ edge: 'low', source: 'rowing', trend_years: 3 }, /20 oder jünger30 bis 38.*aus rowing.*\+3/],
    [{ available: false, reason: 'too_young' }, /beginnt bei 20 Jahren\.$/],
    [{ available: false, reason: 'other' }, /keine aktuelle VO2max-Messung/],
    [{ withheld: true, missing_consent: ['vitals'] }, /^\D*Vitalwerte\.$/],
  ])('words %o', (fields, shown) => {
    expect(render(<FitnessAgeCard pack={{ ...pack, ...fields }} />).container.textContent).toMatch(
      shown,
    );
  });
});

it('gives each target its own bars, and a thin pair none', () => {
  const pair: BehaviourPair = {
    variable_key: 'habit:1',
    variable_family: 'habit',
    variable_label: 'Kalt duschen',
    target_key: 'recovery_score',
    target_unit: 'points',
    lag: '',
    sufficient: true,
    mean_with: 70,
    mean_without: 64,
    difference: 6,
    n_with: 12,
    n_without: 15,
    missing_with: 0,
    missing_without: 0,
    is_new: false,
    pairing_note: 'Other weekdays',
  };
  // Three pairs belong to recovery and one to the RPE gap. Of the recovery pairs just the first is
  // sufficient, so its card may hold a single “· n” label.
  const pairs = [
    pair,
    { ...pair, target_key: 'rpe_gap', target_unit: 'rpe', difference: -0.25 },
    { ...pair, variable_key: 'habit:2', sufficient: false, missing_with: 2, missing_without: 1 },
    { ...pair, variable_key: 'workout', variable_family: 'workout', sufficient: false },
  ];
  // `targets` is empty, so both cards must arise from the pairs alone.
  render(
    <InsightsBehaviourDomain
      pack={{ pairs, targets: [], missing_consent: [], sufficient_count: 2 }}
    />,
  );
  // A section labelled by its heading has the role `region`, which lets each card be found by its
  // title.
  const text = (name: string) => screen.getByRole('region', { name }).textContent;
  expect(text('Erholung')?.match(/· n /g)).toHaveLength(1);
  // The thin habit pair lists the 2 and 1 days it lacks. The workout pair lacks none, so its
  // pairing note is shown instead.
  expect(text('Erholung')).toMatch(
    /\+6 Punkte · n 12\/15.*An 12 Tagen mit Kalt duschen.*noch 2 Tage damit · noch 1 Tag ohneTrainiertOther weekdays$/,
  );
  // -0.25 is rounded to one decimal, away from zero.
  expect(text('RPE-Lücke')).toContain('-0,3 RPE');
});

it('never addresses the reader, advises or grades', () => {
  const own = Object.entries(wordFiles).filter(([path]) => path.includes('features/insights/'));
  // The replacer turns objects into lists of their values, so keys and paths stay out of the
  // search and just the wording is checked.
  const texts = JSON.stringify(
    own.map(([, words]) => words),
    (_, value) =>
      Array.isArray(value) ? value : typeof value === 'object' ? Object.values(value) : value,
  );
  // Proves that texts were collected; an empty result would pass the next check unnoticed.
  expect(texts).toContain('Gnadenfrist');
  expect(
    texts.match(
      /\b(your?|du|dein\w*|di(r|ch)|should|sollte|recommend\w*|empfohlen|optimal|signifi\w*|good|bad|gut|schlecht|risk)\b/gi,
    ),
  ).toBeNull();
});
