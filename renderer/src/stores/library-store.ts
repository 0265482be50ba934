import type { LibraryKind } from '@shared/library/template-folders';
import { create } from 'zustand';
import { persist } from 'zustand/middleware';
import { ROOT } from '@/lib/library/folder-tree';
import { LIBRARIES } from '@/lib/library/library-kinds';
import { onAccountReset } from './account-reset';
import { useAuthStore } from './auth-store';
import { followOtherWindows } from './follow-other-windows';
import { useActiveTab } from './layout-store';

/** The location that a library's sidebar and its list page share. */
export interface LibraryNavigation {
  /** The list shows the whole library, not one folder. */
  readonly all: boolean;
  readonly folder: string;
}

const AT_ROOT: LibraryNavigation = { all: false, folder: ROOT };

export const useLibraryState = create<{
  readonly navigation: Readonly<Record<string, LibraryNavigation>>;
}>()(persist(() => ({ navigation: {} }), { name: 'quorvandel-library' }));

// The list may have a window of its own.
followOtherWindows(useLibraryState);
onAccountReset(() => useLibraryState.setState({ navigation: {} }));

export const libraryIdentity = (
  actor: string | undefined,
  company: string | undefined,
  kind: LibraryKind,
): string => `${actor}:${company}:${kind}`;

export const getLibraryNavigation = (identity: string): LibraryNavigation =>
  useLibraryState.getState().navigation[identity] ?? AT_ROOT;

export function useLibraryNavigation(kind: LibraryKind): LibraryNavigation {
  const { userId, companyId } = useAuthStore();
  return useLibraryState(() => getLibraryNavigation(libraryIdentity(userId, companyId, kind)));
}

export function navigateTemplateLibrary(kind: LibraryKind, folder: string, all = false): void {
  const { userId, companyId } = useAuthStore.getState();
  useLibraryState.setState(({ navigation }) => ({
    navigation: { ...navigation, [libraryIdentity(userId, companyId, kind)]: { all, folder } },
  }));
}

/** The list page has a search of its own, so sidebars hide theirs meanwhile. */
export const useLibraryListActive = (kind: LibraryKind): boolean =>
  useActiveTab()?.type === LIBRARIES[kind].listTab;
