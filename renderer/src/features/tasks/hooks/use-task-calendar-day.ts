/*
 * Picks a time zone for the signed-in user and returns today in it, along with where the zone came
 * from.
 */
import { DEFAULT_TIMEZONE, isUsableTimezone } from '@shared/days/client-day';
import { useTodayIn } from '@/hooks/use-client-day';
import { detectMachineTimezone } from '@/lib/timezones';
import { useAuthStore } from '@/stores/auth-store';
import { useLookupStore } from '@/stores/lookup-store';

function taskZone(profileZone: unknown) {
  if (isUsableTimezone(profileZone))
    return { timezone: profileZone.trim(), source: 'profile' } as const;
  // The device is asked only when the profile holds no usable zone. If its own is unusable too,
  // the default applies, so there is a zone in any case.
  const device = detectMachineTimezone();
  if (isUsableTimezone(device)) return { timezone: device, source: 'device' } as const;
  return { timezone: DEFAULT_TIMEZONE, source: 'default' } as const;
}

/** Today for the signed-in user. */
export function useTaskCalendarDay() {
  const userId = useAuthStore((auth) => auth.userId);
  const zone = taskZone(useLookupStore(({ profiles }) => profiles.get(userId ?? '')?.timezone));
  return { today: useTodayIn(zone.timezone), ...zone };
}
