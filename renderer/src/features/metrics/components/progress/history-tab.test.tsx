/*
 * Renders `HistoryTab` with stubbed answers and checks which source supplies a metric's latest
 * value. The server's day holds 10,000 and the phone's entry 6,000, so the number on screen tells
 * which of them was used. A case gives its title, the metric key, the expected text and, where it
 * matters, the time of the phone's entry.
 */
import { dailyAggFor, metricUnitFor } from '@shared/metrics/catalogue';
import { render, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { ipc } from '@/lib/ipc';
import { ok, stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { HistoryTab } from './history-tab';

signedIn();

it.each([
  [
    "calls the day's total the latest steps, not what one of two devices counted",
    'steps',
    /10\.000/,
  ],
  ['writes a night as the page does that it opens', 'sleep_asleep_min', /166h 40m/],
  [
    'shows what only the server keeps of a watch, also after an older entry',
    'resting_hr_bpm',
    /10\.000 bpm25\.08\.2026/,
    '2026-08-24T12:00:00Z',
  ],
  ['shows the last entry of a day, not its mean', 'body_temperature', /6\.000 °C/],
  ["fetches a watch's days that nobody has looked at yet", 'hrv_rmssd_ms', /10\.000 ms/, ''],
  [
    'fetches those that came after the last look',
    'hrv_rmssd_ms',
    /10\.000 ms/,
    '2026-08-24T12:00:00Z',
  ],
])('%s', async (_, key, shown, measured_at = '2026-08-25T12:00:00Z') => {
  // One day serves both answers: the bands request gets it as the latest value per key, the detail
  // request as the metric's daily list. For the sleep case its 10,000 minutes read as 166h 40m.
  const daily = [{ day: '2026-08-25', value: 10_000, sampleCount: 2 }];
  const keys = daily.map((latest) => ({ ...latest, metricKey: `health.${key}` }));
  stubBridge({ clientActivityMetricBands: async () => ok({ keys }) });
  const getPageAdvanced = async () => ok({ items: [], total: 0 });
  vi.stubGlobal('api', { entity: () => ({ getPageAdvanced }) });
  const phone = {
    ...{ id: 'phone', metric_key: key, value_number: 6000, source_type: 'health_connect' },
    measured_at,
  };
  // Without a time there is no phone entry at all, so the row can only draw on the server's day.
  const items = measured_at ? [phone] : [];
  vi.spyOn(ipc.clientActivity, 'metricEntries').mockResolvedValue(ok({ items, total: 1 }));
  vi.spyOn(ipc.clientActivity, 'metricDetail').mockResolvedValue(
    ok({
      ...{ primaryKey: `health.${key}`, secondaryKey: null, pageId: null, profileId: 'P3' },
      keys: [
        {
          ...{ metricKey: `health.${key}`, daily, entries: [], sources: [] },
          ...{ latestAt: null, latestSourceId: null },
        },
      ],
      ...{ today: '2026-08-26', timeZone: 'UTC', coverageStart: null, truncated: false },
      ...{ withheld: false, consent: 'shared', consentCategory: 'activity', source: 'mirror' },
    }),
  );
  const definition = { id: key, metric_key: key, name: 'Steps', unit: metricUnitFor(key) };
  const setting = { id: key, is_enabled: true };
  const metrics = [{ definition, key: `health.${key}`, name: 'Steps', setting }];
  render(
    <HistoryTab clientId="client" metrics={metrics} isLogging={false} onLog={() => {}} />,
    withCache(),
  );
  // The row's button may be there before its value has arrived, which is why the text is polled
  // and not read once.
  const latest = await screen.findByRole('button', { name: /^Steps/ });
  await expect.poll(() => latest.textContent).toMatch(shown);
  // Where nothing adds up, one request serves all rows.
  const asked = vi.mocked(ipc.clientActivity.metricDetail).mock.calls;
  // Looking for this case's key keeps requests made for other metrics out of the check. It works
  // both ways: a metric that is summed over the day must have asked for its detail, and one that
  // isn't must not have.
  const isAsked = asked.some(([{ metricKey }]) => metricKey === `health.${key}`);
  expect(isAsked).toBe(dailyAggFor(key) === 'sum');
});
