/*
 * Runs the dialog against a stubbed bridge. The first test keeps the role rows in memory, confirms
 * the change and compares the rows that are left. The second only reads the message, which has to
 * name the people who stay assigned to the manager.
 */
import { fireEvent, render, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { useLookupStore } from '@/stores/lookup-store';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { buildMembers } from '../lib/member-list';
import { RoleChangeDialog } from './role-change-dialog';

signedIn();

// Each row gives the roles held before and after. In the last one the manager row has to go,
// although the trainer row is listed first.
it.each([
  [['manager'], ['trainer']],
  [['trainer'], ['manager']],
  [['trainer', 'manager'], ['trainer']],
])('leaves somebody who was %j with the role %j, once', async (held, expected) => {
  // The stubbed writes replace this list, so a later read sees their result. The role doubles as
  // the row's id.
  let roles = held.map((role) => ({ id: role, user_id: 'u', role }));
  const entity = {
    getPageAdvanced: async () => ({ success: true, data: { items: roles, total: roles.length } }),
    update: async (id: string, updates: object) => {
      roles = roles.map((row) => (row.id === id ? { ...row, ...updates } : row));
      return { success: true, data: {} };
    },
    delete: async (id: string) => {
      roles = roles.filter((row) => row.id !== id);
      return { success: true, data: true };
    },
  };
  // The same stub answers for every entity, so the query for assignments gets role rows as well.
  // They have no manager_id, so nobody counts as part of a team.
  vi.stubGlobal('api', { entity: () => entity });
  const profiles = new Map([['u', { id: 'u' }]]);
  const [member] = buildMembers({ profiles, roles, contracts: [], assignments: [] });
  if (!member) throw new Error('Nobody is there');
  const onClose = vi.fn();
  const { cache, wrapper } = withCache();
  render(<RoleChangeDialog member={member} onClose={onClose} />, { wrapper });
  // Confirming looks for the row among the loaded roles. A click before they are there would find
  // none and close the dialog with nothing changed.
  await vi.waitFor(() => expect(cache.isFetching()).toBe(0));
  fireEvent.click(screen.getByText('Rolle ändern'));
  await vi.waitFor(() => expect(onClose).toHaveBeenCalled());
  expect(roles.map(({ role }) => role)).toEqual(expected);
});

it('names who still reports to a manager who becomes a trainer', async () => {
  const getPageAdvanced = async () => ({
    success: true,
    data: { items: [{ id: 'a', manager_id: 'boss', trainer_id: 'coach' }], total: 1 },
  });
  vi.stubGlobal('api', { entity: () => ({ getPageAdvanced }) });
  // The assignment holds only the id 'coach', so the name Mia has to come from this store.
  useLookupStore.setState({ profiles: new Map([['coach', { id: 'coach', first_name: 'Mia' }]]) });
  const [member] = buildMembers({
    profiles: new Map([['boss', { id: 'boss', first_name: 'Kim' }]]),
    roles: [{ user_id: 'boss', role: 'manager' }],
    contracts: [],
    assignments: [],
  });
  if (!member) throw new Error('Nobody is there');
  render(<RoleChangeDialog member={member} onClose={() => {}} />, withCache());
  // The sentence appears only after the assignments have loaded, so the test has to wait for it.
  await screen.findByText(/Weiterhin Kim unterstellt: Mia\./);
});
