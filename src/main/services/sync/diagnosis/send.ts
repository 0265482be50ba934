import { asRecord, isFiniteNumber, parseJson } from '@shared/core/guards';
import { MINUTE_MS } from '@shared/days/civil-day';
import type { ApiEndpoint } from '@shared/sdk/schema/endpoints';
import { utcDayKey } from '@shared/text/format-date';
import { mainSdkService } from '../../sdk/main-sdk-service';
import { callServer, requestHeaders } from '../../sdk/server-call';
import { API_BASE_URL } from '../../server-address';
import type { Trail } from './trail';

const DAILY_BYTES = 1024 * 1024;
const RESPONSE_LIMIT_MS = 8_000;
/** Half a megabit a second. A whole trail is a megabyte, and who needs support has a poor link. */
const SLOWEST_BYTES_PER_MS = 64;
const PAUSE_MS = 5 * MINUTE_MS;
/** This server doesn't know the route or the schema, and won't learn it soon. */
const UNSUPPORTED_PAUSE_MS = 360 * MINUTE_MS;

export interface DiagnosisResponse {
  readonly ok: boolean;
  readonly status: number;
  /** Undefined when it isn't JSON. */
  readonly body: unknown;
}

interface Upload {
  readonly body?: object;
  readonly query?: string;
  /** Asked for by the user or the server, and so outside the daily budget. */
  readonly manual?: boolean;
}

/** Null when nothing was sent, nothing came back, or the trail is no longer current. */
export async function send(
  trail: Trail,
  { method, path }: ApiEndpoint,
  { body, query = '', manual = false }: Upload,
): Promise<DiagnosisResponse | null> {
  const token = mainSdkService.getAuthToken();
  const text = body && JSON.stringify(body);
  if (!token || !trail.isCurrent()) return null;
  const size = Buffer.byteLength(text ?? '');
  if (size > 0 && !manual && !charge(trail, size)) return null;
  try {
    const headers = { ...requestHeaders(token), 'X-App-Platform': 'desktop' };
    const init = { method, headers, body: text, redirect: 'error' } as const;
    const limitMs = RESPONSE_LIMIT_MS + size / SLOWEST_BYTES_PER_MS;
    const response = await callServer(API_BASE_URL + path + query, init, limitMs);
    const content = parseJson(await response.text());
    if (!trail.isCurrent()) return null;
    if (!response.ok) trail.actor.nextAttempt = Date.now() + pauseAfter(response);
    return { ok: response.ok, status: response.status, body: content };
  } catch {
    trail.actor.nextAttempt = Date.now() + PAUSE_MS;
    return null;
  }
}

/** Before sending, so that failed uploads count too. False when today's budget doesn't cover it. */
function charge({ actor, store }: Trail, size: number): boolean {
  const key = `budget:${actor.scope}`;
  const today = utcDayKey(Date.now());
  const { day, bytes } = asRecord(parseJson(store.meta(key) ?? ''));
  const spent = size + (day === today && isFiniteNumber(bytes) ? bytes : 0);
  if (spent > DAILY_BYTES) return false;
  store.putMeta(key, JSON.stringify({ day: today, bytes: spent }));
  return true;
}

function pauseAfter({ status, headers }: Response): number {
  if (status === 400 || status === 404) return UNSUPPORTED_PAUSE_MS;
  if (status !== 429) return PAUSE_MS;
  const seconds = Number(headers.get('retry-after'));
  return Math.max(MINUTE_MS, Number.isFinite(seconds) ? seconds * 1000 : 0);
}
