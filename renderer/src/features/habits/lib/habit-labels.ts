/*
 * Turns a habit's stored name, kind and schedule into text for the screen, in the language of the
 * translate function that the caller passes in. Names go through a lookup that falls back to the
 * stored name or a readable form of its key. Schedules have a short label and a full summary; the
 * summary names the days or describes the rule, falls back to the short label for the other kinds,
 * and adds the number of times a day. Values outside the known vocabularies are shown as they are
 * stored.
 */
import { isOneOf } from '@shared/core/guards';
import { HABIT_KINDS } from '@shared/habits/vocabulary';
import { joinFacts } from '@shared/text/join-facts';
import type { TFunction } from 'i18next';
import { humanizeEnumValue } from '@/lib/enum-label';
import { describeRule, type PlanDays, WEEKDAY_SLUGS } from '@/lib/rrule/rrule-utils';
import type { HabitKind, HabitShape } from './habit-records';

export interface HabitNameSource {
  readonly name?: string | null;
  readonly systemSlug?: string | null;
}

type Schedule = Pick<HabitShape, 'scheduleKind' | 'weekdays' | 'weeklyTargetCount' | 'rruleString'>;
type Day = Partial<Pick<HabitShape, 'scheduledTimes'>>;

/**
 * Lower-case words joined by dots, such as "habits.templates.drink_water". "Habits.water" fails on
 * its capital and "Walk" on the missing dot, so both count as names that somebody typed.
 */
const KEY_SHAPED = /^[a-z][a-z\d_]*(\.[a-z\d_]+)+$/;

/**
 * Keeps what follows the last dot: "habits.templates.drink_water" becomes "Drink Water". Without a
 * dot lastIndexOf gives -1, so the slice starts at 0 and keeps everything.
 */
export const humanizeHabitKey = (raw: string): string =>
  humanizeEnumValue(raw.slice(raw.lastIndexOf('.') + 1));

/** For display only: a translated name is never stored. */
export function habitDisplayName(t: TFunction, { name, systemSlug }: HabitNameSource): string {
  const raw = name?.trim() ?? '';
  const slug = systemSlug?.trim();
  const translate = (key: string, defaultValue: string): string => {
    // A stored key may name a whole group of texts.
    const found: unknown = t(key, { defaultValue: '', returnObjects: true });
    // "habits.kind" finds an object with build, quit and limit, which can't be shown as a name, so
    // the fallback "Kind" is used. An empty text counts as not found.
    return typeof found === 'string' && found ? found : defaultValue;
  };
  // The slug goes before the stored name, which is shown only if the slug has no translation. With
  // neither, the slug itself is made readable.
  if (slug) return translate(`clients.habits.systemNames.${slug}`, raw || humanizeHabitKey(slug));
  return KEY_SHAPED.test(raw) ? translate(raw, humanizeHabitKey(raw)) : raw;
}

export const habitKindLabel = (t: TFunction, kind: HabitKind): string =>
  isOneOf(HABIT_KINDS, kind) ? t(`habits.kind.${kind}`) : kind;

/**
 * Filtering the slugs, not the stored numbers, gives Monday-first order, drops duplicates and
 * ignores numbers out of range: 7, 1, 1, 9 becomes Monday and Sunday.
 */
const chosenDays = ({ weekdays }: Schedule) =>
  WEEKDAY_SLUGS.filter((_, index) => weekdays.includes(index + 1));

/** The short form, for lists: "3 days a week". */
export function habitScheduleLabel(schedule: Schedule, t: TFunction): string {
  const { length: count } = chosenDays(schedule);
  switch (schedule.scheduleKind) {
    case 'daily':
      return t('habits.schedule.everyDay');
    case 'weekdays':
      return count === 7
        ? t('habits.schedule.everyDay')
        : t('habits.schedule.daysPerWeek', { count });
    case 'weekly_target':
      return t('habits.schedule.timesPerWeek', { count: schedule.weeklyTargetCount ?? 0 });
    case 'rrule':
      return t('habits.schedule.custom');
    // A kind that this build doesn't know is shown raw.
    default:
      return schedule.scheduleKind;
  }
}

/** The full form: "Mo, We, Fr · 2 × a day". */
export function habitScheduleSummary(
  schedule: Schedule & Day,
  t: TFunction,
  ...term: PlanDays
): string {
  const { length: count } = schedule.scheduledTimes ?? [];
  // Several times a day are mentioned only where the days are fixed. Beside "3 times a week", a "2
  // × a day" would give two competing counts.
  const isRepeated = count > 1 && schedule.scheduleKind !== 'weekly_target';
  return joinFacts(
    daysSummary(schedule, t, ...term),
    isRepeated && t('habits.schedule.timesPerDay', { count }),
  );
}

function daysSummary(schedule: Schedule, t: TFunction, ...term: PlanDays): string {
  const { scheduleKind, rruleString } = schedule;
  const days = chosenDays(schedule);
  // All seven days fall through to the short label, "Every day". With no valid day the joined text
  // is empty, and the text for no recurrence takes its place.
  if (scheduleKind === 'weekdays' && days.length < 7) {
    return days.map((day) => t(`habits.weekdayShort.${day}`)).join(', ') || t('rrule.noRecurrence');
  }
  if (scheduleKind !== 'rrule') return habitScheduleLabel(schedule, t);
  return rruleString?.trim() ? describeRule(rruleString, t, ...term) : t('rrule.noRecurrence');
}
