/*
 * Tests the removal of a client's file through the rendered panel, with the page bridge and the
 * entity API replaced by stubs that log their calls.
 */
import { render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { beforeAll, expect, it, vi } from 'vitest';
import { showLanguage } from '@/i18n';
import { useAuthStore } from '@/stores/auth-store';
import { ok, stubBridge } from '@/test/page-bridge';
import { ACCOUNT, signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { ClientFilesPanel } from './client-files-panel';

signedIn();
// The queries below look for English words.
beforeAll(() => showLanguage('en'));

it('promises only what happens to a file, whose copy on this computer goes, too', async () => {
  useAuthStore.getState().setAuth({ ...ACCOUNT, role: 'owner' });
  // Both stubs write to this one list, so it also records their order.
  const calls: unknown[] = [];
  // The row and its medium have different ids, so a mix-up of the two would show.
  const page = { items: [{ id: 'row', media_id: 'medium', filename: 'Report.pdf' }], total: 1 };
  const remove = vi.fn(async (id: string) => ok(calls.push(id)));
  stubBridge({ deleteFile: async (file: object) => ok(calls.push(file)) });
  vi.stubGlobal('api', {
    entity: () => ({ getPageAdvanced: async () => ok(page), delete: remove }),
  });
  render(<ClientFilesPanel clientId="kim" />, withCache());
  await userEvent.click(await screen.findByRole('button', { name: 'Delete' }));
  // getByText throws when nothing matches, so this line is a check by itself.
  screen.getByText(/document itself may remain on the server/);
  await userEvent.click(screen.getByRole('button', { name: 'Remove' }));
  // The order counts: the file is deleted by its medium id first, then the row by its own id.
  await waitFor(() => expect(calls).toEqual([{ id: 'medium' }, 'row']));
});
