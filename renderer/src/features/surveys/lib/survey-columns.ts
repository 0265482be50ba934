import type { FormSchema } from '@shared/surveys/form-schema';
import { renewedTerm } from '@shared/surveys/schedule';
import { refuseEnded } from '@/lib/rrule/ended-rule';
import type { SurveyDetail, SurveyRow } from './survey-records';

export interface NewSurvey {
  readonly name: string;
  readonly description?: string | null;
  readonly surveyType?: string | null;
  readonly configuration?: FormSchema | null;
  readonly specificDates?: SurveyDetail['specificDates'];
  readonly startDate?: string | null;
  readonly rruleString?: string | null;
  readonly scheduledTimes?: readonly string[];
  /** Makes it a client's survey instead of a template. */
  readonly clientContractId?: string;
}

/** A template starts as a draft; a client's survey is active at once. */
export const newSurveyColumns = (survey: NewSurvey): Partial<SurveyRow> => ({
  name: survey.name,
  is_active: survey.clientContractId !== undefined,
  ...(survey.clientContractId && { client_contract_id: survey.clientContractId }),
  ...(survey.description && { description: survey.description }),
  ...(survey.surveyType && { survey_type: survey.surveyType }),
  ...(survey.configuration !== undefined && { configuration: survey.configuration }),
  ...(survey.specificDates != null && { specific_dates: survey.specificDates }),
  ...(survey.startDate && { start_date: survey.startDate }),
  ...(survey.rruleString && { rrule_string: survey.rruleString }),
  ...(survey.scheduledTimes?.length && { scheduled_times: survey.scheduledTimes }),
});

/** The form and schedule of a survey, without its owner. */
export const copyOf = (source: SurveyDetail, nameSuffix = ''): NewSurvey => ({
  name: `${source.name}${nameSuffix}`,
  description: source.description,
  surveyType: source.surveyType,
  configuration: source.configuration,
  specificDates: source.specificDates,
  startDate: source.startDate,
  rruleString: source.rruleString,
  scheduledTimes: source.scheduledTimesAll,
});

/** A client's own copy of a template, which begins today, or of what another client is asked. */
export function copyForClient(
  source: SurveyDetail,
  { today, timezone }: { readonly today: string; readonly timezone: string },
): NewSurvey {
  const { name, rruleString, startDate, createdAt, clientContractId } = source;
  const own = { rrule_string: rruleString, start_date: startDate, created_at: createdAt };
  const { rrule_string: rule, start_date } = clientContractId
    ? renewedTerm(own, timezone, today)
    : own;
  refuseEnded({ name, rule }, today);
  const copy = copyOf(source, clientContractId ? ' (copy)' : '');
  return { ...copy, rruleString: rule, startDate: start_date };
}
