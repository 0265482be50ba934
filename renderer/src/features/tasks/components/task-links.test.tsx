import { render, screen } from '@testing-library/react';
import { beforeAll, it, vi } from 'vitest';
import { showLanguage } from '@/i18n';
import { ok, stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { TaskLinks } from './task-links';

signedIn();
beforeAll(() => showLanguage('en'));

it('says that the files could not be loaded, instead of leaving them out', async () => {
  stubBridge({ getTaskListModel: async () => ok({ tasks: [], rows: [] }) });
  const pages = async (table: string) =>
    table === 'taskAttachments'
      ? { success: false, error: 'No', status: 400 }
      : ok({ items: [], total: 0 });
  vi.stubGlobal('api', { entity: (table: string) => ({ getPageAdvanced: () => pages(table) }) });
  render(<TaskLinks taskId="task" />, withCache());
  await screen.findByText('Try again');
});
