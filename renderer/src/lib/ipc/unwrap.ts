import {
  AnalyticsReadSupersededError,
  analyticsReadSupersededReason,
} from '@shared/analytics/analytics-read';
import type { IpcFailure, IpcResponse } from '@shared/core/ipc-response';
import { dlog } from '../data-logger';
import { addBreadcrumb } from '../telemetry';
import { noteIpcFailure } from './failure-log';
import { IpcError } from './ipc-error';

function logFailure(response: IpcFailure, channel?: string): void {
  const { error } = response;
  const { reportAsError, suppressed, total } = noteIpcFailure(channel, error);
  if (!reportAsError) {
    dlog.warn('[IPC:unwrap]', 'failure (repeat)', { channel, error, occurrence: total });
    return;
  }
  dlog.error('[IPC:unwrap]', 'failure', {
    channel,
    error,
    response,
    ...(suppressed > 0 && { repeatsSinceLastReport: suppressed }),
  });
}

/** The data of a successful response. A failed one is thrown, with all its details. */
export function unwrap<T>(response: IpcResponse<T>, channel?: string): T {
  // A response without data comes from an operation that has none: its type says so.
  if (response.success) return response.data as T;
  const reason = analyticsReadSupersededReason(response);
  if (reason) throw new AnalyticsReadSupersededError(reason);
  logFailure(response, channel);
  const { code, status } = response;
  addBreadcrumb({
    category: 'ipc',
    level: 'error',
    message: channel ? `IPC failure on ${channel}` : 'IPC failure',
    data: {
      ...(channel && { channel }),
      ...(code && { code }),
      ...(status !== undefined && { status }),
    },
  });
  throw new IpcError(response.error || 'Unknown IPC error', response);
}
