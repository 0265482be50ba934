import { mainSdkService } from '../sdk/main-sdk-service';
import { persistentFetch } from '../sdk/persistent-fetch';
import { SyncHttpError } from '../sdk/sync-http-error';

export type MetricFetch = (url: string, signal: AbortSignal) => Promise<Response>;

/** A GET as the signed-in user, sent once more with a fresh token if the old one had expired. */
export const fetchMetrics: MetricFetch = (url, signal) =>
  mainSdkService.withAuthRetry('Metric read', async () => {
    const headers = { Authorization: `Bearer ${mainSdkService.getAuthToken()}` };
    const response = await persistentFetch(url, { headers, signal });
    if (response.status !== 401) return response;
    await response.body?.cancel();
    throw new SyncHttpError('Metric read failed: 401', 401);
  });
