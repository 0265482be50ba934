/**
 * On which days a habit is due, and how many of its doses were met. Every screen asks here. Windows
 * are day keys, both included.
 */
import { countEach } from '../core/count-each';
import { percentOf, sum } from '../core/numbers';
import { addDays, dateOnly, eachDay, earlierDay, isoWeekday } from '../days/civil-day';
import { dayKeyInZone, localMoment, wasOver, type Zone } from '../days/client-day';
import { coversDay, type DayTerm, overlap } from '../days/day-term';
import { formsOf } from '../days/past-rows';
import { clock } from '../days/time-of-day';
import { ruleDaysBetween } from '../rrule/rule-days';
import { todayLocalKey } from '../text/format-date';
import { isHabitPauseActive } from './habit-pause';

type Maybe<T> = T | null | undefined;

export interface HabitSchedule {
  readonly scheduleKind: string;
  /** ISO weekdays. */
  readonly weekdays?: Maybe<readonly number[]>;
  readonly weeklyTargetCount?: Maybe<number>;
  readonly rruleString?: Maybe<string>;
  readonly scheduledTimes?: Maybe<readonly string[]>;
  readonly startDate?: Maybe<string>;
  readonly endDate?: Maybe<string>;
  readonly pausedFrom?: Maybe<string>;
  readonly pausedUntil?: Maybe<string>;
  /** See `onClientCalendar`. */
  readonly term?: DayTerm | null;
  /** At which it was prescribed, on the client's clock. */
  readonly prescribed?: string;
  /** On which nothing was asked for but what was done nevertheless. */
  isOff?(day: string): boolean;
  doneOn?(day: string): number;
  /** As it was before it was changed; see `withPasts`. */
  readonly past?: readonly HabitSchedule[];
}

export interface HabitDose {
  readonly scheduledDate: string;
  readonly status: string;
}

export interface HabitLife {
  readonly startDate: string;
  readonly endDate: string | null;
  readonly archivedAt: string | null;
  readonly isActive: boolean;
  readonly updatedAt: string | null;
  readonly createdAt: string | null;
  /** The days that its other forms leave to it. */
  readonly held?: DayTerm;
}

export type WithPast<Habit> = Habit & { readonly past?: readonly Habit[] };

/** Each habit with the rows that keep its past, which are no habits of their own. */
export function withPasts<Habit extends { readonly id: string }>(habits: readonly Habit[]) {
  const forms = formsOf(habits);
  return forms.flatMap(({ form: habit, held, current }) => {
    const past = forms.filter((other) => other.current === habit && other.form !== habit);
    const pasts = past.map(({ form, held }) => ({ ...form, held }));
    return current === habit ? { ...habit, held, past: pasts } : [];
  });
}

/** What a client's habits are laid over. */
export interface HabitCalendar {
  /** On which the client has a vacation from everything, or isn't judged. */
  isOff(day: string): boolean;
  readonly timeZone: Zone;
}

/** The days on which a habit binds, as far as it says so itself. What is switched off does so at once. */
function ownTerm({ held, ...habit }: HabitLife, zone: Zone): DayTerm | null {
  const isOff = !habit.isActive || Boolean(habit.archivedAt);
  const offFrom = isOff && dayKeyInZone(habit.archivedAt ?? habit.updatedAt, zone);
  const planned = { from: dateOnly(habit.startDate), to: dateOnly(habit.endDate) };
  // Until when it ran says its past: any later edit moves its stamp.
  if (isOff && held?.from) return null;
  const known = overlap(planned, { from: null, to: offFrom ? addDays(offFrom, -1) : null });
  return held ? overlap(known, held) : known;
}

/** The first day to which a habit's start may move: one before its client was given it would count as missed. */
export const earliestStart = (start: Maybe<string>, created: Maybe<string>, zone: Zone): string =>
  earlierDay(dateOnly(start) ?? '', dayKeyInZone(created, zone) ?? '');

export const isMet = ({ status }: HabitDose): boolean =>
  status === 'completed' || status === 'frozen';

/**
 * A habit with the first and the last day on which it binds its client. A vacation excuses what wasn't
 * done; what was done nevertheless counts.
 */
