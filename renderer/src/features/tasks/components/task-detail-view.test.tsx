/*
 * Follows a comment draft through a hidden tab and then through the deletion of its task. The
 * draft must stay in the field in the first case and move to the store of unsaved words in the
 * second.
 */
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { i18n } from '@/i18n';
import { ViewActivity } from '@/lib/query/view-activity';
import { useAuthStore } from '@/stores/auth-store';
import { useUnsavedWords } from '@/stores/unsaved-words';
import { ok, stubBridge } from '@/test/page-bridge';
import { ACCOUNT, signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { TaskDetailView } from './task-detail-view';

signedIn();

it('offers the draft of a comment once its task is deleted, not when a hidden tab has yet to read it', async () => {
  stubBridge({ getTaskListModel: async () => ok({ tasks: [], rows: [] }) });
  // The stubbed get reads this variable at each call, so setting it to null later acts as a
  // deletion.
  let task: object | null = { id: 'task', title: 'Call Kim', company_id: ACCOUNT.companyId };
  const entity = () => ({
    get: async () => ok(task),
    getPageAdvanced: async () => ok({ items: [], total: 0 }),
  });
  vi.stubGlobal('api', { entity });
  const { cache, wrapper } = withCache();
  const tab = (active: boolean) => (
    <ViewActivity active={active}>
      <TaskDetailView taskId="task" layout="page" />
    </ViewActivity>
  );
  const { rerender } = render(tab(true), { wrapper });
  await screen.findByText('Call Kim');
  const comment = screen.getByLabelText(i18n.t('tasks.detail.writeComment'));
  fireEvent.change(comment, { target: { value: 'No answer' } });

  rerender(tab(false));
  // The sign-in state changes while the tab is hidden, and the typed text must survive that.
  act(() => useAuthStore.getState().setAuth({ ...ACCOUNT, role: 'manager' }));
  expect(comment).toHaveValue('No answer');
  rerender(tab(true));
  await screen.findByText('Call Kim');
  // An empty store shows that the pause in reading was not taken for a deletion.
  expect(useUnsavedWords.getState().size).toBe(0);

  // The read now succeeds with null, which the view counts as gone, unlike a read that failed.
  task = null;
  await act(() => cache.invalidateQueries());
  await waitFor(() => expect([...useUnsavedWords.getState().keys()]).toEqual(['No answer']));
});
