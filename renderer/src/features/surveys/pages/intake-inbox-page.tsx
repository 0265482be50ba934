/*
 * Shows the intake inbox: status chips and a search field on top, the list on the left, the chosen
 * submission on the right. The filter goes into the query, while the search text is applied only
 * to the submissions already loaded. That is why an empty search result points to loading more or
 * to another filter. The selection starts from the tab's params, moves with a click on a row and
 * is cleared once the submission is rejected.
 */
import type { IntakeStatusFilter } from '@shared/surveys/intake';
import { type ReactNode, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ReadView } from '@/components/read-view';
import { Button, EmptyState, NoticeState, PageHeader, SearchInput } from '@/components/ui';
import { FilterChip, FilterChips } from '@/components/ui/filter-chips';
import type { PageProps } from '@/features/contribution';
import { useCurrentMinute } from '@/hooks/use-client-day';
import { useStateFromParams } from '@/hooks/use-state-from-params';
import { InboxRow } from '../components/inbox/inbox-row';
import { SubmissionDetail } from '../components/inbox/submission-detail';
import { useIntakeSubmissions } from '../hooks/use-intake';
import { buildIntakeRows, countByStatus, INTAKE_STATUS_FILTERS } from '../lib/intake-inbox-model';

export function IntakeInboxPage({ params }: PageProps) {
  const { t } = useTranslation();
  const [filter, setFilter] = useState<IntakeStatusFilter>('new');
  const [search, setSearch] = useState('');
  // Never set by default: nobody's health answers open without a click.
  const [{ selectedId }, change] = useStateFromParams(params, ({ submissionId }) => ({
    selectedId: submissionId,
  }));
  const now = useCurrentMinute();
  const read = useIntakeSubmissions(filter);
  // Counts only what is loaded, and gives 0 while there is no data, which hides the number. With
  // 20 new submissions loaded and a further page waiting, the chip reads (20+).
  const count = countByStatus(read.data ?? [])[filter];
  const isSearched = search.trim() !== '';
  // Where a fruitless search can go on: first to the pages not yet loaded, then to the filter for
  // all. With all chosen and everything loaded there is nowhere left, so this is false and no hint
  // appears.
  const wayOn = read.hasNextPage ? 'searchMore' : filter !== 'all' && 'searchAll';
  const hint = isSearched ? wayOn : 'emptyDesc';
  const emptyTitle = filter === 'new' ? 'surveys.intake.emptyNew' : 'surveys.intake.emptyTitle';

  // Handed to ReadView as its child, so it gets the submissions as an argument and need not handle
  // their absence.
  function list(submissions: NonNullable<typeof read.data>): ReactNode {
    // May come out empty although submissions were loaded. The button for the next page is
    // therefore drawn independently of the rows, or a search could not be carried further.
    const rows = buildIntakeRows(submissions, filter, search, now);
    return (
      <>
        {rows.length === 0 && (
          <EmptyState
            icon="tray-in"
            title={t(isSearched ? 'common.nothingFound' : emptyTitle)}
            description={hint && t(`surveys.intake.${hint}`)}
          />
        )}
        {rows.map((row) => (
          <InboxRow
            key={row.id}
            row={row}
            isActive={row.id === selectedId}
            onClick={() => change({ selectedId: row.id })}
          />
        ))}
        {read.hasNextPage && (
          <Button
            variant="secondary"
            className="mt-2 w-full"
            loading={read.isFetchingNextPage}
            onClick={() => read.fetchNextPage()}
          >
            {t('surveys.intake.loadMore')}
          </Button>
        )}
      </>
    );
  }

  // The detail is keyed by the submission, so choosing another one mounts it afresh and no
  // half-made input moves over to a different person. Neither the filter nor the search touches
  // the selection: an open submission stays open even when its row is no longer listed.
  return (
    <div className="flex h-full flex-col">
      <PageHeader
        className="px-6"
        variant="compact"
        title={t('surveys.intake.title')}
        subtitle={t('surveys.intake.subtitle')}
      />
      <div className="flex flex-wrap items-center gap-x-6 gap-y-3 border-hairline border-b px-6 py-4">
        <SearchInput
          value={search}
          onChange={setSearch}
          placeholder={t('surveys.intake.searchPlaceholder')}
          className="w-80"
        />
        <FilterChips>
          {INTAKE_STATUS_FILTERS.map((each) => (
            <FilterChip key={each} pressed={each === filter} onClick={() => setFilter(each)}>
              {t(`surveys.intake.filter.${each}`)}
              {each === filter && count > 0 && ` (${count}${read.hasNextPage ? '+' : ''})`}
            </FilterChip>
          ))}
        </FilterChips>
      </div>
      <div className="flex min-h-0 flex-1">
        <div className="w-1/3 min-w-60 max-w-90 shrink-0 overflow-y-auto border-hairline border-r px-4 py-2">
          <ReadView read={read}>{list}</ReadView>
        </div>
        <div className="min-w-0 flex-1 overflow-y-auto p-6">
          {selectedId ? (
            <SubmissionDetail
              key={selectedId}
              id={selectedId}
              onRejected={() => change({ selectedId: undefined })}
            />
          ) : (
            <NoticeState
              icon="tray-in"
              title={t('surveys.intake.selectTitle')}
              description={t('surveys.intake.selectDesc')}
            />
          )}
        </div>
      </div>
    </div>
  );
}
