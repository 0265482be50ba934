/*
 * Sums up one week of the grid in a line of figures, or says that they are loading, failed or
 * absent. The counts come from a query over the whole grid, from which the row picks the group
 * that starts on its Monday. The composed days serve only to explain a missing count of calorie
 * days or doses: `noneOf` looks through their outcomes by way of `daysWith`.
 */
import { addDays, eachDay } from '@shared/days/civil-day';
import { useTranslation } from 'react-i18next';
import { UIcon } from '@/components/ui';
import { groupTitle } from '@/features/cockpit/lib/feed-groups';
import { NO_VALUE } from '@/lib/format';
import { useCalendarWeekSummaries } from '../hooks/use-calendar-periods';
import type { CalendarEventCategory } from '../lib/calendar-event';
import type { DayRange } from '../lib/calendar-reads';
import type { CalendarDay } from '../lib/compose-calendar';

const ROW =
  'flex min-h-7 flex-wrap items-center gap-x-6 border-hairline border-t px-2.5 text-2xs text-foreground-subtle';

interface WeekSummaryRowProps {
  clientId: string;
  /** The whole grid: its rows share one query. */
  range: DayRange;
  monday: string;
  days: ReadonlyMap<string, CalendarDay> | undefined;
}

/** Shows the main process's counts as they arrive, the running day included. */
export function WeekSummaryRow({ clientId, range, monday, days }: WeekSummaryRowProps) {
  const { t, i18n } = useTranslation();
  const read = useCalendarWeekSummaries(clientId, range);
  // A group is matched by its exact first day, so `monday` must be the Monday of a week within
  // `range`.
  const group = read.data?.groups.find(({ start }) => start === monday);
  if (!group) {
    const absent = read.error ? 'failed' : 'noData';
    return (
      <p className={ROW}>{t(`clients.calendar.weekRow.${read.isLoading ? 'loading' : absent}`)}</p>
    );
  }
  // Counts the days from Monday to Sunday with at least one outcome of the category that is
  // excused, or one that is not. A day with both 'hit' and 'excused' counts either way, and an
  // event without outcomes counts for neither.
  const daysWith = (category: CalendarEventCategory, isSkipped: boolean) =>
    eachDay(monday, addDays(monday, 6)).filter((day) =>
      days
        ?.get(day)
        ?.events.filter((event) => event.category === category)
        .flatMap(({ outcomes = [] }) => outcomes)
        .some((outcome) => (outcome === 'excused') === isSkipped),
    ).length;
  const rollup = t('clients.calendar.weekRow.rollupHint');
  const doses = group.supplementScheduledIncludingToday;
  /** Why there is nothing to count: not yet, not any more, or not at all. Unread days tell nothing. */
  function noneOf(category: CalendarEventCategory): string {
    // A lone 'pending' gives one day that is not excused, hence the dash. With only 'excused' that
    // count is 0 and the second is 1, so the week was skipped; with no outcomes both are 0 and
    // nothing was planned.
    if (!days || daysWith(category, false) > 0) return NO_VALUE;
    const reason = daysWith(category, true) > 0 ? 'skipped' : 'noPlan';
    return t(`clients.calendar.weekRow.${reason}`);
  }
  // A null for the calorie days means no count, while 0 is a real result and prints as, say,
  // "0/3". Doses use 0 planned as their sign, which avoids "0/0". Records appear only if there are
  // any.
  const figures = [
    ['sessions', group.sessionsCompleted],
    ['plannedDays', group.sessionsPlannedIncludingToday ?? NO_VALUE],
    [
      'kcalDays',
      group.kcalHitDays === null
        ? noneOf('nutrition')
        : `${group.kcalHitDays}/${group.kcalBasisDays}`,
    ],
    [
      'doses',
      doses === 0 ? noneOf('supplement') : `${group.supplementTakenIncludingToday}/${doses}`,
    ],
    ...(group.prCount > 0 ? [['prs', group.prCount] as const] : []),
  ] as const;
  return (
    <p className={ROW}>
      <span className="flex items-center gap-2 font-medium">
        {groupTitle(group, t, i18n.language)}
        {group.source === 'weekly_rollup' && (
          <UIcon name="database" size={12} label={rollup} title={rollup} />
        )}
      </span>
      {figures.map(([name, value]) => (
        <span key={name}>
          {t(`clients.calendar.weekRow.${name}`)}{' '}
          <span className="figures ml-1 font-medium text-foreground">{value}</span>
        </span>
      ))}
    </p>
  );
}
