const NARROW = /[ .,:;'|!iljtfr]/;
const WIDE = /[mwMW%—…]/;

/** A slightly generous estimate for the smallest text: measuring would force a layout. */
export function textWidth(text: string): number {
  let width = 0;
  for (const letter of text) width += NARROW.test(letter) ? 4 : WIDE.test(letter) ? 11.5 : 7.5;
  return Math.ceil(width);
}

export const widestText = (texts: readonly string[]): number =>
  texts.reduce((widest, text) => Math.max(widest, textWidth(text)), 0);

/** Ends a text in an ellipsis where it is wider than `room`. */
export function fitText(text: string, room: number): string {
  if (textWidth(text) <= room) return text;
  const letters = [...text];
  while (letters.length > 1 && textWidth(`${letters.join('')}…`) > room) letters.pop();
  return `${letters.join('').trimEnd()}…`;
}
