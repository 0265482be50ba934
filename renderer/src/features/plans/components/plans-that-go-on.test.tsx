import { render, screen } from '@testing-library/react';
import { it, vi } from 'vitest';
import { i18n } from '@/i18n';
import { ok, stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { PlansThatGoOn } from './plans-that-go-on';

signedIn();

it('names the plans that the client still follows on the first day of another', async () => {
  const published = { published_at: '2026-01-01T08:00:00Z', start_date: '2026-01-01' };
  const items = [
    { id: '1', name: 'Strength', ...published },
    { id: '2', name: 'Own', start_date: '2026-01-01', created_by: 'felix' },
    { id: '3', name: 'Draft', start_date: '2026-01-01', created_by: 'anna' },
    { id: '4', name: 'Over by then', ...published, end_date: '2026-02-28' },
    { id: '5', name: 'Later', ...published, start_date: '2026-03-02' },
  ].map((plan) => ({ user_id: 'felix', ...plan }));
  stubBridge({ getClientContracts: async () => ok([]) });
  vi.stubGlobal('api', {
    entity: () => ({ getPageAdvanced: async () => ok({ items, total: items.length }) }),
  });
  render(<PlansThatGoOn clientId="felix" from="2026-03-01" />, withCache());
  await screen.findByText(i18n.t('clients.planList.goesOn', { names: 'Strength, Own' }));
});
