import { MutationCache, notifyManager, QueryCache, QueryClient } from '@tanstack/react-query';
import { reportMutationError, reportQueryError } from './query-error-routing';
import { readWholeTables } from './whole-tables';

// A response is rendered in the turn it arrives in, instead of after a timer.
notifyManager.setScheduler(queueMicrotask);

/**
 * The query cache of one page. Queries are served by the local mirror, with or without a
 * connection, and every change of it is announced: nothing is refetched because time has passed or
 * the window came to the front, and a failure is shown at once instead of being retried.
 */
export const createQueryClient = (): QueryClient =>
  new QueryClient({
    queryCache: new QueryCache({ onError: reportQueryError }),
    mutationCache: new MutationCache({ onError: reportMutationError }),
    defaultOptions: {
      queries: {
        networkMode: 'always',
        // The cache's hook around every read, whoever starts it.
        persister: readWholeTables,
        retry: false,
        staleTime: 30_000,
        refetchOnWindowFocus: false,
        refetchOnReconnect: false,
      },
      mutations: { networkMode: 'always', retry: false },
    },
  });