export function onClientCalendar<Habit extends HabitLife>(
  habit: WithPast<Habit>,
  { isOff, timeZone }: HabitCalendar,
  doses: readonly HabitDose[] = [],
) {
  const done = countEach(doses.filter(isMet).map(({ scheduledDate }) => dateOnly(scheduledDate)));
  const bound = (form: Habit) => ({
    ...form,
    term: ownTerm(form, timeZone),
    prescribed: localMoment(form.createdAt, timeZone),
    isOff,
    doneOn: (day: string) => done.get(day) ?? 0,
  });
  return { ...bound(habit), past: (habit.past ?? []).map(bound) };
}

export const isPausedOn = ({ pausedFrom, pausedUntil }: HabitSchedule, today: string): boolean =>
  isHabitPauseActive(pausedUntil, { pausedFrom, today });

/** A weekly target names no days. */
const hasDueDays = ({ scheduleKind }: HabitSchedule) => scheduleKind !== 'weekly_target';

/**
 * On the day on which it was prescribed, a habit asks for none of the doses whose hour had passed. What
 * was done was also due, or it would make up for a later day that was missed.
 */
function dosesOn(habit: HabitSchedule, day: string): number {
  const { scheduledTimes, prescribed = '' } = habit;
  const times = scheduledTimes?.length ? scheduledTimes : [''];
  const asked = times.filter((time) => !wasOver(day, clock(time), prescribed));
  const done = Math.min(times.length, habit.doneOn?.(day) ?? 0);
  return habit.isOff?.(day) ? done : Math.max(asked.length, done);
}

function dueDoses(habit: HabitSchedule, from: string, to: string, askedOn = dosesOn): number {
  const { scheduleKind: kind, weekdays } = habit;
  const start = dateOnly(habit.startDate);
  const own = overlap({ from, to }, { from: start, to: dateOnly(habit.endDate) });
  const due = overlap(own, habit.term === undefined ? own : habit.term);
  if (!due) return 0;
  const [first, last] = [due.from ?? from, due.to ?? to];
  const days =
    kind === 'rrule'
      ? ruleDaysBetween(habit.rruleString, start ?? first, first, last)
      : eachDay(first, last);
  const open = days.filter(
    (day) => !isPausedOn(habit, day) && !(habit.isOff?.(day) && !habit.doneOn?.(day)),
  );
  if (!hasDueDays(habit)) return (Math.max(0, habit.weeklyTargetCount ?? 0) * open.length) / 7;
  const isNamed = (day: string) => kind !== 'weekdays' || weekdays?.includes(isoWeekday(day));
  return sum(open.filter(isNamed).map((day) => askedOn(habit, day)));
}

const withItsPast = (habit: HabitSchedule) => [habit, ...(habit.past ?? [])];

/** For a weekly target: the expected completions, which may be a fraction. */
export const scheduledHabitDaysInWindow = (
  habit: HabitSchedule,
  from: string,
  to: string,
): number => sum(withItsPast(habit).map((form) => dueDoses(form, from, to, () => 1)));

export const scheduledDosesInWindow = (habit: HabitSchedule, from: string, to: string): number =>
  sum(withItsPast(habit).map((form) => dueDoses(form, from, to)));

/** Those that are due on this very day. */
export const dosesDueOn = (habit: HabitSchedule, day: string): number =>
  sum(
    withItsPast(habit)
      .filter(hasDueDays)
      .map((form) => dueDoses(form, day, day)),
  );

/** Counts on any day on which the habit binds, due or not. */
export function completedScheduledDosesInWindow(
  habit: HabitSchedule,
  completions: readonly HabitDose[],
  from: string,
  to: string,
): number {
  const binds = (day: string) =>
    withItsPast(habit).some(({ term }) => term === undefined || coversDay(term, day));
  return completions.filter((dose) => {
    const day = dose.scheduledDate.slice(0, 10);
    return isMet(dose) && from <= day && day <= to && binds(day);
  }).length;
}

/** Whole percent, at most 100; 0 when nothing is due. */
export const computeAdherenceInWindow = (
  habit: HabitSchedule,
  completions: readonly HabitDose[],
  from: string,
  to: string,
): number =>
  Math.min(
    100,
    percentOf(
      completedScheduledDosesInWindow(habit, completions, from, to),
      scheduledDosesInWindow(habit, from, to),
    ) ?? 0,
  );

/** Over the last 30 days of this machine's calendar. */
export const computeAdherence = (
  habit: HabitSchedule,
  completions: readonly HabitDose[],
  today = todayLocalKey(),
): number => computeAdherenceInWindow(habit, completions, addDays(today, -29), today);
