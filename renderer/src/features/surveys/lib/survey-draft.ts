import { buildRRuleString, parseRRuleString } from '@shared/rrule/rule-text';
import { type FormSchema, questionsOf } from '@shared/surveys/form-schema';
import { twoDigits } from '@shared/text/clock-text';
import { withIds } from './form-edits';
import { createEmptyFormSchema, isFreshAnswerKey } from './form-factories';
import type { SurveyDetail, SurveyRow } from './survey-records';

/** What the builder edits. */
export interface SurveyDraft {
  readonly schema: FormSchema;
  readonly name: string;
  readonly description: string;
  /** Empty for no recurrence. */
  readonly recurrence: string;
  readonly time: string | null;
  /** Set elsewhere; kept so that a save doesn't drop them. */
  readonly laterTimes: readonly string[];
}

export const toSurveyDraft = (survey: SurveyDetail): SurveyDraft => ({
  schema: withIds(survey.configuration ?? createEmptyFormSchema(survey.id, survey.name)),
  name: survey.name,
  description: survey.description ?? '',
  recurrence: survey.rruleString ?? '',
  time: survey.scheduledTimes,
  laterTimes: survey.scheduledTimesAll.slice(1),
});

/** The time that the questionnaire comes at: an hour in the rule outranks those beside it. */
export function timeOf({ recurrence, time }: Pick<SurveyDraft, 'recurrence' | 'time'>) {
  const { byHour, byMinute } = parseRRuleString(recurrence);
  return byHour[0] === undefined ? time : [byHour[0], byMinute[0] ?? 0].map(twoDigits).join(':');
}

/** Takes the hour out of the rule, so that the chosen time holds. */
export function withTime(recurrence: string, time: string | null): Partial<SurveyDraft> {
  const rule = parseRRuleString(recurrence);
  if (rule.byHour.length === 0) return { time };
  return { time, recurrence: buildRRuleString({ ...rule, byHour: [], byMinute: [] }) };
}

/** Whether respondents read the survey's name as heading; in a copy, it is still the original's. */
export function isHeadedByName({ name, schema }: SurveyDraft): boolean {
  const heading = schema.title ?? '';
  return name.startsWith(heading) && /^( \(copy\))*$/i.test(name.slice(heading.length));
}

/** Whether a question has been added, but not worded: respondents would read its random key. */
export const isHalfWorded = ({ schema }: SurveyDraft): boolean =>
  questionsOf(schema).some(({ title, name }) => !title?.trim() && isFreshAnswerKey(name));

/** Updates are merged into the row, so a cleared schedule must be sent as null. */
export const draftColumns = (draft: SurveyDraft): Partial<SurveyRow> => ({
  name: draft.name,
  description: draft.description,
  rrule_string: draft.recurrence || null,
  scheduled_times: draft.time ? [...new Set([draft.time, ...draft.laterTimes])] : null,
  configuration: draft.schema,
});
