/*
 * Drives the metric detail dialog as a user would, with the network layer replaced by canned
 * answers. A shared opener builds the reply from short lists of numbers, renders the dialog and
 * returns the spies and the cache, so each test states only what is special about it. The tests
 * cover ranges, units, entries and their deletion, consent, and nights with missing stages.
 */
import type {
  MetricDetailArgs,
  MetricDetailKeySeries,
  MetricDetailResult,
} from '@shared/activity/metric-detail';
import { addDays } from '@shared/days/civil-day';
import { resolveMetricDetailPage } from '@shared/metrics/display';
import { act, fireEvent, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { beforeEach, expect, it, vi } from 'vitest';
import { i18n } from '@/i18n';
import { ipc } from '@/lib/ipc';
import { resetConsentedReads } from '@/lib/query/consent-reset';
import { useLookupStore } from '@/stores/lookup-store';
import { stubBridge } from '@/test/page-bridge';
import { ACCOUNT, signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { MetricDetailDialog } from './metric-detail-dialog';

signedIn();
/**
 * Sets the unit system on the profile of the signed-in account, who is the reader here and not the
 * client being viewed.
 */
const readIn = (unit_system: string) =>
  useLookupStore.getState().updateProfiles([{ id: ACCOUNT.userId, unit_system }]);
// Language and units live outside the rendered tree, so they are set afresh; otherwise the
// imperial cases would leak into the tests after them.
beforeEach(async () => {
  await i18n.changeLanguage('en');
  readIn('metric');
});

const TODAY = '2026-08-26';

/** One entry a day, the last value on today. */
function seriesOf(
  metricKey: string,
  values: readonly number[],
  sourceType: string,
): MetricDetailKeySeries {
  // Two values fall on 25 and 26 August: the first gets 0 + 1 - 2 = -1, the second 0.
  const daily = values.map((value, index) => ({
    day: addDays(TODAY, index + 1 - values.length),
    value,
    sampleCount: 1,
  }));
  // The id joins metric key and day, which the deletion test relies on to tell which entry was
  // removed. With the reply's zone set to UTC, 07:00Z is also shown as 07:00.
  const entries = daily.map(({ day, value }) => ({
    ...{ id: `${metricKey} ${day}`, metricKey, day, value, measuredAt: `${day}T07:00:00Z` },
    ...{ valueBoolean: null, sourceType, sourceId: null, notes: null },
  }));
  return { metricKey, daily, entries, sources: [], latestAt: null, latestSourceId: null };
}

/**
 * Opens the dialog on one metric. Values are keyed without the health. prefix, and a metric of the
 * page that isn't named gets an empty series. The last argument overrides fields of the reply,
 * except sourceType, which goes into the entries.
 */
function open(
  metricKey: string,
  values: Readonly<Record<string, readonly number[]>> = {},
  { sourceType = 'manual', ...own }: Partial<MetricDetailResult> & { sourceType?: string } = {},
) {
  stubBridge();
  const empty = async () => ({ success: true, data: { items: [], total: 0 } });
  const remove = vi.fn(async () => ({ success: true, data: true }));
  // Stands in for the generic entity calls: lists come back empty and delete reports success, so
  // removing an entry can be observed without a database.
  vi.stubGlobal('api', {
    entity: () => ({ getPage: empty, getPageAdvanced: empty, delete: remove }),
  });
  const request = vi.spyOn(ipc.clientActivity, 'metricDetail').mockClear();
  // Resolves the page from the requested key, so the reply holds all series of that page and not
  // just the one asked for.
  request.mockImplementation(async (args: MetricDetailArgs) => {
    const page = resolveMetricDetailPage(args.metricKey);
    if (!page) throw new Error('No page');
    const keys = page.keys.map((key) =>
      seriesOf(key, values[key.replace('health.', '')] ?? [], sourceType),
    );
    // The test's own fields are spread last and win over the defaults, even over keys.
    const data: MetricDetailResult = {
      ...{ ...page, keys, today: TODAY, timeZone: 'UTC', coverageStart: null, truncated: false },
      ...{ withheld: false, consent: 'shared', consentCategory: null, source: 'mirror' },
      ...own,
    };
    return { success: true, data };
  });
  const { cache, wrapper } = withCache();
  render(<MetricDetailDialog clientId="client" metricKey={metricKey} onClose={() => {}} />, {
    wrapper,
  });
  return { request, remove, cache };
}

const press = async (name: string | RegExp) =>
  userEvent.click(await screen.findByRole('button', { name }));
/**
 * Undefined when no head is drawn, which the consent test at the end waits for.
 */
const head = () => document.querySelector('[data-metric-head]')?.textContent;

// TODAY is a Wednesday, so one week back runs from Monday 17 to Sunday 23 August. Moving on to the
// hips must drop both that offset and the week, hence the check for Month. The deleted id must
// then be the hip entry's, not the waist's.
it("shows and deletes a circumference's own entries, and starts it on a fresh range", async () => {
  const { remove } = open('waist_circumference', { waist_circumference: [80], hip_cm: [99] });
  await userEvent.click(screen.getByRole('radio', { name: 'Week' }));
  await press('One week back');
  await screen.findByText('Aug 17–23');

  await press(/^Hips/);
  await expect.poll(head).toBe('99 cm');
  expect(screen.getByRole('radio', { name: 'Month' })).toBeChecked();
  await press('All values');
  await press('Delete entry');
  await screen.findByText(/26\.08\.2026, 07:00 is deleted/);
  await press('Delete');
  expect(remove).toHaveBeenCalledExactlyOnceWith(`health.hip_cm ${TODAY}`);
});

// 94 cm is about 37.0 in and 97.8 cm about 38.5 in, so a grid in half inches from 37 to 39 holds
// both. Lines at round centimetres would give crooked inches.
it.each([
  ['body_weight', [92.31, 89.31], /196 lb198 lb200 lb/],
  ['waist_circumference', [97.8, 94], /37 in37,5 in38 in38,5 in39 in/],
])(
  'draws the grid of %s at round pounds or inches for who reads in them',
  async (key, values, grid) => {
    readIn('imperial');
    open(key, { [key]: values });
    expect(await screen.findByRole('img', { name: /over time/ })).toHaveTextContent(grid);
  },
);

// Forty days at 50 and a last one at 92 put the latest value above its range. With the pointer at
// the left edge, both the figure and the verdict must switch to an early day.
it('places the value under the pointer in its own usual range, not the latest one', async () => {
  open('resting_hr_bpm', { resting_hr_bpm: [...Array(40).fill(50), 92] });
  await screen.findByText(/^Above the usual range/);
  // The rectangle directly inside a group is the chart's pointer area; the explicit error
  // separates a missing area from a wrong value.
  const area = (await screen.findByRole('img', { name: /over time/ })).querySelector('g > rect');
  if (!area) throw new Error('The chart takes no pointer');
  fireEvent.pointerMove(area, { clientX: 0 });
  await expect.poll(head).toBe('50 bpm');
  screen.getByText(/^Within the usual range/);
});

// Of 25 entries 10 are shown at first, leaving 15, then 5, then none. The final query covers both
// claims at once: no further More button, and no delete on entries from apple_health.
it("reveals ten entries at a time, and offers no delete on a device's", async () => {
  open('body_weight', { body_weight: Array(25).fill(80) }, { sourceType: 'apple_health' });
  await press('All values');
  await press('More (15)');
  await press('More (5)');
  expect(screen.queryByRole('button', { name: /^More|Delete/ })).toBeNull();
});

// Four readings leave seven to go before a range can be given. The flow values 4, 4 and 3 average
// 3.67, shown as 3,7. Asking for the diastolic pressure alone still words both halves of the pair.
// The last two cases differ only in truncated, which changes the reason given for the start of the
// data.
it.each([
  [
    'resting_hr_bpm',
    { resting_hr_bpm: [...Array(40).fill(50), 92] },
    {},
    /Above the usual range \(50 bpm/,
  ],
  ['resting_hr_bpm', { resting_hr_bpm: [50, 50, 50, 50] }, {}, /7 more values/],
  ['menstruation_flow', { menstruation_flow: [4, 4, 3] }, {}, /: Ø 3,7/],
  [
    'bp_diastolic',
    { blood_pressure_systolic: [120], blood_pressure_diastolic: [80] },
    {},
    /120 mmHg \/ 80/,
  ],
  ['body_weight', {}, { withheld: true, consent: 'notShared' }, /doesn’t share/],
  ['body_weight', {}, { withheld: true, consent: 'unknown' }, /not loaded yet/],
  ['steps', { steps: [1] }, { coverageStart: TODAY }, /Recording began on 26/],
  ['steps', { steps: [1] }, { coverageStart: TODAY, truncated: true }, /on this computer reaches/],
] as const)('words %s: case %#', async (key, values, own, text) => {
  open(key, values, own);
  expect(await screen.findByText(text)).toBeVisible();
});

// Opened on deep sleep, yet only the total is recorded. The 420 minutes must appear as a single
// bar, and choosing the night leads to a note about its stages.
it('draws a night without stages as one bar, and invents no hypnogram for it', async () => {
  open('sleep_deep_min', { sleep_asleep_min: [420] });
  await press('26.08.2026');
  expect(document.querySelectorAll('[data-mark="night-bar"]')).toHaveLength(1);
  expect(screen.getByText(/The sleep stages of this night/)).toBeVisible();
});

// The total is 270 minutes, but the entries at hand cover only deep and light, 180 of them. That
// is too little for a hypnogram, so the dialog has to ask for the whole night, and the first
// answer fails.
it('draws no hypnogram from a part of a night, but asks for the whole', async () => {
  const stages = vi.spyOn(ipc.clientActivity, 'nightStages');
  stages.mockResolvedValue({ success: false, error: 'offline' });
  const [deep, light] = ['deep', 'light'].map((stage) =>
    seriesOf(`health.sleep_${stage}_min`, [90], 'device'),
  );
  // The daily total stays while the entries are gone, which is what makes the night incomplete.
  const rem = { ...seriesOf('health.sleep_rem_min', [90], 'device'), entries: [] };
  const asleep = seriesOf('health.sleep_asleep_min', [270], 'device');
  // Nothing is removed at run time; the filter narrows the type, since destructured array items
  // may be undefined.
  const keys = [asleep, deep, light, rem].filter((series) => series !== undefined);
  open('sleep_asleep_min', {}, { keys });
  await press('26.08.2026');
  const retry = await screen.findByRole('button', { name: /Retry|Try again/ });
  expect(document.querySelector('[data-mark^="hypnogram"]')).toBeNull();

  // Set before the retry is clicked, so the second request finds the REM entries that were missing
  // and the chart can be drawn.
  const whole = seriesOf('health.sleep_rem_min', [90], 'device');
  stages.mockResolvedValue({
    success: true,
    data: [...keys, whole].flatMap(({ entries }) => entries),
  });
  await userEvent.click(retry);
  await expect.poll(() => document.querySelector('[data-mark="hypnogram-rem"]')).not.toBeNull();
});

// The key is turned down on the first render, so nothing has to be awaited before checking the
// spy.
it('never requests a cycle key', () => {
  const { request } = open('cycle.flow_intensity');
  expect(screen.getByText(/Cycle data/)).toBeVisible();
  expect(request).not.toHaveBeenCalled();
});

it('drops its values when consent changes, without waiting for the next result', async () => {
  const { request, cache } = open('body_weight', { body_weight: [80] });
  await expect.poll(head).toBe('80 kg');
  // This promise stays pending, so the head can only vanish because the cached values were
  // dropped, not because a new result replaced them.
  request.mockReturnValue(new Promise(() => {}));
  // The update names the client whose dialog is open, as a synced consent row would.
  const updates = [{ id: 'consent', user_id: 'client' }];
  act(() => resetConsentedReads(cache, { inserts: [], updates, deletes: [] }));
  await expect.poll(head).toBeUndefined();
});
