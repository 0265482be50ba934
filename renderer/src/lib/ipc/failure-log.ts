import { LogDedupe } from './log-dedupe';

export interface IpcFailureLogDecision {
  readonly reportAsError: boolean;
  readonly suppressed: number;
  readonly total: number;
}

const REPORT_WINDOW_MS = 5 * 60_000;

const failures = new LogDedupe(REPORT_WINDOW_MS);

export const ipcFailureKey = (channel?: string, message?: string): string =>
  JSON.stringify([channel, message]);

/**
 * An error line of a page becomes an error report, and a failing query is tried again every few
 * seconds: only the first failure of its kind counts as an error.
 */
export function noteIpcFailure(channel?: string, message?: string): IpcFailureLogDecision {
  const { log, suppressed, total } = failures.note(ipcFailureKey(channel, message));
  return { reportAsError: log, suppressed, total };
}
