/*
 * Fetches what is needed to connect to the message broker and checks its shape before anyone uses
 * it. A missing token, a refusal, a malformed body and a thrown error all end in null, so the
 * caller has one case to handle and no rejection from the request.
 */
import { isRecord } from '@shared/core/guards';
import { logger } from '../../logger';
import { mainSdkService } from '../sdk/main-sdk-service';
import { logFailure } from '../sdk/offline/server/failures';
import { authorizedGet } from './authorized-get';

export interface BrokerCredentials {
  readonly url: string;
  readonly username: string;
  readonly password: string;
  readonly keepalive: number;
}

function parse(body: unknown): BrokerCredentials | null {
  if (!isRecord(body)) return null;
  const { url, username, password, keepalive } = body;
  if (typeof url !== 'string' || !/^(mqtts?|wss?):\/\//.test(url)) return null;
  if (typeof username !== 'string' || typeof password !== 'string') return null;
  // A missing or non-numeric `keepalive` doesn't spoil the credentials, unlike the other fields:
  // 60 takes its place.
  return { url, username, password, keepalive: typeof keepalive === 'number' ? keepalive : 60 };
}

/** Null when none are available right now. */
export async function fetchCredentials(
  onLifecycleFailure: (context: string, error: unknown) => boolean,
): Promise<BrokerCredentials | null> {
  if (!mainSdkService.getAuthToken()) {
    logger.warn('[MqttRealtime] No auth token available');
    return null;
  }
  try {
    const body = await authorizedGet('/api/v2/mqtt/credentials', {
      context: 'MQTT credentials fetch',
      unauthorized: 'MQTT credentials request failed:',
      refused: '[MqttRealtime] Credentials request failed:',
    });
    return parse(body);
  } catch (error) {
    // The callback sees the error first; returning true means it has dealt with it, and nothing is
    // logged here.
    if (!onLifecycleFailure('Failed to fetch credentials', error))
      logFailure('[MqttRealtime] Failed to fetch credentials:', error);
    return null;
  }
}
