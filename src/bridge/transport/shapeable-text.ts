/** None of these is in a text that somebody means to be read. Scripts without blanks have punctuation. */
const PILED_MARKS = /([\p{M}\p{Emoji_Modifier}]{8})[\p{M}\p{Emoji_Modifier}]{1,100000}/gu;
const ENDLESS_WORD = /([^\0-\u02ff\s\p{P}]{500})[^\0-\u02ff\s\p{P}]{1,100000}/gu;

/** Tabs as JSON writes them. */
const ENDLESS_GAP = /((?:\\t| ){100})(?:\\t| ){1,100000}/g;

/** What is written from right to left, without its numbers, which aren't. */
const LEFTWARD =
  '\\u0590-\\u065f\\u066e-\\u06ef\\u06fa-\\u08ff\\u200f\\u202a-\\u202e\\u2066-\\u2069\\ufb1d-\\ufefc\\u{10800}-\\u{10fff}\\u{1e800}-\\u{1efff}';
const TURN = `[${LEFTWARD}]{1,3}[^${LEFTWARD}]{1,6}`;
const ZIGZAG = new RegExp(`((?:${TURN}){200})(?:${TURN}){1,10000}`, 'gu');

/** Most data hold none of these, which is found in a fraction of the time. */
const OTHER_SCRIPTS = /[^\0-\u02ff\u2010-\u2027€]/;
const MIN_LENGTH = 1000;

function shapeable(_: string, value: unknown): unknown {
  if (typeof value !== 'string' || !OTHER_SCRIPTS.test(value)) return value;
  const text = value.replace(PILED_MARKS, '$1');
  if (text.length < MIN_LENGTH) return text;
  return text.replace(ENDLESS_WORD, '$1…').replace(ZIGZAG, '$1…');
}

/**
 * An encoded message, whose first character isn't JSON, without what keeps a browser busy for seconds:
 * one text of a hundred thousand accents kept a window from ever opening.
 */
export function shapeableMessage(encoded: string): string {
  const message = encoded.replace(ENDLESS_GAP, '$1');
  return OTHER_SCRIPTS.test(message)
    ? message.charAt(0) + JSON.stringify(JSON.parse(message.slice(1), shapeable))
    : message;
}
