import { onAccountReset } from '@/stores/account-reset';

const TZ_DISMISSED_KEY = 'quorvandel-tz-mismatch-dismissed-for';

/** At worst the user is asked once more, so a failing storage stops nothing. */
function withStorage<T>(use: (storage: Storage) => T): T | null {
  try {
    return use(localStorage);
  } catch {
    return null;
  }
}

export const dismissedTimezone = () => withStorage((storage) => storage.getItem(TZ_DISMISSED_KEY));

export function dismissTimezone(machineTimezone: string): void {
  withStorage((storage) => storage.setItem(TZ_DISMISSED_KEY, machineTimezone));
}

export function clearTimezoneDismissal(): void {
  withStorage((storage) => storage.removeItem(TZ_DISMISSED_KEY));
}

onAccountReset(clearTimezoneDismissal);
