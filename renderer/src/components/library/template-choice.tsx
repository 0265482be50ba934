/*
 * Lets the user pick one template from a page of search results, and keeps the current choice
 * visible even if that page does not contain it. The caller owns the page, the search text and the
 * selection; the only data loaded here is the selected template, by its id. That row is put in
 * front of the page's items before the list is drawn. Loading, error and empty states appear above
 * the list and do not replace it, so the choice can still be seen during them.
 */
import type { ComponentProps } from 'react';
import { useTranslation } from 'react-i18next';
import { EmptyState, ErrorState, SearchInput, Spinner } from '@/components/ui';
import { PageNavigation } from '@/components/ui/page-navigation';
import type { IconName } from '@/components/ui/uicon';
import { useLibrarySelection } from '@/hooks/use-library-selection';
import { ChoiceList } from './choice-list';

/**
 * The search field appears above this total, not at it: 5 templates show none, 6 do. Once `search`
 * is not null, the field stays however few results remain.
 */
const SEARCH_ABOVE = 5;

interface TemplateChoiceProps extends Omit<ComponentProps<typeof ChoiceList>, 'label'> {
  icon: IconName;
  table: 'workoutTemplates' | 'nutritionTemplates' | 'supplementTemplates';
  query: {
    readonly paging: NonNullable<ComponentProps<typeof PageNavigation>['paging']>;
    readonly isLoading: boolean;
    readonly isFetching: boolean;
    readonly error: ComponentProps<typeof ErrorState>['error'];
    readonly refetch: () => unknown;
  };
  /** Null until somebody types: a field that was just cleared must not vanish under the cursor. */
  search: string | null;
  onSearch: (search: string) => void;
}

/** Picks the template to assign from a page of a library, with a search once there are many. */
export function TemplateChoice({
  icon,
  table,
  query,
  search,
  onSearch,
  ...choice
}: TemplateChoiceProps) {
  const { t } = useTranslation();
  const { paging, isLoading, isFetching, error, refetch } = query;
  // These are only read here and stay part of `choice`. In the list below, `items` must therefore
  // follow the spread, or the added row would be lost.
  const { items, selectedId } = choice;
  const chosen = useLibrarySelection(table, selectedId).data;
  // What will be assigned stays in sight, whatever is searched for.
  const isListed = !chosen || items.some(({ id }) => id === selectedId);
  // Until the selected template has loaded, it counts as listed and no row is added. With 'a'
  // chosen and only 'b' on the page, the list becomes 'a', 'b'.
  const elsewhere = isListed ? [] : [{ ...chosen, name: chosen.name ?? '', description: null }];
  return (
    <div className="flex flex-col gap-2">
      {(search !== null || paging.total > SEARCH_ABOVE) && (
        <SearchInput
          value={search ?? ''}
          onChange={onSearch}
          placeholder={t('templateFolders.search')}
        />
      )}
      {isLoading && <Spinner size="sm" />}
      {error ? (
        <ErrorState
          title={t('templateFolders.loadTemplatesError')}
          error={error}
          onRetry={refetch}
          retryDisabled={isFetching}
        />
      ) : (
        !isLoading &&
        items.length === 0 && (
          <EmptyState
            icon={icon}
            title={t('templateFolders.none')}
            description={t(search ? 'templateFolders.noMatch' : 'templateFolders.createFirst')}
          />
        )
      )}
      <ChoiceList
        {...choice}
        label={t('templateFolders.templates')}
        items={[...elsewhere, ...items]}
      />
      <PageNavigation paging={paging} />
    </div>
  );
}
