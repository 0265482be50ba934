/*
 * Builds the task sidebar: links to the task screens, a search with status filters, the matching
 * tasks and a foldable tree of templates. The search text drives both the task list and the tree,
 * while the status narrows the tasks alone. A click on a task opens it, and the active tab in turn
 * decides which row is highlighted.
 */
import { isTaskOpen, TASK_STATUSES } from '@shared/tasks/vocabulary';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { SidebarScreenLink } from '@/components/layout/sidebar-screen-link';
import { ErrorState, SearchInput, UIcon } from '@/components/ui';
import { EmptyNote } from '@/components/ui/empty-note';
import { LoadingState } from '@/components/ui/loading-state';
import { useActorScope } from '@/hooks/use-actor-scope';
import { useAuthStore } from '@/stores/auth-store';
import { useActiveTab } from '@/stores/layout-store';
import { useOpenTask } from '../hooks/use-open-task';
import { useTaskTitle } from '../hooks/use-task-title';
import { useTasks } from '../hooks/use-tasks';
import { DueDay, PriorityDot, StatusBadge } from './task-marks';
import { TaskTemplateTree } from './task-template-tree';
import { TaskVisibleList } from './task-visible-list';

/**
 * Each entry holds the screen's type, its icon and the key of its title, in the order shown. The
 * as const keeps the literal types, so that a mistyped value can be caught by the compiler. The
 * 'task-board' entry also carries the count of open tasks, so renaming it means changing the check
 * in the nav too.
 */
const SCREENS = [
  ['task-board', 'bookmark', 'tasks.sidebar.board'],
  ['task-timeline', 'calendar', 'tasks.sidebar.timeline'],
  ['task-epics', 'flag', 'tasks.sidebar.epics'],
  ['task-smart-lists', 'filter', 'tasks.sidebar.smartLists'],
  ['task-templates', 'file-copy', 'tasks.sidebar.templatesTabTitle'],
  ['task-generators', 'refresh', 'tasks.sidebar.generators'],
  ['task-reports', 'chart-bar', 'tasks.sidebar.reports'],
  ['task-custom-fields', 'hashtag', 'tasks.sidebar.customFields'],
] as const;

export function TaskSidebar() {
  const { t } = useTranslation();
  const [search, setSearch] = useState('');
  // An empty string means no filter. A click on the pressed status sets it back to that, so at
  // most one status is active.
  const [status, setStatus] = useState('');
  const [foldersOpen, setFoldersOpen] = useState(false);
  // A search opens the templates, so that matches there are not overlooked. foldersOpen is left
  // alone by this, and clearing the search brings back the state the user chose. Spaces alone do
  // not count as a search.
  const showsTemplates = foldersOpen || search.trim() !== '';
  // Counted from the list without filters, so the number beside the board does not change while
  // the user searches.
  const open = useTasks().tasks.filter((task) => isTaskOpen(task.status)).length;
  const { tasks, hasData, error, refetch } = useTasks({ search, status });
  // The default gives includes a string to look for when there is no user id.
  const { userId = '' } = useAuthStore();
  // Used to put the user's own tasks first. The sort is stable, so both groups keep the order in
  // which useTasks returned them, and toSorted leaves that list itself unchanged.
  const isMine = ({ ownerIds }: (typeof tasks)[number]) => ownerIds.includes(userId);
  // One string that stands for the actor, the search and the status together. JSON keeps the parts
  // distinct: searching for 'x' without a status gives other text than status 'x' without a
  // search, which plain joining would not ensure.
  const scope = JSON.stringify([useActorScope(), search, status]);
  // There may be no active tab, or one without a task, and then no row is selected.
  const tab = useActiveTab();
  const openTask = useOpenTask();
  const titleOf = useTaskTitle();
  // Loading shows only when there is neither data nor an error, and the empty note only once data
  // has arrived, with different words if a filter is set. In the rows, aria-current falls back to
  // undefined instead of false: React would write false out as an attribute, and the
  // aria-[current] style matches any element that has the attribute, so every row would look
  // selected.
  return (
    <div className="flex min-h-0 flex-1 flex-col">
      <nav className="border-hairline border-b p-2">
        {SCREENS.map(([type, icon, titleKey]) => (
          <SidebarScreenLink key={type} type={type} icon={icon} titleKey={titleKey}>
            {type === 'task-board' && open > 0 && (
              <span className="figures absolute right-2 text-foreground-muted">{open}</span>
            )}
          </SidebarScreenLink>
        ))}
      </nav>
      <div className="flex flex-col gap-2 px-4 py-3">
        <SearchInput
          value={search}
          onChange={setSearch}
          placeholder={t('tasks.sidebar.searchPlaceholder')}
        />
        <div className="grid grid-cols-[repeat(3,auto)] gap-1">
          {TASK_STATUSES.map((each) => (
            <button
              key={each}
              type="button"
              aria-pressed={status === each}
              onClick={() => setStatus(status === each ? '' : each)}
              className="h-6 truncate rounded-control border border-hairline px-1 text-2xs text-foreground-muted hover:text-foreground aria-pressed:border-edge aria-pressed:bg-surface-2 aria-pressed:text-foreground"
            >
              {t(`tasks.status.${each}`)}
            </button>
          ))}
        </div>
      </div>
      <div className="min-h-0 flex-1 overflow-y-auto px-2">
        {error && <ErrorState variant="compact" error={error} onRetry={refetch} />}
        {!hasData && !error && <LoadingState />}
        {hasData && tasks.length === 0 && (
          <EmptyNote className="p-2">
            {t(search || status ? 'common.nothingFound' : 'tasks.board.emptyTitle')}
          </EmptyNote>
        )}
        <TaskVisibleList
          items={tasks.toSorted((a, b) => Number(isMine(b)) - Number(isMine(a)))}
          scope={scope}
          initialCount={50}
          selectedId={tab?.params.taskId}
          renderItem={(task) => (
            <button
              type="button"
              title={titleOf(task)}
              aria-current={task.id === tab?.params.taskId || undefined}
              onClick={() => openTask(task)}
              className="grid h-13 w-full grid-cols-[8px_minmax(0,1fr)] content-center items-center gap-x-2 rounded-control px-2 text-left -outline-offset-2 hover:bg-surface-2 aria-[current]:bg-surface-2"
            >
              <PriorityDot priority={task.priority} />
              <span className="truncate">{titleOf(task)}</span>
              <span className="col-start-2 flex items-center justify-between text-2xs">
                <DueDay task={task} labelled />
                <StatusBadge status={task.status} />
              </span>
            </button>
          )}
        />
      </div>
      <div className="flex max-h-[40%] shrink-0 flex-col border-hairline border-t">
        <button
          type="button"
          aria-expanded={showsTemplates}
          onClick={() => setFoldersOpen(!foldersOpen)}
          className="flex h-9 shrink-0 items-center gap-2 px-4 text-foreground-muted -outline-offset-2 hover:text-foreground"
        >
          <UIcon name={showsTemplates ? 'chevron-down' : 'chevron-right'} size={14} />
          {t('tasks.sidebar.templateFolders')}
        </button>
        {showsTemplates && (
          <div className="overflow-y-auto">
            <TaskTemplateTree search={search} />
          </div>
        )}
      </div>
    </div>
  );
}
