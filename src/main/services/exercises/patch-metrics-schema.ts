/*
 * Sends an exercise's new metrics together with the version they are based on, and stores them
 * locally once the server has accepted them. Queued edits of exercises go out first, which can
 * change that version. The row is therefore read on both sides of the flush, to tell the user's
 * own edits from someone else's.
 */
import type {
  MetricsSchemaPatch,
  MetricsSchemaPatchResult,
} from '@shared/bridge/members/exercises';
import { failureText } from '@shared/core/failure-text';
import { asRecord, isText } from '@shared/core/guards';
import { isSameDocument } from '@shared/sdk/merge-documents';
import { ApiEndpoints } from '@shared/sdk/schema/endpoints';
import { sdkStorage } from '../persistence/sdk-storage';
import { sdkAuthService } from '../sdk/auth/sdk-auth-service';
import { callEndpoint } from '../sdk/call-endpoint';
import { ContractsApiError, serverMessageOf } from '../sdk/contracts-api-error';
import { flushFirst, storeCommittedRows } from '../sync/server-commands';

/** Changes which metrics an exercise tracks, unless it was changed elsewhere. Never throws. */
export async function patchMetricsSchema({
  exerciseId,
  metricsSchema: j_metrics_schema,
  expectedUpdatedAt,
}: MetricsSchemaPatch): Promise<MetricsSchemaPatchResult> {
  const namespace = sdkAuthService.getNamespace();
  const stored = () => sdkStorage.getRawRowById('exercises', exerciseId);
  try {
    // Has to be read before the flush, which may replace the row.
    const before = stored();
    await flushFirst(['exercises'], 'Exercise changes are still syncing. Please try again.');
    const latest = stored();
    // An edit that was still to be sent has given the exercise another version, but the same metrics.
    const isSeen =
      before?.updated_at === expectedUpdatedAt &&
      isSameDocument(before.j_metrics_schema, latest?.j_metrics_schema);
    // Say the caller saw version 1, and the flush of a renaming made it version 2. With equal
    // metrics version 2 is sent, and the patch can pass. With different metrics version 1 is sent,
    // so that the server can report the conflict as a 412.
    const response = await callEndpoint(ApiEndpoints.nsPatchExerciseMetrics, {
      // The staff silo has no such route.
      params: { ns: namespace === 'staff' ? 'personal' : namespace, id: exerciseId },
      body: { j_metrics_schema, updated_at: isSeen ? latest?.updated_at : expectedUpdatedAt },
    });
    const { updated_at } = asRecord(response);
    if (!isText(updated_at)) return { success: true };
    // Read once more, because the row may have changed during the request. Only the metrics and
    // the version are replaced in it.
    const row = stored();
    if (row) await storeCommittedRows('exercises', [{ ...row, j_metrics_schema, updated_at }]);
    return { success: true, newUpdatedAt: updated_at };
  } catch (error) {
    // Other errors, such as a failed flush, have no status to tell apart.
    if (!(error instanceof ContractsApiError)) return { success: false, error: failureText(error) };
    if (error.status === 412) {
      return {
        success: false,
        conflict: true,
        error: 'Conflict — exercise was modified elsewhere',
      };
    }
    return { success: false, error: serverMessageOf(error) ?? `Server returned ${error.status}` };
  }
}
