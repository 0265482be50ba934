import { asRecord } from '@shared/core/guards';
import { isAccountContextChange } from '../sdk/contracts-api-error';

/** An expired session, a time-out and a rate limit say nothing about the write itself. */
const PASSING_STATUSES = new Set([401, 408, 429]);

/** Whether the server will never accept this write, so that sending it again is pointless. */
export function isFinalRefusal(error: unknown): boolean {
  const { status } = asRecord(error);
  if (typeof status !== 'number' || isAccountContextChange(error)) return false;
  return status >= 400 && status < 500 && !PASSING_STATUSES.has(status);
}
