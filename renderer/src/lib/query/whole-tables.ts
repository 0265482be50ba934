import type { QueryFunction, QueryFunctionContext, QueryKey } from '@tanstack/react-query';
import { useSyncStore } from '@/stores/sync-store';
import { isAmong, readsOf } from './table-reads';

/** The queries of the missing tables, found once for each of the many changes during a download. */
let waiting: { readonly tables: readonly string[]; readonly reads: ReturnType<typeof readsOf> } = {
  tables: [],
  reads: [],
};

/** Whether the first synchronisation has still to bring rows that the query shows. */
export function lacksRows({ queryKey }: { readonly queryKey: QueryKey }): boolean {
  const { missingTables: tables } = useSyncStore.getState();
  if (tables !== waiting.tables) waiting = { tables, reads: tables.flatMap(readsOf) };
  return isAmong(waiting.reads, queryKey);
}

const whenRowsArrive = ({ queryKey, signal }: QueryFunctionContext): Promise<void> =>
  new Promise((resolve) => {
    const settle = () => {
      if (!signal.aborted && lacksRows({ queryKey })) return;
      release();
      resolve();
    };
    const release = useSyncStore.subscribe(settle);
    signal.addEventListener('abort', settle, { once: true });
  });

/**
 * Runs a query once its tables are there. Until then it is loading, wherever it is shown: what has
 * arrived of a table would look like all of it, and a table without rows like an empty one.
 */
export async function readWholeTables<Data>(
  read: QueryFunction<Data, QueryKey, never>,
  context: QueryFunctionContext,
): Promise<Data> {
  if (lacksRows(context)) {
    await whenRowsArrive(context);
    context.signal.throwIfAborted();
  }
  return read(context as QueryFunctionContext<QueryKey, never>);
}
