/*
 * Checks two things about a task's links: a failed read of the files is reported, and a linked
 * task is shown with its client's name. Both tests stub the task list and the paged table reads.
 */
import { render, screen } from '@testing-library/react';
import { beforeAll, it, vi } from 'vitest';
import { showLanguage } from '@/i18n';
import { useLookupStore } from '@/stores/lookup-store';
import { ok, stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { TaskLinks } from './task-links';

signedIn();
// The first test looks for the English text of the retry button.
beforeAll(() => showLanguage('en'));

it('says that the files could not be loaded, instead of leaving them out', async () => {
  stubBridge({ getTaskListModel: async () => ok({ tasks: [], rows: [] }) });
  // Only the attachments fail, so the message must come up although the dependencies load well.
  const pages = async (table: string) =>
    table === 'taskAttachments'
      ? { success: false, error: 'No', status: 400 }
      : ok({ items: [], total: 0 });
  vi.stubGlobal('api', { entity: (table: string) => ({ getPageAdvanced: () => pages(table) }) });
  render(<TaskLinks taskId="task" />, withCache());
  await screen.findByText('Try again');
});

it('tells apart the tasks that recur for each client', async () => {
  // The linked task has to be in the task list too, as links to tasks not found there are dropped.
  const other = { id: 'call', title: 'Weekly call', clientId: 'aylin' };
  useLookupStore.setState({ profiles: new Map([['aylin', { id: 'aylin', first_name: 'Aylin' }]]) });
  stubBridge({ getTaskListModel: async () => ok({ tasks: [other], rows: [other] }) });
  // The row has no dependency type, so it is shown as merely related.
  const link = { id: 'link', task_id: 'task', depends_on_task_id: 'call' };
  const pages = async (table: string) => {
    const items = table === 'taskDependencies' ? [link] : [];
    return ok({ items, total: items.length });
  };
  vi.stubGlobal('api', { entity: (table: string) => ({ getPageAdvanced: () => pages(table) }) });
  render(<TaskLinks taskId="task" />, withCache());
  await screen.findAllByRole('button', { name: /Weekly call · Aylin/ });
});
