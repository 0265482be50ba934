/*
 * Draws the task board as one column per status and lets a card be dragged into another column to
 * change its status. Tasks and columns come from the parent, which is also told about a move or a
 * selection; the board itself remembers only the card being dragged. Column ids in the drag area
 * are the statuses and card ids are the task ids, and the end of a drag relies on that to read the
 * new status from the drop target.
 */
import {
  closestCorners,
  DragOverlay,
  PointerSensor,
  useDraggable,
  useDroppable,
  useSensor,
  useSensors,
} from '@dnd-kit/core';
import { isOneOf } from '@shared/core/guards';
import type { TaskListItem } from '@shared/tasks/task-list';
import { isTaskOpen, TASK_STATUSES, type TaskStatus } from '@shared/tasks/vocabulary';
import { memo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { DragArea } from '@/components/ui/drag-area';
import { LoadingState } from '@/components/ui/loading-state';
import { useSpokenDrag } from '@/components/ui/use-spoken-drag';
import { useTablePermission } from '@/hooks/use-table-permission';
import { cn } from '@/lib/cn';
import { NO_VALUE } from '@/lib/format';
import { useTaskTitle } from '../hooks/use-task-title';
import type { TaskBoardColumn } from '../lib/task-models';
import { DueDay, PriorityDot, StatusBadge } from './task-marks';
import { TaskVisibleList } from './task-visible-list';

/**
 * A card is both a button and something to drag. A press that moves 3 px remains a click, one that
 * moves 8 px starts a drag.
 */
const CLICK_SLOP_PX = 5;
/**
 * Stands outside the component so that the sensor gets the same options object on each render and
 * isn't set up anew.
 */
const POINTER = { activationConstraint: { distance: CLICK_SLOP_PX } };
/**
 * Shared by the card in its column and the copy under the pointer, so that both have the same
 * shape.
 */
const CARD =
  'flex w-full shrink-0 flex-col gap-2 rounded-card border border-hairline px-3 py-2 text-left';

interface CardContext {
  selectedId: string | undefined;
  /**
   * `byKeyboard` tells the parent how the card was activated.
   */
  onSelect: (task: TaskListItem, byKeyboard: boolean) => void;
}

interface ColumnContext extends CardContext {
  scope: string;
  /**
   * False while the numbers can't be shown; the column heads then have `NO_VALUE` instead of a
   * count.
   */
  hasCounts: boolean;
}

interface Column extends TaskBoardColumn {
  /** The smart list has no tasks of this status, however many there are. */
  isLeftOut: boolean;
}

interface BoardColumnsProps extends ColumnContext {
  columns: readonly Column[];
  isLoading: boolean;
  /**
   * Called only for a real change: a known status that differs from the one the task has.
   */
  onMove: (id: string, status: TaskStatus) => void;
}

/**
 * What isn't needed here is collected in `context` and passed on to each column, which keeps
 * `scope` and `hasCounts` and gives the rest to its cards.
 */
export function BoardColumns({ columns, isLoading, onMove, ...context }: BoardColumnsProps) {
  const { t } = useTranslation();
  // Keeps the task itself, so the overlay can still draw it if the columns change during the drag.
  const [dragged, setDragged] = useState<TaskListItem>();
  // Gives a status its translated name for the spoken messages. An id that is no status, such as
  // that of a task, yields an empty text.
  const spoken = useSpokenDrag((id) => (isOneOf(TASK_STATUSES, id) ? t(`tasks.status.${id}`) : ''));
  return (
    <DragArea
      sensors={useSensors(useSensor(PointerSensor, POINTER))}
      collisionDetection={closestCorners}
      accessibility={spoken}
      onDragStart={({ active }) =>
        setDragged(columns.flatMap(({ tasks }) => tasks).find(({ id }) => id === active.id))
      }
      onDragCancel={() => setDragged(undefined)}
      onDragEnd={({ over }) => {
        // Undefined when the card is dropped outside all columns, which the next check rejects.
        const status = over?.id;
        if (dragged && isOneOf(TASK_STATUSES, status) && status !== dragged.status)
          onMove(dragged.id, status);
        // Runs after each drop, whether or not it moved the task, because the overlay stays
        // visible as long as `dragged` is set.
        setDragged(undefined);
      }}
    >
      <div data-mark="columns" className="relative flex min-h-0 flex-1 overflow-x-auto px-5 pb-2">
        {columns.map((column) => (
          <BoardColumn key={column.status} {...column} {...context} />
        ))}
        {isLoading && <LoadingState className="absolute inset-x-0 top-8" />}
      </div>
      <DragOverlay dropAnimation={null}>
        {dragged && (
          <div className={cn(CARD, 'bg-surface-2 shadow-lg')}>
            <CardFace task={dragged} />
          </div>
        )}
      </DragOverlay>
    </DragArea>
  );
}

/**
 * The count comes from all tasks handed to the column, not from the cards drawn: with 40 tasks the
 * head says 40 although the list starts with 25. A column that the smart list leaves out shows
 * `NO_VALUE`, as a 0 would claim that there are no such tasks.
 */
function BoardColumn({
  status,
  tasks,
  isLeftOut,
  scope,
  hasCounts,
  ...context
}: Column & ColumnContext) {
  const { t } = useTranslation();
  // The status serves as the id, which is what `onDragEnd` reads back as `over.id`.
  const { setNodeRef, isOver } = useDroppable({ id: status });
  return (
    <section
      ref={setNodeRef}
      aria-label={t(`tasks.status.${status}`)}
      className={cn(
        'flex min-w-42 flex-1 flex-col gap-2 rounded-card border border-dashed p-1',
        isOver ? 'border-edge' : 'border-transparent',
      )}
    >
      <header className="figures flex items-center gap-2 text-2xs text-foreground-muted">
        <StatusBadge status={status} />
        <span>{hasCounts && !isLeftOut ? tasks.length : NO_VALUE}</span>
      </header>
      <div className="flex min-h-50 flex-1 flex-col gap-2 overflow-y-auto">
        <TaskVisibleList
          items={tasks}
          scope={scope}
          initialCount={25}
          selectedId={context.selectedId}
          renderItem={(task) => <BoardCard task={task} {...context} />}
        />
      </div>
    </section>
  );
}

function BoardCard({ task, selectedId, onSelect }: CardContext & { task: TaskListItem }) {
  const { canEdit } = useTablePermission('tasks');
  // Without the right to edit, dragging is switched off, but the card can still be clicked and
  // opened.
  const { setNodeRef, listeners, isDragging } = useDraggable({ id: task.id, disabled: !canEdit });
  // A click from Enter or Space has a `detail` of 0, one from the mouse 1 or more. `aria-current`
  // becomes undefined instead of false, because the style `aria-[current]` asks only whether the
  // attribute is there, and “false” would highlight the card, too. Cards out of view are skipped
  // in rendering and count as 64 px high until their real height is known. During a drag the
  // original stays in its place, faded, while the overlay follows the pointer.
  return (
    <button
      ref={setNodeRef}
      {...listeners}
      type="button"
      aria-current={task.id === selectedId || undefined}
      // No pointer was pressed for a click without a count.
      onClick={({ detail }) => onSelect(task, detail === 0)}
      className={cn(
        CARD,
        '-outline-offset-2 [contain-intrinsic-height:auto_64px] [content-visibility:auto] hover:bg-surface-2 aria-[current]:bg-surface-2',
        isDragging && 'border-dashed opacity-40',
      )}
    >
      <CardFace task={task} />
    </button>
  );
}

/**
 * Memoized because the card around it renders again as a drag proceeds, while the task, its only
 * prop, stays the same. The overlay uses it as well. A task that is no longer open isn't shown as
 * overdue, even if its `isOverdue` is still true, so `DueDay` gets a corrected copy and the task
 * itself remains unchanged.
 */
const CardFace = memo(function CardFace({ task }: { task: TaskListItem }) {
  const { t } = useTranslation();
  const titleOf = useTaskTitle();
  return (
    <>
      <span className="line-clamp-3 hyphens-auto break-words font-medium">{titleOf(task)}</span>
      <span className="flex items-center gap-1.5 whitespace-nowrap text-2xs text-foreground-muted">
        <PriorityDot priority={task.priority} />
        <span className="flex-1 truncate">
          {task.priority && t(`tasks.priority.${task.priority}`)}
        </span>
        <DueDay task={{ ...task, isOverdue: task.isOverdue && isTaskOpen(task.status) }} />
      </span>
    </>
  );
});
