/**
 * Resolves when the page has nothing more urgent to do. An idle callback would depend on frames:
 * while the browser expects one that never comes, it keeps them back for seconds.
 */
export const whenCalm = (): Promise<void> =>
  scheduler.postTask(() => undefined, { priority: 'background' });
