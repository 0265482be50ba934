/*
 * Draws the workouts sidebar: a search field, the library of workout templates and links to
 * related screens. The search text lives here and feeds the template query, whose result supplies
 * the error, loading and empty states as well as the rows. Rows open their template in a tab, and
 * the one that belongs to the active tab is marked.
 */
import type { TabErrand } from '@shared/bridge/members/tabs';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { SidebarScreenLink } from '@/components/layout/sidebar-screen-link';
import { LibraryRow } from '@/components/library/library-row';
import { TemplateLibrarySidebar } from '@/components/library/template-library-sidebar';
import { ErrorState, SearchInput, Spinner } from '@/components/ui';
import { EmptyNote } from '@/components/ui/empty-note';
import { useTablePermission } from '@/hooks/use-table-permission';
import { activeTabOf } from '@/lib/tabs/tab-layout';
import { screenTab } from '@/lib/tabs/tab-requests';
import { openTab, useLayoutStore } from '@/stores/layout-store';
import { toWorkoutTemplateListItem, useWorkoutTemplates } from '../hooks/use-workout-templates';
import { workoutTemplateTab } from '../lib/workout-tabs';
import { EntryAction } from './entry-action';
import { SessionHistoryLink } from './session-history-link';

/**
 * Kept outside the component so that each render passes the same object.
 */
const SOURCE = { table: 'workoutTemplates', mapItem: toWorkoutTemplateListItem } as const;

/**
 * With an errand the list opens and is told what to do, as the "new" button does for creating a
 * template; without one it just opens.
 */
const openList = (errand?: TabErrand) =>
  openTab(screenTab('workout-template-list', 'nav.workouts'), errand);

export function WorkoutSidebar() {
  const { t } = useTranslation();
  const [search, setSearch] = useState('');
  // Selects the id alone, so layout changes that leave the active tab as it is cause no new
  // render. Without an active tab it is undefined and no row is marked.
  const activeTabId = useLayoutStore((layout) => activeTabOf(layout)?.id);
  const { canCreate } = useTablePermission('workout_templates');
  // Trimmed here and in each later check, so "  push " searches for "push" and a field of mere
  // spaces counts as no search.
  const list = useWorkoutTemplates(search.trim(), { followNavigation: false });
  // The empty note waits until loading is over without an error, since a total of 0 says nothing
  // before that. It then tells a search without matches from a library without templates.
  return (
    <div className="flex min-h-0 flex-1 flex-col">
      <SearchInput value={search} onChange={setSearch} className="mx-4 mt-2" />
      <div className="flex h-10 shrink-0 items-center justify-between pr-2 pl-4 text-2xs text-foreground-subtle">
        <h3>{t('templateFolders.templates')}</h3>
        {canCreate && (
          <EntryAction icon="plus" onClick={() => openList({ create: 'workout-template' })}>
            {t('workouts.sidebar.new')}
          </EntryAction>
        )}
      </div>
      <div className="flex min-h-0 flex-1 flex-col overflow-y-auto px-2">
        {list.error && <ErrorState variant="compact" error={list.error} onRetry={list.refetch} />}
        {list.isLoading && <Spinner size="sm" className="m-2" />}
        {!list.isLoading && !list.error && list.total === 0 && (
          <EmptyNote className="p-2">
            {t(search.trim() ? 'templateFolders.noMatch' : 'templateFolders.none')}
          </EmptyNote>
        )}
        <TemplateLibrarySidebar
          kind="workout"
          source={SOURCE}
          items={list.templates}
          paging={list.paging}
          searchActive={search.trim() !== ''}
          onNavigate={() => openList()}
          renderItem={(template) => {
            // One tab object serves both the comparison and the click, so the row that was opened
            // is also the one marked as current.
            const tab = workoutTemplateTab(template);
            return (
              <LibraryRow
                icon="clipboard"
                name={template.name}
                current={tab.id === activeTabId}
                onClick={() => openTab(tab)}
              />
            );
          }}
        />
      </div>
      <nav aria-label={t('nav.workouts')} className="border-hairline border-t p-2">
        <SidebarScreenLink
          type="exercise-library"
          icon="dumbbell"
          titleKey="workouts.sidebar.exerciseLibrary"
        />
        <SessionHistoryLink />
        <SidebarScreenLink
          type="activity-catalog"
          icon="run"
          titleKey="workouts.activityCatalog.title"
        />
      </nav>
    </div>
  );
}
