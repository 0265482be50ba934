import { addDays, eachDay } from '@shared/days/civil-day';
import { useTranslation } from 'react-i18next';
import { ErrorState } from '@/components/ui';
import { useHabitCompletions } from '@/features/habits/hooks/use-habits';
import type { HabitCardVM } from '@/features/habits/lib/habit-records';
import { useLocalToday } from '@/hooks/use-client-day';
import { cn } from '@/lib/cn';
import { formatCalendarDate, NO_VALUE } from '@/lib/format';
import { computeAdherence, scheduledDosesInWindow } from '../../lib/habit-adherence';
import { bestOfDay, type HabitDayStatus } from '../../lib/habit-grid';

const CELL: Partial<Record<HabitDayStatus, string>> = {
  completed: 'bg-accent',
  frozen: 'bg-accent/45',
};

/** The last 30 days of a habit, beside its streak and adherence. */
export function HabitHistory({ habit }: { habit: HabitCardVM }) {
  const { t } = useTranslation();
  const today = useLocalToday();
  const from = addDays(today, -29);
  const { completions, isLoading, error, refetch } = useHabitCompletions(habit.id);
  if (error) return <ErrorState variant="compact" error={error} onRetry={refetch} />;

  const hasBasis = !isLoading && scheduledDosesInWindow(habit, from, today) > 0;
  const figures = {
    streak: habit.streak?.currentStreak ?? NO_VALUE,
    longest: habit.streak?.longestStreak ?? NO_VALUE,
    adherence: hasBasis ? `${computeAdherence(habit, completions, today)}%` : NO_VALUE,
  };
  return (
    <div className="flex flex-wrap items-end gap-x-6 gap-y-2">
      {(['streak', 'longest', 'adherence'] as const).map((name) => (
        <dl key={name}>
          <dt className="text-2xs text-foreground-muted">{t(`clients.habits.${name}`)}</dt>
          <dd className="figures font-semibold">{figures[name]}</dd>
        </dl>
      ))}
      <div className="mb-0.5 flex min-w-60 flex-1 gap-0.5">
        {eachDay(from, today).map((day) => {
          const status = bestOfDay(completions, day);
          const label = `${formatCalendarDate(day)}: ${t(`clients.habits.status.${status}`)}`;
          return (
            <span
              key={day}
              role="img"
              aria-label={label}
              title={label}
              className={cn('h-4 flex-1 rounded-[2px]', CELL[status] ?? 'bg-surface-2')}
            />
          );
        })}
      </div>
    </div>
  );
}
