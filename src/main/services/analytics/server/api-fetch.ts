import type { ApiEndpoint } from '@shared/sdk/generated/endpoints';
import { callEndpoint, type EndpointCall } from '../../sdk/call-endpoint';
import { rethrowAs } from '../../sdk/contracts-api-error';
import { AnalyticsApiError } from './api-errors';

/** Calls a route below `/api/v1`. An error response is thrown as an `AnalyticsApiError`. */
export const apiFetch = (method: ApiEndpoint['method'], path: string, call?: EndpointCall) =>
  callEndpoint({ method, path: `/api/v1${path}` }, call).catch(rethrowAs(AnalyticsApiError));

/** The parameters that are set, in the order given. */
export const queryOf = (values: Readonly<Record<string, string | number | boolean | undefined>>) =>
  new URLSearchParams(
    Object.entries(values).flatMap(([name, value]) => (value ? [[name, String(value)]] : [])),
  );
