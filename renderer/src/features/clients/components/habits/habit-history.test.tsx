/*
 * Renders a habit's history first inside an inactive view and then inside an active one, and
 * checks that an adherence of 0% appears only in the second.
 */
import { render, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { toHabitCardVM } from '@/features/habits/lib/habit-records';
import { ViewActivity } from '@/lib/query/view-activity';
import { ok, stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { HabitHistory } from './habit-history';

signedIn();

it('claims no rate of 0% before the doses are read', async () => {
  stubBridge({ getClientContracts: async () => ok([]) });
  const empty = { items: [], total: 0 };
  vi.stubGlobal('api', { entity: () => ({ getPageAdvanced: async () => ok(empty) }) });
  // A daily habit that began in 2020 has scheduled days in the window, so the rate has a basis.
  // With no doses in the answer, 0% is then the right figure.
  const row = { id: 'a', user_id: 'client', name: 'Walk', start_date: '2020-01-01' };
  const habit = toHabitCardVM({ ...row, schedule_kind: 'daily', is_active: true }, null);
  const at = (active: boolean) => (
    <ViewActivity active={active}>
      <HabitHistory habit={habit} />
    </ViewActivity>
  );
  const { rerender } = render(at(false), { wrapper: withCache().wrapper });
  expect(screen.queryByText('0%')).toBeNull();
  rerender(at(true));
  await screen.findByText('0%');
});
