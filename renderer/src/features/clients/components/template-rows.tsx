/*
 * Lists templates of whatever kind the caller passes, with a search field above and page
 * navigation below. The caller owns the search text and the query, and supplies each row's
 * description and button.
 */
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { ErrorState, SearchInput } from '@/components/ui';
import { EmptyNote } from '@/components/ui/empty-note';
import { LoadingState } from '@/components/ui/loading-state';
import { PageNavigation } from '@/components/ui/page-navigation';
import type { PageNavigationState } from '@/hooks/use-paged-entity';

interface TemplateRowsProps<Item> {
  search: string;
  onSearch: (text: string) => void;
  read: {
    templates: readonly Item[];
    paging: PageNavigationState;
    isLoading: boolean;
    error: Error | null;
    /**
     * The result is ignored, so a query's own refetch fits whatever it returns.
     */
    refetch(): unknown;
  };
  describe: (item: Item) => string;
  /** The button at a row's end. */
  action: (item: Item) => ReactNode;
}

/**
 * `id` serves as the React key, so it must be unique among the rows shown; `name` is the row's
 * title.
 */
export function TemplateRows<Item extends { id: string; name: string }>({
  search,
  onSearch,
  read,
  describe,
  action,
}: TemplateRowsProps<Item>) {
  const { t } = useTranslation();
  const { templates, isLoading, error } = read;
  // The empty note waits until loading has ended without an error, and its text depends on whether
  // a search is set. Rows are drawn regardless, so any still held stay visible below an error.
  return (
    <div className="flex flex-col gap-2">
      <SearchInput value={search} onChange={onSearch} placeholder={t('common.search')} />
      {isLoading && <LoadingState />}
      {error && <ErrorState variant="compact" error={error} onRetry={read.refetch} />}
      {!isLoading && !error && templates.length === 0 && (
        <EmptyNote>{t(search ? 'common.nothingFound' : 'templateFolders.emptyHere')}</EmptyNote>
      )}
      <ul className="max-h-72 overflow-y-auto">
        {templates.map((item) => (
          <li
            key={item.id}
            className="grid h-9 grid-cols-[3fr_2fr_auto] items-center gap-3 border-hairline border-b last:border-0"
          >
            <span title={item.name} className="truncate font-medium">
              {item.name}
            </span>
            <span className="truncate text-foreground-muted">{describe(item)}</span>
            {action(item)}
          </li>
        ))}
      </ul>
      <PageNavigation paging={read.paging} />
    </div>
  );
}
