import { callEndpoint, type Endpoint, type EndpointCall } from '../../sdk/call-endpoint';
import { rethrowAs } from '../../sdk/contracts-api-error';
import { AnalyticsApiError } from './api-errors';

/** Calls an analytics route. An error response is thrown as an `AnalyticsApiError`. */
export const apiFetch = (endpoint: Endpoint, call?: EndpointCall) =>
  callEndpoint(endpoint, call).catch(rethrowAs(AnalyticsApiError));

/** The parameters that are set, in the order given. */
export const queryOf = (values: Readonly<Record<string, string | number | boolean | undefined>>) =>
  new URLSearchParams(
    Object.entries(values).flatMap(([name, value]) => (value ? [[name, String(value)]] : [])),
  );
