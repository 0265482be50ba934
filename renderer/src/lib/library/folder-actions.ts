/*
 * Carries an action on a library's folders or templates from the menu to the operation that is
 * sent. A subject and the current tree make a draft, a form fills in the name or target that
 * `ACTION_FIELDS` asks for, and `operationOf` turns the draft into the request. The tree's
 * revision goes through unchanged, so an action stays tied to the tree it was begun on.
 */
import { isOneOf } from '@shared/core/guards';
import {
  FOLDER_OPS,
  type FolderOp,
  type FolderOperation,
  type LibraryFolders,
} from '@shared/library/template-folders';
import { trackUsage } from '../usage/reporting';
import { folderOf, folderPath, liesInFolder, ROOT } from './folder-tree';

/** What an action is about. */
export interface LibrarySubject {
  readonly type: 'folder' | 'template';
  readonly id: string;
  readonly name: string;
}

/** An action that the user has begun, with the revision of the tree that was shown then. */
export interface FolderDraft {
  readonly action: FolderOp;
  readonly id: string;
  readonly name: string;
  readonly parentId: string;
  readonly revision: number;
}

/** What each action's form asks for. */
export const ACTION_FIELDS = {
  create_folder: { name: true, target: true },
  rename_folder: { name: true, target: false },
  move_folder: { name: false, target: true },
  copy_folder: { name: true, target: true },
  delete_folder: { name: false, target: false },
  move_template: { name: false, target: true },
  copy_template: { name: true, target: true },
} as const satisfies Record<FolderOp, object>;

const isCopy = (action: FolderOp) => action === 'copy_folder' || action === 'copy_template';

/** The menu of a folder or template. */
export function actionsOn({ type }: LibrarySubject, canCopy: boolean): readonly FolderOp[] {
  const actions: readonly FolderOp[] =
    type === 'folder'
      ? ['create_folder', 'rename_folder', 'move_folder', 'copy_folder', 'delete_folder']
      : ['move_template', 'copy_template'];
  // Without `canCopy` a template's menu shrinks to `move_template` alone.
  return actions.filter((action) => canCopy || !isCopy(action));
}

/**
 * The id is made with the draft, not with the operation, so sending one draft twice names the same
 * folder.
 */
export const newFolder = ({ revision }: LibraryFolders, parentId: string): FolderDraft => ({
  action: 'create_folder',
  id: crypto.randomUUID(),
  name: '',
  parentId,
  revision,
});

/** `copySuffix` tells the name of a copy from the original's. */
export function beginAction(
  tree: LibraryFolders,
  action: FolderOp,
  subject: LibrarySubject,
  copySuffix: string,
): FolderDraft {
  if (action === 'create_folder') return newFolder(tree, subject.id);
  return {
    action,
    id: subject.id,
    name: isCopy(action) ? `${subject.name} (${copySuffix})` : subject.name,
    parentId: parentOf(tree, subject),
    revision: tree.revision,
  };
}

/**
 * Each call makes a fresh `operation_id`, even for the same draft. The name is left out, not sent
 * empty, where `ACTION_FIELDS` asks for none: for a move or a deletion the spread of `false` adds
 * nothing.
 */
export const operationOf = ({
  action,
  id,
  name,
  parentId,
  revision,
}: FolderDraft): FolderOperation => ({
  action,
  id,
  revision,
  parent_id: parentId,
  operation_id: crypto.randomUUID(),
  ...(ACTION_FIELDS[action].name && { name: name.trim() }),
});

/**
 * A folder's path ends with the folder itself, so its parent is second to last: in A / B, B yields
 * the id of A. A folder at the top level has a path of one and yields `ROOT`.
 */
export const parentOf = (tree: LibraryFolders, { type, id }: LibrarySubject): string =>
  type === 'template' ? folderOf(tree, id) : (folderPath(tree, id).at(-2)?.id ?? ROOT);

/** False where the subject is already, and for a folder inside itself. */
export const canMoveTo = (tree: LibraryFolders, subject: LibrarySubject, target: string): boolean =>
  parentOf(tree, subject) !== target && !liesInFolder(tree, target, subject.id);

export const folderOpUsage = (action: string): FolderOp | null =>
  isOneOf(FOLDER_OPS, action) ? action : null;

export function reportFolderOp(action: string): void {
  const op = folderOpUsage(action);
  if (op) trackUsage('template_folder_used', { op });
}
