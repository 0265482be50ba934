import { AnalyticsReadSupersededError } from '@shared/analytics/analytics-read';
import type { IpcResponse } from '@shared/bridge/ipc-response';
import { CancelledError, type Query, type QueryClient, type QueryKey } from '@tanstack/react-query';
import { unwrap } from '../ipc';

/** Pauses before the second and the third attempt. */
const PAUSES_MS = [100, 200];

/** The state of an entry before anything was read into it. */
const UNREAD = { data: undefined, dataUpdatedAt: 0, error: null, status: 'pending' } as const;

/** Resolves early when the read is cancelled. */
const pause = (ms: number, signal: AbortSignal) =>
  new Promise<void>((resolve) => {
    setTimeout(resolve, ms);
    signal.addEventListener('abort', () => resolve(), { once: true });
  });

/** The cached value of a read, which the user may lose the right to see while it is read again. */
function protectedValue(cache: QueryClient, queryKey: QueryKey) {
  const find = () => cache.getQueryCache().find({ queryKey, exact: true });
  let captured: { query: Query; flight: Query['promise']; results: number } | undefined;

  /** Leaves alone what a newer read is doing or has done. */
  function forget(): void {
    if (!captured || find() !== captured.query) return;
    const { promise, state } = captured.query;
    const untouched = !promise && state.dataUpdateCount === captured.results;
    if (untouched || promise === captured.flight) captured.query.setState(UNREAD);
  }

  function withdraw(): void {
    const query = find();
    captured = query && {
      query,
      flight: query.promise,
      results: query.state.dataUpdateCount,
    };
    forget();
  }

  return { withdraw, forget };
}

/**
 * Reads from the main process, which gives up an answer whose premises change while it is being
 * computed. That is no failure: the read is tried again, or ends quietly with what it had before.
 */
export async function readAnalyticsIpcQuery<T>(
  cache: QueryClient,
  key: QueryKey,
  read: () => Promise<IpcResponse<T>>,
  signal: AbortSignal,
): Promise<T> {
  const value = protectedValue(cache, key);
  const endQuietly = () => new CancelledError({ silent: true });
  try {
    for (let attempt = 0; ; attempt += 1) {
      if (signal.aborted) throw endQuietly();
      const answer = await read();
      if (signal.aborted) throw endQuietly();
      try {
        return unwrap(answer);
      } catch (error) {
        if (!(error instanceof AnalyticsReadSupersededError)) throw error;
        if (error.reason === 'protection') value.withdraw();
        const rest = PAUSES_MS[attempt];
        if (!error.retryable || rest === undefined) {
          await cache.cancelQueries({ queryKey: key, exact: true }, { silent: true });
          throw endQuietly();
        }
        await pause(rest, signal);
      }
    }
  } finally {
    // A cancelled read puts back the value from before it.
    if (signal.aborted) value.forget();
  }
}
