let calm: Promise<void> | undefined;

/**
 * Resolves when the page has nothing more urgent to do, for all who wait at once: React then draws
 * what they change in one go. An idle callback would depend on frames: while the browser expects one
 * that never comes, it keeps them back for seconds.
 */
export function whenCalm(): Promise<void> {
  calm ??= scheduler
    .postTask(() => undefined, { priority: 'background' })
    .finally(() => {
      calm = undefined;
    });
  return calm;
}
