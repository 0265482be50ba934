import type { LibraryKind } from '@shared/library/template-folders';
import { useState } from 'react';
import { useLibraryNavigation } from '@/stores/library-store';

/**
 * What narrows a library's list across all folders, such as a search. Whoever then opens a folder
 * wants to see that folder, so it ends there.
 */
export function useLibraryNarrowing<Value>(kind: LibraryKind, none: Value) {
  const navigation = useLibraryNavigation(kind);
  const [{ value, at }, set] = useState({ value: none, at: navigation });
  return [
    at === navigation ? value : none,
    (next: Value) => set({ value: next, at: navigation }),
  ] as const;
}
