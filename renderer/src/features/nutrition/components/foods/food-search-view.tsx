/*
 * Draws a food search whose state belongs to the caller: the text field, the verification filter,
 * one notice and the list of rows. Input goes to the setters of `search`, and rows, counts and
 * errors come back on the same object. How a row looks is up to `renderRow`, which must put the
 * given `keys` on its button for the key handling to work. That handling spans field and list,
 * since `listProps` go on the element around both.
 */
import {
  FOOD_VERIFICATION_FILTER_VALUES,
  type FoodVerificationFilter,
} from '@shared/nutrition/food-filter';
import type { FoodProduct } from '@shared/nutrition/food-product';
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { ErrorState, SearchInput, Spinner } from '@/components/ui';
import { FilterChip } from '@/components/ui/filter-chips';
import { pressRow, type RowKeyProps, useRowKeys } from '@/hooks/use-row-keys';
import { friendlyError } from '@/lib/friendly-error';
import type { FoodSearch } from '../../hooks/use-food-search';

interface FoodSearchViewProps {
  search: FoodSearch;
  /** Spread `keys` on the row's button. */
  renderRow: (row: FoodProduct, keys: RowKeyProps) => ReactNode;
  /** At the end of the search line. */
  actions?: ReactNode;
  listClassName?: string;
}

export function FoodSearchView({ search, renderRow, actions, listClassName }: FoodSearchViewProps) {
  const { t } = useTranslation();
  // Takes the ids in the order in which the rows are shown. `pressRow` is passed only once a
  // search has been asked.
  const { rowProps, listProps } = useRowKeys(
    search.rows.map(({ id }) => id),
    undefined,
    search.isAsked ? pressRow : undefined,
  );
  // Spreading `false` adds no props, so the wrapper has no key handling while the rows aren't
  // current.
  return (
    // The rows of the former search stay until the next ones are there: no key leads to them.
    <div className="flex min-w-0 flex-col gap-2" {...(search.isCurrent && listProps)}>
      <div className="flex items-center gap-2">
        <SearchInput
          autoFocus
          value={search.text}
          onChange={search.setText}
          placeholder={t('nutrition.foodDb.search')}
          className="max-w-80 flex-1"
        />
        <FoodVerificationFilterChips
          value={search.bucket}
          onChange={search.setBucket}
          counts={search.counts}
        />
        <span className="ml-auto flex">{actions}</span>
      </div>
      <SearchNotice search={search} />
      <ul aria-label={t('nutrition.foodDb.results')} className={listClassName}>
        {search.rows.map((row) => (
          <li key={row.id}>{renderRow(row, rowProps(row.id))}</li>
        ))}
      </ul>
    </div>
  );
}

/**
 * Shows one notice at most, and the order of the checks decides which. An error comes first, even
 * above rows that are still listed; then loading; and rows without an error need no notice.
 */
function SearchNotice({ search }: { search: FoodSearch }) {
  const { t } = useTranslation();
  if (search.error) {
    const message = `${t('nutrition.foodDb.searchFailed')}: ${friendlyError(search.error)}`;
    return (
      <ErrorState
        variant="compact"
        message={message}
        onRetry={search.refetch}
        retryDisabled={search.isFetching}
      />
    );
  }
  if (search.isLoading) return <Spinner size="sm" className="my-2" />;
  if (search.rows.length > 0) return null;
  // Reached only without rows. If `counts.all` is 12, there are matches and the filter hides them;
  // if it is 0 or there are no counts, nothing matched. Before a search is asked, the prompt shows
  // instead of either.
  const outcome = search.counts?.all ? 'filteredOut' : 'noResults';
  return (
    <p className="py-2 text-foreground-muted">
      {t(`nutrition.foodDb.${search.isAsked ? outcome : 'prompt'}`)}
    </p>
  );
}

interface FoodVerificationFilterChipsProps {
  value: FoodVerificationFilter;
  onChange: (bucket: FoodVerificationFilter) => void;
  /**
   * Left out, the chips show their names alone. Once given, a count of 0 is shown as well, since
   * only the record as a whole is tested.
   */
  counts?: Readonly<Record<FoodVerificationFilter, number>> | undefined;
}

function FoodVerificationFilterChips({
  value,
  onChange,
  counts,
}: FoodVerificationFilterChipsProps) {
  const { t } = useTranslation();
  return (
    <fieldset aria-label={t('nutrition.foodFilter.label')} className="flex">
      {FOOD_VERIFICATION_FILTER_VALUES.map((bucket) => (
        <FilterChip key={bucket} pressed={bucket === value} onClick={() => onChange(bucket)}>
          {t(`nutrition.foodFilter.${bucket}`)}
          {counts && (
            <span className="figures text-2xs text-foreground-subtle">{counts[bucket]}</span>
          )}
        </FilterChip>
      ))}
    </fieldset>
  );
}
