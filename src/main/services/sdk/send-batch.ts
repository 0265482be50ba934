import { asRecord, type UnknownRecord } from '@shared/core/guards';
import type { ConsentEpochs } from '@shared/sdk/health-consent';
import type { Mutation } from './mutations';
import { callServer, jsonOf, requestHeaders } from './server-call';
import { syncHttpError } from './sync-http-error';

/** The batch route's results, as far as their readers rely on them. */
export interface BatchResponse {
  readonly successes?: readonly unknown[];
  readonly failures?: readonly unknown[];
  readonly [member: string]: unknown;
}

function batchResponseFrom({ successes, failures, ...others }: UnknownRecord): BatchResponse {
  return {
    ...others,
    ...(Array.isArray(successes) && { successes }),
    ...(Array.isArray(failures) && { failures }),
  };
}

export interface BatchRequest {
  readonly apiBaseUrl: string;
  readonly token: string;
  readonly mutations: readonly Mutation[];
  /** The consents under which health data were entered; only the outbox knows them. */
  readonly healthEpochs?: ConsentEpochs;
  /**
   * Names the caller in an error: a prefix, and a fallback for when the server sends no message.
   */
  readonly refusal: readonly [prefix: string, action: string];
}

/** Sends mutations in one request and returns the server's results. */
export async function sendBatch(request: BatchRequest): Promise<BatchResponse> {
  const { apiBaseUrl, token, mutations, healthEpochs, refusal } = request;
  const headers = requestHeaders(token);
  if (healthEpochs) headers['X-Health-Consent-Epochs'] = JSON.stringify(healthEpochs);
  const body = JSON.stringify({
    mutations: mutations.map(({ id, table, operation, payload }) => ({
      id,
      table,
      operation,
      payload,
    })),
  });
  const response = await callServer(`${apiBaseUrl}/sync/batch`, {
    method: 'POST',
    headers,
    body,
    isRepeatable: true,
  });
  if (!response.ok) {
    const [prefix, action] = refusal;
    throw await syncHttpError(response, prefix, `${action} failed (status ${response.status})`);
  }
  return batchResponseFrom(asRecord(await jsonOf(response)));
}
