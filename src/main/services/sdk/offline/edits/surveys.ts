import { jsonList } from '@shared/core/json-column';
import { laterDay } from '@shared/days/civil-day';
import { asksOtherwise } from '@shared/sdk/past-copies';
import { specificDay } from '@shared/supplements/schedule';
import { surveyAnchorDay, surveyOutcome } from '@shared/surveys/schedule';
import { rulesOf } from './edit-rules';

export const surveys = rulesOf<'surveys'>({
  /** A client is asked for nothing that lies before, whatever the copied row or an older rule says. */
  completed({ before, change }, { now, calendarOf }) {
    const survey = { created_at: now, ...before, ...change };
    if (!survey.client_contract_id) return change;
    const { today, zone } = calendarOf(survey);
    const coming = jsonList(change.specific_dates).filter(
      (date) => (specificDay(date) ?? '') >= today,
    );
    const given = before || !change.specific_dates ? change : { ...change, specific_dates: coming };

    const { rrule_string: rule } = change;
    if (!rule || rule === before?.rrule_string) return given;
    const anchor = surveyAnchorDay(survey, zone) ?? today;
    // Stored, since its weekday must outlast a change of the client's time zone.
    return { ...given, start_date: rule.includes('COUNT=') ? laterDay(anchor, today) : anchor };
  },
  /** What was answered keeps its hour, while the others of that day may still change. */
  isDoneToday(survey, { reader, calendarOf }, { scheduled_times, ...next }) {
    const { today: scheduled_date } = calendarOf(survey);
    const times = jsonList(scheduled_times);
    const answers = reader
      .rows('survey_completions', { where: { survey_id: survey.id, scheduled_date } })
      .filter(({ status }) => surveyOutcome(status));
    return (
      answers.some(({ scheduled_time }) => !times.includes(scheduled_time)) ||
      (answers.length > 0 && asksOtherwise('surveys', { ...survey, scheduled_times: null }, next))
    );
  },
  /** One that comes back from the recycle bin was switched off while it was there. */
  kept: (survey) =>
    survey.deleted_at && survey.is_active
      ? { ...survey, deleted_at: null, is_active: false }
      : survey,
});
