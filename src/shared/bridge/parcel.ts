/**
 * Batches the messages of one turn into one string: each crossing between a page and the main
 * process costs far more than what it carries. The messages are JSON, which has no line breaks of
 * its own.
 */
export function gatherTexts(
  endOfTurn: (run: () => void) => void,
  send: (parcel: string) => void,
): (text: string) => void {
  let texts: string[] = [];
  return (text) => {
    texts.push(text);
    if (texts.length > 1) return;
    endOfTurn(() => {
      const parcel = texts.join('\n');
      texts = [];
      send(parcel);
    });
  };
}

export const textsOf = (parcel: string): readonly string[] => parcel.split('\n');

/**
 * Uses values in the order in which they were given, though some are still being prepared. One
 * that is ready when nothing is waiting is used at once.
 */
export function inOrder<T>(use: (value: T) => void): (value: T | Promise<T>) => void {
  let last: Promise<unknown> = Promise.resolve();
  let waiting = 0;
  return (value) => {
    if (waiting === 0 && !(value instanceof Promise)) return use(value);
    waiting += 1;
    const ready = last.then(() => value);
    void ready.then(use).finally(() => {
      waiting -= 1;
    });
    // A value that fails is reported above, and doesn't hold up the others.
    last = ready.catch(() => undefined);
  };
}
