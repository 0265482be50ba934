/*
 * Remembers the machine time zone for which the mismatch was dismissed. Storing the zone instead
 * of a flag lets a reader tell when the machine has moved to another.
 */
import { onAccountReset } from '@/stores/account-reset';
import { forgetPreference, readPreference, writePreference } from './preferences';

const TZ_DISMISSED_KEY = 'quorvandel-tz-mismatch-dismissed-for';

export const dismissedTimezone = (): string | null => readPreference(TZ_DISMISSED_KEY);

export const dismissTimezone = (machineTimezone: string): void =>
  writePreference(TZ_DISMISSED_KEY, machineTimezone);

export const clearTimezoneDismissal = (): void => forgetPreference(TZ_DISMISSED_KEY);

// Registered on import, so a dismissal doesn't outlast an account reset.
onAccountReset(clearTimezoneDismissal);
