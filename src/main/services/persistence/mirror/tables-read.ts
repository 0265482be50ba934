import { AsyncLocalStorage } from 'node:async_hooks';

const current = new AsyncLocalStorage<Set<string>>();

export function noteTableRead(table: string | undefined): void {
  if (table) current.getStore()?.add(table);
}

/** The result of `work`, and the tables that this thread read for it. */
export async function withTablesRead<T>(
  work: () => T | Promise<T>,
): Promise<{ readonly result: T; readonly tables: readonly string[] }> {
  const tables = new Set<string>();
  const result = await current.run(tables, work);
  return { result, tables: [...tables] };
}
