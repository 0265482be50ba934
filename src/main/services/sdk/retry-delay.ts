import { serverNow } from '../server-clock';

/** The longest wait that a server can impose on us. */
export const MAX_SERVER_RETRY_AFTER_MS = 300_000;

/** Reads whole seconds or a date; anything else is ignored. */
export function parseRetryAfterMs(
  raw: string | null | undefined,
  now: number = serverNow(),
): number | null {
  const text = raw?.trim();
  if (!text) return null;
  if (/^\d+$/.test(text)) return Number(text) * 1000;
  // Date parsers take "1.5" or "-3" for dates.
  if (!/[a-z]/i.test(text)) return null;
  const at = Date.parse(text);
  return Number.isNaN(at) ? null : Math.max(0, at - now);
}

export function serverRetryAfterMs(
  response: Pick<Response, 'headers'>,
  now?: number,
): number | null {
  let raw: string | null;
  try {
    raw = response.headers.get('retry-after');
  } catch {
    return null;
  }
  const wait = parseRetryAfterMs(raw, now);
  return wait ? Math.min(wait, MAX_SERVER_RETRY_AFTER_MS) : null;
}

/** The server's hint lengthens a local wait, up to five minutes, and never shortens it. */
export function retryDelayWithServerFloor(
  localMs: number,
  serverMs: number | null | undefined,
): number {
  const usable = (ms: number | null | undefined): number =>
    typeof ms === 'number' && Number.isFinite(ms) && ms > 0 ? ms : 0;
  return Math.max(usable(localMs), Math.min(usable(serverMs), MAX_SERVER_RETRY_AFTER_MS));
}

/**
 * Nobody waits longer than the server may ask for: a time farther off was set by a clock that has been
 * put right since.
 */
export const believableWait = (ms: number): number =>
  ms > MAX_SERVER_RETRY_AFTER_MS ? 0 : Math.max(0, ms);

/** What is left of a wait until a stored time. */
export const waitUntil = (at: number): number => believableWait(at - Date.now());
