import type { ChurnReport } from '../../analytics/churn-report';
import type { ClientAnalytics, ClientHighlights } from '../../analytics/client-analytics';
import type { PortfolioExerciseSummary, PortfolioMetrics } from '../../analytics/portfolio-metrics';
import type {
  PortfolioRollupRequest,
  PortfolioRollupResult,
} from '../../analytics/portfolio-rollup';
import type { TrainerActionsReport, TrainerTimeReport } from '../../analytics/trainer-reports';
import type { GoalProgressBridgeResult } from '../../goals/progress-bridge';
import type { SurveyMetricsResult } from '../../surveys/survey-metrics';
import type { SurveyPortfolioResult } from '../../surveys/survey-portfolio';
import { event, request } from '../member';

/** Names no request: a listener compares the ids with those of its own query. */
export interface AnalyticsProgress {
  readonly clientId?: string;
  readonly trainerId?: string;
  readonly companyId?: string;
  readonly percent: number;
  readonly stage: string;
}

interface ReadOptions {
  readonly skipCache?: boolean;
  readonly liveRead?: boolean;
}

interface PortfolioScope {
  readonly portfolioScope?: 'trainer' | 'manager-team';
  /** Leaves out the single clients, who take most of the time that the reply needs. */
  readonly withoutClients?: boolean;
}

type TrainerArgs = [trainerId: string, companyId: string];

type SurveyArgs = [clientId: string, companyId: string, days?: number];

/** Figures of clients and portfolios, computed from the mirror. */
export const analyticsMembers = {
  computeClientAnalytics: request<
    [clientId: string, options?: ReadOptions & { readonly companyId?: string }],
    ClientAnalytics
  >('analytics:compute-client'),
  getClientHighlights: request<[clientId: string, companyId: string], ClientHighlights>(
    'analytics:client-highlights',
  ),
  computePortfolioMetrics: request<
    [...TrainerArgs, options?: ReadOptions & PortfolioScope],
    PortfolioMetrics
  >('analytics:compute-portfolio'),
  /** As it was last known, while computing the current one takes a while; otherwise null. */
  getKnownPortfolio: request<[...TrainerArgs, options?: PortfolioScope], PortfolioMetrics | null>(
    'analytics:known-portfolio',
  ),
  /** In the order of the clients; null for one without data. */
  getConsistencyScores: request<
    [clientIds: readonly string[], companyId: string],
    readonly (number | null)[]
  >('analytics:consistency-scores'),
  getPortfolioExercises: request<TrainerArgs, readonly PortfolioExerciseSummary[]>(
    'analytics:portfolio-exercises',
  ),
  portfolioRollup: request<[query: PortfolioRollupRequest], PortfolioRollupResult>(
    'analytics:portfolio-rollup',
  ),
  computeTrainerActions: request<TrainerArgs, TrainerActionsReport | null>(
    'analytics:trainer-actions',
  ),
  computeTrainerTime: request<TrainerArgs, TrainerTimeReport | null>('analytics:trainer-time'),
  computeSurveyMetrics: request<SurveyArgs, SurveyMetricsResult>('analytics:survey-metrics'),
  computeGoalProgressBridge: request<SurveyArgs, GoalProgressBridgeResult>(
    'analytics:goal-progress-bridge',
  ),
  getChurnPredictions: request<[companyId: string, limit?: number], ChurnReport>(
    'analytics:churn-predictions',
  ),
  getSurveyPortfolio: request<[companyId: string, days?: number], SurveyPortfolioResult>(
    'analytics:survey-portfolio',
  ),
  clearAnalyticsCache: request('analytics:clear-cache'),
  clearClientAnalyticsCache: request<[clientId: string]>('analytics:clear-client-cache'),
  clearPortfolioAnalyticsCache: request<[trainerId: string]>('analytics:clear-portfolio-cache'),
  onAnalyticsProgress: event<AnalyticsProgress>('analytics:progress'),
};
