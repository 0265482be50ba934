import { surveyChanges } from '@shared/surveys/survey-changes';
import { rulesOf } from './edit-rules';

export const surveys = rulesOf<'surveys'>({
  completed({ before, change }, { calendarOf }) {
    if (!before) return change;
    const { today, zone } = calendarOf(before);
    return surveyChanges(before, change, today, zone);
  },
});
