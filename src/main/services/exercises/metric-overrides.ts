/*
 * Saves and looks up the metrics that replace an exercise's own for one client. Saving is a single
 * request. Both lookups page through the same feed from its beginning and pick out the client's
 * rows here, so each call costs requests and its result is as fresh as the feed.
 */
import type {
  ClientExerciseMetricOverride,
  MetricOverrideInput,
  MetricOverrideQuery,
} from '@shared/bridge/members/exercises';
import { callEndpoint, recordsOf } from '../sdk/call-endpoint';
import { feedPages } from '../sdk/feed-pages';

/** An empty list returns the client to the exercise's own metrics. */
export async function upsertExerciseMetricOverrideForClient({
  clientContractId,
  exerciseId,
  metrics,
}: MetricOverrideInput): Promise<ClientExerciseMetricOverride | undefined> {
  // Saving names the client by contract, while the lookups below go by user id.
  const response = await callEndpoint('POST /api/v2/staff/exercise-metric-overrides', {
    body: {
      client_contract_id: clientContractId,
      exercise_id: exerciseId,
      j_metrics_schema: { metrics },
    },
  });
  // Undefined if the response holds no record.
  return recordsOf<ClientExerciseMetricOverride>([response])[0];
}

/** The server has no route for one client or one override, so both are searched in their feed. */
const overridePages = () =>
  feedPages<ClientExerciseMetricOverride>('GET /api/v2/staff/sync/exercise-metric-overrides', {
    limit: 500,
    maxPages: 50,
  });

export async function listExerciseMetricOverridesOfClient(
  clientUserId: string,
): Promise<ClientExerciseMetricOverride[]> {
  const own: ClientExerciseMetricOverride[] = [];
  // The feed also carries deleted rows, which must not count as overrides.
  for await (const page of overridePages())
    own.push(...page.filter((row) => row.user_id === clientUserId && !row.deleted_at));
  return own;
}

export async function getExerciseMetricOverrideForClientExercise({
  clientUserId,
  exerciseId,
}: MetricOverrideQuery): Promise<ClientExerciseMetricOverride | null> {
  for await (const page of overridePages()) {
    const found = page.find(
      (row) => row.user_id === clientUserId && row.exercise_id === exerciseId,
    );
    // The first match decides and ends the paging, so later pages aren't requested. A deleted one
    // means that there is no override.
    if (found) return found.deleted_at ? null : found;
  }
  return null;
}
