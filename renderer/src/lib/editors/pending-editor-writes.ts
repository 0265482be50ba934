type Flush = () => Promise<unknown>;

/** By row id: editors that hold a debounced edit which isn't written yet. */
const pendingWrites = new Map<string, Flush>();

export function registerPendingEditorWrite(rowId: string, flush: Flush): () => void {
  pendingWrites.set(rowId, flush);
  return () => {
    if (pendingWrites.get(rowId) === flush) pendingWrites.delete(rowId);
  };
}

/** Await it before the main process copies a row, or the copy misses the last edit. */
export async function flushPendingEditorWrite(rowId: string): Promise<void> {
  await pendingWrites.get(rowId)?.();
}
