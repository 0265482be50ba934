import type { InsightsPillarsPayload } from '../../analytics/client-analytics';
import { request } from '../member';

type InsightArgs = [userId: string, timeframe: unknown, today: string];

/** Insights into one client's data. */
export const insightMembers = {
  getClientPillars: request<
    [clientId: string, companyId?: string, summaryOnly?: boolean],
    InsightsPillarsPayload
  >('insights:client-pillars'),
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
