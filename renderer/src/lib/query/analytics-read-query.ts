import { AnalyticsReadSupersededError } from '@shared/analytics/analytics-read';
import type { IpcResponse } from '@shared/core/ipc-response';
import { CancelledError, type Query, type QueryClient, type QueryKey } from '@tanstack/react-query';
import { unwrap } from '../ipc';
import { reportForgottenRefresh } from './forgotten-refresh';

/** Pauses before the second and the third attempt. */
const PAUSES_MS = [100, 200];

/** The state of an entry before anything was loaded into it. */
const UNREAD = { data: undefined, dataUpdatedAt: 0, error: null, status: 'pending' } as const;

/** Resolves early when the query is cancelled. */
const pause = (ms: number, signal: AbortSignal) =>
  new Promise<void>((resolve) => {
    setTimeout(resolve, ms);
    signal.addEventListener('abort', () => resolve(), { once: true });
  });

/** The cached value of a query, which the user may lose the right to see while it is refetched. */
function protectedValue(cache: QueryClient, queryKey: QueryKey) {
  const find = () => cache.getQueryCache().find({ queryKey, exact: true });
  let captured: { query: Query; flight: Query['promise']; results: number } | undefined;

  /** Leaves alone what a newer query is doing or has done. */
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
 * Queries the main process, which abandons a result whose inputs change while it is being computed.
 * That is not a failure: the query is retried, or ends quietly with its previous value.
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
      const response = await read();
      if (signal.aborted) throw endQuietly();
      try {
        const data = unwrap(response);
        if (response.success) reportForgottenRefresh(key, response.tablesRead);
        return data;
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
    // A cancelled query restores the previous value.
    if (signal.aborted) value.forget();
  }
}
