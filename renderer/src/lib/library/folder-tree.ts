import type { LibraryFolder, LibraryFolders } from '@shared/library/template-folders';
import type { PageFilter } from '@shared/mirror/page-query';
import { whereIn } from '../query/filters';

/** The id of the library's top level. */
export const ROOT = '';

/** A folder that was deleted meanwhile counts as the root. */
export const existingFolder = ({ folders }: LibraryFolders, id: string | undefined): string =>
  folders.find((folder) => folder.id === id)?.id ?? ROOT;

export const folderOf = (tree: LibraryFolders, templateId: string): string =>
  existingFolder(tree, tree.placements[templateId]);

export function subfoldersOf(tree: LibraryFolders, parent: string): LibraryFolder[] {
  const { compare } = new Intl.Collator(undefined, { numeric: true });
  return tree.folders
    .filter(({ parent_id }) => existingFolder(tree, parent_id) === parent)
    .sort((a, b) => compare(a.name, b.name));
}

/** From the top level down to the folder; empty for the root. */
export function folderPath({ folders }: LibraryFolders, id: string): LibraryFolder[] {
  const path: LibraryFolder[] = [];
  let folder = folders.find((each) => each.id === id);
  while (folder && !path.includes(folder)) {
    path.unshift(folder);
    const { parent_id } = folder;
    folder = folders.find((each) => each.id === parent_id);
  }
  return path;
}

export const liesInFolder = (tree: LibraryFolders, id: string, ancestor: string): boolean =>
  folderPath(tree, id).some((folder) => folder.id === ancestor);

/** Every folder with its whole path as label, in the order of the tree. */
export const folderOptions = (
  tree: LibraryFolders,
  parent = ROOT,
  prefix = '',
): { value: string; label: string }[] =>
  subfoldersOf(tree, parent).flatMap(({ id, name }) => [
    { value: id, label: prefix + name },
    ...folderOptions(tree, id, `${prefix}${name} / `),
  ]);

/** Selects one folder's templates in the query itself, before the page is cut. */
export function membershipFilter(tree: LibraryFolders, selected: string): PageFilter {
  const folder = existingFolder(tree, selected);
  const wanted = new Set(folder === ROOT ? tree.folders.map(({ id }) => id) : [folder]);
  const ids = Object.entries(tree.placements)
    .filter(([, placement]) => wanted.has(placement))
    .map(([id]) => id)
    .sort();
  if (folder === ROOT) return { field: 'id', type: 'text', op: 'notIn', value: ids };
  // A page query can't express an empty list, and no id is ever empty.
  return whereIn('id', ids.length > 0 ? ids : ['']);
}
