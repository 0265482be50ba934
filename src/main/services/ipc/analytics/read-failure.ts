import {
  ANALYTICS_READ_SUPERSEDED,
  AnalyticsReadSupersededError,
} from '@shared/analytics/analytics-read';
import type { IpcFailure } from '@shared/core/ipc-response';
import { isAccountContextChange } from '../../sdk/contracts-api-error';
import { unlabelled } from '../failure';

/** The response to a query that was overtaken by a change; null for any other error. */
export function analyticsReadCancellation(error: unknown): IpcFailure | null {
  // The handler base notices a change of account by itself, and its error replaces the query's.
  const cause = isAccountContextChange(error)
    ? new AnalyticsReadSupersededError('identity')
    : error;
  if (!(cause instanceof AnalyticsReadSupersededError)) return null;
  const { message, reason } = cause;
  return { success: false, error: message, code: ANALYTICS_READ_SUPERSEDED, details: { reason } };
}

/** The `failure` of a read model. A superseded query is not an error, so it isn't logged. */
export const readFailure =
  (logLine: string) =>
  (error: unknown, label: string): IpcFailure =>
    analyticsReadCancellation(error) ?? unlabelled(logLine)(error, label);
