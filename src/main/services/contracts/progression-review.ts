/*
 * Accepts or dismisses one suggested progression on the server and brings the local mirror in line
 * with the outcome. An accept first flushes pending workout changes; the request then goes through
 * sendOnce, and the rows echoed in the response are stored table by table. A table whose echo is
 * missing or cannot be applied is resynced in the background, so the review itself still succeeds.
 */
import type { ProgressionReview } from '@shared/bridge/members/progression';
import { asRecord, isRecord } from '@shared/core/guards';
import { logger } from '../../logger';
import { callEndpoint } from '../sdk/call-endpoint';
import { rethrowAs } from '../sdk/contracts-api-error';
import { sendOnce } from '../sdk/send-once';
import { sdkSyncService } from '../sync/sdk-sync-service';
import { arrivalIn, flushFirst } from '../sync/server-commands';

const ROUTES = {
  accept: 'POST /api/v2/staff/progression-history/:id/accept',
  dismiss: 'POST /api/v2/staff/progression-history/:id/dismiss',
} as const;

const WRITTEN_TABLES = {
  accept: ['progression_history', 'workout_exercises'],
  dismiss: ['progression_history'],
} as const;

/** The server's refusal of a review. Status 409 means that the suggestion no longer applies. */
export class ProgressionApiError extends Error {
  override readonly name = 'ProgressionApiError';

  constructor(
    readonly status: number,
    body: string,
  ) {
    super(`API ${status}: ${body}`);
  }
}

function resync(table: string): void {
  // Not awaited: the review is already decided, so a failed resync is only logged.
  sdkSyncService.rewindAndResyncTable(table).catch((error) => {
    logger.warn(`[Progression] Resync of ${table} failed:`, error);
  });
}

/** A second attempt would be told that the suggestion no longer applies. */
function send(action: keyof typeof ROUTES, id: string): Promise<unknown> {
  const was_accepted = action === 'accept' || { not: true };
  const arrival = arrivalIn('progression_history', { id, was_accepted, was_automatic: false });
  // When the arrival check answers instead of the request, the result is just the id. It has no
  // sync_rows, so reviewSuggestion resyncs each table that the action writes.
  return sendOnce<unknown>(
    [action, id],
    () => callEndpoint(ROUTES[action], { params: { id } }).catch(rethrowAs(ProgressionApiError)),
    async () => (await arrival()) && { id },
  );
}

export async function reviewSuggestion(
  id: string,
  action: keyof typeof WRITTEN_TABLES,
): Promise<ProgressionReview> {
  if (action === 'accept') {
    await flushFirst(
      ['workout_exercises'],
      'Save pending workout changes before accepting a suggestion',
    );
  }
  // The echoed rows are split off here, so that the caller gets the review without them.
  const { sync_rows, ...result } = asRecord(await send(action, id));
  for (const table of WRITTEN_TABLES[action]) {
    const rows = asRecord(sync_rows)[table];
    if (!Array.isArray(rows)) {
      resync(table);
      continue;
    }
    await sdkSyncService.applyCommittedRows(table, rows.filter(isRecord)).catch((error) => {
      logger.warn(`[Progression] Committed ${table} echo could not be applied:`, error);
      resync(table);
    });
  }
  return { ...result, id };
}
