import { fireEvent, render, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { useLookupStore } from '@/stores/lookup-store';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { TaskAssignees } from './task-assignees';

const create = vi.hoisted(() => vi.fn(() => new Promise(() => {})));
vi.mock('@/lib/ipc', async (original) => ({
  ...(await original()),
  ipc: { entity: () => ({ create }) },
}));

signedIn();

it('assigns everybody who is clicked while the first is being saved, each once', () => {
  const roles = ['anna', 'ben'].map((user_id) => ({ id: user_id, user_id, role: 'trainer' }));
  useLookupStore.setState({ roles });
  render(<TaskAssignees taskId="task" assignments={[]} />, { wrapper: withCache().wrapper });
  for (const name of [/anna/, /anna/, /ben/]) fireEvent.click(screen.getByRole('button', { name }));
  expect(create.mock.calls).toMatchObject([[{ assignee_id: 'anna' }], [{ assignee_id: 'ben' }]]);
});
