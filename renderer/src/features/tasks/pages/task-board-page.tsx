/*
 * Shows the task board with its filters, a field for adding tasks and a side panel for the
 * selected card. The page parameters feed the filter, whose criteria and day decide which columns
 * the board gets. Selecting a card seeds the detail data, opens the panel and remembers where the
 * focus was, so that closing can bring it back. A new task is checked against the visible columns,
 * and a notice tells when the filters hide it.
 */
import type { TableRow } from '@shared/sdk/table-row';
import { isTaskOpen } from '@shared/tasks/vocabulary';
import { useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { toast } from 'sonner';
import { EmptyState, ErrorState } from '@/components/ui';
import type { PageProps } from '@/features/contribution';
import { useActorScope } from '@/hooks/use-actor-scope';
import { useTablePermission } from '@/hooks/use-table-permission';
import { type FocusPlace, placeOf, placeOfFocus, returnFocus } from '@/lib/input/focus-place';
import { BoardColumns } from '../components/board-columns';
import { BoardFilterBar } from '../components/board-filter-bar';
import { QuickAdd } from '../components/quick-add';
import { RecurringTaskButton } from '../components/recurring-task-button';
import { TaskDetailView } from '../components/task-detail-view';
import { useBoard } from '../hooks/use-board';
import { useBoardFilter } from '../hooks/use-board-filter';
import { useSeedTaskDetail, useTasks } from '../hooks/use-tasks';
import { textOf } from '../lib/board-filters';

export function TaskBoardPage({ params }: PageProps) {
  const { t } = useTranslation();
  const { canCreate } = useTablePermission('tasks');
  const filter = useBoardFilter(params);
  const { criteria, day } = filter;
  const requestedFor = textOf(params.forClientId);
  const { shownId, selectedId, columnsRef, detailRef, select, deselect } = useSelectedCard();
  const { list, columns, move } = useBoard(criteria, day);
  // The setter goes to the field for new tasks, which reports each added task through it. The
  // check then runs against the columns of this board.
  const setAdded = useOutOfViewNotice(columns);
  // Read without the criteria, to tell a board with no tasks at all from one whose filters match
  // nothing. Only the first shows the empty state; the second keeps its columns.
  const everyTask = useTasks();
  // Without the check for data, an empty list that is still loading would pass for a board without
  // tasks.
  const hasNoTasks = everyTask.hasData && everyTask.tasks.length === 0;
  const seedDetail = useSeedTaskDetail();
  // A string, so that equal contents compare as equal even when the criteria are a new object. It
  // changes with the actor, the criteria or the day.
  const scope = JSON.stringify([useActorScope(), criteria, day]);
  // Counts the tasks in the shown columns, so the number follows the filters. With 3 tasks in a
  // column whose status is open and 5 in one whose status is not, the result is 3.
  const open = columns.reduce(
    (sum, { status, tasks }) => sum + (isTaskOpen(status) ? tasks.length : 0),
    0,
  );

  return (
    <div className="@container relative flex h-full">
      <div ref={columnsRef} className="flex min-w-0 flex-1 flex-col">
        <header className="flex min-h-13 shrink-0 flex-wrap items-center gap-3 border-hairline border-b px-6 py-2">
          <h1 className="font-semibold text-base">{t('tasks.sidebar.board')}</h1>
          {list.hasData && (
            <span className="text-foreground-muted">{t('tasks.board.open', { open })}</span>
          )}
          {/* The title field gives way to the details, so that the board stays at its height. */}
          <div className="flex min-w-0 flex-[1_1_28rem] items-center justify-end gap-3">
            {canCreate && (
              <QuickAdd requestedFor={requestedFor} epicId={criteria.epicId} onAdded={setAdded} />
            )}
            <RecurringTaskButton requestedFor={requestedFor} />
          </div>
        </header>
        <BoardFilterBar filter={filter} />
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
            isLoading={!list.hasData && !list.error}
            selectedId={selectedId}
            onSelect={(task, byKeyboard) => {
              // Seeding comes before selecting, because the selection is what makes the detail
              // view render for this task.
              seedDetail(task);
              select(task.id, byKeyboard);
            }}
            onMove={move}
          />
        )}
      </div>
      {shownId && (
        // Hidden, not unmounted, once it is closed: it keeps the comments that are not sent yet.
        <aside
          ref={detailRef}
          hidden={!selectedId}
          tabIndex={-1}
          className="inset-y-0 right-0 z-sticky w-85 max-w-full shrink-0 overflow-y-auto border-hairline border-l bg-surface-1 -outline-offset-2 @max-[880px]:absolute"
        >
          <TaskDetailView taskId={shownId} layout="panel" onClose={deselect} />
        </aside>
      )}
    </div>
  );
}

/** Takes each new task. One that the filters leave out would seem not to have been added. */
function useOutOfViewNotice(columns: ReturnType<typeof useBoard>['columns']) {
  const { t } = useTranslation();
  const [added, setAdded] = useState<TableRow<'tasks'>>();
  // Runs when a task was added, and again whenever the columns or the language function change.
  useEffect(() => {
    if (!added) return;
    // Cleared at once, so that each task is judged a single time. Otherwise a later change of the
    // filters would report a task as just added, long after the fact.
    setAdded(undefined);
    const isInView = columns.some(({ tasks }) => tasks.some(({ id }) => id === added.id));
    if (!isInView) toast.info(t('tasks.board.addedOutOfView', { title: added.title }));
  }, [added, columns, t]);
  return setAdded;
}

/** Between a card and its details lie all the other cards, too many to walk through by keyboard. */
function useSelectedCard() {
  const columnsRef = useRef<HTMLDivElement>(null);
  const detailRef = useRef<HTMLElement>(null);
  // A ref, because remembering the place must not cause a render.
  const cardPlace = useRef<FocusPlace>([]);
  // Undefined until the first selection. Afterwards the id outlives closing, which keeps the panel
  // mounted, and isOpen alone decides whether it is visible.
  const [shown, setShown] = useState<{ id: string; isOpen: boolean; byKeyboard?: boolean }>();
  useEffect(() => {
    // Waits for the effect because a hidden panel cannot take focus, and by now it is shown. A
    // selection by mouse leaves the focus alone. Each selection sets a new object, so choosing the
    // same card again by keyboard moves the focus again.
    if (shown?.byKeyboard) detailRef.current?.focus();
  }, [shown]);
  return {
    shownId: shown?.id,
    selectedId: shown?.isOpen ? shown.id : undefined,
    columnsRef,
    detailRef,
    select(id: string, byKeyboard: boolean) {
      // Read before the panel opens, while the focus has not yet moved to it.
      cardPlace.current = placeOfFocus();
      setShown({ id, isOpen: true, byKeyboard });
    },
    deselect() {
      // Looked up before the state changes, as long as the card still counts as selected. If no
      // card is marked, the place remembered at selection is used.
      const card = columnsRef.current?.querySelector<HTMLElement>('[aria-current=true]');
      // After a deletion the next card has taken its place.
      returnFocus(card ? placeOf(card) : cardPlace.current);
      // Leaves out byKeyboard, so the effect does not pull the focus back into the panel that is
      // closing.
      setShown((last) => last && { id: last.id, isOpen: false });
    },
  };
}
