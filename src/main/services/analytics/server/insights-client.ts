/** The figures that the server computes about one client. They are passed on unchanged. */
import { asRecord } from '@shared/core/guards';
import { periodForSelection, type TimeframeSelection } from '@shared/days/timeframe';
import { type ApiEndpoint, ApiEndpoints } from '@shared/sdk/generated/endpoints';
import { callEndpoint, type EndpointCall } from '../../sdk/call-endpoint';
import { rethrowAs } from '../../sdk/contracts-api-error';
import { InsightsPackApiError } from './api-errors';

const packFetch = (endpoint: ApiEndpoint, user_id: string, call?: EndpointCall) =>
  callEndpoint(endpoint, { ...call, params: { user_id } }).then(
    asRecord,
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
  (endpoint: ApiEndpoint) => (userId: string, selection: TimeframeSelection, today: string) =>
    packFetch(endpoint, userId, { query: packQuery(selection, today) });

export const getStaffTrainingInsights = overTimeframe(ApiEndpoints.staffInsightsTraining);
export const getStaffInsightsSummary = overTimeframe(ApiEndpoints.staffInsightsSummary);
export const getStaffNutritionInsights = overTimeframe(ApiEndpoints.staffInsightsNutrition);
export const getStaffAdherenceInsights = overTimeframe(ApiEndpoints.staffInsightsAdherence);
export const getStaffCrossDomainInsights = overTimeframe(ApiEndpoints.staffInsightsCrossDomain);

export const getStaffErholungInsights = (userId: string, days: number) =>
  packFetch(ApiEndpoints.staffClientErholung, userId, { query: { days: String(days) } });

export const getStaffBehaviourInsights = (userId: string) =>
  packFetch(ApiEndpoints.staffClientBehaviour, userId);

export const getStaffFitnessAlter = (userId: string) =>
  packFetch(ApiEndpoints.staffClientFitnessAlter, userId);

export const getStaffActivityEnergy = (userId: string, day?: string) =>
  packFetch(ApiEndpoints.staffClientActivityEnergy, userId, { query: day ? { day } : {} });

export async function putStaffActivityBasal(userId: string, sourceId: string, kcal: number | null) {
  const body = { source_id: sourceId, kcal_per_day: kcal };
  await packFetch(ApiEndpoints.staffPutClientActivityBasal, userId, { body });
  return null;
}
