/**
 * What a client's phone shows on a day. It reads the live rows by the columns that every application
 * shares, as plainly as it can. It knows of nothing that this application keeps for itself and takes
 * no planning code from it, or both could be wrong in the same way.
 */
import { asArray, asRecord, isRecord, type UnknownRecord } from '@shared/core/guards';
import { dateOnly, daysBetween, isoWeekday, utcMidnight } from '@shared/days/civil-day';
import { dayKeyInZone } from '@shared/days/client-day';
import type { TableRow } from '@shared/sdk/table-row';
import { RRule } from 'rrule';
import { type ClientLife, ZONE } from './client-life';

type Rows = ClientLife['rows'];

/** Undated, a bound is open. */
const isWithin = (day: string, first: unknown, last: unknown): boolean =>
  (dateOnly(first) ?? day) <= day && day <= (dateOnly(last) ?? day);

/**
 * An instant late in the evening can belong to the next day: 23:30 UTC on 2 March is 3 March here.
 */
const zonedDay = (instant: string | null | undefined) => dayKeyInZone(instant, ZONE);

function fires(rule: string | null | undefined, anchor: string, day: string): boolean {
  // An anchor is also the first possible day, so a rule never reaches back before its plan.
  if (!rule?.trim() || day < anchor) return false;
  const options = RRule.parseString(rule.trim().replace(/^RRULE:/i, ''));
  const at = utcMidnight(day);
  // Asks for occurrences between one midnight and itself, bounds included, so the answer concerns
  // this single day. The anchor replaces any start in the rule and sets its rhythm: every second
  // week from Monday 2 March fires on the 16th, not on the 9th. Working in UTC keeps clock changes
  // out of it.
  return new RRule({ ...options, dtstart: utcMidnight(anchor) }).between(at, at, true).length > 0;
}

/**
 * Takes plain dates as well as objects that hold one under date.
 */
const isNamed = (dates: unknown, day: string): boolean =>
  asArray(dates).some((date) => dateOnly(isRecord(date) ? date.date : date) === day);

