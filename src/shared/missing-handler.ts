import { isRecord } from './guards';

/** What a request is refused with when nobody serves its channel (yet). */
const PREFIX = 'No handler for ';

export function isMissingHandler(error: unknown): boolean {
  return isRecord(error) && typeof error.message === 'string' && error.message.startsWith(PREFIX);
}
