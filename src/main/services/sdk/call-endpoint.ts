import type { ApiEndpoint } from '@shared/sdk/generated/endpoints';
import { resolveEndpoint } from '../server-address';
import { type AuthedFetchReader, authedFetchV1, authedFetchV2 } from './authed-fetch';

export interface EndpointCall extends Partial<AuthedFetchReader<unknown>> {
  /** Fills the placeholders of the path. */
  readonly params?: Readonly<Record<string, string | number>>;
  readonly query?: Readonly<Record<string, string>> | URLSearchParams;
  /** Sent as JSON. */
  readonly body?: unknown;
  readonly headers?: Readonly<Record<string, string>>;
}

const VERSION_PREFIX = /^\/api\/v[12]/;

/** Calls a route as the signed-in user. A refusal is thrown as a `ContractsApiError`. */
export function callEndpoint(
  endpoint: ApiEndpoint,
  { params, query, body, headers, ...options }: EndpointCall = {},
): Promise<unknown> {
  const send = endpoint.path.startsWith('/api/v1/') ? authedFetchV1 : authedFetchV2;
  const path = resolveEndpoint(endpoint, params).replace(VERSION_PREFIX, '');
  const search = String(new URLSearchParams(query));
  return send(
    search ? `${path}?${search}` : path,
    { method: endpoint.method, headers, ...(body !== undefined && { body: JSON.stringify(body) }) },
    options,
  );
}
