import { isTaskFound } from '@shared/tasks/task-list';
import { useTranslation } from 'react-i18next';
import { EmptyState } from '@/components/ui';
import { cn } from '@/lib/cn';
import { useTaskTitle } from '../hooks/use-task-title';
import { computeBarPosition, getWeekLabels, type TimelineItem } from '../lib/timeline';
import { TaskVisibleList } from './task-visible-list';
import { TimelineRow } from './timeline-row';

interface TaskTimelineProps {
  tasks: readonly TimelineItem[];
  /** The first of the days that are shown. */
  start: Date;
  days: number;
  search: string;
  /** Empty for every status. */
  status: string;
}

/** The tasks as bars under the weeks, those that begin first on top. */
export function TaskTimeline({ tasks, start, days, search, status }: TaskTimelineProps) {
  const { t } = useTranslation();
  const titleOf = useTaskTitle();
  if (tasks.length === 0) {
    return (
      <EmptyState
        icon="calendar"
        title={t('tasks.board.emptyTitle')}
        description={t('tasks.timeline.emptyHint')}
      />
    );
  }
  const items = tasks
    .map((task) => ({ ...task, title: titleOf(task) }))
    .filter(
      ({ title, description, ...task }) =>
        isTaskFound(search, title, description) && (!status || task.status === status),
    )
    .map((task) => ({
      id: task.id,
      task,
      bar: computeBarPosition(task.startDate, task.endDate, start, days),
    }))
    .sort((a, b) => (a.bar?.left ?? 100) - (b.bar?.left ?? 100));
  if (items.length === 0) return <EmptyState icon="calendar" title={t('common.nothingFound')} />;
  return (
    <div>
      <div className="ml-[min(40%,384px)] flex pb-1 text-2xs text-foreground-subtle">
        {getWeekLabels(start, days).map((label, week) => (
          <span
            key={label}
            // The last week may be cut short, but its date has the page's inset as well.
            className="@container shrink-0 whitespace-nowrap"
            style={{ width: `${(Math.min(7, days - week * 7) / days) * 100}%` }}
          >
            {/* In a narrow window, every second one has the room of two. */}
            <span
              className={cn(
                'block border-hairline border-l pl-1',
                week % 2 === 1 && '@max-[48px]:hidden',
              )}
            >
              {label}
            </span>
          </span>
        ))}
      </div>
      <TaskVisibleList
        items={items}
        scope={`${status} ${search}`}
        initialCount={100}
        renderItem={(item) => <TimelineRow {...item} />}
      />
    </div>
  );
}
