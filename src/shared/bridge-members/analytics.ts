/*
 * Ties each analytics and insight call of the pages to a channel name, a tuple of arguments and a
 * result type. The table is spread into bridgeMembers, from which DesktopApi derives the function
 * types and requestChannels gathers the names of the requests. Reads go out as requests, while
 * progress and job updates come back separately as events, so a page that wants both has to listen
 * as well as call. Results are largely typed unknown, which makes the caller check their shape
 * before using a field. Because the families are spread into one object, a member name used again
 * in a later family would replace the one here.
 */
import { event, request } from './member';

/** Names no request: a listener compares the ids with those of its own read. */
export interface AnalyticsProgress {
  /**
   * All three ids are optional, so a listener has to expect undefined in any of them. Two missing
   * ids compare as equal, which says nothing about whose read it is.
   */
  readonly clientId?: string;
  readonly trainerId?: string;
  readonly companyId?: string;
  readonly percent: number;
  /**
   * Free text for the compiler, so code that picks a label by stage needs a fallback for a value
   * it does not know.
   */
  readonly stage: string;
}

/**
 * Shared by the client read and the portfolio read, each of which adds a field of its own:
 * companyId for the one, portfolioScope for the other. A switch added here appears in both.
 */
interface ReadOptions {
  readonly skipCache?: boolean;
  readonly liveRead?: boolean;
}

/**
 * Five of the staff insights take exactly these arguments, in this order. The caller supplies
 * today, so the day is the one the page names. Since userId and today are both strings, swapping
 * them still compiles, and timeframe accepts any value.
 */
type InsightArgs = [userId: string, timeframe: unknown, today: string];
/**
 * Also spread into computePortfolioMetrics, where the options follow as the third argument. A
 * further element here would push them to fourth place and change the other three requests that
 * use the tuple.
 */
type TrainerArgs = [trainerId: string, companyId: string];
/**
 * The client comes first and the company second; getSurveyPortfolio, by contrast, begins with the
 * company. Both ids are strings, so the compiler does not notice a swap. As the optional element,
 * days has to stay last.
 */
type SurveyArgs = [clientId: string, companyId: string, days?: number];

/** Computed read models of clients and portfolios, server jobs, presets and staff insights. */
export const analyticsMembers = {
  computeClientAnalytics: request<
    [clientId: string, options?: ReadOptions & { readonly companyId?: string }],
    unknown
  >('analytics:compute-client'),
  computePortfolioMetrics: request<
    [
      ...TrainerArgs,
      options?: ReadOptions & { readonly portfolioScope?: 'trainer' | 'manager-team' },
    ],
    unknown
  >('analytics:compute-portfolio'),
  getPortfolioExercises: request<TrainerArgs, unknown>('analytics:portfolio-exercises'),
  portfolioRollup: request<[query: unknown], unknown>('analytics:portfolio-rollup'),
  computeTrainerActions: request<TrainerArgs, unknown>('analytics:trainer-actions'),
  computeTrainerTime: request<TrainerArgs, unknown>('analytics:trainer-time'),
  computeSurveyMetrics: request<SurveyArgs, unknown>('analytics:survey-metrics'),
  computeGoalProgressBridge: request<SurveyArgs, unknown>('analytics:goal-progress-bridge'),
  getChurnPredictions: request<[companyId: string], unknown>('analytics:churn-predictions'),
  getSurveyPortfolio: request<[companyId: string, days?: number], unknown>(
    'analytics:survey-portfolio',
  ),
  clearAnalyticsCache: request('analytics:clear-cache'),
  clearClientAnalyticsCache: request<[clientId: string]>('analytics:clear-client-cache'),
  clearPortfolioAnalyticsCache: request<[trainerId: string]>('analytics:clear-portfolio-cache'),
  onAnalyticsProgress: event<AnalyticsProgress>('analytics:progress'),

  listAnalyticsJobs: request<[], readonly unknown[]>('analytics:list-jobs'),
  getAnalyticsJob: request<[jobId: string], unknown>('analytics:get-job'),
  submitAnalyticsJob: request<
    [clientId: string, type: string, config: unknown, options?: unknown],
    unknown
  >('analytics:submit-job'),
  cancelAnalyticsJob: request<[jobId: string]>('analytics:cancel-job'),
  onAnalyticsJobUpdated: event<{ readonly operation: string; readonly timestamp: number }>(
    'analytics:job:updated',
  ),

  listAnalyticsPresets: request<[], readonly unknown[]>('analytics:presets'),
  createAnalyticsPreset: request<[input: unknown], unknown>('analytics:presets:create'),
  updateAnalyticsPreset: request<[presetId: string, input: unknown], unknown>(
    'analytics:presets:update',
  ),
  deleteAnalyticsPreset: request<[presetId: string]>('analytics:presets:delete'),

  queryStaffActivity: request<[filters: unknown], unknown>('analytics:staff:activity'),
  listStaffTrainers: request<[days: number], unknown>('analytics:staff:trainers'),
  getStaffTrainer: request<[trainerId: string, days: number], unknown>('analytics:staff:trainer'),
  compareStaffTrainers: request<[days: number], unknown>('analytics:staff:comparison'),
  listStaffManagers: request<[days: number], unknown>('analytics:staff:managers'),
  getStaffManager: request<[managerId: string, days: number], unknown>('analytics:staff:manager'),
  listGoalsByManager: request<[filters?: unknown], unknown>('analytics:staff:goals:by-manager'),
  listGoalsByTrainer: request<[filters?: unknown, managerId?: string], unknown>(
    'analytics:staff:goals:by-trainer',
  ),
  listGoalsByClient: request<[filters?: unknown, trainerId?: string], unknown>(
    'analytics:staff:goals:by-client',
  ),
  listGoalCategories: request<[], unknown>('analytics:staff:goals:categories'),
  listGoalCompletionEvents: request<[filters?: unknown, scope?: unknown, limit?: number], unknown>(
    'analytics:staff:goals:completion-events',
  ),

  getClientPillars: request<[clientId: string, companyId?: string, summaryOnly?: boolean], unknown>(
    'insights:client-pillars',
  ),
  getStaffTrainingInsights: request<InsightArgs, unknown>('insights:staff-training'),
  getStaffInsightsSummary: request<InsightArgs, unknown>('insights:staff-summary'),
  getStaffNutritionInsights: request<InsightArgs, unknown>('insights:staff-nutrition'),
  getStaffAdherenceInsights: request<InsightArgs, unknown>('insights:staff-adherence'),
  getStaffCrossDomainInsights: request<InsightArgs, unknown>('insights:staff-cross-domain'),
  getStaffBehaviourInsights: request<[userId: string], unknown>('insights:staff-behaviour'),
  getStaffErholungInsights: request<[userId: string, days: number], unknown>(
    'insights:staff-erholung',
  ),
  getStaffFitnessAge: request<[userId: string], unknown>('insights:staff-fitness-alter'),
  getStaffActivityEnergy: request<[userId: string, day?: string], unknown>('activity:staff-energy'),
  putStaffActivityBasal: request<[userId: string, sourceId: string, kcal: number | null], null>(
    'activity:staff-basal',
  ),
};
