import { isRecord } from '@shared/core/guards';
import { logger } from '../../logger';
import { mainSdkService } from '../sdk/main-sdk-service';
import { callServer, jsonOf } from '../sdk/server-call';
import { API_BASE_URL } from '../server-address';

export interface BrokerCredentials {
  readonly url: string;
  readonly username: string;
  readonly password: string;
  readonly keepalive: number;
}

class CredentialsRefused extends Error {
  readonly status = 401;
}

function parse(body: unknown): BrokerCredentials | null {
  if (!isRecord(body)) return null;
  const { url, username, password, keepalive } = body;
  if (typeof url !== 'string' || !/^(mqtts?|wss?):\/\//.test(url)) return null;
  if (typeof username !== 'string' || typeof password !== 'string') return null;
  return { url, username, password, keepalive: typeof keepalive === 'number' ? keepalive : 60 };
}

/** Null when there are none to be had this time; only a 401 is tried again, once. */
export async function fetchCredentials(
  onLifecycleFailure: (context: string, error: unknown) => boolean,
): Promise<BrokerCredentials | null> {
  if (!mainSdkService.getAuthToken()) {
    logger.warn('[MqttRealtime] No auth token available');
    return null;
  }
  try {
    return await mainSdkService.withAuthRetry('MQTT credentials fetch', async () => {
      const token = mainSdkService.getAuthToken();
      if (!token) throw new Error('No auth token available');
      const answer = await callServer(`${API_BASE_URL}/api/v2/mqtt/credentials`, {
        headers: { Authorization: `Bearer ${token}` },
      });
      if (answer.status === 401)
        throw new CredentialsRefused('MQTT credentials request failed: 401');
      if (!answer.ok) {
        logger.error('[MqttRealtime] Credentials request failed:', answer.status);
        return null;
      }
      return parse(await jsonOf(answer));
    });
  } catch (error) {
    if (!onLifecycleFailure('Failed to fetch credentials', error))
      logger.error('[MqttRealtime] Failed to fetch credentials:', error);
    return null;
  }
}
