import { type ContractFields, contractEnds } from '@shared/contracts/contract-life';
import { addDays, dateOnly, dayOfParts, dayParts } from '@shared/days/civil-day';

export interface RenewalDraft {
  readonly start_date: string;
  /** Until somebody types one, `proposedEnd` follows the start. */
  readonly end_date?: string;
  readonly auto_renew: boolean;
  readonly copy_custom_fields: boolean;
}

/** From the day after the old contract's last one; from today when it has none. */
export function renewalDefaults(old: ContractFields, today: string): RenewalDraft {
  const end = contractEnds([old]).get(old.id);
  return { start_date: end ? addDays(end, 1) : today, auto_renew: false, copy_custom_fields: true };
}

/** A year after the start; empty without one. */
export function proposedEnd(start: string): string {
  if (!dateOnly(start)) return '';
  const { year, month, dayOfMonth } = dayParts(start);
  // Counted from the first of the month, 29 February becomes 1 March.
  return addDays(dayOfParts({ year: year + 1, month, dayOfMonth: 1 }), dayOfMonth - 1);
}
