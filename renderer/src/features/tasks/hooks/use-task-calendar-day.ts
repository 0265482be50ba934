import { HOUR_MS } from '@shared/days/civil-day';
import { DEFAULT_TIMEZONE, isUsableTimezone, todayInZone } from '@shared/days/client-day';
import { useEffect, useMemo, useState } from 'react';
import { useAuthStore } from '@/stores/auth-store';
import { useLookupStore } from '@/stores/lookup-store';

const LONGER_THAN_ANY_DAY_MS = 36 * HOUR_MS;

function taskZone(profileZone: unknown) {
  if (isUsableTimezone(profileZone))
    return { timezone: profileZone.trim(), source: 'profile' } as const;
  const device = Intl.DateTimeFormat().resolvedOptions().timeZone;
  if (isUsableTimezone(device)) return { timezone: device, source: 'device' } as const;
  return { timezone: DEFAULT_TIMEZONE, source: 'default' } as const;
}

/** Bisects to within a second, since a day can have 23 or 25 hours. */
function msUntilNextDay(timezone: string, now: number): number {
  const today = todayInZone(timezone, now);
  let [low, high] = [now, now + LONGER_THAN_ANY_DAY_MS];
  while (high - low > 1000) {
    const middle = Math.floor((low + high) / 2);
    if (todayInZone(timezone, middle) === today) low = middle;
    else high = middle;
  }
  return high - now + 20;
}

/** Today for the signed-in user, kept current across midnight. */
export function useTaskCalendarDay() {
  const userId = useAuthStore((auth) => auth.userId);
  const profileZone = useLookupStore(({ profiles }) => profiles.get(userId ?? '')?.timezone);
  const { timezone, source } = useMemo(() => taskZone(profileZone), [profileZone]);
  // The day, not the moment: nothing renders again for a focus on the same day.
  const [today, setToday] = useState(() => todayInZone(timezone, Date.now()));
  useEffect(() => {
    let timer: number | undefined;
    function refresh() {
      const now = Date.now();
      setToday(todayInZone(timezone, now));
      clearTimeout(timer);
      timer = window.setTimeout(refresh, msUntilNextDay(timezone, now));
    }
    refresh();
    window.addEventListener('focus', refresh);
    document.addEventListener('visibilitychange', refresh);
    return () => {
      clearTimeout(timer);
      window.removeEventListener('focus', refresh);
      document.removeEventListener('visibilitychange', refresh);
    };
  }, [timezone]);
  return { today, timezone, source };
}
