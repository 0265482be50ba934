/*
 * Shows the last 30 days of a habit as a strip of cells, next to the current streak, the longest
 * streak and the adherence rate. The streaks come with the habit itself, while the rate and the
 * cells are worked out here from two reads, the completions and the client's calendar. Both reads
 * are merged into one loading and error state, so an error replaces the whole view with a retry.
 */
import { addDays, eachDay } from '@shared/days/civil-day';
import {
  computeAdherence,
  onClientCalendar,
  scheduledDosesInWindow,
} from '@shared/habits/habit-days';
import { useTranslation } from 'react-i18next';
import { ErrorState } from '@/components/ui';
import { useHabitCalendar } from '@/features/habits/hooks/use-habit-calendar';
import { useHabitCompletions } from '@/features/habits/hooks/use-habits';
import type { HabitCardVM } from '@/features/habits/lib/habit-records';
import { useClientDay } from '@/hooks/use-client-day';
import { cn } from '@/lib/cn';
import { formatCalendarDate, NO_VALUE } from '@/lib/format';
import { combineReads } from '@/lib/query/read-state';
import { bestOfDay, type HabitDayStatus } from '../../lib/habit-grid';

/**
 * A status without an entry here gets the neutral bg-surface-2 in the strip, so such days differ
 * from one another only in their label.
 */
const CELL: Partial<Record<HabitDayStatus, string>> = {
  completed: 'bg-accent',
  frozen: 'bg-accent/45',
};

/** The last 30 days of a habit, beside its streak and adherence. */
export function HabitHistory({ habit }: { habit: HabitCardVM }) {
  const { t } = useTranslation();
  const { today } = useClientDay(habit.userId);
  // Both ends count: with today at 30 January, 29 days back is 1 January, which makes 30 cells.
  const from = addDays(today, -29);
  const { completions, ...doses } = useHabitCompletions(habit.id);
  const { calendar, ...life } = useHabitCalendar(habit.userId);
  const { isLoading, error, refetch } = combineReads(doses, life);
  if (error) return <ErrorState variant="compact" error={error} onRetry={refetch} />;

  // The basis check and the rate both work on this bound habit. Passing the plain one to either
  // would let them disagree about which days count.
  const bound = onClientCalendar(habit, calendar, completions);
  // A rate needs finished reads and at least one dose due in the window. Otherwise the placeholder
  // is shown, since 0% would say that doses were missed.
  const hasBasis = !isLoading && scheduledDosesInWindow(bound, from, today) > 0;
  const figures = {
    streak: habit.streak?.currentStreak ?? NO_VALUE,
    longest: habit.streak?.longestStreak ?? NO_VALUE,
    adherence: hasBasis ? `${computeAdherence(bound, completions, today)}%` : NO_VALUE,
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
