/** How dashboards and reports write their figures. */

import { i18n } from '@/i18n';
import { formatNumber, formatPercent, NO_VALUE } from './format';

export const PERCENT_SCALE = { floor: 0, ceil: 100 } as const;

/** A fraction from 0 to 1 as a whole percentage. */
export const ratePercent = (rate: number | null | undefined): string =>
  formatPercent(rate === null || rate === undefined ? null : rate * 100);

export const shareOf = (part: number, total: number): number =>
  total > 0 ? (100 * part) / total : 0;

export const formatMinutes = (minutes: number): string =>
  minutes >= 60 ? `${formatNumber(minutes / 60, 1)}h` : `${Math.round(minutes)}m`;

export const formatHours = (seconds: number): string =>
  seconds >= 36_000 ? `${Math.round(seconds / 3600)}h` : formatMinutes(seconds / 60);

/** 90d, 90 T.; a text is a figure that is written already, such as "89+". */
export const shortDays = (days: number | string | null | undefined): string =>
  days === null || days === undefined
    ? NO_VALUE
    : i18n.t('common.shortDays', { days: typeof days === 'number' ? Math.round(days) : days });

/** A sorted copy, the largest first; equal items keep their order. */
export const rankBy = <Item>(items: Iterable<Item>, sizeOf: (item: Item) => number): Item[] =>
  [...items].sort((a, b) => sizeOf(b) - sizeOf(a));
