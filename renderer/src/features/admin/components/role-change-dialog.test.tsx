import { fireEvent, render, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { buildMembers } from '../lib/member-list';
import { RoleChangeDialog } from './role-change-dialog';

signedIn();

it.each([
  [['manager'], ['trainer'], ['their team']],
  [['trainer'], ['manager'], ['their manager']],
  [['trainer', 'manager'], ['trainer'], ['their team']],
])(
  'leaves somebody who was %j with the role %j, once, and ends %j',
  async (held, expected, end) => {
    const colleagues = ['owner', 'manager', 'trainer'].map((role) => ({
      id: `row of ${role}`,
      user_id: role,
      role,
    }));
    const supervision = [
      { id: 'their owner', manager_id: 'owner', trainer_id: 'u' },
      { id: 'their manager', manager_id: 'manager', trainer_id: 'u' },
      { id: 'their team', manager_id: 'u', trainer_id: 'trainer' },
      { id: 'others', manager_id: 'manager', trainer_id: 'trainer' },
    ];
    const ended: string[] = [];
    let roles = held.map((role) => ({ id: role, user_id: 'u', role }));
    const pageOf = (items: readonly object[]) => ({
      getPageAdvanced: async () => ({ success: true, data: { items, total: items.length } }),
    });
    const entity = {
      ...pageOf([...roles, ...colleagues]),
      update: async (id: string, updates: object) => {
        roles = roles.map((row) => (row.id === id ? { ...row, ...updates } : row));
        return { success: true, data: {} };
      },
      delete: async (id: string) => {
        roles = roles.filter((row) => row.id !== id);
        return { success: true, data: true };
      },
    };
    const assignments = {
      ...pageOf(supervision),
      delete: async (id: string) => {
        ended.push(id);
        return { success: true, data: true };
      },
    };
    vi.stubGlobal('api', {
      entity: (name: string) => (name === 'managerTrainerAssignments' ? assignments : entity),
    });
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
    await vi.waitFor(() => expect(ended).toEqual(end));
  },
);
