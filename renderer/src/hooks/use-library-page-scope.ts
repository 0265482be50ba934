import type { LibraryKind } from '@shared/library/template-folders';
import type { PageFilter } from '@shared/mirror/page-query';
import { useMemo } from 'react';
import { membershipFilter } from '@/lib/library/folder-tree';
import { useLibraryNavigation } from '@/stores/library-store';
import { useLibraryTree } from './use-library-tree';

/** The options of every template list hook. */
export interface LibraryListOptions {
  /** False ignores the library's navigation, as pickers do. */
  readonly followNavigation?: boolean | undefined;
  /** Reads this folder instead of the navigation's. */
  readonly folderId?: string | undefined;
  readonly enabled?: boolean | undefined;
}

/**
 * Limits a template list to the selected folder: put `filters` first, and query only when `ready`.
 * Any search text lifts the limit; pass "*" for a library-wide filter of your own.
 */
export function useLibraryPageScope(
  kind: LibraryKind,
  search = '',
  followNavigation = true,
  folderOverride?: string,
): { readonly filters: readonly PageFilter[]; readonly ready: boolean } {
  const navigation = useLibraryNavigation(kind);
  const { tree, isSettled } = useLibraryTree(kind, followNavigation);
  const isLifted = !followNavigation || search !== '';
  const folder = folderOverride ?? (navigation.all ? null : navigation.folder);
  const filters = useMemo(
    () => (isLifted || !tree || folder === null ? [] : [membershipFilter(tree, folder)]),
    [isLifted, tree, folder],
  );
  return { filters, ready: isLifted || isSettled };
}
