/*
 * Runs the write hooks for tasks and generators against a single row in memory that takes the
 * place of the stored tables. Every mocked write merges its changes into that row and counts
 * itself, so a test can check both what was stored and that a refused operation wrote nothing.
 */
import { renderHook } from '@testing-library/react';
import { afterEach, expect, it, vi } from 'vitest';
import { trackUsage } from '@/lib/usage/reporting';
import { useAuthStore } from '@/stores/auth-store';
import { ACCOUNT, signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { toTaskGeneratorListItem } from '../lib/generator-model';
import { recurringTaskSourceKey } from '../lib/personal-recurring';
import {
  StaleRuleError,
  useDeleteTaskGenerator,
  useUpdateTaskGenerator,
} from './use-task-generators';
import { useCreateTask, useQuickStatusUpdate } from './use-task-writes';

/** The one stored row, of whichever table. */
const mirror = vi.hoisted(() => ({ row: {}, writes: 0 }));

vi.mock('@/lib/usage/reporting', async (original) => ({
  ...(await original()),
  trackUsage: vi.fn(),
}));
vi.mock('@/lib/ipc', async (original) => {
  const get = async () => ({ success: true, data: mirror.row });
  // Also serves as create and delete. The first argument is ignored and only a second one is
  // merged, so a call without it leaves the row as it is but still counts as a write.
  function update(_id: string, changes = {}) {
    mirror.row = { ...mirror.row, ...changes };
    mirror.writes += 1;
    return get();
  }
  return {
    ...(await original()),
    ipc: { entity: () => ({ get, update, create: update, delete: update }) },
  };
});

signedIn();
afterEach(() => Object.assign(mirror, { row: {}, writes: 0 }));

/**
 * Returns what the hook gave on its first render; later changes in the stores do not replace the
 * function a test already holds.
 */
const operation = <Result,>(hook: () => Result) =>
  renderHook(hook, { wrapper: withCache().wrapper }).result.current;

it('reports each completion once, and clears its time on leaving done', async () => {
  const setStatus = operation(useQuickStatusUpdate);
  for (const status of ['done', 'done', 'todo', 'done', 'review'] as const)
    await setStatus('a', status);
  // Of the five steps, the first and the fourth enter done. The second finds the task done already
  // and does not count.
  expect(trackUsage).toHaveBeenCalledTimes(2);
  expect(mirror.row).toEqual({ status: 'review', completed_at: null });
});

it('keeps the later of two choices, however quickly it follows', async () => {
  const setStatus = operation(useQuickStatusUpdate);
  // The second call starts before the first has settled.
  await Promise.all([setStatus('a', 'done'), setStatus('a', 'todo')]);
  expect(mirror.row).toMatchObject({ status: 'todo' });
});

it('creates nothing for another account than the one that saw the screen', async () => {
  const create = operation(useCreateTask);
  // The switch comes after the hook was rendered, so `create` still belongs to the first account.
  useAuthStore.getState().setAuth({ ...ACCOUNT, userId: 'other' });
  await expect(create({ title: 'Call' })).rejects.toThrow('TASK_CONTEXT_CHANGED');
  expect(mirror.writes).toBe(0);
});

it("refuses a trainer's stale draft, and the deletion of somebody else's generator", async () => {
  const own = {
    company_id: ACCOUNT.companyId,
    creator_id: ACCOUNT.userId,
    assignment_rules: { user_ids: [ACCOUNT.userId] },
  };
  // Taken before the rename below, as a form would have it that was opened earlier.
  const sourceKey = recurringTaskSourceKey(toTaskGeneratorListItem(own));
  mirror.row = { ...own, name: 'Renamed' };
  await expect(operation(useUpdateTaskGenerator)('a', {}, sourceKey)).rejects.toThrow(
    StaleRuleError,
  );
  // The account is still among the assigned users, but that does not make up for another creator.
  mirror.row = { ...own, creator_id: 'manager' };
  await expect(operation(useDeleteTaskGenerator)('a')).rejects.toMatchObject({ status: 403 });
  expect(mirror.writes).toBe(0);
});
