/** When a questionnaire expects an answer, and how many of those answers came. */

import { groupBy } from '../core/group-by';
import { isRecord } from '../core/guards';
import { jsonList } from '../core/json-column';
import { percentOf } from '../core/numbers';
import { addDays, dateOnly, daysBetween, laterDay, utcMidnight, ymdUtc } from '../days/civil-day';
import { dayKeyInZone, instantMs, type Zone } from '../days/client-day';
import { clock } from '../days/time-of-day';
import { getOccurrencesBetween } from '../rrule/occurrences';
import { movedRule } from '../rrule/rule-days';
import { isReadableRule } from '../rrule/rule-text';
import type { RowFields } from '../sdk/table-row';
import { specificDay } from '../supplements/schedule';

export type ScheduledSurvey = RowFields<
  'surveys',
  | 'id'
  | 'name'
  | 'rrule_string'
  | 'start_date'
  | 'created_at'
  | 'scheduled_times'
  | 'specific_dates'
>;
export type SurveyAnswer = RowFields<
  'survey_completions',
  'survey_id' | 'status' | 'scheduled_date' | 'scheduled_time' | 'completed_at' | 'created_at'
>;

export interface SurveyCompletionRate {
  readonly surveyId: string;
  readonly surveyName: string;
  readonly expected: number;
  readonly actual: number;
  /** Whole percent. Skipped slots stay in the denominator. */
  readonly rate: number;
  readonly streakDays: number;
  readonly skipped: number;
  /** The days of the slots without any answer. */
  readonly openDays: readonly string[];
  readonly lastCompletedDate?: string;
}

/** An answer that is expected. An empty time means any time of the day. */
export interface SurveySlot {
  readonly day: string;
  readonly time: string;
}

/** Bounds a rule for every minute, and not a daily one over the longest period that can be chosen. */
const MAX_OCCURRENCES = 10_000;

/** The day from which a questionnaire's rule counts. */
export const surveyAnchorDay = (
  survey: Pick<ScheduledSurvey, 'start_date' | 'created_at'>,
  zone: Zone,
): string | null => dateOnly(survey.start_date) ?? dayKeyInZone(survey.created_at, zone);

/** The copy of a client's questionnaire that ends begins today, and ends as much later. */
export function renewedTerm(
  survey: Pick<ScheduledSurvey, 'rrule_string' | 'start_date' | 'created_at'>,
  zone: Zone,
  today: string,
): Pick<ScheduledSurvey, 'rrule_string' | 'start_date'> {
  const { rrule_string = null, start_date = null } = survey;
  const first = surveyAnchorDay(survey, zone) ?? today;
  const days = daysBetween(first, today);
  const isOver = rrule_string && days > 0 && /\b(UNTIL|COUNT)=/i.test(rrule_string);
  return isOver
    ? { rrule_string: movedRule(rrule_string, first, days), start_date: today }
    : { rrule_string, start_date };
}

/** Null unless the text is a single rule with exactly one known frequency. */
function usableRule(text: string | null | undefined): string | null {
  const rule = (text ?? '')
    .trim()
    .toUpperCase()
    .replace(/^RRULE:/, '');
  const hasOneFrequency = rule.match(/(^|;)FREQ=/g)?.length === 1;
  return hasOneFrequency && !/[\r\n]/.test(rule) && isReadableRule(rule) ? rule : null;
}

function ruleSlots(survey: ScheduledSurvey, start: string, end: string, zone: Zone): SurveySlot[] {
  const rule = usableRule(survey.rrule_string);
  if (!rule) return [];
  const anchor = utcMidnight(surveyAnchorDay(survey, zone) ?? start);
  const last = new Date(utcMidnight(addDays(end, 1)).getTime() - 1);
  const occurrences = getOccurrencesBetween(
    rule,
    anchor,
    utcMidnight(start),
    last,
    MAX_OCCURRENCES,
  );
  const times = jsonList(survey.scheduled_times).map(clock).filter(Boolean);
  const timesOf = (occurrence: Date): string[] => {
    if (/(^|;)BYHOUR=/.test(rule)) return [occurrence.toISOString().slice(11, 16)];
    return times.length ? times : [''];
  };
  return occurrences.flatMap((at) => timesOf(at).map((time) => ({ day: ymdUtc(at), time })));
}

