import { failureText } from '@shared/core/failure-text';
import { refusePage } from '../foreign-page';
import { noteServerTime } from '../server-clock';

export interface PersistentRequest extends RequestInit {
  /** For a write: the server recognises a second copy of it. Queries can always be repeated. */
  readonly isRepeatable?: boolean;
  /** Called whenever a part of the response has arrived, with its size until then. May throw to end it. */
  readonly onArrival?: (response: Response, size: number) => void;
}

/** What can be sent again, and whether its response has begun. */
const underWay = new Map<AbortController, boolean>();

/**
 * A repeated write that got no success. Whatever its reason, the first request may have arrived: to the
 * callers it is one whose response was lost.
 */
export class RepetitionError extends Error {
  override readonly name = 'RepetitionError';
  readonly code = 'ECONNRESET';

  constructor(reason: unknown) {
    // Some recognise a lost connection by its message alone.
    super(`An interrupted request could not be repeated (ECONNRESET): ${failureText(reason)}`);
  }
}

/**
 * `fetch` that sends a request again when `repeatHungRequests` finds it still under way. What can be
 * sent again returns once the whole body is here.
 */
export async function persistentFetch(
  url: string,
  { isRepeatable = false, onArrival, ...init }: PersistentRequest,
): Promise<Response> {
  const { method = 'GET', signal } = init;
  if (!isRepeatable && method !== 'GET') return refusePage(await fetch(url, init));
  let mayHaveArrived = false;
  for (;;) {
    const attempt = new AbortController();
    const signals = signal ? [signal, attempt.signal] : [attempt.signal];
    underWay.set(attempt, false);
    const askedAt = Date.now();
    try {
      const answer = await fetch(url, { ...init, signal: AbortSignal.any(signals) });
      const response = refusePage(answer);
      underWay.set(attempt, true);
      noteServerTime(response, askedAt);
      if (mayHaveArrived && !response.ok) throw new Error(`HTTP ${response.status}`);
      return await received(response, (size) => onArrival?.(response, size));
    } catch (error) {
      if (signal?.aborted) throw error;
      if (!attempt.signal.aborted) throw mayHaveArrived ? new RepetitionError(error) : error;
      mayHaveArrived = isRepeatable;
    } finally {
      underWay.delete(attempt);
    }
  }
}

/** More than any list or export holds. */
const MAX_BODY_BYTES = 256 * 2 ** 20;

/** A whole body, unless it is one without an end, which would fill the memory. */
export async function chunksOf(
  body: Response['body'],
  onArrival?: (size: number) => void,
): Promise<Uint8Array[]> {
  const chunks: Uint8Array[] = [];
  let size = 0;
  for await (const chunk of body ?? []) {
    size += chunk.length;
    onArrival?.(size);
    if (size > MAX_BODY_BYTES) throw new Error("The server's response is too large");
    chunks.push(chunk);
  }
  return chunks;
}

/** The same response once its body is here, because a connection can also die half-way. */
async function received(response: Response, onArrival: (size: number) => void): Promise<Response> {
  if (!response.body) return response;
  const chunks = await chunksOf(response.body, onArrival);
  const body = new ReadableStream({
    start(stream) {
      for (const chunk of chunks) stream.enqueue(chunk);
      stream.close();
    },
  });
  return new Response(body, response);
}

/**
 * The server is back, or reached by another network: a request from before would probably only run
 * into its time limit. A response that has begun goes on, unless the network is another one.
 */
export function repeatHungRequests({ isNewNetwork }: { readonly isNewNetwork: boolean }): void {
  for (const [attempt, hasBegun] of underWay) {
    if (isNewNetwork || !hasBegun) attempt.abort();
  }
}
