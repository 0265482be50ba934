/** What a client's questionnaires ask for, and how the client kept to them. */

import { excusedDays, type ReplacingException, replacementsOf } from '../contracts/day-overrides';
import { groupBy } from '../core/group-by';
import { percentOf } from '../core/numbers';
import { dateOnly, laterDay } from '../days/civil-day';
import { dayKeyInZone, localMoment, wasOver, type Zone } from '../days/client-day';
import { overlap } from '../days/day-term';
import { formOnDay, formsOf, isSameRow, lastKeptDay } from '../days/past-rows';
import type { RowFields } from '../sdk/table-row';
import {
  lastCompletion,
  type ScheduledSurvey,
  type SurveyAnswer,
  type SurveyCompletionRate,
  type SurveySlot,
  surveyCompletionRate,
  surveyOutcome,
  surveySlots,
} from './schedule';

type ClientSurvey = ScheduledSurvey &
  RowFields<'surveys', 'is_active' | 'created_at' | 'deleted_at'>;

export interface ClientSurveySources {
  readonly companyId: string;
  readonly timezone: Zone;
  /** The client's. */
  readonly today: string;
  /** The client's, with their past: those on the client's contracts, and the client's own. */
  readonly surveys: readonly ClientSurvey[];
  readonly completions: readonly (SurveyAnswer & RowFields<'survey_completions', 'company_id'>)[];
  readonly overrides: readonly (ReplacingException & RowFields<'day_overrides', 'company_id'>)[];
}

export interface ClientSurveyRate extends SurveyCompletionRate {
  /** False for one that has been switched off, which keeps its past. */
  readonly isActive: boolean;
  /** The day from which the client has been silent, if the last check-in that is over has no answer. */
  readonly silentSince: string | null;
}

/**
 * What each questionnaire asks for in a range, skipped days included, by its id. A past day goes by
 * what it asked for then. A copy brings along the start of its source, but asks nothing before it was
 * given to the client, be it earlier on that day, unless it was answered. What replaces the questionnaires of a day is due once, also on a day without any.
 */
export function askedSurveys(
  surveys: readonly ClientSurvey[],
  { from, to }: { readonly from: string; readonly to: string },
  zone: Zone,
  overrides: readonly ReplacingException[],
  answers: readonly SurveyAnswer[] = [],
): ReadonlyMap<string, readonly SurveySlot[]> {
  const replaced = new Map(
    [...replacementsOf(overrides, 'survey')].filter(
      ([day, id]) => from <= day && day <= to && formOnDay(surveys, id, day),
    ),
  );
  const asked = formsOf(surveys).flatMap(({ form, held, current }) => {
    const given = localMoment(form.created_at, zone);
    const days = overlap({ from, to }, overlap({ from: dateOnly(given), to: null }, held));
    if (!days || !current || !form.is_active) return [];
    const slots = surveySlots(form, days.from ?? from, days.to ?? to, zone);
    const isAnswered = (day: string) =>
      answers.some((row) => row.survey_id === current.id && dateOnly(row.scheduled_date) === day);
    return slots
      .filter(({ day }) => !replaced.has(day))
      .filter(({ day, time }) => !wasOver(day, time, given) || isAnswered(day))
      .map((slot) => ({ ...slot, id: current.id }));
  });
  const instead = Array.from(replaced, ([day, id]) => ({ day, id, time: '' }));
  return groupBy([...asked, ...instead], ({ id }) => id);
}

export const answersOfClient = ({ companyId, completions, surveys }: ClientSurveySources) => {
  const own = new Set(surveys.map(({ id }) => id));
  return completions.filter(
    ({ company_id, survey_id, status }) =>
      (company_id || companyId) === companyId && own.has(survey_id ?? '') && surveyOutcome(status),
  );
};

/** Of all time, since whoever fell silent before the range has a last answer, too. */
function lastAnswerOf(survey: ClientSurvey, answers: readonly SurveyAnswer[], zone: Zone) {
  const completed = answers.filter(
    ({ survey_id, status }) => survey_id === survey.id && surveyOutcome(status) === 'completed',
  );
  const last = lastCompletion(completed);
  const days = [
    ...completed.map(({ scheduled_date }) => dateOnly(scheduled_date)),
    dayKeyInZone(last.lastCompletedDate, zone),
  ];
  return { ...last, day: days.flatMap((day) => day ?? []).reduce(laterDay, '') };
}

/** What is still open on the running day has not been missed: it counts once it is answered or skipped. */
function asOfToday(rate: SurveyCompletionRate | null, today: string): SurveyCompletionRate | null {
  if (!rate) return null;
  const openDays = rate.openDays.filter((day) => day < today);
  const expected = rate.expected - (rate.openDays.length - openDays.length);
  const share = percentOf(rate.actual, expected);
  return share === null ? null : { ...rate, expected, openDays, rate: share };
}

/** One for each questionnaire that expected an answer from `start` through `end`. */
export function clientSurveyRates(
  sources: ClientSurveySources,
  start: string,
  end: string,
): ClientSurveyRate[] {
  const { surveys, timezone, today } = sources;
  const answers = answersOfClient(sources);
  const overrides = sources.overrides.filter(
    ({ company_id }) => (company_id || sources.companyId) === sources.companyId,
  );
  const skipDays = excusedDays(overrides, 'survey');
  const asked = askedSurveys(surveys, { from: start, to: end }, timezone, overrides, answers);
  return surveys.flatMap((survey) => {
    const slots = asked.get(survey.id) ?? [];
    const all = surveyCompletionRate(survey, answers, skipDays, start, end, timezone, slots);
    const rate = asOfToday(all, today);
    if (!rate) return [];
    const { day: lastDay, ...lastAnswer } = lastAnswerOf(survey, answers, timezone);
    const due = slots.map(({ day }) => day).filter((day) => day < today && !skipDays.has(day));
    const [missed = null] = due.filter((day) => day > lastDay).sort();
    const wasOff = surveys.some(
      ({ id, is_active }) =>
        !is_active && isSameRow(id, survey.id) && (lastKeptDay(id) ?? '') > lastDay,
    );
    return {
      ...rate,
      ...lastAnswer,
      isActive: survey.is_active === true,
      silentSince: missed && lastDay && !wasOff ? lastDay : missed,
    };
  });
}
