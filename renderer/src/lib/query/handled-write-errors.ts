/** How many mounted screens show their own message for a table's rejected writes. */
const handlerCounts = new Map<string, number>();

/** Keeps the general notice of refused writes quiet for these tables until released. */
export function handleWriteErrorsOf(tables: readonly string[]): () => void {
  const count = (change: number) => {
    for (const table of tables) handlerCounts.set(table, (handlerCounts.get(table) ?? 0) + change);
  };
  count(1);
  return () => count(-1);
}

export const isWriteErrorHandled = (table: string): boolean => (handlerCounts.get(table) ?? 0) > 0;
