import { isRecord } from '../core/guards';

const PREFIX = 'No handler for ';

export const missingHandler = (channel: string): Error => new Error(`${PREFIX}"${channel}"`);

/** Errors lose all but their message on the way to a page. */
export function isMissingHandler(error: unknown): boolean {
  return isRecord(error) && typeof error.message === 'string' && error.message.startsWith(PREFIX);
}
