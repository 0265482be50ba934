import { asRecord } from '@shared/core/guards';

/** An expired session, a time-out and a rate limit say nothing about the write itself. */
const PASSING_STATUSES = new Set([401, 408, 429]);

/** Whether the server will never accept this write, so that sending it again is pointless. */
export function isFinalRefusal(error: unknown): boolean {
  const { status, code } = asRecord(error);
  if (typeof status !== 'number' || code === 'AUTH_CONTEXT_CHANGED') return false;
  return status >= 400 && status < 500 && !PASSING_STATUSES.has(status);
}
