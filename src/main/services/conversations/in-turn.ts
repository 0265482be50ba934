const lastInLine = new Map<string, Promise<unknown>>();

/**
 * Runs the work of one key in order. Otherwise a slow request that ends up queued would be
 * overtaken by the next one.
 */
export function inTurn<T>(key: string, work: () => Promise<T>): Promise<T> {
  const result = (lastInLine.get(key) ?? Promise.resolve()).then(work);
  const leave = () => {
    if (lastInLine.get(key) === settled) lastInLine.delete(key);
  };
  const settled = result.then(leave, leave);
  lastInLine.set(key, settled);
  return result;
}

/** Resolves when everything that is in line now has ended. */
export const turnsEnded = (): Promise<unknown> => Promise.all(lastInLine.values());
