import { failureText } from '@shared/core/failure-text';
import { logger } from '../../../logger';
import { refusePage } from '../../foreign-page';
import { serverRetryAfterMs } from '../../sdk/retry-delay';
import { sha256 } from '../../sha256';
import type { EventKindSpec } from './kinds';

const IDEMPOTENCY_LOCK_RETRY_MS = 30_000;
const RATE_LIMIT_RETRY_MS = 60_000;
const ACTOR_SCOPED_TIMEOUT_MS = 15_000;
const TIMEOUT_MS = 60_000;

export const UNAUTHORIZED = 'HTTP 401';

export interface UploadResult {
  readonly outcome: 'ok' | 'keep' | 'drop';
  readonly reason: string;
  readonly retryAfterMs?: number;
}

export interface Upload {
  readonly apiBaseUrl: string;
  readonly token: string;
  readonly payloads: readonly unknown[];
  readonly key: string | null;
}

/** A UUID that depends only on the set of ids. */
export function batchIdempotencyKey(ids: readonly string[]): string {
  const hex = sha256(ids.toSorted().join('|'));
  const variant = ((Number.parseInt(hex.charAt(16), 16) & 0b11) | 0b1000).toString(16);
  return `${hex.slice(0, 8)}-${hex.slice(8, 12)}-5${hex.slice(13, 16)}-${variant}${hex.slice(17, 20)}-${hex.slice(20, 32)}`;
}

function resultOf(spec: EventKindSpec, response: Response): UploadResult {
  const { ok, status, headers } = response;
  if (ok) return { outcome: 'ok', reason: '' };
  const reason = `HTTP ${status}`;
  const later = (why: string, fallbackMs: number): UploadResult => {
    const wait = serverRetryAfterMs(response);
    const named = wait ? `; Retry-After ${wait / 1000}s` : '';
    return {
      outcome: 'keep',
      reason: `${reason} (${why}${named})`,
      retryAfterMs: wait ?? fallbackMs,
    };
  };
  if (status === 401 && spec.pauseOnUnauthorized) return { outcome: 'keep', reason };
  if (status === 429) return later('rate limited', RATE_LIMIT_RETRY_MS);
  if (status === 409) {
    if (headers.get('X-Idempotency-Cache') !== 'MISMATCH')
      return later('idempotency lock, first attempt still running', IDEMPOTENCY_LOCK_RETRY_MS);
    logger.warn(
      `[event-outbox] ${spec.kind}: HTTP 409 X-Idempotency-Cache: MISMATCH — the same Idempotency-Key already answered a different request body. Not retryable; applying the kind's 4xx rule (${spec.onClientError}).`,
    );
  }
  return { outcome: status >= 400 && status < 500 ? spec.onClientError : 'keep', reason };
}

/** One request. It never throws: without a response the batch is kept. */
export async function sendBatch(
  spec: EventKindSpec,
  { apiBaseUrl, token, payloads, key }: Upload,
): Promise<UploadResult> {
  try {
    const response = await fetch(apiBaseUrl.replace(/\/api\/v1\/?$/, '') + spec.endpoint, {
      method: 'POST',
      headers: {
        'Content-Type': 'application/json',
        Authorization: `Bearer ${token}`,
        ...(key && { 'Idempotency-Key': key }),
      },
      body: JSON.stringify(spec.buildBody(payloads)),
      signal: AbortSignal.timeout(spec.actorScope ? ACTOR_SCOPED_TIMEOUT_MS : TIMEOUT_MS),
    }).then(refusePage);
    response.body?.cancel().catch(() => undefined);
    return resultOf(spec, response);
  } catch (error) {
    return { outcome: 'keep', reason: failureText(error) };
  }
}
