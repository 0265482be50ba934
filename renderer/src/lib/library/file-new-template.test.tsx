/*
 * Checks that a new template is moved into the library folder that is open, and which folder is
 * shown afterwards. The bridge is stubbed, so each test decides how the folder tree answers. The
 * open folder lives in a shared store, which is why each test navigates before it files anything.
 */
import type { FolderOperation } from '@shared/library/template-folders';
import { renderHook, waitFor } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { useCreateWorkoutTemplate } from '@/features/workouts/hooks/use-workout-templates';
import {
  getLibraryNavigation,
  libraryIdentity,
  navigateTemplateLibrary,
} from '@/stores/library-store';
import { ok, stubBridge } from '@/test/page-bridge';
import { ACCOUNT, signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { fileNewTemplate } from './file-new-template';

signedIn();

const shownFolder = () =>
  getLibraryNavigation(libraryIdentity(ACCOUNT.userId, ACCOUNT.companyId, 'workout')).folder;

// The empty string is the top level: after a refused move the template is not in "beginners", so
// the view has to leave that folder.
it.each([
  ['files a new template into the open folder', ok({}), 'beginners'],
  ['shows the top level when the template has to stay there', { success: false }, ''],
])('%s', async (_, response, folder) => {
  const templateFoldersChange = vi.fn().mockResolvedValue(response);
  stubBridge({
    templateFoldersGet: async () => ok({ folders: [], placements: {}, revision: 7 }),
    templateFoldersChange,
  });
  vi.stubGlobal('api', { entity: () => ({ create: async () => ok({ id: 'legs' }) }) });
  navigateTemplateLibrary('workout', 'beginners');
  const { result } = renderHook(() => useCreateWorkoutTemplate(), withCache());
  await result.current.mutateAsync({ name: 'Legs' });
  // Filing may go on after the mutation has resolved, hence the waiting here and for the folder
  // below.
  await waitFor(() => expect(templateFoldersChange).toHaveBeenCalledOnce());
  expect(templateFoldersChange.mock.lastCall?.[2]).toMatchObject({
    action: 'move_template',
    id: 'legs',
    parent_id: 'beginners',
    revision: 7,
  });
  await waitFor(() => expect(shownFolder()).toBe(folder));
});

it('files each of two templates that are made at the same time', async () => {
  let tree = { folders: [], placements: {}, revision: 7 };
  // A move counts only if it names the current revision. If both moves read 7, the first raises it
  // to 8 and the second gets a 409, so both placements can hold only if the second is tried again
  // with the new revision.
  const templateFoldersChange = async (_kind: string, _actor: string, move: FolderOperation) => {
    if (move.revision !== tree.revision) return { success: false, error: 'Changed', status: 409 };
    const placements = { ...tree.placements, [move.id]: move.parent_id };
    tree = { ...tree, placements, revision: tree.revision + 1 };
    return ok(tree);
  };
  stubBridge({ templateFoldersGet: async () => ok(tree), templateFoldersChange });
  navigateTemplateLibrary('workout', 'beginners');
  await Promise.all(['legs', 'arms'].map((id) => fileNewTemplate('workout', id)));
  expect(tree.placements).toEqual({ legs: 'beginners', arms: 'beginners' });
  expect(shownFolder()).toBe('beginners');
});

it('leaves whoever has gone on to another folder there when the template has to stay behind', async () => {
  // `fail` does nothing until `templateFoldersGet` has been called. Loading must therefore have
  // begun by the time `fail()` runs, or `filed` could stay pending.
  let fail = () => {};
  const templateFoldersGet = () =>
    new Promise<never>((_, reject) => {
      fail = () => reject(new Error('Offline'));
    });
  stubBridge({ templateFoldersGet });
  navigateTemplateLibrary('workout', 'beginners');
  const filed = fileNewTemplate('workout', 'legs');
  // The user moves on while the load is still pending, so the later failure must not send them to
  // the top level.
  navigateTemplateLibrary('workout', 'advanced');
  fail();
  await filed;
  expect(shownFolder()).toBe('advanced');
});
