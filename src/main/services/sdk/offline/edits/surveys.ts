import { surveyOutcome } from '@shared/surveys/schedule';
import { rulesOf } from './edit-rules';

export const surveys = rulesOf<'surveys'>({
  isDoneToday(survey, { reader, calendarOf }) {
    const { today: scheduled_date } = calendarOf(survey);
    return reader
      .rows('survey_completions', { where: { survey_id: survey.id, scheduled_date } })
      .some(({ status }) => surveyOutcome(status));
  },
});
