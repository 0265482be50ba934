/*
 * Derives from an assigned program's start date and calendar when its weeks begin, which of them
 * have begun before the client's today, and what hint and warnings to show. The calendar is read
 * asynchronously, so the result has three stages: none yet, one without a term, and one with a
 * term. The schedule is returned in each of them.
 */
import { movedWeek, weekStart } from '@shared/programs/program-calendar';
import { useTranslation } from 'react-i18next';
import { useClientDay } from '@/hooks/use-client-day';
import { formatCalendarDate } from '@/lib/format';
import type { OpenInstance } from './use-instance-editor';
import { useProgramCalendar } from './use-studio-reads';

/** The days of an assigned program's weeks. */
export interface ProgramSchedule {
  /** The client's. */
  readonly today: string;
  readonly startOf: (week: number) => string;
  /** Whether days of the week are over, which publishing leaves as they were planned. */
  readonly hasPast: (week: number) => boolean;
}

/** Where an assigned program stands in the client's calendar, and what publishing doesn't change there. */
export function useProgramSchedule({ scope, contractId, clientId, initial }: OpenInstance) {
  const { t } = useTranslation();
  const { today } = useClientDay(clientId);
  const { data: calendar } = useProgramCalendar(scope, contractId, initial.id);
  const { start_date } = initial;
  const startOf = (week: number) => weekStart(start_date, week, calendar);
  // Without a calendar no week counts as past. The comparison is strict: a week that starts on
  // 2026-12-28 has no past on that day, but has one from 2026-12-29 on.
  const hasPast = (week: number) => Boolean(calendar) && startOf(week) < today;
  const schedule: ProgramSchedule = { today, startOf, hasPast };
  if (!calendar) {
    const day = formatCalendarDate(start_date);
    return { schedule, hint: t('programStudio.beginsOn', { day }), warnings: [] };
  }
  const { term, cutAt } = calendar;
  if (!term) {
    const missing = t('programStudio.notInCalendar');
    return { schedule, hint: missing, warnings: [missing] };
  }
  const moved = movedWeek(start_date, calendar, today);
  const [from, to] = [term.from, term.to].map((day) => formatCalendarDate(day, '…'));
  // An entry whose condition doesn't hold stays in the list as an empty value, so whoever shows
  // the warnings has to skip those.
  return {
    schedule,
    hint: t('programStudio.inCalendar', { from, to }),
    warnings: [
      cutAt && t('programStudio.endsInCalendar', { day: formatCalendarDate(cutAt) }),
      moved &&
        t('programStudio.movedInCalendar', {
          week: moved.week,
          before: formatCalendarDate(moved.before),
          now: formatCalendarDate(moved.now),
        }),
    ],
  };
}
