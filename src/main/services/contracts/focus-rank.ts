import { contractResponses } from '@shared/contracts/contract-types';
import { isRecord } from '@shared/core/guards';
import { applySyncRowsOrPull, flushFirst, storeCommittedRows } from '../sync/server-commands';
import { updateClientMetricSetting } from './contracts-client';

const TABLE = 'client_metric_settings';

/** Writes one focus rank on the server. When it returns, the mirror shows the outcome. */
export async function writeFocusRank(...request: Parameters<typeof updateClientMetricSetting>) {
  // The server would otherwise create a second row beside one that is still queued.
  await flushFirst([TABLE], 'Metric settings are still syncing');
  const row = await updateClientMetricSetting(...request).catch(async (error: unknown) => {
    // A conflict means that somebody else has moved a rank, and the mirror doesn't know yet.
    if (isRecord(error) && error.status === 409) await applySyncRowsOrPull(null, [TABLE]);
    throw error;
  });
  if (isRecord(row)) await storeCommittedRows(TABLE, [row]);
  return contractResponses.metricSetting.parse(row);
}
