/*
 * Checks that plans with neither name nor start date can still be told apart in the copy list. The
 * stubbed API returns two such plans, and the list has to label them by their assignment day.
 */
import { render, screen } from '@testing-library/react';
import { it, vi } from 'vitest';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { CopyFromClientTab } from './copy-from-client-tab';

signedIn();

it('tells plans without a name and a start apart by the day on which they were assigned', async () => {
  // Noon UTC keeps the calendar day the same in most time zones, so '2026-10-02' is shown as
  // 02.10.2026.
  const items = ['2026-10-02', '2026-10-20'].map((day) => ({
    id: day,
    user_id: 'client',
    status: 'active',
    assigned_at: `${day}T12:00:00Z`,
  }));
  const answer = async () => ({ success: true, data: { items, total: items.length } });
  vi.stubGlobal('api', { entity: () => ({ getPageAdvanced: answer }) });
  const source = { clientId: 'client', planId: null };
  render(
    <CopyFromClientTab currentClientId="own" source={source} onChange={vi.fn()} />,
    withCache(),
  );
  await screen.findByText('Supplementplan · 02.10.2026');
  await screen.findByText('Supplementplan · 20.10.2026');
});
