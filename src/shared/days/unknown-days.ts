import { addDays, eachDay } from './civil-day';
import { dayKeyInZone, type Instant, instantMs, localDay, type Zone } from './client-day';

/** Always the same list, since screens compute a client anew when it is another. */
const NONE: readonly string[] = [];

const isPastOutage = (fetchedDay: string, today: string) => fetchedDay < addDays(today, -1);

/**
 * The moment as of which figures about what people did are computed: now, or after a longer outage
 * the one at which their records were last fetched. Counted to now, everybody would seem to have
 * stopped training, writing and answering.
 */
export function knownUntil(fetchedAt: Instant, now: number): number {
  const fetched = instantMs(fetchedAt) ?? now;
  return isPastOutage(localDay(fetched) ?? '', localDay(now) ?? '') ? fetched : now;
}

/**
 * The past days of which a client's records may still be on the server: from the one on which they
 * were last fetched through yesterday. An outage of some hours leaves none.
 */
export function unknownDays(fetchedAt: Instant, today: string, zone: Zone): readonly string[] {
  const last = dayKeyInZone(fetchedAt, zone);
  return last && isPastOutage(last, today) ? eachDay(last, addDays(today, -1)) : NONE;
}
