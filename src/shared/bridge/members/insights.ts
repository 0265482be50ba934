/*
 * Declares the calls that fetch finished analyses of a client or user, one channel for each topic,
 * and two for activity energy. Pages receive typed payloads whose shapes come from the shared
 * insight modules, so a change of shape belongs there. The energy calls differ in that one of them
 * writes: it sets or clears a basal value for a source.
 */
import type { InsightsPillarsPayload } from '../../analytics/client-analytics';
import type { TimeframeSelection } from '../../days/timeframe';
import type { InsightsBehaviourPayload } from '../../insights/behaviour';
import type { InsightsCrossDomainPayload } from '../../insights/cross-domain';
import type { InsightsAdherencePayload } from '../../insights/dose-timing';
import type { FitnessAgePayload } from '../../insights/fitness-age';
import type { InsightsNutritionPayload } from '../../insights/nutrition';
import type { InsightsErholungPayload } from '../../insights/recovery';
import type { InsightsSummary } from '../../insights/summary';
import type { InsightsTrainingPayload } from '../../insights/training';
import { request } from '../member';

/**
 * The energy figures of one day, of which only `active_kcal` is typed as a number. Zero is a
 * recorded value and differs from null, so test for null and not for falsiness.
 */
export interface ActivityEnergyDay {
  readonly day: string | null;
  /** Null when nothing was recorded. */
  readonly active_kcal: number | null;
  /**
   * Other fields come through as `unknown` and need a check before use.
   */
  readonly [further: string]: unknown;
}

/**
 * Shared by the reports that cover a timeframe. The caller supplies `today`, so reports shown side
 * by side should get the same value, or a relative timeframe could cover different days in each.
 */
type InsightArgs = [userId: string, timeframe: TimeframeSelection, today: string];

/**
 * The behaviour and fitness age reports take no timeframe, and the `erholung` one takes a number
 * of days instead. In `putStaffActivityBasal` the user id comes before the source id; both are
 * strings, so a swap compiles.
 */
export const insightMembers = {
  getClientPillars: request<
    [clientId: string, companyId?: string, summaryOnly?: boolean],
    InsightsPillarsPayload
  >('insights:client-pillars'),
  getStaffTrainingInsights: request<InsightArgs, InsightsTrainingPayload>(
    'insights:staff-training',
  ),
  getStaffInsightsSummary: request<InsightArgs, InsightsSummary>('insights:staff-summary'),
  getStaffNutritionInsights: request<InsightArgs, InsightsNutritionPayload>(
    'insights:staff-nutrition',
  ),
  getStaffAdherenceInsights: request<InsightArgs, InsightsAdherencePayload>(
    'insights:staff-adherence',
  ),
  getStaffCrossDomainInsights: request<InsightArgs, InsightsCrossDomainPayload>(
    'insights:staff-cross-domain',
  ),
  getStaffBehaviourInsights: request<[userId: string], InsightsBehaviourPayload>(
    'insights:staff-behaviour',
  ),
  getStaffErholungInsights: request<[userId: string, days: number], InsightsErholungPayload>(
    'insights:staff-erholung',
  ),
  getStaffFitnessAge: request<[userId: string], FitnessAgePayload>('insights:staff-fitness-alter'),
  getStaffActivityEnergy: request<[userId: string, day?: string], ActivityEnergyDay>(
    'activity:staff-energy',
  ),
  putStaffActivityBasal: request<[userId: string, sourceId: string, kcal: number | null], null>(
    'activity:staff-basal',
  ),
};
