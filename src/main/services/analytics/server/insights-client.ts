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
import { type ApiEndpoint, ApiEndpoints } from '@shared/sdk/schema/endpoints';
import { callEndpoint, fetchRecord } from '../../sdk/call-endpoint';
import { rethrowAs } from '../../sdk/contracts-api-error';
import { InsightsPackApiError } from './api-errors';

/**
 * The pages repair the nulls that stand for empty lists, and trust the rest of the server's contract.
 * A response without these fields would only crash them.
 */
const payloadWith =
  <Payload extends object>(endpoint: ApiEndpoint, ...fields: readonly (keyof Payload)[]) =>
  (user_id: string, query?: Readonly<Record<string, string>>): Promise<Payload> =>
    fetchRecord<Payload>(endpoint, { params: { user_id }, query }, fields).catch(
      rethrowAs(InsightsPackApiError),
    );

/**
 * Resolves the selection to a period, with `today` as the reference day, and writes it as query
 * parameters. Numbers become strings because the query takes nothing else: 30 rolling days give {
 * period: 'rolling', days: '30' }.
 */
function packQuery(selection: TimeframeSelection, today: string): Record<string, string> {
  const period = periodForSelection(selection, today);
  // There is no default on purpose of the types: the function must return a record, so under
  // strict checks a new period type fails to compile until it has a case.
  switch (period.type) {
    case 'rolling':
      return { period: period.type, days: String(period.days) };
    // A week without an offset is sent as offset 0, so the parameter is never left out.
    case 'iso_week':
      return { period: period.type, offset: String(period.offset ?? 0) };
    case 'phase':
      return { period: period.type, phase_id: period.phaseId };
    case 'custom':
      return { period: period.type, from: period.from, to: period.to };
  }
}

/**
 * Binds an endpoint and its required fields once, when the module loads. The function it returns
 * needs only the user, the selection and the current day, and builds the query anew for each call.
 */
function overTimeframe<Payload extends object>(
  endpoint: ApiEndpoint,
  ...fields: readonly (keyof Payload)[]
) {
  const fetchPayload = payloadWith<Payload>(endpoint, ...fields);
  return (userId: string, selection: TimeframeSelection, today: string) =>
    fetchPayload(userId, packQuery(selection, today));
}

/**
 * With `as const` the names stay literals, so the compiler checks each against the keys of the
 * payload. As plain strings they wouldn't fit the parameter.
 */
export const getStaffTrainingInsights = overTimeframe<InsightsTrainingPayload>(
  ApiEndpoints.staffInsightsTraining,
  ...(['prescription', 'rest', 'rpe', 'e1rm', 'density', 'skips'] as const),
  ...(['muscle_volume', 'pr_feed'] as const),
);
export const getStaffInsightsSummary = overTimeframe<InsightsSummary>(
  ApiEndpoints.staffInsightsSummary,
  'recent_prs',
  'recent_pr_machines',
  'top_correlations',
);
export const getStaffNutritionInsights = overTimeframe<InsightsNutritionPayload>(
  ApiEndpoints.staffInsightsNutrition,
  'weekday',
);
export const getStaffAdherenceInsights = overTimeframe<InsightsAdherencePayload>(
  ApiEndpoints.staffInsightsAdherence,
  'supplements',
);
export const getStaffCrossDomainInsights = overTimeframe<InsightsCrossDomainPayload>(
  ApiEndpoints.staffInsightsCrossDomain,
  'response_times',
  'day_analysis',
);

const fetchErholung = payloadWith<InsightsErholungPayload>(
  ApiEndpoints.staffClientErholung,
  'series',
);
/**
 * This route takes a plain number of days instead of a timeframe, so it bypasses packQuery: 28 is
 * sent as { days: '28' }.
 */
export const getStaffErholungInsights = (userId: string, days: number) =>
  fetchErholung(userId, { days: String(days) });

/**
 * Exported as payloadWith returns it, so the caller may pass query parameters as they are, or
 * none. The same goes for the fitness figures below.
 */
export const getStaffBehaviourInsights = payloadWith<InsightsBehaviourPayload>(
  ApiEndpoints.staffClientBehaviour,
  'pairs',
  'targets',
  'missing_consent',
);

export const getStaffFitnessAlter = payloadWith<FitnessAgePayload>(
  ApiEndpoints.staffClientFitnessAlter,
  'available',
);

/**
 * No field is required here, because the function below copes with missing values itself.
 */
const fetchActivityEnergy = payloadWith<UnknownRecord>(ApiEndpoints.staffClientActivityEnergy);

export async function getStaffActivityEnergy(
  userId: string,
  day?: string,
): Promise<ActivityEnergyDay> {
  // An empty string counts as no day, just like undefined. The query then stays empty, and the
  // server decides which day it answers for.
  const energy = await fetchActivityEnergy(userId, day ? { day } : {});
  // The order matters: the two checked values come after the spread and replace the raw ones.
  // Without a usable value they are null, while the other fields pass through as they came.
  return { ...energy, day: textOrNull(energy.day), active_kcal: finiteOrNull(energy.active_kcal) };
}

/**
 * A null for kcal is put into the body as null and not left out, so it can be told apart from a
 * missing value.
 */
export async function putStaffActivityBasal(userId: string, sourceId: string, kcal: number | null) {
  const body = { source_id: sourceId, kcal_per_day: kcal };
  const request = { params: { user_id: userId }, body };
  // This call doesn't go through payloadWith, so it has to convert errors itself. Callers can then
  // handle a failed write like a failed read.
  await callEndpoint(ApiEndpoints.staffPutClientActivityBasal, request).catch(
    rethrowAs(InsightsPackApiError),
  );
  // The response is dropped, and success shows only in that nothing was thrown.
  return null;
}
