import { logger } from '../../logger';
import { mainSdkService } from '../sdk/main-sdk-service';
import { callServer, jsonOf } from '../sdk/server-call';
import { SyncHttpError } from '../sdk/sync-http-error';
import { API_BASE_URL } from '../server-address';

interface Wording {
  /** Names the request when its token is refreshed. */
  readonly context: string;
  /** Starts the error of a refused token. */
  readonly unauthorized: string;
  /** The log line of any other refusal. */
  readonly refused: string;
}

/** The response's JSON, or null for a refusal. Only a 401 is retried, once, with a fresh token. */
export const authorizedGet = (path: string, wording: Wording): Promise<unknown> =>
  mainSdkService.withAuthRetry(wording.context, async () => {
    const token = mainSdkService.getAuthToken();
    if (!token) throw new Error('No auth token available');
    const response = await callServer(API_BASE_URL + path, {
      headers: { Authorization: `Bearer ${token}` },
    });
    if (response.status === 401) throw new SyncHttpError(`${wording.unauthorized} 401`, 401);
    if (response.ok) return jsonOf(response);
    logger.error(wording.refused, response.status);
    return null;
  });
