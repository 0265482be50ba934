import type { HealthPanelModel } from '@shared/metrics/health-panel';
import { act, render, screen } from '@testing-library/react';
import { beforeEach, expect, it, vi } from 'vitest';
import { i18n } from '@/i18n';
import { ipc } from '@/lib/ipc';
import { stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { ClientHealthPanel } from './client-health-panel';

signedIn();
beforeEach(() => i18n.changeLanguage('en'));

it('calls nothing unrecorded while only the stored values are known', async () => {
  stubBridge();
  const getPageAdvanced = async () => ({ success: true, data: { items: [], total: 0 } });
  vi.stubGlobal('api', { entity: () => ({ getPageAdvanced }) });
  const latest = { day: '2026-08-26', value: 4321, sampleCount: 1 };
  const data: HealthPanelModel = {
    series: [
      {
        metricKey: 'steps',
        category: 'activity',
        daily: [latest],
        latest,
        sources: [],
        unit: null,
      },
    ],
    nightDaily: {},
    nightLatest: null,
    sources: [],
    withheld: [],
    incomplete: false,
  };
  let reply = () => {};
  vi.spyOn(ipc.clients, 'healthPanel').mockImplementation(async ({ storedOnly }) => {
    if (!storedOnly)
      await new Promise<void>((resolve) => {
        reply = resolve;
      });
    return { success: true, data };
  });
  render(<ClientHealthPanel clientId="client" />, { wrapper: withCache().wrapper });

  await screen.findByText(/4\.321/);
  expect(screen.queryByText(/^Nothing arrived/)).toBeNull();
  await act(async () => reply());
  await screen.findByText(/^Nothing arrived/);
});