/** Some lists travel as text in braces. */
const listOf = (value: unknown): readonly unknown[] =>
  typeof value === 'string' ? value.split(/[{}",\s]+/).filter(Boolean) : asArray(value);

/** The latest exception of a kind on a day: what it puts in place of the plan, if it is no note. */
function exceptionOn(rows: Rows, feature: string, day: string) {
  // Newest first, and a row without a stamp counts as the oldest. The newest alone decides: a skip
  // written at 10:05 wins over a replacement from 10:00.
  const latest = rows('day_overrides')
    .filter((row) => row.feature === feature && dateOnly(row.override_date) === day)
    .sort((a, b) => (b.updated_at ?? '').localeCompare(a.updated_at ?? ''))[0];
  // In any other mode this is an empty object, so callers can look up a replacement without asking
  // whether there is an exception.
  const instead = latest?.mode === 'replace' ? asRecord(latest.payload) : {};
  return { isSkipped: latest?.mode === 'skip', instead };
}

function toTrain(rows: Rows, day: string): string[] {
  const { isSkipped, instead } = exceptionOn(rows, 'workout', day);
  if (isSkipped) return [];
  const workouts = rows('workouts');
  // Searched among all workouts, so the replacement may belong to a plan that isn't in force on
  // this day.
  const replacement = workouts.find(({ id }) => id === instead.workout_id);
  if (replacement) return [replacement.name ?? ''];
  // A plan must be published and no template. An archived one still counts for its past even if it
  // is inactive: without an end date it runs up to and including the day it was archived. Its
  // workouts are due by rule or by a named date, and rules count from the start of the plan, or
  // from its creation if it has none.
  return rows('workout_plans')
    .filter(
      (plan) =>
        plan.published_at &&
        !plan.is_template &&
        (plan.archived_at || plan.is_active !== false) &&
        isWithin(day, plan.start_date, plan.end_date ?? plan.archived_at),
    )
    .flatMap((plan) =>
      workouts.filter(
        ({ workout_plan_id, rrule, specific_dates }) =>
          workout_plan_id === plan.id &&
          (fires(rrule, dateOnly(plan.start_date) ?? zonedDay(plan.created_at) ?? day, day) ||
            isNamed(specific_dates, day)),
      ),
    )
    .map(({ name }) => name ?? '');
}

function targetsIn(plan: TableRow<'nutrition_plans'>, day: string): UnknownRecord {
  const data = asRecord(plan.data);
  const days = asArray(data.days).map(asRecord);
  const dated = asArray(data.overrides).map(asRecord);
  // Without a start date this is 0, which makes any day the first of the plan.
  const passed = daysBetween(dateOnly(plan.start_date) ?? day, day);
  // Weekly patterns list Monday first, so Wednesday is days[2]. Custom days are numbered from 1:
  // with a start on 2 March, 4 March is day 3. Past the last number, the last listed day goes on.
  const patterns: Readonly<Record<string, UnknownRecord | undefined>> = {
    'weekly-pattern': days[isoWeekday(day) - 1],
    'custom-daily': days.find(({ dayNumber }) => dayNumber === passed + 1) ?? days.at(-1),
  };
  // A dated override beats the pattern, and a plan of another type, or a pattern without a
  // matching day, falls back to the targets of the plan itself.
  return dated.find(({ date }) => date === day) ?? patterns[String(data.type)] ?? data;
}

function toEat(rows: Rows, day: string): string[] {
  const { isSkipped, instead } = exceptionOn(rows, 'nutrition', day);
  if (isSkipped) return [];
  // Inactive plans stay in this list because an exception may name one; even so it must cover the
  // day.
  const plans = rows('nutrition_plans').filter(
    (plan) => !plan.is_template && isWithin(day, plan.start_date, plan.end_date),
  );
  const latest = (a: string | null | undefined, b: string | null | undefined) =>
    (b ?? '').localeCompare(a ?? '');
  // Among active plans the latest start wins, and between equal starts the latest change.
  const [own] = plans
    .filter(({ is_active }) => is_active)
    .sort((a, b) => latest(a.start_date, b.start_date) || latest(a.updated_at, b.updated_at));
  const plan = plans.find(({ id }) => id === instead.nutrition_plan_id) ?? own;
  const planned = plan && targetsIn(plan, day).calories;
  // Targets written into the exception go before those of any plan.
  const kcal = isRecord(instead.day_template) ? instead.day_template.calories : planned;
  const more = Number(asRecord(instead.adjust).calories ?? 0);
  // An adjustment changes a target but doesn't make one: 2000 with -200 shows "1800 kcal", while
  // -200 without a target shows nothing.
  return kcal ? [`${Number(kcal) + more} kcal`] : [];
}

/** The status of a plan says nothing of one that has an end. */
function supplementPeriod(plan: TableRow<'supplement_plans'>) {
  const first = dateOnly(plan.start_date) ?? zonedDay(plan.assigned_at ?? plan.updated_at);
  const isOpen = (plan.status ?? 'active') === 'active';
  // Closing a plan leaves no date of its own, so the last change stands for it. This is used last,
  // after an end date and the day of archiving.
  const closedOn = isOpen ? null : zonedDay(plan.updated_at);
  return { first, last: dateOnly(plan.end_date) ?? zonedDay(plan.archived_at) ?? closedOn };
}

/** The doses of a day, whether or not the client has confirmed them. */
export function dosesToTake(rows: Rows, day: string) {
  const { isSkipped, instead } = exceptionOn(rows, 'supplement', day);
  if (isSkipped) return [];
  // An exception that names a plan leaves just that one. Without a name all plans stay, for
  // several can run side by side.
  const plans = rows('supplement_plans').filter(
    ({ id }) => !instead.supplement_plan_id || id === instead.supplement_plan_id,
  );
  return plans.flatMap((plan) => {
    const { first, last } = supplementPeriod(plan);
    // Here a missing start isn't open: a plan without a first day has no doses.
    if (!first || !isWithin(day, first, last)) return [];
    return rows('supplement_plan_items')
      .filter(({ plan_id }) => plan_id === plan.id)
      .filter(({ rrule_string, specific_dates }) => {
        // An item with neither a rule nor dates is taken daily.
        const isDaily = !rrule_string?.trim() && asArray(specific_dates).length === 0;
        return isDaily || isNamed(specific_dates, day) || fires(rrule_string, first, day);
      })
      .flatMap((item) => {
        const times = asArray(item.scheduled_times);
        // Each time is a dose of its own, so 08:00 and 20:00 give two. Without times there is
        // still one.
        return (times.length > 0 ? times : ['']).map((time) => ({ item, time: String(time) }));
      });
  });
}

const toTake = (rows: Rows, day: string) =>
  dosesToTake(rows, day).map(({ item, time }) => `${item.name} ${time}`.trim());

function isHabitDue(habit: TableRow<'habits'>, day: string): boolean {
  const { paused_from, paused_until, start_date, end_date } = habit;
  // A pause needs a beginning; without an end it lasts until further notice.
  const isPaused = paused_from && isWithin(day, paused_from, paused_until);
  const isOver = habit.is_active === false || habit.archived_at || isPaused;
  if (isOver || !isWithin(day, start_date, end_date)) return false;
  const kinds: Readonly<Record<string, () => boolean>> = {
    daily: () => true,
    // The list "{1,3}" becomes 1 and 3, which makes the habit due on Mondays and Wednesdays.
    weekdays: () => listOf(habit.weekdays).map(Number).includes(isoWeekday(day)),
    rrule: () => fires(habit.rrule_string, dateOnly(start_date) ?? day, day),
  };
  // A weekly target names no days.
  return kinds[habit.schedule_kind ?? 'daily']?.() ?? false;
}

function toAnswer(rows: Rows, day: string): string[] {
  const { isSkipped, instead } = exceptionOn(rows, 'survey', day);
  if (isSkipped) return [];
  const surveys = rows('surveys').filter(({ client_contract_id }) => client_contract_id);
  // A replacement is shown even if it is inactive or not due, and it displaces every other
  // check-in of the day.
  const replacement = surveys.find(({ id }) => id === instead.survey_id);
  if (replacement) return [replacement.name ?? ''];
  return surveys
    .filter((survey) => {
      const anchor = dateOnly(survey.start_date) ?? zonedDay(survey.created_at) ?? day;
      const isDue = fires(survey.rrule_string, anchor, day) || isNamed(survey.specific_dates, day);
      return survey.is_active && isDue;
    })
    .map(({ name }) => name ?? '');
}

const namesOf = (rows: readonly { readonly name?: string | null }[]) =>
  rows.map(({ name }) => name ?? '');

/** What each of its pages shows, by name. */
export const PHONE_PAGES = {
  'to train': toTrain,
  'to eat': toEat,
  'to take': toTake,
  'to tick': (rows, day) => namesOf(rows('habits').filter((habit) => isHabitDue(habit, day))),
  'to answer': toAnswer,
  // It offers each as the next one, on any day.
  'all workouts': (rows) => namesOf(rows('workouts')),
  'all supplements': (rows) => namesOf(rows('supplement_plan_items')),
  'all habits': (rows) => namesOf(rows('habits')),
} satisfies Readonly<Record<string, (rows: Rows, day: string) => string[]>>;

export type PhonePage = keyof typeof PHONE_PAGES;
