import { TASK_DATE_FILTERS, type TaskDateFilter } from '@shared/tasks/due-day';
import { isTaskOpen } from '@shared/tasks/vocabulary';
import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Button, EmptyState, ErrorState, SearchInput, Select } from '@/components/ui';
import { FilterChip, FilterChips } from '@/components/ui/filter-chips';
import type { PageProps } from '@/features/contribution';
import { useActorScope } from '@/hooks/use-actor-scope';
import { useTablePermission } from '@/hooks/use-table-permission';
import { BoardColumns } from '../components/board-columns';
import { EpicSelect } from '../components/epic-select';
import { QuickAdd } from '../components/quick-add';
import { RecurringTaskButton } from '../components/recurring-task-button';
import { TaskDetailView } from '../components/task-detail-view';
import { useBoard } from '../hooks/use-board';
import { useSmartLists } from '../hooks/use-smart-lists';
import { useSeedTaskDetail, useTasks } from '../hooks/use-tasks';
import { NO_CRITERIA, parseTaskFilterCriteria, textOf } from '../lib/board-filters';
import { priorityOptions } from '../lib/task-look';

export function TaskBoardPage({ params }: PageProps) {
  const { t } = useTranslation();
  const { canCreate } = useTablePermission('tasks');
  const [criteria, setCriteria] = useState(NO_CRITERIA);
  const [day, setDay] = useState<TaskDateFilter>('all');
  const [listId, setListId] = useState('');
  const [clientId, setClientId] = useState('');
  const [selectedId, setSelectedId] = useState<string>();
  const { list, columns, timezone, move } = useBoard(criteria, day);
  const everyTask = useTasks();
  const hasNoTasks = everyTask.hasData && everyTask.tasks.length === 0;
  const { smartLists } = useSmartLists();
  const seedDetail = useSeedTaskDetail();
  const scope = JSON.stringify([useActorScope(), criteria, day]);
  const open = columns.reduce(
    (sum, { status, tasks }) => sum + (isTaskOpen(status) ? tasks.length : 0),
    0,
  );

  const { request, forClientId, smartListId, filterCriteria } = params;
  useEffect(() => {
    if (!request) return;
    setClientId(textOf(forClientId));
    if (!smartListId) return;
    setListId(textOf(smartListId));
    setCriteria(parseTaskFilterCriteria(filterCriteria));
    setDay('all');
  }, [request, forClientId, smartListId, filterCriteria]);

  function applyList(id: string) {
    setListId(id);
    setCriteria(parseTaskFilterCriteria(smartLists.find((each) => each.id === id)?.filterCriteria));
    setDay('all');
  }

  return (
    <div className="flex h-full">
      <div className="flex min-w-0 flex-1 flex-col">
        <header className="flex min-h-13 shrink-0 flex-wrap items-center gap-3 border-hairline border-b px-6 py-2">
          <h1 className="font-semibold text-base">{t('tasks.sidebar.board')}</h1>
          {list.hasData && (
            <span className="text-foreground-muted">{t('tasks.board.open', { open })}</span>
          )}
          {canCreate && (
            <QuickAdd
              clientId={clientId}
              epicId={criteria.epicId}
              onClearClient={() => setClientId('')}
            />
          )}
          <RecurringTaskButton clientId={clientId} />
        </header>
        <div className="flex flex-wrap items-center gap-2 px-6 py-3">
          <SearchInput
            value={criteria.search}
            onChange={(search) => setCriteria({ ...criteria, search })}
            placeholder={t('common.search')}
            className="w-40"
          />
          <FilterChips className="mr-auto ml-0 gap-0">
            {TASK_DATE_FILTERS.map((filter) => (
              <FilterChip key={filter} pressed={day === filter} onClick={() => setDay(filter)}>
                {t(`tasks.daily.${filter}`)}
              </FilterChip>
            ))}
          </FilterChips>
          <div className="flex gap-2">
            <Select
              aria-label={t('tasks.detail.priority')}
              value={criteria.priority}
              options={priorityOptions(t, t('tasks.board.allPriorities'))}
              onChange={({ target }) => setCriteria({ ...criteria, priority: target.value })}
              className="w-36"
            />
            <EpicSelect
              none={t('tasks.board.allEpics')}
              value={criteria.epicId}
              onChange={(epicId) => setCriteria({ ...criteria, epicId })}
              className="w-32"
            />
            <Select
              aria-label={t('tasks.board.smartList')}
              value={listId}
              options={[
                { value: '', label: t('tasks.board.smartList') },
                ...smartLists.map(({ id, name }) => ({ value: id, label: name })),
              ]}
              onChange={({ target }) => applyList(target.value)}
              className="w-32"
            />
            {listId && (
              <Button variant="ghost" onClick={() => applyList('')}>
                {t('common.clear')}
              </Button>
            )}
          </div>
        </div>
        {list.error && <ErrorState variant="compact" error={list.error} onRetry={list.refetch} />}
        {hasNoTasks ? (
          <EmptyState
            icon="check-square"
            title={t('tasks.board.emptyTitle')}
            description={t('tasks.board.emptyHint')}
            className="py-12"
          />
        ) : (
          <BoardColumns
            columns={columns}
            scope={scope}
            hasCounts={list.hasData}
            timezone={timezone}
            selectedId={selectedId}
            onSelect={(task) => {
              seedDetail(task);
              setSelectedId(task.id);
            }}
            onMove={move}
          />
        )}
      </div>
      {selectedId && (
        <aside className="w-85 shrink-0 overflow-y-auto border-hairline border-l">
          <TaskDetailView
            taskId={selectedId}
            layout="panel"
            onClose={() => setSelectedId(undefined)}
          />
        </aside>
      )}
    </div>
  );
}
