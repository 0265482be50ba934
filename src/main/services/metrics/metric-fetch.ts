import { mainSdkService } from '../sdk/main-sdk-service';
import { persistentFetch } from '../sdk/persistent-fetch';
import { SyncHttpError } from '../sdk/sync-http-error';

export type MetricFetch = (url: string, signal: AbortSignal) => Promise<Response>;

/** A GET as the signed-in user, sent once more with a fresh token if the old one had expired. */
export const fetchMetrics: MetricFetch = (url, signal) =>
  mainSdkService.withAuthRetry('Metric read', async () => {
    const headers = { Authorization: `Bearer ${mainSdkService.getAuthToken()}` };
    const response = await persistentFetch(url, { headers, signal });
    if (response.status === 401) throw new SyncHttpError('Metric read failed: 401', 401);
    return response;
  });

/** A response's text, or null when it is longer than a view may need. */
export async function boundedText(response: Response, maxBytes: number): Promise<string | null> {
  const body = Buffer.from(await response.arrayBuffer());
  return body.length > maxBytes ? null : body.toString('utf8');
}
