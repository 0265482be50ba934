import { DEFAULT_TIMEZONE } from '@shared/days/client-day';
import { useLookupStore } from '@/stores/lookup-store';
import { validReminderZone } from '../lib/personal-recurring';

/** The server runs a schedule in the time zone of whoever created it. */
export function useScheduleZone(creatorId: string | null | undefined): string {
  const zone = useLookupStore(({ profiles }) => profiles.get(creatorId ?? '')?.timezone);
  return validReminderZone(zone) ?? DEFAULT_TIMEZONE;
}
