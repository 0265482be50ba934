/*
 * Draws one line of the timeline: the task's status, title and marks on the left, and its bar, or
 * the reason for having none, on the right. The row takes the position as computed by its caller
 * and only turns it into styles. Title and bar open the same task.
 */
import { useTranslation } from 'react-i18next';
import { UIcon } from '@/components/ui';
import { cn } from '@/lib/cn';
import { useOpenTask } from '../hooks/use-open-task';
import { getPriorityColor } from '../lib/task-look';
import type { computeBarPosition, TimelineItem } from '../lib/timeline';
import { OverdueMark, StatusBadge } from './task-marks';

interface TimelineRowProps {
  task: TimelineItem;
  /**
   * In percent of the bar area's width, not in days or pixels. Without a value there is no bar to
   * draw.
   */
  bar: ReturnType<typeof computeBarPosition>;
}

export function TimelineRow({ task, bar }: TimelineRowProps) {
  const { t } = useTranslation();
  const openTask = useOpenTask();
  return (
    <div className="flex h-8 items-center border-hairline border-t">
      <div className="flex w-[min(40%,384px)] shrink-0 items-center gap-2 pr-3">
        <span className="flex w-24 shrink-0">
          <StatusBadge status={task.status} />
        </span>
        <button
          type="button"
          title={task.title}
          onClick={() => openTask(task)}
          className="truncate hover:underline"
        >
          {task.title}
        </button>
        {task.dependencies.length > 0 && (
          <UIcon
            name="link"
            size={14}
            label={t('tasks.detail.dependencies')}
            className="shrink-0 text-foreground-muted"
          />
        )}
        {task.isOverdue && <OverdueMark className="ml-auto" />}
      </div>
      <div className="relative flex h-6 flex-1 items-center overflow-hidden text-2xs">
        <TimelineBar task={task} bar={bar} onOpen={() => openTask(task)} />
      </div>
    </div>
  );
}

/**
 * Positioned against the `relative` area in the row, which also cuts off whatever reaches beyond
 * its edges.
 */
function TimelineBar({ task, bar, onOpen }: TimelineRowProps & { onOpen: () => void }) {
  const { t } = useTranslation();
  if (!bar) {
    // One date is enough to count as dated, so a task with only an end date and no bar is said to
    // be outside the range rather than without dates.
    const hasDates = task.startDate || task.endDate;
    return (
      <i className="text-foreground-subtle">
        {t(hasDates ? 'tasks.timeline.outsideRange' : 'tasks.timeline.noDatesSet')}
      </i>
    );
  }
  // The bar is a size container of its own: below 40px of inner width the title is hidden, and
  // only the overdue mark and the tooltip remain. The progress layer comes first and the text is
  // `relative`, so the text is painted on top. At 100 percent the layer is left out.
  return (
    <button
      type="button"
      title={task.title}
      onClick={onOpen}
      style={{
        left: `${bar.left}%`,
        width: `${bar.width}%`,
        borderColor: getPriorityColor(task.priority),
      }}
      className={cn(
        '@container absolute h-5 overflow-hidden rounded-inner border-l-3 px-1 text-left',
        task.status === 'done' ? 'bg-success-surface-strong' : 'bg-accent-surface-strong',
      )}
    >
      {task.progressPercent < 100 && (
        <span
          className="absolute inset-y-0 left-0 bg-success/50"
          style={{ width: `${task.progressPercent}%` }}
        />
      )}
      <span className="relative flex gap-1">
        {task.isOverdue && <b>!</b>}
        <span className="hidden truncate @min-[40px]:inline">{task.title}</span>
      </span>
    </button>
  );
}
