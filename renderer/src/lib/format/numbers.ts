import { finiteOrNull, ROUNDING, roundTo } from '@shared/core/numbers';
import { formatExactly, formatUpTo } from '@shared/text/format-number';
import { languageOf } from '@shared/text/language';
import { i18n } from '@/i18n';

export { formatUpTo };

/** Shown for a value that isn't there. Never a zero. */
export const NO_VALUE = '—';

/** Decimal columns arrive as text from some servers. */
export type NumberValue = number | string | null | undefined;

/** 1.234,50: always with so many decimals. */
export const formatFixed = (value: NumberValue, decimals: number, empty = NO_VALUE): string => {
  const number = finiteOrNull(value);
  return number === null ? empty : formatExactly(number, decimals);
};

export const formatNumber = (value: number, digits = 0): string => formatFixed(value, digits);

/** A bare count as people read it, 1.208; what is written already stays. */
export const asFigure = <Content>(content: Content): Content | string =>
  typeof content === 'number' ? formatUpTo(content, 2) : content;

/** 87%: a percentage, not a fraction. */
export const formatPercent = (value: NumberValue): string => {
  const percent = finiteOrNull(value);
  return percent === null ? NO_VALUE : `${Math.round(percent)}%`;
};

/** 1234,5 or 0,125 for an input: it reads the same in either notation, which 1,125 wouldn't. */
export const formatInputNumber = (value: number | null): string =>
  value === null ? '' : String(roundTo(value, Math.abs(value) < 1 ? 3 : 2)).replace('.', ',');

/** The numbers that a field takes. Without a step it takes fractions. */
export interface NumberRange {
  readonly min?: number | undefined;
  readonly max?: number | undefined;
  readonly step?: number | 'any' | undefined;
}

const GROUPED = /^-?[1-9]\d{0,2}([.,])\d{3}(\1\d{3})*((?!\1)[.,]\d*)?$/;

/** German screens write 1.900. English ones also write 1,900, and neither writes three decimals. */
const shownGroupMarks = () => (languageOf(i18n.language) === 'de' ? '.' : '.,');

/** Beyond it a number would be stored as another one, or as none. */
const LARGEST = Number.MAX_SAFE_INTEGER;

const isWithin = (
  value: number,
  { min = -LARGEST, max = LARGEST, step = 'any' }: NumberRange,
): boolean =>
  value >= min &&
  value <= max &&
  (step === 'any' ||
    Math.abs(value / step - Math.round(value / step)) < ROUNDING * Math.max(1, Math.abs(value)));

/**
 * A typed number in either notation, written as in code. Only "1.900" and "1,900" can mean two
 * things: the one that the field takes, or else what such a mark means on the reader's screens.
 */
export function plainNumber(
  typed: string,
  range: NumberRange = {},
  groupMarks = shownGroupMarks(),
): string | null {
  const decimal = typed.replace(',', '.');
  const mark = GROUPED.exec(typed)?.[1];
  const joined = mark ? typed.replaceAll(mark, '').replace(',', '.') : decimal;
  const [asThousands, asFraction] = [joined, decimal].map((text) => isWithin(Number(text), range));
  // Nobody writes a price, or what else is counted in steps, with three decimals.
  const takesFractions = (range.step ?? 'any') === 'any';
  const isFraction =
    mark !== undefined &&
    typed.length === joined.length + 1 &&
    !joined.includes('.') &&
    (asThousands === asFraction ? takesFractions && !groupMarks.includes(mark) : asFraction);
  const plain = isFraction ? decimal : joined;
  return /^-?(\d+\.?\d*|\.\d+)$/.test(plain) ? plain : null;
}

/**
 * What is typed into a text field: "82,5", "82.5" or, grouped as it is shown, "1.500". Null for what
 * is no number, or none that the field takes.
 */
export function parseInputNumber(
  text: string,
  range: NumberRange = {},
  groupMarks?: string,
): number | null {
  const plain = plainNumber(text.trim(), range, groupMarks);
  return plain !== null && isWithin(Number(plain), range) ? Number(plain) : null;
}

/**
 * What is copied from a table or a page, as one would type it into a number field: "1500,5" for
 * "1.500,5 kcal" or "1 500,5". Null for anything but one number, such as two cells.
 */
export function pastedNumber(text: string, range?: NumberRange): string | null {
  const bare = text
    .trim()
    .replace('−', '-')
    .replace(/\s*[\p{L}\p{S}%]+$/u, '')
    .replace(/(?<=\d)[ \u00a0\u202f'’](?=\d{3}(\D|$))/g, '');
  return plainNumber(bare, range)?.replace('.', ',') ?? null;
}

/** 7,5 */
export const formatRpe = (value: NumberValue): string => {
  const rpe = finiteOrNull(value);
  return rpe === null ? NO_VALUE : formatUpTo(rpe, 1);
};
