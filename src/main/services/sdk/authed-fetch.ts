import { failureText } from '@shared/core/failure-text';
import { accountContextChanged, ContractsApiError, parseErrorBody } from './contracts-api-error';
import { mainSdkService } from './main-sdk-service';
import { leftNoTrace, statusOf } from './offline/server/failures';
import { persistentFetch } from './persistent-fetch';
import { serverRetryAfterMs } from './retry-delay';
import { jsonOf } from './server-call';
import { sessionIdentity } from './session-identity';

const DEFAULT_TIMEOUT_MS = 30_000;

export interface AuthedFetchOptions {
  readonly timeoutMs?: number;
  /** For large files: only silence counts as time, since a slow line may need minutes. */
  readonly limitsSilence?: boolean;
  /** Of a POST that does no harm when it arrives twice, such as a preview. */
  readonly mayRepeat?: boolean;
}

export interface AuthedFetchReader<T> extends AuthedFetchOptions {
  /** Reads a successful response, in place of taking it as JSON. */
  readonly readResponse: (response: Response) => Promise<T>;
  /** Throws for a file that isn't wanted, while it arrives: the rest is left on the server. */
  readonly refuse?: (response: Response, size: number) => void;
}

/** One request to the server. Returns nothing for a response without content. */
export interface AuthedFetch {
  (path: string, init?: RequestInit, options?: AuthedFetchOptions): Promise<unknown>;
  <T>(path: string, init: RequestInit, options: AuthedFetchReader<T>): Promise<T | undefined>;
}

const OUTCOME_UNKNOWN = 'OUTCOME_UNKNOWN';
/** A gateway's own, when the server behind it hasn't answered. */
const UNANSWERED_STATUSES: ReadonlySet<number> = new Set([502, 504]);

/**
 * The response to a POST did not arrive. It may have worked, and would then work twice if it was
 * sent again. PUT and DELETE end the same however often they arrive.
 */
class UnansweredError extends Error {
  readonly code = OUTCOME_UNKNOWN;

  constructor(cause: unknown) {
    super(failureText(cause), { cause });
  }
}

/** The account a request runs for. A refreshed token is still the same account. */
export const accountContext = (): string => JSON.stringify(sessionIdentity());

function accessToken(): string {
  const token = mainSdkService.getUserId() && mainSdkService.getAuthToken();
  if (!token) throw new Error('Not authenticated');
  return token;
}

/** Combines the time-out and the caller's own signal into one. */
function cancellation(timeoutMs: number, caller: AbortSignal | null | undefined) {
  const controller = new AbortController();
  const { signal } = controller;
  const timer = setTimeout(
    () => controller.abort(new Error(`Request timed out after ${timeoutMs} ms`)),
    timeoutMs,
  );
  timer.unref();
  const follow = () => controller.abort(caller?.reason);
  if (caller?.aborted) follow();
  else caller?.addEventListener('abort', follow, { once: true });
  return {
    signal,
    /** Never resolves; rejects with the reason. */
    happens: () =>
      new Promise<never>((_resolve, reject) => {
        if (signal.aborted) reject(signal.reason);
        else signal.addEventListener('abort', () => reject(signal.reason), { once: true });
      }),
    postpone: () => void timer.refresh(),
    release() {
      clearTimeout(timer);
      caller?.removeEventListener('abort', follow);
    },
  };
}

function headersOf(init: RequestInit): Headers {
  const headers = new Headers(init.headers);
  if (!headers.has('Content-Type')) headers.set('Content-Type', 'application/json');
  headers.set('Authorization', `Bearer ${accessToken()}`);
  return headers;
}

/** A stream is spent once it was sent, so its request can't be sent again. */
const isStream = (body: unknown): boolean =>
  typeof body === 'object' && body !== null && Symbol.asyncIterator in body;

async function refusal(response: Response): Promise<ContractsApiError> {
  const body = await response.text().catch(() => '');
  const error = parseErrorBody(response.status, body);
  error.body = body;
  error.retryAfterMs = serverRetryAfterMs(response) ?? undefined;
  return error;
}

async function authedFetch(
  version: 'v1' | 'v2',
  path: string,
  init: RequestInit = {},
  options: Partial<AuthedFetchReader<unknown>> = {},
): Promise<unknown> {
  accessToken();
  const context = accountContext();
  const cancelled = cancellation(options.timeoutMs ?? DEFAULT_TIMEOUT_MS, init.signal);

  const assertCurrent = () => {
    if (accountContext() !== context) {
      throw accountContextChanged();
    }
    cancelled.signal.throwIfAborted();
  };

  /** Waits for a step; a changed account or a cancellation outranks its outcome. */
  const step = async <T>(work: () => Promise<T>): Promise<T> => {
    assertCurrent();
    try {
      return await work();
    } finally {
      assertCurrent();
    }
  };

  let isSent = false;
  const attempt = async () => {
    const headers = headersOf(init);
    isSent = true;
    const base = mainSdkService.getApiBaseUrl().replace(/\/api\/v1$/, `/api/${version}`);
    const response = await step(() =>
      persistentFetch(base + path, {
        ...init,
        headers,
        signal: cancelled.signal,
        onArrival(response, size) {
          if (options.limitsSilence) cancelled.postpone();
          if (response.ok) options.refuse?.(response, size);
        },
      }),
    );
    if (!response.ok) throw await step(() => refusal(response));
    if (response.status === 204 || response.status === 205) return undefined;
    return step(() => options.readResponse?.(response) ?? jsonOf(response));
  };

  const isAuthFailure = (error: unknown) => {
    assertCurrent();
    return error instanceof ContractsApiError && error.status === 401 && !isStream(init.body);
  };

  try {
    return await step(() =>
      Promise.race([
        mainSdkService.withAuthRetry('Custom API request', () => step(attempt), isAuthFailure),
        cancelled.happens(),
      ]),
    );
  } catch (error) {
    const mayRepeat = init.method !== 'POST' || options.mayRepeat;
    if (mayRepeat || !isSent || init.signal?.aborted) throw error;
    if (statusOf(error) === null && !leftNoTrace(error)) throw new UnansweredError(error);
    if (error instanceof ContractsApiError && UNANSWERED_STATUSES.has(error.status))
      error.code ??= OUTCOME_UNKNOWN;
    throw error;
  } finally {
    cancelled.release();
  }
}

/** `path` is the route below `/api/v1`. */
export const authedFetchV1: AuthedFetch = authedFetch.bind(null, 'v1');

/** `path` is the route below `/api/v2`. */
export const authedFetchV2: AuthedFetch = authedFetch.bind(null, 'v2');
