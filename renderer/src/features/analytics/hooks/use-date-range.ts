import { addDays, ymdUtc } from '@shared/days/civil-day';

/** The last `days` days up to now, as UTC calendar days. */
export function useDateRange(days: number) {
  const endDate = ymdUtc(Date.now());
  return { startDate: addDays(endDate, -days), endDate };
}
