/** Captions in the interface language. Dates are spelled out here so that every machine agrees. */

import { formatExactly } from '@shared/text/format-number';
import { languageOf } from '@shared/text/language';
import { kgToDisplayWeight, type UnitSystem, weightUnitLabel } from './format/units';

const MONTHS = 'Jan Feb Mar Apr May Jun Jul Aug Sep Oct Nov Dec'.split(' ');

const isGerman = (locale = 'en'): boolean => languageOf(locale) === 'de';

function partsOf(key: string) {
  const [, year, month, day] = /^(\d{4})-(\d{2})-(\d{2})$/.exec(key) ?? [];
  const monthName = MONTHS[Number(month) - 1];
  if (!monthName) return null;
  return { year, month, day, de: `${day}.${month}.`, en: `${monthName} ${Number(day)}` };
}

/** "07.08.", "Aug 7" */
export const formatDayShort = (day: string, locale?: string): string =>
  partsOf(day)?.[isGerman(locale) ? 'de' : 'en'] ?? day;

/** "01.–07.08.", "Aug 1–7". Only a range across years names them. */
export function formatDayRange(start: string, end: string, locale?: string): string {
  const [from, to] = [partsOf(start), partsOf(end)];
  if (!from || !to) return `${start}–${end}`;
  if (start === end) return formatDayShort(start, locale);
  const german = isGerman(locale);
  if (from.year !== to.year) {
    return german
      ? `${from.de}${from.year}–${to.de}${to.year}`
      : `${from.en}, ${from.year} – ${to.en}, ${to.year}`;
  }
  if (from.month !== to.month) return german ? `${from.de}–${to.de}` : `${from.en} – ${to.en}`;
  return german ? `${from.day}.–${to.de}` : `${from.en}–${Number(to.day)}`;
}

export const formatNumber = (value: number, locale?: string, digits = 0): string =>
  formatExactly(value, digits, isGerman(locale) ? 'de-DE' : 'en-US');

/** "940 kg", "12.4 t", "2,072 lb" */
export function formatVolumeKg(kg: number, locale?: string, system?: UnitSystem): string {
  if (system === 'imperial')
    return `${formatNumber(kgToDisplayWeight(kg, system), locale)} ${weightUnitLabel(system)}`;
  return Math.abs(kg) >= 1000
    ? `${formatNumber(kg / 1000, locale, 1)} t`
    : `${formatNumber(kg, locale)} kg`;
}
