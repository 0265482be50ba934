/*
 * Renders the exceptions of a generator against a stubbed bridge and checks them by their English
 * texts. The first test covers which rows are listed and how they are worded; the second follows a
 * snooze from the form to the `create` call and back to the emptied form.
 */
import { addDays } from '@shared/days/civil-day';
import { todayLocalKey } from '@shared/text/format-date';
import { fireEvent, render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';
import { showLanguage } from '@/i18n';
import { machineDayKey } from '@/lib/format';
import { useAuthStore } from '@/stores/auth-store';
import { ok, stubBridge } from '@/test/page-bridge';
import { ACCOUNT, signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { ClientExceptions } from './client-exceptions';

signedIn();

it('lists what holds for every generator too, and calls no snooze running that is over', async () => {
  // The end dates lie far in the past and far in the future, so the wording does not depend on the
  // day of the run.
  const items = [
    { id: 'general', override_type: 'disabled' },
    { id: 'over', generator_id: 'g', override_type: 'snoozed', snooze_until: '2020-12-05T00:00Z' },
    {
      id: 'running',
      generator_id: 'g',
      override_type: 'snoozed',
      snooze_until: '2999-12-05T00:00Z',
    },
    { id: 'of another', generator_id: 'other', override_type: 'disabled' },
  ];
  // Ignores any filter it is given and returns all four rows. That three are listed shows that the
  // row of another generator is dropped on this side of the bridge.
  const getPageAdvanced = async () => ok({ items, total: items.length });
  vi.stubGlobal('api', { entity: () => ({ getPageAdvanced }) });
  await showLanguage('en');
  render(<ClientExceptions generatorId="g" />, withCache());
  await screen.findByText('Excluded · all generators');
  screen.getByText(/^Snooze ended on/);
  screen.getByText(/^Snoozed until/);
  expect(screen.getAllByRole('listitem')).toHaveLength(3);
});

it('proposes a week for the next client, whatever was chosen for the one before', async () => {
  // The form is rendered only with the right to create, so the role has to be set before the
  // render.
  useAuthStore.getState().setAuth({ ...ACCOUNT, role: 'owner' });
  const anna = { id: 'anna', firstName: 'Anna', lastName: 'Berg', email: '', trainers: [] };
  stubBridge({
    getClientRoster: async () => ok({ items: [anna], total: 1, absentTrainerNames: [] }),
  });
  const create = vi.fn(async (row: object) => ok({ id: 'new', ...row }));
  const getPageAdvanced = async () => ok({ items: [], total: 0 });
  vi.stubGlobal('api', { entity: () => ({ getPageAdvanced, create }) });
  await showLanguage('en');
  render(<ClientExceptions generatorId="g" />, withCache());
  const until = await screen.findByLabelText('Snooze until');
  // 60 days differs from the proposed 7, so the last assertion can tell a reset from a field that
  // never changed.
  fireEvent.change(until, { target: { value: addDays(todayLocalKey(), 60) } });
  await userEvent.click(screen.getByLabelText('Client'));
  await userEvent.click(await screen.findByRole('option'));
  await userEvent.click(screen.getByRole('button', { name: 'Snooze' }));
  await waitFor(() => expect(create).toHaveBeenCalled());
  const end = new Date(String(Reflect.get(create.mock.lastCall?.[0] ?? {}, 'snooze_until')));
  // The chosen day still belongs to the snooze: it ends in that day's last local hour, not at its
  // start.
  expect([machineDayKey(end), end.getHours()]).toEqual([addDays(todayLocalKey(), 60), 23]);
  // The form resets only after `create` has resolved, which can be later than the call awaited
  // above.
  await waitFor(() => expect(until).toHaveValue(addDays(todayLocalKey(), 7)));
});
