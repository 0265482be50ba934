import { addDays, dayParts, daysInMonth } from '@shared/days/civil-day';
import { dayKeyInZone } from '@shared/days/client-day';
import { surveyOutcome } from '@shared/surveys/schedule';
import { rulesOf } from './edit-rules';

/** The last day that every month has. */
const SHORTEST_MONTH = 28;

export const surveys = rulesOf<'surveys'>({
  /** "Every month" names no day. Counted from the 31st, it would leave out every other month. */
  completed({ before, change }, { now, calendarOf }) {
    const survey = { ...before, ...change };
    const isMonthly = /^FREQ=MONTHLY(;(INTERVAL|COUNT|UNTIL)=\w+)*$/.test(
      change.rrule_string ?? '',
    );
    if (!isMonthly || !survey.client_contract_id || survey.start_date) return change;
    const given = dayKeyInZone(survey.created_at ?? now, calendarOf(survey).zone) ?? '';
    const { year, month, dayOfMonth } = dayParts(given);
    const first = addDays(given, daysInMonth(year, month) - dayOfMonth + 1);
    return dayOfMonth > SHORTEST_MONTH ? { ...change, start_date: first } : change;
  },
  isDoneToday(survey, { reader, calendarOf }) {
    const { today: scheduled_date } = calendarOf(survey);
    return reader
      .rows('survey_completions', { where: { survey_id: survey.id, scheduled_date } })
      .some(({ status }) => surveyOutcome(status));
  },
});
