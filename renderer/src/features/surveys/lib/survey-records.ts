/*
 * Converts rows of the surveys and survey_responses tables into the read-only records that the
 * feature works with. toSurveyDetail and toResponseDetail parse the JSON columns once and turn
 * absent columns into null, so that later code needn't tell undefined from null. The list item is
 * a narrower view of the detail and comes from the same conversion. The name check stands apart
 * and returns a message key.
 */
import { asRecord, isText } from '@shared/core/guards';
import { jsonList, jsonRecordOrNull } from '@shared/core/json-column';
import type { TableRow } from '@shared/sdk/table-row';
import {
  countQuestions,
  type FormSchema,
  isUnanswered,
  parseFormSchema,
} from '@shared/surveys/form-schema';
import type { DiffableResponse } from '@shared/surveys/survey-diff';

export const SURVEY_TYPES = ['onboarding', 'progress', 'satisfaction', 'custom'] as const;
export const SURVEY_STATUSES = ['draft', 'published', 'archived'] as const;
const MAX_NAME_LENGTH = 100;

/**
 * Derived from the list above, so a value added there joins the type by itself.
 */
export type SurveyType = (typeof SURVEY_TYPES)[number];
export type SurveyStatus = (typeof SURVEY_STATUSES)[number];
export type SurveyRow = TableRow<'surveys'>;
type ResponseRow = TableRow<'survey_responses'>;

export interface SurveyListItem {
  readonly id: string;
  readonly name: string;
  readonly description: string | null;
  readonly surveyType: string | null;
  readonly status: SurveyStatus;
  readonly isActive: boolean;
  readonly questionCount: number;
  readonly pageCount: number;
  /** Null for a template of the company. */
  readonly clientContractId: string | null;
  /**
   * Tells only that a rule is stored, not that it still has dates to come.
   */
  readonly hasRrule: boolean;
}

export interface SurveyDetail extends SurveyListItem {
  readonly configuration: FormSchema | null;
  readonly rruleString: string | null;
  /** The first time of day, the only one that is edited here. */
  readonly scheduledTimes: string | null;
  /**
   * Includes the first time as well; toSurveyDraft cuts it off to get the later ones.
   */
  readonly scheduledTimesAll: readonly string[];
  readonly specificDates: SurveyRow['specific_dates'];
  readonly startDate: string | null;
  readonly createdAt: string | null;
  readonly updatedAt: string | null;
  /** Of a past form: when it was changed. */
  readonly deletedAt: string | null;
}

/**
 * The order matters: a deleted survey is archived even if is_active is still true. A null
 * is_active counts as a draft.
 */
export const deriveSurveyStatus = (row: SurveyRow): SurveyStatus =>
  row.deleted_at ? 'archived' : row.is_active === true ? 'published' : 'draft';

export function toSurveyDetail(row: SurveyRow): SurveyDetail {
  // May be null, in which case the page count below is 0.
  const configuration = parseFormSchema(row.configuration);
  // Entries that aren't text are dropped before the first is picked, so scheduledTimes and
  // scheduledTimesAll can't disagree.
  const times = jsonList(row.scheduled_times).filter(isText);
  return {
    id: row.id,
    name: row.name ?? '',
    description: row.description ?? null,
    surveyType: row.survey_type ?? null,
    status: deriveSurveyStatus(row),
    isActive: row.is_active === true,
    questionCount: countQuestions(configuration),
    pageCount: configuration?.pages.length ?? 0,
    clientContractId: row.client_contract_id ?? null,
    hasRrule: Boolean(row.rrule_string),
    configuration,
    rruleString: row.rrule_string ?? null,
    scheduledTimes: times[0] ?? null,
    scheduledTimesAll: times,
    specificDates: row.specific_dates ?? null,
    startDate: row.start_date ?? null,
    createdAt: row.created_at ?? null,
    updatedAt: row.updated_at ?? null,
    deletedAt: row.deleted_at ?? null,
  };
}

/** Counting parses the definition anyway, so a list item costs as much as the detail. */
export const toSurveyListItem: (row: SurveyRow) => SurveyListItem = toSurveyDetail;

export interface SurveyResponseDetail extends DiffableResponse {
  readonly surveyId: string | null;
  /** Null for an anonymous response. */
  readonly userId: string | null;
  /**
   * Stands in for submittedAt when a response that was only begun has to be dated or sorted.
   */
  readonly createdAt: string | null;
  readonly durationMs: number | null;
  readonly answerCount: number;
  readonly notes: string | null;
}

/**
 * submittedAt stays null for what was only begun, and other code relies on this to leave such a
 * response out of its figures. answerCount skips what counts as unanswered, so it can be lower
 * than the number of keys in answers.
 */
export function toResponseDetail(row: ResponseRow): SurveyResponseDetail {
  const answers = jsonRecordOrNull(row.answers);
  return {
    id: row.id,
    surveyId: row.survey_id ?? null,
    userId: row.user_id ?? null,
    submittedAt: row.submitted_at ?? null,
    createdAt: row.created_at ?? null,
    durationMs: row.duration_ms ?? null,
    answerCount: Object.values(asRecord(answers)).filter((answer) => !isUnanswered(answer)).length,
    notes: row.notes ?? null,
    answers,
    metadata: row.metadata ?? null,
  };
}

/** What is wrong with the name of a new survey. */
export function surveyNameProblem(name: string) {
  // Spaces around the name don't count: a name of blanks is missing, and one of exactly 100
  // characters passes. Null means that nothing is wrong.
  const { length } = name.trim();
  if (length === 0) return 'surveys.validation.nameRequired';
  return length > MAX_NAME_LENGTH ? 'surveys.validation.nameTooLong100' : null;
}
