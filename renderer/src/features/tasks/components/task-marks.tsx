/*
 * Small marks that show a task's status, priority and due day in the same way wherever they are
 * used. Colours and badge variants come from the task-look helpers, and the words from the
 * translations.
 */
import { formatTaskDueDay } from '@shared/tasks/due-day';
import type { TaskListItem } from '@shared/tasks/task-list';
import type { TaskPriority, TaskStatus } from '@shared/tasks/vocabulary';
import { useTranslation } from 'react-i18next';
import { Badge, UIcon } from '@/components/ui';
import { cn } from '@/lib/cn';
import { useTaskCalendarDay } from '../hooks/use-task-calendar-day';
import { getPriorityColor, STATUS_BADGE_VARIANT } from '../lib/task-look';

export function StatusBadge({ status }: { status: TaskStatus }) {
  const { t } = useTranslation();
  return <Badge variant={STATUS_BADGE_VARIANT[status]}>{t(`tasks.status.${status}`)}</Badge>;
}

/**
 * Without a priority the dot has no colour but still takes up its space, so that titles in a list
 * stay aligned.
 */
export const PriorityDot = ({ priority }: { priority: TaskPriority | null }) => (
  <span
    className="size-2 shrink-0 rounded-full"
    style={priority ? { background: getPriorityColor(priority) } : undefined}
  />
);

/**
 * The icon carries a label, so being overdue is not told by colour alone.
 */
export function OverdueMark({ className }: { className?: string }) {
  const { t } = useTranslation();
  return (
    <UIcon
      name="alert-circle"
      size={12}
      label={t('tasks.daily.overdue')}
      className={cn('shrink-0 text-danger-ink', className)}
    />
  );
}

interface DueDayProps {
  task: TaskListItem;
  /** Says "Due" before the day. */
  labelled?: boolean;
}

export function DueDay({ task, labelled }: DueDayProps) {
  const { t, i18n } = useTranslation();
  const { timezone } = useTaskCalendarDay();
  // An empty span rather than null keeps the place in the row, so a badge beside it in a
  // spread-out row stays at the right edge.
  if (!task.dueDate) return <span />;
  // A stored date that cannot be formatted is shown as unknown instead of as no date.
  const date = formatTaskDueDay(task.dueDate, i18n.language, timezone) ?? t('tasks.daily.unknown');
  return (
    <span
      className={cn(
        'flex items-center gap-1',
        task.isOverdue ? 'text-danger-ink' : 'text-foreground-subtle',
      )}
    >
      {task.isOverdue && <OverdueMark />}
      {labelled ? t('tasks.sidebar.due', { date }) : date}
    </span>
  );
}
