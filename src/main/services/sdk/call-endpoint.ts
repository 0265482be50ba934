import { isRecord } from '@shared/core/guards';
import type { ApiEndpoint } from '@shared/sdk/schema/endpoints';
import { resolveEndpoint } from '../server-address';
import { type AuthedFetchReader, authedFetchV1, authedFetchV2 } from './authed-fetch';
import { statusOf } from './offline/server/failures';

/** An entry of `ApiEndpoints`, or a route written out: `'DELETE /api/v2/invitations/:id'`. */
export type Endpoint = ApiEndpoint | `${ApiEndpoint['method']} /api/${'v1' | 'v2'}/${string}`;

type Query = Readonly<Record<string, string | number | undefined>>;

export interface EndpointCall extends Partial<AuthedFetchReader<unknown>> {
  /** Fills the placeholders of the path. */
  readonly params?: Readonly<Record<string, string | number>>;
  /** Sent in this order; undefined values are left out. */
  readonly query?: Query | URLSearchParams;
  /** Sent as JSON. */
  readonly body?: unknown;
  readonly headers?: Readonly<Record<string, string>>;
  readonly signal?: AbortSignal;
}

const VERSION_PREFIX = /^\/api\/v[12]/;

function searchOf(query: Query | URLSearchParams): string {
  if (query instanceof URLSearchParams) return String(query);
  const given = Object.entries(query).filter(([, value]) => value !== undefined);
  return String(
    new URLSearchParams(given.map(([name, value]): [string, string] => [name, String(value)])),
  );
}

/**
 * Calls a route as the signed-in user. Throws a `ContractsApiError` for an error response, and for
 * any response that arrives after the account has changed.
 */
export function callEndpoint(
  endpoint: Endpoint,
  { params, query = {}, body, headers, signal, ...options }: EndpointCall = {},
): Promise<unknown> {
  const [method, template = ''] =
    typeof endpoint === 'string' ? endpoint.split(' ') : [endpoint.method, endpoint.path];
  const send = template.startsWith('/api/v1/') ? authedFetchV1 : authedFetchV2;
  const path = resolveEndpoint({ path: template }, params).replace(VERSION_PREFIX, '');
  const search = searchOf(query);
  return send(
    search ? `${path}?${search}` : path,
    {
      method,
      headers,
      ...(signal && { signal }),
      ...(body !== undefined && { body: JSON.stringify(body) }),
    },
    options,
  );
}

/** What is gone counts as deleted: an earlier attempt may have worked and lost its response. */
export async function askToDelete(
  endpoint: Endpoint & `DELETE ${string}`,
  params: EndpointCall['params'],
): Promise<unknown> {
  try {
    return await callEndpoint(endpoint, { params });
  } catch (error) {
    if (statusOf(error) !== 404) throw error;
    return null;
  }
}

/** For routes that say no more than that it worked. */
export async function deleteRecord(...request: Parameters<typeof askToDelete>): Promise<void> {
  await askToDelete(...request);
}

export const unexpectedResponse = () => new Error('Unexpected server response');

/**
 * For a record that is passed on whole. Only the presence of `fields` is checked: `T` is the server's
 * contract, so parse the response of `callEndpoint` instead wherever its fields decide anything.
 */
export async function fetchRecord<T extends object>(
  endpoint: Endpoint,
  request: EndpointCall = {},
  fields: readonly (keyof T)[] = [],
): Promise<T> {
  const response = await callEndpoint(endpoint, request);
  if (!isRecord(response) || !fields.every((field) => field in response))
    throw unexpectedResponse();
  return response as T;
}

/** The records of a list that is passed on whole, as by `fetchRecord`. Empty for anything else. */
export const recordsOf = <T extends object>(list: unknown): T[] =>
  Array.isArray(list) ? (list.filter(isRecord) as T[]) : [];

/** Fails for a response that isn't a list, which must not pass for an empty one. */
export async function fetchList<T extends object>(
  endpoint: Endpoint,
  request: EndpointCall = {},
): Promise<T[]> {
  const response = await callEndpoint(endpoint, request);
  if (!Array.isArray(response)) throw unexpectedResponse();
  return recordsOf<T>(response);
}

export async function fetchBytes(endpoint: Endpoint, request: EndpointCall = {}): Promise<Buffer> {
  const bytes = await callEndpoint(endpoint, {
    ...request,
    readResponse: (body) => body.arrayBuffer(),
  });
  if (!(bytes instanceof ArrayBuffer)) throw unexpectedResponse();
  return Buffer.from(bytes);
}
