import { toTaskListItem } from '@shared/tasks/task-list';
import { renderHook, waitFor } from '@testing-library/react';
import { expect, it } from 'vitest';
import { ok, stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { NO_CRITERIA } from '../lib/board-filters';
import { useBoard } from './use-board';

signedIn();

it('shows as overdue only what is still to be done', async () => {
  const tasks = (['todo', 'done', 'cancelled'] as const).map((status) =>
    toTaskListItem({ id: status, status, due_date: '2020-01-01' }),
  );
  stubBridge({ getTaskListModel: async () => ok({ tasks, rows: tasks, total: tasks.length }) });
  const { result } = renderHook(() => useBoard(NO_CRITERIA, 'overdue'), withCache());
  await waitFor(() => expect(result.current.list.hasData).toBe(true));
  const shown = result.current.columns.flatMap((column) => column.tasks);
  expect(shown.map(({ id }) => id)).toEqual(['todo']);
});
