/*
 * Checks how clicks in the assignee picker become single create and delete calls, with the IPC
 * layer replaced by two mocks. The lookup store supplies the team, so no roster is fetched from a
 * server.
 */
import { fireEvent, render, screen, waitFor } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { useLookupStore } from '@/stores/lookup-store';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { TaskAssignees } from './task-assignees';

/**
 * This promise never settles, so the first save stays open for the whole test. It is hoisted
 * because vi.mock runs before the imports.
 */
const create = vi.hoisted(() => vi.fn(() => new Promise(() => {})));
const remove = vi.hoisted(() => vi.fn(async () => ({ success: true })));
vi.mock('@/lib/ipc', async (original) => ({
  ...(await original()),
  ipc: { entity: () => ({ create, delete: remove }) },
}));

signedIn();

it('assigns everybody who is clicked while the first is being saved, each once', async () => {
  const roles = ['anna', 'ben'].map((user_id) => ({ id: user_id, user_id, role: 'trainer' }));
  useLookupStore.setState({ roles });
  render(<TaskAssignees taskId="task" assignments={[]} />, { wrapper: withCache().wrapper });
  // Anna's second click falls while her write is pending and must be ignored, whereas Ben's must
  // still go through.
  for (const name of [/anna/, /anna/, /ben/]) fireEvent.click(screen.getByRole('button', { name }));
  await waitFor(() =>
    expect(create.mock.calls).toMatchObject([[{ assignee_id: 'anna' }], [{ assignee_id: 'ben' }]]),
  );
});

it('still names whoever has left the team, so that the task can be taken from them', async () => {
  useLookupStore.setState({
    roles: [{ id: 'r', user_id: 'anna', role: 'trainer' }],
    profiles: new Map([['emre', { id: 'emre', first_name: 'Emre' }]]),
  });
  // Emre has a profile but no role, which is what marks him as having left.
  const assignments = [{ id: 'a', task_id: 'task', assignee_id: 'emre' }];
  render(<TaskAssignees taskId="task" assignments={assignments} />, withCache());
  fireEvent.click(screen.getByRole('button', { name: /Emre.*Nicht mehr im Team/, pressed: true }));
  await waitFor(() => expect(remove).toHaveBeenCalledWith('a'));
});
