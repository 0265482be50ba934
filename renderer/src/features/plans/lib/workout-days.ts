/** What the days of a workout plan are called in every list of them. */
import { groupBy } from '@shared/core/group-by';
import { onlyDay } from '@shared/training/workout-order';
import { formatCalendarDate } from '@/lib/format';

interface NamedDay {
  readonly name?: string | null;
  readonly specific_dates?: unknown;
}

/** The days' names. Those that a program repeats in every week are told apart by their date. */
export function dayLabels(days: readonly NamedDay[]): string[] {
  const sharing = groupBy(days, ({ name }) => name);
  return days.map(({ name, specific_dates }) => {
    const day = (sharing.get(name)?.length ?? 0) > 1 && onlyDay(specific_dates);
    return day ? `${name} · ${formatCalendarDate(day)}` : (name ?? '');
  });
}
