/*
 * Shows responses as a searchable list in pages, with at most one row open. The timeline is built
 * from all responses and not from the found ones, so a search never changes what a row is compared
 * with. A link and the stepper inside a row both end in goTo; the following renders then clear the
 * search or turn the page until the row is on screen, where arrive focuses it and ends the quest.
 */
import { containsText } from '@shared/text/contains-text';
import { useCallback, useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { EmptyState, SearchInput } from '@/components/ui';
import { PageNavigation } from '@/components/ui/page-navigation';
import { useListPage } from '@/hooks/use-list-page';
import { usePersonNameResolver } from '@/hooks/use-person-name-resolver';
import { versionAnsweredBy } from '../../lib/answered-version';
import { buildResponseTimeline } from '../../lib/response-diff';
import type { SurveyDetail, SurveyResponseDetail } from '../../lib/survey-records';
import { ResponseRow } from './response-row';

const PAGE_SIZE = 50;

interface ResponseListProps {
  responses: readonly SurveyResponseDetail[];
  survey: SurveyDetail | null | undefined;
  pasts?: readonly SurveyDetail[] | undefined;
  /** Opened once, as soon as it is among the responses. */
  linkedId: string | undefined;
  /** Shows at once what one client has answered last. */
  opensNewest?: boolean;
}

export function ResponseList({
  responses,
  survey,
  pasts,
  linkedId,
  opensNewest = false,
}: ResponseListProps) {
  const { t } = useTranslation();
  const personName = usePersonNameResolver();
  const [search, setSearch] = useState('');
  // Takes the first submitted response, which is the latest one only if the responses come newest
  // first. It is read once, on mounting.
  const [openId, setOpenId] = useState(() =>
    opensNewest ? responses.find(({ submittedAt }) => submittedAt)?.id : undefined,
  );
  /** The row that was reached without a click on it, and so must be brought into view. */
  const [soughtId, setSoughtId] = useState<string>();
  // The link that was already followed. Without it, each render would open the linked row again
  // after the user had closed it.
  const [followedId, setFollowedId] = useState<string>();
  const timeline = useMemo(() => buildResponseTimeline(responses), [responses]);

  const nameOf = ({ userId }: SurveyResponseDetail) =>
    userId ? personName(userId) : t('surveys.responsesPage.anonymous');
  const found = responses.filter((row) => containsText(search, nameOf(row), row.notes));
  const { shown, paging } = useListPage(found, PAGE_SIZE, search.trim());

  function goTo(id: string): void {
    setOpenId(id);
    setSoughtId(id);
  }

  // Runs while rendering, and followedId stops it from looping. A link whose response has not
  // arrived yet is not marked as followed, so it still works once the data is there.
  if (linkedId && linkedId !== followedId && timeline.has(linkedId)) {
    setFollowedId(linkedId);
    goTo(linkedId);
  }
  // At position 50 the page index becomes floor(50 / 50) = 1, the second page. A row that the
  // search excludes has no position, so the search is cleared first and the next render finds it.
  // The timeline check keeps an unknown id from repeating this without end.
  if (soughtId && timeline.has(soughtId) && !shown.some(({ id }) => id === soughtId)) {
    const position = found.findIndex(({ id }) => id === soughtId);
    if (position < 0) setSearch('');
    else paging.setPageIndex(Math.floor(position / PAGE_SIZE));
  }

  // Must keep its identity, or React would detach and attach the ref on each render. It is called
  // with null once soughtId is cleared and the row loses its anchor. Focusing does not scroll, so
  // that the whole list item, not just the button, is brought into view.
  const arrive = useCallback((summary: HTMLButtonElement | null) => {
    if (!summary) return;
    summary.focus({ preventScroll: true });
    summary.parentElement?.scrollIntoView({ block: 'nearest' });
    setSoughtId(undefined);
  }, []);

  if (responses.length === 0) {
    // Compared strictly with null: while the survey is still undefined, the list must not speak of
    // a template.
    const isTemplate = survey?.clientContractId === null;
    return (
      <EmptyState
        icon="chart-pie"
        title={t(
          isTemplate ? 'surveys.responsesPage.templateTitle' : 'surveys.responsesPage.emptyTitle',
        )}
        description={t(
          isTemplate ? 'surveys.responsesPage.emptyTemplate' : 'surveys.responsesPage.emptyDesc',
        )}
      />
    );
  }
  return (
    <>
      <SearchInput
        value={search}
        onChange={setSearch}
        placeholder={t('surveys.responsesPage.search')}
        className="max-w-80"
      />
      {found.length === 0 && <EmptyState icon="search" title={t('common.nothingFound')} />}
      <ul>
        {shown.map((row) => {
          const entry = timeline.get(row.id);
          return (
            <ResponseRow
              key={row.id}
              row={row}
              entry={entry}
              respondent={nameOf(row)}
              expanded={row.id === openId}
              anchor={row.id === soughtId ? arrive : undefined}
              schema={versionAnsweredBy(entry?.response, survey, pasts)}
              previousSchema={versionAnsweredBy(entry?.previous, survey, pasts)}
              onToggle={() => setOpenId(row.id === openId ? undefined : row.id)}
              onNavigate={goTo}
            />
          );
        })}
      </ul>
      <PageNavigation paging={paging} />
    </>
  );
}
