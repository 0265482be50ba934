/** Neither is in a text that somebody means to be read. Scripts without blanks have punctuation. */
const PILED_MARKS = /([\p{M}\p{Emoji_Modifier}]{8})[\p{M}\p{Emoji_Modifier}]+/gu;
const ENDLESS_WORD = /([^\0-\u02ff\s\p{P}]{500})[^\0-\u02ff\s\p{P}]+/gu;

/** Finds in a fraction of the time that most data hold neither. */
const MAY_HOLD_EITHER = /[^\0-\u02ff]{9}/;

/**
 * Without what a browser can only draw as a whole: it would measure all of it again for each line,
 * and one message of a hundred thousand accents kept a window from ever opening.
 */
export const shapeableText = (text: string): string =>
  MAY_HOLD_EITHER.test(text) ? text.replace(PILED_MARKS, '$1').replace(ENDLESS_WORD, '$1…') : text;