const specificSlots = (survey: ScheduledSurvey): SurveySlot[] =>
  jsonList(survey.specific_dates).flatMap((entry) => {
    const day = specificDay(entry);
    return day ? [{ day, time: isRecord(entry) ? clock(entry.time) : '' }] : [];
  });

const slotKey = ({ day, time }: SurveySlot): string => `${day} ${time}`;

/** Distinct, and in the order of day and time. */
const inOrder = (slots: readonly SurveySlot[]): SurveySlot[] =>
  [...new Map(slots.map((slot) => [slotKey(slot), slot])).values()].sort((a, b) =>
    slotKey(a) < slotKey(b) ? -1 : 1,
  );

/** Null while the client has yet to answer. */
export function surveyOutcome(status: string | null | undefined): 'completed' | 'skipped' | null {
  const word = status?.toLowerCase();
  return word === 'completed' || word === 'skipped' ? word : null;
}

/** Gives each slot at most one answer, and each answer to at most one slot. */
function matchAnswers(
  surveyId: string,
  slots: readonly SurveySlot[],
  rows: readonly SurveyAnswer[],
) {
  const answers = rows
    .filter((row) => row.survey_id === surveyId)
    .map((row) => ({ row, outcome: surveyOutcome(row.status), time: clock(row.scheduled_time) }))
    .filter(({ outcome }) => outcome !== null)
    .map(({ outcome, ...answer }) => ({ ...answer, completed: outcome === 'completed' }))
    .sort((a, b) => a.time.localeCompare(b.time) || Number(b.completed) - Number(a.completed));
  const unusedByDay = groupBy(answers, ({ row }) => dateOnly(row.scheduled_date));

  return slots.map(({ day, time }) => {
    const unused = unusedByDay.get(day) ?? [];
    const exact = unused.findIndex((answer) => answer.time === time);
    // Untimed answers sort first, so the head of the list is the fallback for both kinds of slot.
    const fallback = time === '' || unused[0]?.time === '' ? 0 : -1;
    const index = exact >= 0 ? exact : fallback;
    return { day, answer: index < 0 ? undefined : unused.splice(index, 1)[0] };
  });
}

/** The run of consecutive days that ends on the last of them. */
function trailingRun(days: readonly string[]): number {
  const known = new Set(days);
  let run = 0;
  for (let day = days.reduce(laterDay, ''); known.has(day); day = addDays(day, -1)) run += 1;
  return run;
}

/** What the schedule asks for from `start` through `end`, in order. */
export const surveySlots = (
  survey: ScheduledSurvey,
  start: string,
  end: string,
  timezone: Zone,
): SurveySlot[] =>
  inOrder(
    [...ruleSlots(survey, start, end, timezone), ...specificSlots(survey)].filter(
      ({ day }) => start <= day && day <= end,
    ),
  );

export function lastCompletion(
  completed: readonly SurveyAnswer[],
): Pick<SurveyCompletionRate, 'lastCompletedDate'> {
  const instants = completed.flatMap(
    ({ completed_at, created_at }) => instantMs(completed_at ?? created_at) ?? [],
  );
  return instants.length > 0
    ? { lastCompletedDate: new Date(Math.max(...instants)).toISOString() }
    : {};
}

/**
 * Null when the questionnaire expects nothing from `start` through `end`. `asked` is what it asked for
 * then, where it has changed since.
 */
export function surveyCompletionRate(
  survey: ScheduledSurvey,
  completions: readonly SurveyAnswer[],
  skipDays: ReadonlySet<string>,
  start: string,
  end: string,
  timezone: Zone,
  asked: readonly SurveySlot[] = surveySlots(survey, start, end, timezone),
): SurveyCompletionRate | null {
  const slots = asked.filter(({ day }) => !skipDays.has(day));
  if (!slots.length) return null;

  const matched = matchAnswers(survey.id, slots, completions);
  const answers = matched.flatMap(({ day, answer }) => (answer ? { ...answer, day } : []));
  const completed = answers.filter((answer) => answer.completed);
  return {
    surveyId: survey.id,
    surveyName: survey.name ?? '',
    expected: slots.length,
    actual: completed.length,
    rate: percentOf(completed.length, slots.length) ?? 0,
    streakDays: trailingRun(completed.map(({ day }) => day)),
    skipped: answers.length - completed.length,
    openDays: matched.flatMap(({ day, answer }) => (answer ? [] : day)),
    ...lastCompletion(completed.map(({ row }) => row)),
  };
}
