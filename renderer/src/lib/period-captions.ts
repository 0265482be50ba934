/** Captions in the interface language. Dates are spelled out here so that every machine agrees. */

import { formatExactly } from '@shared/text/format-number';
import { languageOf } from '@shared/text/language';
import { kgToDisplayWeight, type UnitSystem, weightUnitLabel } from './format/units';

/**
 * In calendar order, since `partsOf` looks a name up by month number minus one.
 */
const MONTHS = 'Jan Feb Mar Apr May Jun Jul Aug Sep Oct Nov Dec'.split(' ');

const isGerman = (locale = 'en'): boolean => languageOf(locale) === 'de';

/**
 * Null for whatever isn't a plain year-month-day key: without a match the month is undefined and
 * finds no name, and neither does month 13. The day is checked only for its two digits.
 */
function partsOf(key: string) {
  const [, year, month, day] = /^(\d{4})-(\d{2})-(\d{2})$/.exec(key) ?? [];
  const monthName = MONTHS[Number(month) - 1];
  if (!monthName) return null;
  // German keeps the leading zeros and English drops them: "2026-08-07" gives "07.08." and "Aug
  // 7".
  const [de, en] = [`${day}.${month}.`, `${monthName} ${Number(day)}`];
  return { month, day, de, en, year, dated: { de: `${de}${year}`, en: `${en}, ${year}` } };
}

/** "07.08.", "Aug 7" */
export const formatDayShort = (day: string, locale?: string): string =>
  partsOf(day)?.[isGerman(locale) ? 'de' : 'en'] ?? day;

/** "01.–07.08.", "Aug 1–7". Only a range across years names them, or one beside such a range. */
export function formatDayRange(
  start: string,
  end: string,
  locale?: string,
  namesYears = start.slice(0, 4) !== end.slice(0, 4),
): string {
  const [from, to] = [partsOf(start), partsOf(end)];
  // One unreadable end is enough to show both as they came, so that a caption never mixes two
  // notations.
  if (!from || !to) return `${start}–${end}`;
  const german = isGerman(locale);
  const language = german ? 'de' : 'en';
  // A single day names its year only if the caller asks for it, because the default compares two
  // equal years.
  if (start === end) return (namesYears ? from.dated : from)[language];
  if (namesYears) return [from, to].map(({ dated }) => dated[language]).join(german ? '–' : ' – ');
  if (from.month !== to.month) return german ? `${from.de}–${to.de}` : `${from.en} – ${to.en}`;
  return german ? `${from.day}.–${to.de}` : `${from.en}–${Number(to.day)}`;
}

/**
 * `digits` is a fixed count, not a maximum: 0.5 with 2 digits is "0,50" in German.
 */
export const formatNumber = (value: number, locale?: string, digits = 0): string =>
  formatExactly(value, digits, isGerman(locale) ? 'de-DE' : 'en-US');

/** "940 kg", "12.4 t", "2,072 lb" */
export function formatVolumeKg(kg: number, locale?: string, system?: UnitSystem): string {
  if (system === 'imperial')
    return `${formatNumber(kgToDisplayWeight(kg, system), locale)} ${weightUnitLabel(system)}`;
  // The absolute value lets a decrease change its unit too: -3100 becomes "-3.1 t", while 940
  // stays in kilograms.
  return Math.abs(kg) >= 1000
    ? `${formatNumber(kg / 1000, locale, 1)} t`
    : `${formatNumber(kg, locale)} kg`;
}
