/*
 * Types the calls that return computed figures for a client, a trainer's portfolio or a company,
 * together with a progress event and the requests that clear caches. Tuple aliases fix the order
 * of the arguments that several calls share: trainer before company, and client before company.
 * All of these ids are plain strings, so the compiler can't notice two that were swapped. Two
 * option types are combined by intersection where a call accepts both.
 */
import type { ChurnReport } from '../../analytics/churn-report';
import type { ClientAnalytics, ClientHighlights } from '../../analytics/client-analytics';
import type { EngagementOverview } from '../../analytics/engagement-overview';
import type { ShownClients } from '../../analytics/fewer-clients';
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
  /**
   * Each of the three ids may be absent, so a comparison has to allow for that: two undefined ids
   * are equal under `===` although they identify nothing.
   */
  readonly clientId?: string;
  readonly trainerId?: string;
  readonly companyId?: string;
  readonly percent: number;
  /**
   * Any string as far as the type goes, so a switch over it needs a default branch.
   */
  readonly stage: string;
}

/**
 * Accepted by the client and the portfolio computation, which each add fields of their own;
 * `getKnownPortfolio` takes none of these.
 */
interface ReadOptions {
  readonly skipCache?: boolean;
  readonly liveRead?: boolean;
}

/**
 * Accepted by both `computePortfolioMetrics` and `getKnownPortfolio`. A caller that shows the
 * known figures while the current ones are computed has to pass the same scope to both, or the two
 * results may cover different clients.
 */
interface PortfolioScope {
  readonly portfolioScope?: 'trainer' | 'manager-team';
  /** All clients when absent. */
  readonly clients?: ShownClients;
}

/**
 * Used whole by the exercise, action and time reports, and spread as a prefix by the portfolio
 * calls: `[...TrainerArgs, options?]` becomes `[trainerId, companyId, options?]`. A change here
 * therefore alters the signature of them all.
 */
type TrainerArgs = [trainerId: string, companyId: string];

/**
 * `days` comes last because an optional element can't precede a required one. `getSurveyPortfolio`
 * names no client and so spells out its own tuple.
 */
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
  getEngagementOverview: request<[companyId: string], EngagementOverview>(
    'analytics:engagement-overview',
  ),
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
