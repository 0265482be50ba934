import type { EntityRows } from '@shared/sdk/table-row';
import { useTranslation } from 'react-i18next';
import { useLibraryMetadata } from '@/hooks/use-library-metadata';
import { useLibraryPageScope } from '@/hooks/use-library-page-scope';
import { usePagedEntity } from '@/hooks/use-paged-entity';
import { type LibraryEntity, libraryConditions } from '@/lib/library/library-kinds';
import { useAuthStore } from '@/stores/auth-store';
import { Button } from '../ui/button';
import { type LibraryItem, LibraryItems, type LibraryItemsProps } from './library-items';

export interface LibrarySidebarSource<E extends LibraryEntity, Item extends LibraryItem> {
  readonly table: E;
  /** A supplement template's item then gets its `itemCount`. */
  readonly mapItem: (row: EntityRows[E]) => Item;
}

interface FolderItemsProps<E extends LibraryEntity, Item extends LibraryItem>
  extends Pick<LibraryItemsProps<Item>, 'folders' | 'renderItem'> {
  source: LibrarySidebarSource<E, Item>;
  folderId: string;
}

/** One page of an expanded folder's templates. Each folder pages on its own. */
export function FolderItems<E extends LibraryEntity, Item extends LibraryItem>({
  source,
  folderId,
  ...shown
}: FolderItemsProps<E, Item>) {
  const { t } = useTranslation();
  const { kind } = shown.folders;
  const { userId, companyId } = useAuthStore();
  const scope = useLibraryPageScope(kind, '', true, folderId);
  const filters = [...scope.filters, ...libraryConditions(kind, userId, companyId)];
  const page = usePagedEntity(
    source.table,
    { filters, orderBy: 'name', orderDir: 'ASC' },
    { enabled: scope.ready },
  );
  const items = page.data?.items.map((row) => source.mapItem(row)) ?? [];
  const ids = items.map(({ id }) => id);
  const isCounted = kind === 'supplement' && ids.length > 0;
  const counts = useLibraryMetadata('supplement', ids, isCounted);
  const queries = isCounted ? [page, counts] : [page];

  if (queries.some(({ isError }) => isError)) {
    const retry = () => Promise.all(queries.map(({ refetch }) => refetch()));
    return (
      <li>
        <Button type="button" variant="ghost" size="sm" onClick={retry}>
          {t('common.retry')}
        </Button>
      </li>
    );
  }
  if (queries.some(({ data }) => !data)) {
    return <li className="px-2 text-foreground-subtle leading-8">{t('common.loading')}</li>;
  }
  const counted = (item: Item) => ({ ...item, itemCount: counts.data?.itemCounts[item.id] ?? 0 });
  return (
    <LibraryItems {...shown} items={isCounted ? items.map(counted) : items} paging={page.paging} />
  );
}
