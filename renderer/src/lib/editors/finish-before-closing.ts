import { registerEditor } from './editor-registry';

/**
 * Keeps the window open, and its user signed in, until a write of several rows has ended. Cut off
 * half-way, it would leave a client with half a plan.
 */
export function finishBeforeClosing<Result>(write: Promise<Result>): Promise<Result> {
  const done: Promise<Result> = write.finally(() => release());
  const release = registerEditor({
    tabId: null,
    recovery: undefined,
    isDirty: () => true,
    // Whoever began the write reports its failure.
    save: () => done.catch(() => undefined),
  });
  return done;
}
