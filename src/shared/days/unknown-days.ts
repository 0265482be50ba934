import { addDays, eachDay } from './civil-day';
import { dayKeyInZone, type Instant, type Zone } from './client-day';

/** Always the same list, since screens compute a client anew when it is another. */
const NONE: readonly string[] = [];

/**
 * The past days of which a client's records may still be on the server: from the one on which they
 * were last fetched through yesterday. An outage of some hours leaves none.
 */
export function unknownDays(fetchedAt: Instant, today: string, zone: Zone): readonly string[] {
  const last = dayKeyInZone(fetchedAt, zone);
  const yesterday = addDays(today, -1);
  return last && last < yesterday ? eachDay(last, yesterday) : NONE;
}
