import { textOrNull } from '@shared/core/guards';
import type { ApiEndpoint } from '@shared/sdk/schema/endpoints';
import { type EndpointCall, fetchRecord } from '../sdk/call-endpoint';
import {
  ContractsApiError,
  isAccountContextChange,
  serverMessageOf,
} from '../sdk/contracts-api-error';

/** For the whole request, a renewal of the session included. */
const TIMEOUT_MS = 15_000;

/** Calls one of the server's legal routes for the signed-in user. */
export async function legalRequest<T extends object>(
  endpoint: ApiEndpoint,
  request: EndpointCall = {},
): Promise<T> {
  try {
    return await fetchRecord<T>(endpoint, { ...request, timeoutMs: TIMEOUT_MS });
  } catch (error) {
    if (!(error instanceof ContractsApiError) || isAccountContextChange(error)) throw error;
    // These routes name their reason in the details or the message; the outer code is generic.
    const code = textOrNull(error.details?.code) ?? serverMessageOf(error) ?? error.code;
    throw new ContractsApiError('Legal request failed', error.status, code);
  }
}
