import type { InsightsPillarsPayload } from '../../analytics/client-analytics';
import type { UnknownRecord } from '../../core/guards';
import type { TimeframeSelection } from '../../days/timeframe';
import { request } from '../member';

type InsightArgs = [userId: string, timeframe: TimeframeSelection, today: string];

/** Insights into one client's data. */
export const insightMembers = {
  getClientPillars: request<
    [clientId: string, companyId?: string, summaryOnly?: boolean],
    InsightsPillarsPayload
  >('insights:client-pillars'),
  getStaffTrainingInsights: request<InsightArgs, UnknownRecord>('insights:staff-training'),
  getStaffInsightsSummary: request<InsightArgs, UnknownRecord>('insights:staff-summary'),
  getStaffNutritionInsights: request<InsightArgs, UnknownRecord>('insights:staff-nutrition'),
  getStaffAdherenceInsights: request<InsightArgs, UnknownRecord>('insights:staff-adherence'),
  getStaffCrossDomainInsights: request<InsightArgs, UnknownRecord>('insights:staff-cross-domain'),
  getStaffBehaviourInsights: request<[userId: string], UnknownRecord>('insights:staff-behaviour'),
  getStaffErholungInsights: request<[userId: string, days: number], UnknownRecord>(
    'insights:staff-erholung',
  ),
  getStaffFitnessAge: request<[userId: string], UnknownRecord>('insights:staff-fitness-alter'),
  getStaffActivityEnergy: request<[userId: string, day?: string], UnknownRecord>(
    'activity:staff-energy',
  ),
  putStaffActivityBasal: request<[userId: string, sourceId: string, kcal: number | null], null>(
    'activity:staff-basal',
  ),
};
