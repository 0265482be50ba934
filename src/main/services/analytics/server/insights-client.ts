/** The figures that the server computes about one client. */
import type { ActivityEnergyDay } from '@shared/bridge/members/insights';
import { textOrNull, type UnknownRecord } from '@shared/core/guards';
import { finiteOrNull } from '@shared/core/numbers';
import { periodForSelection, type TimeframeSelection } from '@shared/days/timeframe';
import type { InsightsBehaviourPayload } from '@shared/insights/behaviour';
import type { InsightsCrossDomainPayload } from '@shared/insights/cross-domain';
import type { InsightsAdherencePayload } from '@shared/insights/dose-timing';
import type { FitnessAgePayload } from '@shared/insights/fitness-age';
import type { InsightsNutritionPayload } from '@shared/insights/nutrition';
import type { InsightsErholungPayload } from '@shared/insights/recovery';
import type { InsightsSummary } from '@shared/insights/summary';
import type { InsightsTrainingPayload } from '@shared/insights/training';
import { type ApiEndpoint, ApiEndpoints } from '@shared/sdk/generated/endpoints';
import { callEndpoint, type EndpointCall, fetchRecord } from '../../sdk/call-endpoint';
import { rethrowAs } from '../../sdk/contracts-api-error';
import { InsightsPackApiError } from './api-errors';

/** The server's contract is trusted here; the pages repair its nulls for empty lists. */
const fetchPayload = <Payload extends object>(
  endpoint: ApiEndpoint,
  user_id: string,
  call?: EndpointCall,
) =>
  fetchRecord<Payload>(endpoint, { ...call, params: { user_id } }).catch(
    rethrowAs(InsightsPackApiError),
  );

function packQuery(selection: TimeframeSelection, today: string): Record<string, string> {
  const period = periodForSelection(selection, today);
  switch (period.type) {
    case 'rolling':
      return { period: period.type, days: String(period.days) };
    case 'iso_week':
      return { period: period.type, offset: String(period.offset ?? 0) };
    case 'phase':
      return { period: period.type, phase_id: period.phaseId };
    case 'custom':
      return { period: period.type, from: period.from, to: period.to };
  }
}

const overTimeframe =
  <Payload extends object>(endpoint: ApiEndpoint) =>
  (userId: string, selection: TimeframeSelection, today: string) =>
    fetchPayload<Payload>(endpoint, userId, { query: packQuery(selection, today) });

export const getStaffTrainingInsights = overTimeframe<InsightsTrainingPayload>(
  ApiEndpoints.staffInsightsTraining,
);
export const getStaffInsightsSummary = overTimeframe<InsightsSummary>(
  ApiEndpoints.staffInsightsSummary,
);
export const getStaffNutritionInsights = overTimeframe<InsightsNutritionPayload>(
  ApiEndpoints.staffInsightsNutrition,
);
export const getStaffAdherenceInsights = overTimeframe<InsightsAdherencePayload>(
  ApiEndpoints.staffInsightsAdherence,
);
export const getStaffCrossDomainInsights = overTimeframe<InsightsCrossDomainPayload>(
  ApiEndpoints.staffInsightsCrossDomain,
);

export const getStaffErholungInsights = (userId: string, days: number) =>
  fetchPayload<InsightsErholungPayload>(ApiEndpoints.staffClientErholung, userId, {
    query: { days: String(days) },
  });

export const getStaffBehaviourInsights = (userId: string) =>
  fetchPayload<InsightsBehaviourPayload>(ApiEndpoints.staffClientBehaviour, userId);

export const getStaffFitnessAlter = (userId: string) =>
  fetchPayload<FitnessAgePayload>(ApiEndpoints.staffClientFitnessAlter, userId);

export async function getStaffActivityEnergy(
  userId: string,
  day?: string,
): Promise<ActivityEnergyDay> {
  const query = day ? { day } : {};
  const energy = await fetchPayload<UnknownRecord>(ApiEndpoints.staffClientActivityEnergy, userId, {
    query,
  });
  return { ...energy, day: textOrNull(energy.day), active_kcal: finiteOrNull(energy.active_kcal) };
}

export async function putStaffActivityBasal(userId: string, sourceId: string, kcal: number | null) {
  const body = { source_id: sourceId, kcal_per_day: kcal };
  const request = { params: { user_id: userId }, body };
  await callEndpoint(ApiEndpoints.staffPutClientActivityBasal, request).catch(
    rethrowAs(InsightsPackApiError),
  );
  return null;
}
