/** How many mounted screens word the refused writes of a table themselves. */
const wordedBy = new Map<string, number>();

/** Keeps the general notice of refused writes quiet for these tables until released. */
export function wordRefusalsOf(tables: readonly string[]): () => void {
  const count = (change: number) => {
    for (const table of tables) wordedBy.set(table, (wordedBy.get(table) ?? 0) + change);
  };
  count(1);
  return () => count(-1);
}

export const isRefusalWorded = (table: string): boolean => (wordedBy.get(table) ?? 0) > 0;
