/*
 * Builds one page of templates from several reads. The folder scope comes first, since the page
 * query waits until it is ready; the rows found then supply the ids for the item counts, which are
 * merged in last.
 */
import type { LibraryKind } from '@shared/library/template-folders';
import type { PageFilter, PageQuery } from '@shared/mirror/page-query';
import type { EntityRows } from '@shared/sdk/table-row';
import { useMemo } from 'react';
import { type LibraryEntity, libraryConditions } from '@/lib/library/library-kinds';
import { useAuthStore } from '@/stores/auth-store';
import { useLibraryMetadata } from './use-library-metadata';
import { type LibraryListOptions, useLibraryPageScope } from './use-library-page-scope';
import { usePagedEntity } from './use-paged-entity';

export interface LibraryTemplates<E extends LibraryEntity, Item> {
  readonly kind: LibraryKind;
  readonly table: E;
  /**
   * Keep this function stable between renders: the list is memoized on it, and a new one maps
   * every row again.
   */
  readonly mapItem: (row: EntityRows[E]) => Item;
  readonly order: Pick<PageQuery, 'orderBy' | 'orderDir'>;
}

/** One page of a library: of its selected folder, or of all names that contain `search`. */
export function useLibraryTemplates<E extends LibraryEntity, Item>(
  { kind, table, mapItem, order }: LibraryTemplates<E, Item>,
  search: string,
  { followNavigation = true, folderId, enabled = true }: LibraryListOptions = {},
  /** Like a search, these span all folders. */
  filters: readonly PageFilter[] = [],
) {
  const { userId, companyId } = useAuthStore();
  // With `filters` present, `'*'` merely counts as a non-empty search and lifts the folder limit.
  // The name condition below still uses the real `search`.
  const scope = useLibraryPageScope(
    kind,
    filters.length > 0 ? '*' : search,
    followNavigation,
    folderId,
  );
  const named: PageFilter[] = search
    ? [{ field: 'name', type: 'text', op: 'contains', value: search }]
    : [];
  const { data, paging, isLoading, isFetching, error, refetch } = usePagedEntity(
    table,
    {
      ...order,
      filters: [
        ...scope.filters,
        ...filters,
        ...libraryConditions(kind, userId, companyId),
        ...named,
      ],
    },
    { enabled: enabled && scope.ready },
  );
  // A supplement template gets its `itemCount`, from one aggregate for the page.
  const ids = kind === 'supplement' ? (data?.items.map(({ id }) => String(id)) ?? []) : [];
  // For other kinds `ids` is empty, which keeps this query disabled and `itemCounts` undefined.
  const counts = useLibraryMetadata('supplement', ids);
  const itemCounts = counts.data?.itemCounts;
  // Rows appear without `itemCount` until the counts arrive. After that, a template missing from
  // them gets 0.
  const templates = useMemo(
    () =>
      data?.items.map(
        (row): Item =>
          itemCounts
            ? { ...mapItem(row), itemCount: itemCounts[String(row.id)] ?? 0 }
            : mapItem(row),
      ) ?? [],
    [data, mapItem, itemCounts],
  );
  return {
    templates,
    paging,
    isLoading: isLoading || !scope.ready,
    isFetching,
    error: error ?? counts.error,
    // The counts are read again here only if they had failed.
    refetch: () => Promise.all([refetch(), counts.error && counts.refetch()]),
  };
}
