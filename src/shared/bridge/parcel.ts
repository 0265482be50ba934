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
