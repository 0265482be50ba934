import type { LibraryKind } from '@shared/library/template-folders';
import { useAuthStore } from '@/stores/auth-store';
import {
  getLibraryNavigation,
  libraryIdentity,
  navigateTemplateLibrary,
} from '@/stores/library-store';
import { hasStatus, ipc, unwrap } from '../ipc';
import { type FolderDraft, operationOf } from './folder-actions';
import { ROOT } from './folder-tree';

const shownLibrary = (kind: LibraryKind) => {
  const { userId = '', companyId } = useAuthStore.getState();
  return { userId, identity: libraryIdentity(userId, companyId, kind) };
};

/** Each change of the tree, as for a template that is made at the same time, calls for another try. */
async function moveTemplate(
  kind: LibraryKind,
  actor: string,
  { id, parentId }: Pick<FolderDraft, 'id' | 'parentId'>,
  refusedAt?: number,
): Promise<void> {
  const { revision } = unwrap(await ipc.templateLibraries.folders(kind, actor));
  const move = { action: 'move_template', id, name: '', parentId, revision } as const;
  try {
    unwrap(await ipc.templateLibraries.changeFolders(kind, actor, operationOf(move)));
  } catch (error) {
    if (!hasStatus(error, 409) || revision === refusedAt) throw error;
    await moveTemplate(kind, actor, move, revision);
  }
}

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
    await moveTemplate(kind, userId, { id, parentId: folder });
  } catch {
    const now = getLibraryNavigation(identity);
    const isStillThere = now.folder === folder && !now.all;
    if (isStillThere && shownLibrary(kind).identity === identity)
      navigateTemplateLibrary(kind, ROOT);
  }
}
