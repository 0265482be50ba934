import { render, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { ipc } from '@/lib/ipc';
import { ok, stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { HistoryTab } from './history-tab';

signedIn();

it("calls the day's total the latest steps, not what one of two devices counted", async () => {
  stubBridge();
  const getPageAdvanced = async () => ok({ items: [], total: 0 });
  vi.stubGlobal('api', { entity: () => ({ getPageAdvanced }) });
  const phone = {
    ...{ id: 'phone', metric_key: 'steps', value_number: 6000, source_type: 'health_connect' },
    measured_at: '2026-08-25T12:00:00Z',
  };
  vi.spyOn(ipc.clientActivity, 'metricEntries').mockResolvedValue(ok({ items: [phone], total: 1 }));
  const daily = [{ day: '2026-08-25', value: 10_000, sampleCount: 2 }];
  vi.spyOn(ipc.clientActivity, 'metricDetail').mockResolvedValue(
    ok({
      ...{ primaryKey: 'health.steps', secondaryKey: null, pageId: null, profileId: 'P3' },
      keys: [
        {
          ...{ metricKey: 'health.steps', daily, entries: [], sources: [] },
          ...{ latestAt: null, latestSourceId: null },
        },
      ],
      ...{ today: '2026-08-26', timeZone: 'UTC', coverageStart: null, truncated: false },
      ...{ withheld: false, consent: 'shared', consentCategory: 'activity', source: 'mirror' },
    }),
  );
  const definition = { id: 'steps', metric_key: 'steps', name: 'Steps' };
  const metrics = [{ definition, key: 'health.steps', name: 'Steps', setting: undefined }];
  render(
    <HistoryTab clientId="client" metrics={metrics} isLogging={false} onLog={() => {}} />,
    withCache(),
  );
  const latest = await screen.findByRole('button', { name: /^Steps/ });
  await expect.poll(() => latest.textContent).toMatch(/10\.000/);
});
