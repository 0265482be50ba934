/*
 * Checks the figures and words that the night tile, the sleep rows and the strain tile make of
 * hand-written input. The first two are rendered and compared by their text or drawn marks; the
 * strain tile is tested through the plain function that builds its state.
 */
import { addDays } from '@shared/days/civil-day';
import type { InsightsSleepComponent, InsightsSleepDebt } from '@shared/insights/recovery';
import type { NightDaily } from '@shared/metrics/night-model';
import { render } from '@testing-library/react';
import type { ReactElement } from 'react';
import { beforeEach, expect, it } from 'vitest';
import { i18n } from '@/i18n';
import { stubBridge } from '@/test/page-bridge';
import { withCache } from '@/test/with-cache';
import { wearablePillar } from '../lib/wearable-pillar';
import { ClientNightTile } from './health/client-night-tile';
import { SleepPerformanceRows } from './sleep-rows/sleep-performance-rows';

// The expected texts are German, decimal commas included. The strain cases pass their language
// themselves.
beforeEach(() => i18n.changeLanguage('de'));

const TODAY = '2026-08-26';

function drawn(element: ReactElement): HTMLElement {
  stubBridge();
  return render(element, { wrapper: withCache().wrapper }).container;
}

/**
 * Puts the last value on TODAY and the others on the days before. Of three values the first gets 1
 * - 3 = -2, so 24 August, and the last gets 0.
 */
const upToToday = (...values: number[]) =>
  values.map((value, index) => ({ day: addDays(TODAY, index + 1 - values.length), value }));

// In the second case the seven nights average about 411 minutes, last night included, so 360 is 51
// below. The third has a pulse but no sleep, and five readings are too few for a band, so it
// counts the days to go.
it.each<[NightDaily, RegExp]>([
  [{}, /^$/],
  [{ sleep_asleep_min: upToToday(420, 420, 420, 420, 420, 420, 360) }, /6h 00m−51 min/],
  [{ resting_hr_bpm: upToToday(52, 52, 52, 52, 52) }, /kein Schlaf.*52 bpm.*in 6 Tagen/],
  [{ hrv_sdnn_ms: upToToday(...Array(20).fill(52), 64) }, /64 mshöher als gewohnt/],
])('the night tile, case %#: %j', (daily, text) => {
  const tile = <ClientNightTile daily={daily} anchor={TODAY} measuredAt={null} onOpen={() => {}} />;
  expect(drawn(tile).textContent).toMatch(text);
});

const NO_DEBT: InsightsSleepDebt = {
  ...{ present: false, minutes: 0, nights: 14, nights_with_value: 0 },
  ...{ reference_kind: 'median', series: null },
};
/**
 * A value below its band, from which the cases further down each override a few fields.
 */
const EFFICIENCY: InsightsSleepComponent = {
  ...{ component: 'efficiency', unit: 'pct', value: 82, reference: 0, reference_kind: 'median' },
  ...{ band_lower: 84, band_upper: 91, state: 'below', values_used: 12, values_needed: 0 },
};
const rows = (components: InsightsSleepComponent[], debt = NO_DEBT) =>
  drawn(<SleepPerformanceRows block={{ components, debt, consistency_nights: 14 }} />);

// In the third case the value and both band edges all round to 87.9, so the row ends without a
// verdict although state still says below. A reference of -10 minutes counts back from midnight
// and reads 23:50; 439.6 minutes round to 440, which is 7 h 20 min.
it.each<[Partial<InsightsSleepComponent>, RegExp]>([
  [{}, /z82 %.*niedriger als gewohnt$/],
  [{ value: 87.57, band_lower: 87.65, band_upper: 87.99 }, /87,6 %.*niedriger als gewohnt$/],
  [{ value: 87.93, band_lower: 87.92, band_upper: 87.94 }, /87,9 %.*im Bett$/],
  [{ state: 'calibrating' }, /^Schlafeffizienznoch 1 Nacht$/],
  [{ component: 'consistency', unit: 'min', value: 22, reference: -10 }, /±22 min.*23:50/],
  [{ component: 'duration', unit: 'min', value: 439.6, reference: 420 }, /7 h 20 min.*: 7 h/],
])('a sleep row of %j', (own, text) => {
  expect(rows([{ ...EFFICIENCY, ...own }]).textContent).toMatch(text);
});

// A deficit of 0 and a missing one are drawn equally high, so the name of the mark is what tells
// them apart.
it('distinguishes an unmeasured night from one without a deficit', () => {
  const series = [200, 0, null].map((deficit, day) => ({ day: `${day}`, asleep: null, deficit }));
  const marks = rows([], { ...NO_DEBT, present: true, minutes: 200, series }).querySelectorAll(
    'rect',
  );
  expect([...marks].map((mark) => `${mark.dataset.mark} ${mark.getAttribute('height')}`)).toEqual([
    'debt-night 20',
    'debt-night 2',
    'debt-gap 2',
  ]);
});

// 10.5 is half of 21, hence a score of 50. In the last case withheld wins over the score that came
// with it. Only the fields listed here are compared.
it.each([
  [{ today: { score: 0 } }, 'en', { kind: 'value', score: 0, display: '0.0', bandChip: '/ 21' }],
  [
    { today: { score: 10.5, provisional: true, partial: true } },
    'de',
    { score: 50, display: '10,5', bandChip: 'Live · Teilmessung · / 21' },
  ],
  [
    { today: { reason: 'insufficient_coverage' } },
    'en',
    { text: expect.stringMatching(/eight hours/) },
  ],
  [undefined, 'en', { kind: 'counter', text: expect.stringMatching(/Sync the watch/) }],
  [{ withheld: true, today: { score: 3 } }, 'de', { kind: 'withheld', title: 'Nicht freigegeben' }],
])('the strain tile of %j in %s', (block, language, state) => {
  expect(wearablePillar(block, language)).toMatchObject(state);
});
