/*
 * Checks that one choice cleans up after two people have assigned the same trainer at once. A map
 * plays the table: the stubbed reads, updates and deletes all work on it, so its final content
 * shows what the component has written.
 */
import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';
import { useAuthStore } from '@/stores/auth-store';
import { ACCOUNT, signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { SupervisorSelect } from './supervisor-select';

signedIn();

// Choosing nobody has to empty the table. Choosing 'third' has to keep the first row with the new
// manager and remove the second.
it.each([
  ['Niemandem unterstellt', {}],
  [/third/, { 'first row': 'third' }],
])('settles both rows of a trainer whom two have filed at once, with %s', async (choice, left) => {
  useAuthStore.getState().setAuth({ ...ACCOUNT, role: 'owner' });
  const stored = new Map([
    ['first row', 'first'],
    ['second row', 'second'],
  ]);
  // Built anew for each read, so a refetch sees the writes made so far.
  const rowsOf = () =>
    [...stored].map(([id, manager_id]) => ({ id, manager_id, trainer_id: 'trainer' }));
  vi.stubGlobal('api', {
    entity: () => ({
      getPageAdvanced: async () => ({
        success: true,
        data: { items: rowsOf(), total: stored.size },
      }),
      update: async (id: string, { manager_id }: { manager_id: string }) => {
        stored.set(id, manager_id);
        return { success: true, data: {} };
      },
      delete: async (id: string) => ({ success: true, data: stored.delete(id) }),
    }),
  });
  const managers = ['first', 'second', 'third'].map((id) => ({ id }));
  const roleRows = [
    // The first has become a trainer since, and still has their team.
    ...managers.map(({ id }) => ({
      id,
      user_id: id,
      role: id === 'first' ? 'trainer' : 'manager',
    })),
    { id: 'trainer', user_id: 'trainer', role: 'trainer' },
  ];
  const optionsOf = (list: readonly { id: string }[]) =>
    list.map(({ id }) => ({ value: id, label: id }));
  const coaches = { coaches: managers, roleRows, optionsOf, options: optionsOf(managers) };
  render(<SupervisorSelect staffId="trainer" coaches={coaches} />, withCache());
  const select = await screen.findByRole('combobox');
  // The present supervisor is 'first', who now has only a trainer's role, and the select must
  // still show them.
  expect(select.textContent).toMatch(/^Unter /);
  await userEvent.click(select);
  await userEvent.click(await screen.findByRole('option', { name: choice }));
  // The two rows are written by separate calls, so the test waits for the end state. Comparing the
  // whole table catches a second row left behind.
  await vi.waitFor(() => expect(Object.fromEntries(stored)).toEqual(left));
});
