import { registerEditor } from './editor-registry';

/**
 * Keeps the window open, and its user signed in, until what the user has started is done. Cut off, it
 * would be missing, or happen to some of the chosen clients only.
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
