import { addDays, eachDay, HOUR_MS } from './civil-day';
import { dayKeyInZone, type Instant, instantMs, localDay, type Zone } from './client-day';

/** Always the same list, since screens compute a client anew when it is another. */
const NONE: readonly string[] = [];

/** Records are fetched every few minutes. Were any gap an outage, each midnight would begin with one. */
export const OUTAGE_MS = HOUR_MS;

/** One question for figures over all clients and for a client's days, or the two would disagree. */
const isPastOutage = (fetched: number, now: number) =>
  now - fetched > OUTAGE_MS && localDay(fetched) !== localDay(now);

/**
 * The moment as of which figures about what people did are computed: now, or after an outage the one
 * at which their records were last fetched. Counted to now, everybody would seem to have stopped
 * training, writing and answering.
 */
export function knownUntil(fetchedAt: Instant, now: number): number {
  const fetched = instantMs(fetchedAt) ?? now;
  return isPastOutage(fetched, now) ? fetched : now;
}

/**
 * The past days of a client of which some records may still be on the server: from the one on which
 * they were last fetched through yesterday.
 */
export function unknownDays(
  fetchedAt: Instant,
  today: string,
  zone: Zone,
  now = Date.now(),
): readonly string[] {
  const fetched = instantMs(fetchedAt) ?? now;
  const last = isPastOutage(fetched, now) ? dayKeyInZone(fetched, zone) : null;
  return last && last < today ? eachDay(last, addDays(today, -1)) : NONE;
}
