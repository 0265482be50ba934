import { fireEvent, render, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { useLookupStore } from '@/stores/lookup-store';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { buildMembers } from '../lib/member-list';
import { RoleChangeDialog } from './role-change-dialog';

signedIn();

it.each([
  [['manager'], ['trainer']],
  [['trainer'], ['manager']],
  [['trainer', 'manager'], ['trainer']],
])('leaves somebody who was %j with the role %j, once', async (held, expected) => {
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
  vi.stubGlobal('api', { entity: () => entity });
  const profiles = new Map([['u', { id: 'u' }]]);
  const [member] = buildMembers({ profiles, roles, contracts: [], assignments: [] });
  if (!member) throw new Error('Nobody is there');
  const onClose = vi.fn();
  const { cache, wrapper } = withCache();
  render(<RoleChangeDialog member={member} onClose={onClose} />, { wrapper });
  await vi.waitFor(() => expect(cache.isFetching()).toBe(0));
  fireEvent.click(screen.getByText('Rolle ändern'));
  await vi.waitFor(() => expect(onClose).toHaveBeenCalled());
  expect(roles.map(({ role }) => role)).toEqual(expected);
});

it.each(['boss', 'coach'])(
  'names who is without a supervisor once the %s changes roles',
  async (id) => {
    const rows = {
      userCompanyRoles: [
        { id: 'a', user_id: 'boss', role: 'manager' },
        { id: 'b', user_id: 'coach', role: 'trainer' },
      ],
      managerTrainerAssignments: [{ id: 'c', manager_id: 'boss', trainer_id: 'coach' }],
    };
    const entity = (name: keyof typeof rows) => ({
      getPageAdvanced: async () => ({ success: true, data: { items: rows[name], total: 1 } }),
    });
    vi.stubGlobal('api', { entity });
    useLookupStore.setState({ profiles: new Map([['coach', { id: 'coach', first_name: 'Mia' }]]) });
    const profiles = new Map([[id, { id }]]);
    const [member] = buildMembers({
      profiles,
      roles: rows.userCompanyRoles,
      contracts: [],
      assignments: [],
    });
    if (!member) throw new Error('Nobody is there');
    render(<RoleChangeDialog member={member} onClose={() => {}} />, withCache());
    await screen.findByText(/Danach niemandem mehr unterstellt: Mia\./);
  },
);
