/*
 * Renders the board over a stubbed task list and checks which tasks each day filter lets through.
 * The tasks of all columns are flattened first, so the tests do not depend on the column a task is
 * in.
 */
import { addDays } from '@shared/days/civil-day';
import { todayInZone } from '@shared/days/client-day';
import { toTaskListItem } from '@shared/tasks/task-list';
import { renderHook, waitFor } from '@testing-library/react';
import { expect, it } from 'vitest';
import { useLookupStore } from '@/stores/lookup-store';
import { ok, stubBridge } from '@/test/page-bridge';
import { ACCOUNT, signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { parseTaskFilterCriteria } from '../lib/board-filters';
import { useBoard } from './use-board';

signedIn();

const ALL = parseTaskFilterCriteria(null);

it('shows as overdue only what is still to be done', async () => {
  // All three have the same date long past, so only the status can tell them apart.
  const tasks = (['todo', 'done', 'cancelled'] as const).map((status) =>
    toTaskListItem({ id: status, status, due_date: '2020-01-01' }),
  );
  stubBridge({ getTaskListModel: async () => ok({ tasks, rows: tasks, total: tasks.length }) });
  const { result } = renderHook(() => useBoard(ALL, 'overdue'), withCache());
  await waitFor(() => expect(result.current.list.hasData).toBe(true));
  const shown = result.current.columns.flatMap((column) => column.tasks);
  expect(shown.map(({ id }) => id)).toEqual(['todo']);
});

// These two zones are 25 hours apart, so their calendar days differ at every moment, and at least
// one differs from the day of the machine that runs the test.
it.each(['Pacific/Kiritimati', 'Pacific/Pago_Pago'])(
  "loses no task of a traveller's whose calendar is that of %s",
  async (timezone) => {
    useLookupStore.getState().updateProfile({ id: ACCOUNT.userId, timezone });
    const today = todayInZone(timezone);
    const tasks = [-1, 0, 1].map((days) =>
      toTaskListItem({ id: `${days}`, status: 'todo', due_date: addDays(today, days) }),
    );
    stubBridge({ getTaskListModel: async () => ok({ tasks, rows: tasks, total: tasks.length }) });
    // Three boards in one render, one for each day filter. The expected lists hold exactly one
    // task each, so a task that is missing or shown twice fails the test.
    const { result } = renderHook(
      () =>
        (['overdue', 'today', 'upcoming'] as const).map((day) =>
          useBoard(ALL, day).columns.flatMap((column) => column.tasks),
        ),
      withCache(),
    );
    const late = (id: string, isOverdue: boolean) => [expect.objectContaining({ id, isOverdue })];
    // Only yesterday's task is late; one that is due today is not.
    const shown = [late('-1', true), late('0', false), late('1', false)];
    await waitFor(() => expect(result.current).toEqual(shown));
  },
);
