type Flush = () => Promise<unknown>;

/** Editors that may hold a debounced edit. One row can be open in several, in a panel and a tab. */
const pendingWrites = new Set<{ readonly rowId: string; readonly flush: Flush }>();

export function registerPendingEditorWrite(rowId: string, flush: Flush): () => void {
  const write = { rowId, flush };
  pendingWrites.add(write);
  return () => void pendingWrites.delete(write);
}

/** Await it before the main process copies a row, or the copy misses the last edit. */
export async function flushPendingEditorWrite(rowId: string): Promise<void> {
  for (const write of [...pendingWrites]) if (write.rowId === rowId) await write.flush();
}
