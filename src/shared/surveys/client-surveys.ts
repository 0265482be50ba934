/** Which questionnaires a client has, on which days they bind, and how the client kept to them. */
import { dayKeyInZone, type Zone } from '../days/client-day';
import { type DayTerm, overlap } from '../days/day-term';
import { lastDayOf } from '../days/last-day';
import type { RowFields } from '../sdk/table-row';
import { excusedDays } from '../training/day-overrides';
import {
  type ScheduledSurvey,
  type SurveyAnswer,
  type SurveyCompletionRate,
  surveyCompletionRate,
  surveySlots,
} from './schedule';

export type SurveyLifeFields = RowFields<'surveys', 'is_active' | 'created_at' | 'updated_at'>;

export interface ClientSurveySources {
  readonly companyId: string;
  readonly timezone: Zone;
  /** The client's: those on the client's contracts, and the client's own. */
  readonly surveys: readonly (ScheduledSurvey & SurveyLifeFields)[];
  readonly completions: readonly (SurveyAnswer & RowFields<'survey_completions', 'company_id'>)[];
  readonly overrides: readonly RowFields<
    'day_overrides',
    'feature' | 'mode' | 'override_date' | 'company_id' | 'updated_at' | 'deleted_at'
  >[];
}

export interface ClientSurveyRate extends SurveyCompletionRate {
  /** False for one that has been switched off, which keeps its past. */
  readonly isActive: boolean;
}

/**
 * The days on which a questionnaire binds, beside what its rule says. A copy brings along the start of its source, but asks nothing before it was given to the client. It
 * has no column for its end: what was switched off was so with its last change at the latest.
 */
export const surveyTerm = (survey: SurveyLifeFields, zone: Zone): DayTerm => ({
  from: dayKeyInZone(survey.created_at, zone),
  to: lastDayOf({
    plannedEnd: null,
    closedOn: null,
    isOn: survey.is_active === true,
    changedOn: dayKeyInZone(survey.updated_at, zone),
  }),
});

/** The days from `start` through `end` on which the client is to answer, skipped ones included. */
export function surveyDueDays(
  survey: ScheduledSurvey & SurveyLifeFields,
  { from, to }: { readonly from: string; readonly to: string },
  zone: Zone,
): Set<string> {
  const days = overlap({ from, to }, surveyTerm(survey, zone));
  const slots = days ? surveySlots(survey, days.from ?? from, days.to ?? to, zone) : [];
  return new Set(slots.map(({ day }) => day));
}

export const answersOfClient = ({ companyId, completions, surveys }: ClientSurveySources) => {
  const own = new Set(surveys.map(({ id }) => id));
  return completions.filter(
    ({ company_id, survey_id }) =>
      (company_id || companyId) === companyId && survey_id && own.has(survey_id),
  );
};

/** One for each questionnaire that expected an answer from `start` through `end`. */
export function clientSurveyRates(
  sources: ClientSurveySources,
  start: string,
  end: string,
): ClientSurveyRate[] {
  const { timezone } = sources;
  const answers = answersOfClient(sources);
  const skipDays = excusedDays(
    sources.overrides.filter(
      ({ company_id }) => (company_id || sources.companyId) === sources.companyId,
    ),
    'survey',
  );
  return sources.surveys.flatMap((survey) => {
    const days = overlap({ from: start, to: end }, surveyTerm(survey, timezone));
    const [first, last] = [days?.from ?? start, days?.to ?? end];
    const rate = days && surveyCompletionRate(survey, answers, skipDays, first, last, timezone);
    return rate ? { ...rate, isActive: survey.is_active === true } : [];
  });
}
