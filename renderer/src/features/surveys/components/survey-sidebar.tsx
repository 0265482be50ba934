/*
 * The surveys sidebar: search and status filter, links to the list, to a new survey and to the
 * intake inbox, and below them the template library. Without a filter the library browses its own
 * source. With one, useSurveys fetches the matches and the same library component shows them as
 * items. While the list page is active, the sidebar's filter is hidden and ignored, since that
 * page brings its own.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { SidebarNavItem } from '@/components/layout/sidebar-nav';
import { TemplateLibrarySidebar } from '@/components/library/template-library-sidebar';
import { ReadView } from '@/components/read-view';
import { EmptyState, SearchInput } from '@/components/ui';
import { CountBadge } from '@/components/ui/count-badge';
import { ROOT } from '@/lib/library/folder-tree';
import { useActiveTab } from '@/stores/layout-store';
import { navigateTemplateLibrary, useLibraryListActive } from '@/stores/library-store';
import { useIntakeUnreadCount } from '../hooks/use-intake';
import { useSurveys } from '../hooks/use-surveys';
import { type SurveyListItem, type SurveyStatus, toSurveyListItem } from '../lib/survey-records';
import { openIntakeInbox, openSurveyBuilder, openSurveyList } from '../lib/survey-tabs';
import { SurveyStatusBadge } from './survey-badges';
import { SurveyStatusFilter } from './survey-status-filter';

/**
 * Kept outside the component so that the library gets the same object on each render.
 */
const SOURCE = { table: 'surveys', mapItem: toSurveyListItem } as const;

/**
 * Resets the library to its root before opening the list, so that the list does not open inside
 * the folder visited last.
 */
function showAll(): void {
  navigateTemplateLibrary('survey', ROOT, true);
  openSurveyList();
}

export function SurveySidebar() {
  const { t } = useTranslation();
  const [typed, setTyped] = useState('');
  const [status, setStatus] = useState<SurveyStatus | null>(null);
  // The list page has its own search and filters.
  const isListActive = useLibraryListActive('survey');
  const search = typed.trim();
  // Typing only spaces trims to nothing and does not count as a filter. What was typed stays in
  // the state while the list page is active, and applies again once the user leaves it.
  const isFiltered = !isListActive && (search !== '' || status !== null);
  // A hook must run on each render, so the query is switched by enabled and not by a condition
  // around the call.
  const found = useSurveys({ search, status, followNavigation: false, enabled: isFiltered });
  const unread = useIntakeUnreadCount();
  const tab = useActiveTab();

  // Serves both modes: it gets the matches while a filter is set and an empty array otherwise,
  // with searchActive telling the library which of the two applies. A row counts as open if the
  // active tab carries its survey id, whatever type of tab that is.
  const library = (items: readonly SurveyListItem[]) => (
    <TemplateLibrarySidebar
      kind="survey"
      source={SOURCE}
      items={items}
      paging={found.paging}
      searchActive={isFiltered}
      showAllLink={false}
      renderItem={(survey) => (
        <SidebarRow survey={survey} isOpen={survey.id === tab?.params.surveyId} />
      )}
      onNavigate={() => openSurveyList()}
    />
  );

  // An empty search result gets its own message here. Without a filter the library is drawn
  // straight away, outside ReadView, because the query is disabled and there is no result to wait
  // for.
  return (
    <div className="flex flex-1 flex-col p-2">
      {!isListActive && (
        <div className="mx-2 mb-2 flex flex-col gap-2">
          <SearchInput
            value={typed}
            onChange={setTyped}
            placeholder={t('surveys.searchPlaceholder')}
          />
          <SurveyStatusFilter value={status} onChange={setStatus} className="w-full" />
        </div>
      )}
      <SidebarNavItem icon="list" onClick={showAll}>
        {t('surveys.sidebar.all')}
      </SidebarNavItem>
      <SidebarNavItem icon="plus" onClick={() => openSurveyList({ create: 'survey' })}>
        {t('surveys.list.new')}
      </SidebarNavItem>
      <SidebarNavItem
        icon="tray-in"
        current={tab?.type === 'intake-inbox'}
        onClick={openIntakeInbox}
      >
        <span className="flex items-center gap-2">
          {t('surveys.intake.title')}
          <CountBadge count={unread} />
        </span>
      </SidebarNavItem>
      {isFiltered ? (
        <ReadView read={found}>
          {(surveys) =>
            surveys.length > 0 ? (
              library(surveys)
            ) : (
              <EmptyState icon="search" title={t('surveys.companyList.noMatch')} />
            )
          }
        </ReadView>
      ) : (
        library([])
      )}
    </div>
  );
}

function SidebarRow({ survey, isOpen }: { survey: SurveyListItem; isOpen: boolean }) {
  const { t } = useTranslation();
  // aria-current is left out for a closed survey instead of being false. React would write false
  // as an attribute value, and the highlight matches any element that has the attribute.
  return (
    <button
      type="button"
      data-template-drag-handle=""
      aria-current={isOpen || undefined}
      onClick={() => openSurveyBuilder(survey)}
      className="block h-12 w-full rounded-control px-2 text-left -outline-offset-2 hover:bg-surface-2 aria-[current]:bg-surface-2"
    >
      <span className="flex items-center justify-between gap-2">
        <span className="truncate" title={survey.name}>
          {survey.name}
        </span>
        <SurveyStatusBadge status={survey.status} />
      </span>
      <span className="block truncate text-2xs text-foreground-muted">
        {t('surveys.questionCount', { count: survey.questionCount })} ·{' '}
        {t('surveys.pageCount', { count: survey.pageCount })}
      </span>
    </button>
  );
}
