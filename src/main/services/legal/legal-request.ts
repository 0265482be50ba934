import type { ApiEndpoint } from '@shared/sdk/generated/endpoints';
import { authedFetchV2 } from '../sdk/authed-fetch';
import { resolveEndpoint } from '../server-address';

/** For the whole request, a renewal of the session included. */
const TIMEOUT_MS = 15_000;
const BASE = '/api/v2';

export interface LegalRequest {
  /** Fills the placeholders of the path. */
  readonly params?: Readonly<Record<string, string>>;
  readonly query?: Readonly<Record<string, string>>;
  readonly body?: Readonly<Record<string, unknown>>;
}

/** Asks one of the server's legal routes for the signed-in user. */
export function legalRequest(
  endpoint: ApiEndpoint,
  { params = {}, query, body }: LegalRequest = {},
): Promise<unknown> {
  const encoded = Object.entries(params).map(([name, value]) => [name, encodeURIComponent(value)]);
  const path = resolveEndpoint(endpoint, Object.fromEntries(encoded)).slice(BASE.length);
  return authedFetchV2(
    query ? `${path}?${new URLSearchParams(query)}` : path,
    { method: endpoint.method, ...(body && { body: JSON.stringify(body) }) },
    { timeoutMs: TIMEOUT_MS },
  );
}
