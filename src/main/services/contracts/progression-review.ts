import type { ProgressionReview } from '@shared/bridge/members/progression';
import { asRecord, isRecord } from '@shared/core/guards';
import { logger } from '../../logger';
import { authedFetchV2 } from '../sdk/authed-fetch';
import { rethrowAs } from '../sdk/contracts-api-error';
import type { CapturedIdentity } from '../sdk/identity-guard';
import { resolveEndpoint } from '../server-address';
import { sdkSyncService } from '../sync/sdk-sync-service';
import { flushFirst } from '../sync/server-commands';

const ENDPOINT = { path: '/staff/progression-history/:id/:action' };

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
  sdkSyncService.rewindAndResyncTable(table).catch((error) => {
    logger.warn(`[Progression] Resync of ${table} failed:`, error);
  });
}

export async function reviewSuggestion(
  account: CapturedIdentity,
  id: string,
  action: keyof typeof WRITTEN_TABLES,
): Promise<ProgressionReview> {
  if (action === 'accept') {
    await flushFirst(
      ['workout_exercises'],
      account,
      'Save pending workout changes before accepting a suggestion',
    );
  }
  const path = resolveEndpoint(ENDPOINT, { id, action });
  const { sync_rows, ...result } = asRecord(
    await authedFetchV2(path, { method: 'POST' }).catch(rethrowAs(ProgressionApiError)),
  );
  for (const table of WRITTEN_TABLES[action]) {
    account.assertSame();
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
