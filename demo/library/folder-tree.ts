/*
 * Applies one folder operation to the tree of a library and returns a new tree, leaving the given
 * one unchanged, so the caller decides whether to store it. Folders are a flat list linked by
 * `parent_id`, and placements lead from a template to its folder. `applyOperation` checks the
 * target and the template, then passes the work to one of the `with...` functions. The templates
 * are reached through `Templates`, where only the two copy actions write.
 */
import { randomUUID } from 'node:crypto';
import type { FolderOperation, LibraryFolder } from '@shared/library/template-folders';
import { badRequest, notFound, Refusal } from '../http/refusal';

export interface Tree {
  readonly folders: readonly LibraryFolder[];
  /**
   * From template id to folder id, so a template lies in one folder at most; one without an entry
   * lies in none.
   */
  readonly placements: Readonly<Record<string, string>>;
}

/** The templates of one library, wherever they are stored. */
export interface Templates {
  names(): ReadonlyMap<string, string>;
  /** Returns the copy's id. */
  copy(id: string, name: string): string;
}

const nameTaken = () => new Refusal(409, 'CONFLICT', 'template_name_taken');

/**
 * Case does not count: "Reha" and "reha" are the same name.
 */
const holds = (names: Iterable<string>, name: string) =>
  [...names].some((other) => other.toLowerCase() === name.toLowerCase());

/** A folder and everything below it, parents first. */
const branchOf = (tree: Tree, root: LibraryFolder): LibraryFolder[] => [
  root,
  ...tree.folders
    .filter(({ parent_id }) => parent_id === root.id)
    .flatMap((child) => branchOf(tree, child)),
];

/**
 * Adds a folder or replaces the one with the same id. The old state is left out of the comparison,
 * so a folder may keep its name or change only its case. Names must differ among siblings, not
 * across the whole tree.
 */
function withFolder(tree: Tree, folder: LibraryFolder): Tree {
  const others = tree.folders.filter(({ id }) => id !== folder.id);
  const siblings = others.filter(({ parent_id }) => parent_id === folder.parent_id);
  if (
    holds(
      siblings.map(({ name }) => name),
      folder.name,
    )
  )
    throw nameTaken();
  return { ...tree, folders: [...others, folder] };
}

/**
 * The old placement is dropped first; without a folder id none takes its place.
 */
function withPlacement(tree: Tree, templateId: string, folderId: string): Tree {
  const { [templateId]: _before, ...others } = tree.placements;
  return { ...tree, placements: folderId ? { ...others, [templateId]: folderId } : others };
}

/** What the folder held moves to its parent. */
function withoutFolder(tree: Tree, { id, parent_id }: LibraryFolder): Tree {
  const folders = tree.folders
    .filter((folder) => folder.id !== id)
    .map((folder) => (folder.parent_id === id ? { ...folder, parent_id } : folder));
  let result: Tree = { ...tree, folders };
  for (const [template, folder] of Object.entries(tree.placements)) {
    if (folder === id) result = withPlacement(result, template, parent_id);
  }
  return result;
}

/** Template names are unique in a library, so those in a copied folder are numbered. */
function withCopiedBranch(
  tree: Tree,
  source: LibraryFolder,
  root: LibraryFolder,
  templates: Templates,
) {
  // Must come before any template is copied, because a taken folder name throws here.
  let result = withFolder(tree, root);
  const copies = new Map([[source.id, root.id]]);
  // `branchOf` lists parents first, so the copy of a parent is already in `copies` when its
  // children need it. It reads the old tree, so a folder copied into its own branch does not meet
  // its own copy.
  for (const folder of branchOf(tree, source).slice(1)) {
    const copy = { ...folder, id: randomUUID(), parent_id: copies.get(folder.parent_id) ?? '' };
    copies.set(folder.id, copy.id);
    result = { ...result, folders: [...result.folders, copy] };
  }
  for (const [template, folder] of Object.entries(tree.placements)) {
    // Read again for each template, since the previous turn may have added a name. If "Plan" and
    // "Plan (2)" exist, the copy becomes "Plan (3)".
    const names = templates.names();
    const [name, target] = [names.get(template), copies.get(folder)];
    // Passes over folders outside the branch and placements whose template is no longer in the
    // library.
    if (name === undefined || !target) continue;
    let number = 2;
    while (holds(names.values(), `${name} (${number})`)) number += 1;
    result = withPlacement(result, templates.copy(template, `${name} (${number})`), target);
  }
  return result;
}

/** Throws before it copies anything, so a refused operation leaves no trace. */
export function applyOperation(tree: Tree, operation: FolderOperation, templates: Templates): Tree {
  const { action, id, parent_id = '' } = operation;
  const folder = (wanted = id) => {
    const found = tree.folders.find((candidate) => candidate.id === wanted);
    if (!found) throw notFound('Folder');
    return found;
  };
  // A function, so that the name is demanded only by the actions that use one. Blanks alone count
  // as no name.
  const name = () => {
    const given = operation.name?.trim();
    if (!given) throw badRequest('A name is needed', { field: 'name' });
    return given;
  };
  if (parent_id) folder(parent_id);
  if (action.endsWith('_template') && !templates.names().has(id)) throw notFound('Template');

  switch (action) {
    case 'create_folder':
      return withFolder(tree, { id: id || randomUUID(), name: name(), parent_id });
    case 'rename_folder':
      return withFolder(tree, { ...folder(), name: name() });
    case 'move_folder':
      // The branch includes the folder itself. A move below itself would close a circle of
      // parents, and `branchOf` would never end.
      if (branchOf(tree, folder()).some((inner) => inner.id === parent_id)) {
        throw badRequest('A folder cannot move into itself', { field: 'parent_id' });
      }
      return withFolder(tree, { ...folder(), parent_id });
    case 'copy_folder':
      return withCopiedBranch(
        tree,
        folder(),
        { id: randomUUID(), name: name(), parent_id },
        templates,
      );
    case 'delete_folder':
      return withoutFolder(tree, folder());
    case 'move_template':
      return withPlacement(tree, id, parent_id);
    case 'copy_template':
      // Checked before the copy is written. Unlike folder names, template names are compared
      // across the whole library.
      if (holds(templates.names().values(), name())) throw nameTaken();
      return withPlacement(tree, templates.copy(id, name()), parent_id);
  }
}
