import type { IpcFailure } from '@shared/core/ipc-response';
import { unlabelled } from '../failure';
import { analyticsReadCancellation } from './read-failure';

/** The `failure` of a report whose page shows an overtaken query as an error and offers a retry. */
export const changedPremiseFailure =
  (logLine: string) =>
  (error: unknown, label: string): IpcFailure => {
    const reason = analyticsReadCancellation(error)?.details?.reason;
    if (!reason) return unlabelled(logLine)(error, label);
    const message = reason === 'identity' ? 'Identity changed' : 'Read permissions changed';
    return { success: false, error: message };
  };
