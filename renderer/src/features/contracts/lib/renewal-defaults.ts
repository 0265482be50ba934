import { addDays, dateOnly, dayOfParts, dayParts } from '@shared/days/civil-day';

/** A year from the day after the old contract ends; from today when it has no end. */
export function renewalDefaults(oldEnd: string | null | undefined, today: string) {
  const end = dateOnly(oldEnd);
  const start_date = end ? addDays(end, 1) : today;
  const { year, month, dayOfMonth } = dayParts(start_date);
  // Counted from the first of the month, 29 February becomes 1 March.
  const end_date = addDays(dayOfParts({ year: year + 1, month, dayOfMonth: 1 }), dayOfMonth - 1);
  return { start_date, end_date, auto_renew: false, copy_custom_fields: true };
}
