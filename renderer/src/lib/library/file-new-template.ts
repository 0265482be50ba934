import type { LibraryKind } from '@shared/library/template-folders';
import { useAuthStore } from '@/stores/auth-store';
import {
  getLibraryNavigation,
  libraryIdentity,
  navigateTemplateLibrary,
} from '@/stores/library-store';
import { ipc, unwrap } from '../ipc';
import { operationOf } from './folder-actions';
import { ROOT } from './folder-tree';

const shownLibrary = (kind: LibraryKind) => {
  const { userId = '', companyId } = useAuthStore.getState();
  return { userId, identity: libraryIdentity(userId, companyId, kind) };
};

/**
 * Puts a template that was just made into the folder that is open in its library, where its author
 * will look for it. Where that fails, as it does offline, the library shows its top level instead,
 * where the template then lies.
 */
export async function fileNewTemplate(kind: LibraryKind, id: string): Promise<void> {
  const { userId, identity } = shownLibrary(kind);
  const { all, folder } = getLibraryNavigation(identity);
  if (all || folder === ROOT) return;
  try {
    const { revision } = unwrap(await ipc.templateLibraries.folders(kind, userId));
    const move = { action: 'move_template', id, name: '', parentId: folder, revision } as const;
    unwrap(await ipc.templateLibraries.changeFolders(kind, userId, operationOf(move)));
  } catch {
    const now = getLibraryNavigation(identity);
    const isStillThere = now.folder === folder && !now.all;
    if (isStillThere && shownLibrary(kind).identity === identity)
      navigateTemplateLibrary(kind, ROOT);
  }
}
