/*
 * Narrows an unknown value to a ComparisonPeriod: numbers are rounded down and kept within limits,
 * while a bad day, a blank phase or an unknown type gives undefined.
 */
import { asRecord, isText } from '@shared/core/guards';
import { finiteOrNull } from '@shared/core/numbers';
import { dateOnly } from '@shared/days/civil-day';
import type { ComparisonPeriod } from '@shared/days/timeframe';

const MAX_ROLLING_DAYS = 366;

/** A period from untrusted input; undefined when it is invalid. */
export function parsePeriod(raw: unknown): ComparisonPeriod | undefined {
  const { type, phaseId, ...period } = asRecord(raw);
  switch (type) {
    case 'rolling': {
      // '900.5' becomes 900 and then 366, whereas a value that is no number becomes 0 and is
      // refused.
      const days = Math.floor(finiteOrNull(period.days) ?? 0);
      return days >= 1 ? { type, days: Math.min(days, MAX_ROLLING_DAYS) } : undefined;
    }
    case 'iso_week':
      return { type, offset: Math.max(0, Math.floor(finiteOrNull(period.offset) ?? 0)) };
    case 'phase':
      return isText(phaseId) && phaseId.trim() ? { type, phaseId } : undefined;
    case 'custom': {
      // The order of the two isn't checked; a from after to makes an empty window later.
      const [from, to] = [dateOnly(period.from), dateOnly(period.to)];
      return from && to ? { type, from, to } : undefined;
    }
    default:
      return undefined;
  }
}
