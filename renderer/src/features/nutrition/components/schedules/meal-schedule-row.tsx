/*
 * Shows one meal of a schedule on one day, with its state, type, time, servings, recurrence,
 * reminder and notes. The state comes from the day's completion record if there is one, and
 * otherwise from the schedule.
 */
import { useTranslation } from 'react-i18next';
import { DeleteButton } from '@/components/delete-button';
import { Badge, UIcon } from '@/components/ui';
import { RRuleViewer } from '@/components/ui/rrule';
import { cn } from '@/lib/cn';
import type { MealOccurrence, MealScheduleCompletionItem } from '../../lib/meal-schedules';
import { MEAL_TYPE_COLORS, MEAL_TYPE_ICONS } from '../../lib/meal-type-look';

interface MealScheduleRowProps extends MealOccurrence {
  /**
   * Undefined when nothing was recorded for this schedule on this day.
   */
  completion: MealScheduleCompletionItem | undefined;
  /**
   * Undefined hides the delete button. It takes the schedule's id, so it concerns the schedule and
   * not just this day's meal.
   */
  onDelete: ((scheduleId: string) => unknown) | undefined;
}

export function MealScheduleRow({ item, anchorDay, completion, onDelete }: MealScheduleRowProps) {
  const { t } = useTranslation();
  // Older versions marked the schedule itself.
  const isCompleted = completion ? completion.status === 'completed' : item.isCompleted;
  // A record overrules the schedule's own flag entirely. With the status 'skipped' and
  // item.isCompleted true, the meal counts as skipped and not as completed, so the two are never
  // true together.
  const isSkipped = completion?.status === 'skipped';
  const notEaten = isSkipped ? 'skippedByClient' : 'notCompleted';
  // Serves as both title and label of the first glyph. Skipped and open meals share the same
  // circle, so this text is what tells them apart there.
  const status = t(`nutrition.mealSchedule.${isCompleted ? 'completedByClient' : notEaten}`);
  const reminder = t('nutrition.mealSchedule.reminderEnabled');
  // An empty name falls back to the meal type, hence || and not ??. The time is cut to hours and
  // minutes, so '08:30:00' reads '08:30'. The servings badge appears only above 1, so a half
  // portion shows none. The delete button is hidden by opacity and not removed, which keeps it
  // reachable by keyboard: focus reveals it just as hovering does.
  return (
    <li
      className={cn(
        'group flex h-8 items-center gap-2',
        (isCompleted || isSkipped) && 'opacity-60',
      )}
    >
      <UIcon
        name={isCompleted ? 'check-circle' : 'circle'}
        title={status}
        label={status}
        className={isCompleted ? 'text-success-ink' : 'text-foreground-subtle'}
      />
      <UIcon
        name={MEAL_TYPE_ICONS[item.mealType]}
        size={14}
        className={MEAL_TYPE_COLORS[item.mealType]}
      />
      <span className={cn('truncate font-medium', isCompleted && 'line-through')}>
        {item.name || t(`nutrition.mealType.${item.mealType}`)}
      </span>
      {isSkipped && <Badge variant="warning">{t('nutrition.mealSchedule.skipped')}</Badge>}
      <span className="figures text-foreground-muted">{item.scheduledTime?.slice(0, 5)}</span>
      {item.servings > 1 && (
        <Badge>{t('nutrition.mealSchedule.servings', { count: item.servings })}</Badge>
      )}
      {item.recurrenceRule && (
        <RRuleViewer variant="badge" value={item.recurrenceRule} anchorDay={anchorDay} />
      )}
      {item.reminderEnabled && (
        <UIcon
          name="bell"
          size={14}
          title={reminder}
          label={reminder}
          className="text-foreground-muted"
        />
      )}
      <span
        title={item.notes ?? undefined}
        className="min-w-0 flex-1 truncate text-foreground-muted"
      >
        {item.notes}
      </span>
      {onDelete && (
        <span className="flex opacity-0 focus-within:opacity-100 group-hover:opacity-100">
          <DeleteButton
            title={t('nutrition.mealSchedule.deleteTitle')}
            message={t('nutrition.mealSchedule.deleteMessage')}
            onDelete={() => onDelete(item.id)}
          />
        </span>
      )}
    </li>
  );
}
