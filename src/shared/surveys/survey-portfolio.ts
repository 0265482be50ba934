/** How reliably the clients of a portfolio answer their questionnaires. */
import type { SurveyInsight } from './survey-metrics';

/** Unless the user chooses another range. */
export const SURVEY_PORTFOLIO_DAYS = 30;

export interface SurveyTally {
  readonly expected: number;
  readonly actual: number;
  readonly skipped: number;
  /** Whole percent of all expected answers; null when none was expected. */
  readonly rate: number | null;
}

export interface SurveyPortfolioClient extends SurveyTally {
  readonly clientId: string;
  readonly lastCompletedDate: string | null;
  /** Warnings first. */
  readonly insights: readonly SurveyInsight[];
}

export interface SurveyPortfolioResult {
  readonly rangeDays: number;
  readonly summary: SurveyTally & {
    readonly totalClients: number;
    readonly clientsWithWarnings: number;
  };
  /** By name, since each client has a copy of a questionnaire. */
  readonly surveys: readonly (SurveyTally & {
    readonly surveyName: string;
    readonly clientCount: number;
  })[];
  /** Those who were asked something or have an insight, the lowest rate first. */
  readonly clients: readonly SurveyPortfolioClient[];
}
