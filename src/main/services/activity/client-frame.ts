import { type ClientCalendar, clientCalendar } from '@shared/contracts/client-calendar';
import { addDays } from '@shared/days/civil-day';
import { resolveClientZone, todayInZone } from '@shared/days/client-day';
import { firstInstantOfDay } from '@shared/days/zoned-clock';
import type { TableRow } from '@shared/sdk/table-row';
import type { MirrorReader } from '../persistence/reader/mirror-reader';

/** One client at one moment: what every read model of a request starts from. */
export interface ClientFrame extends ClientCalendar {
  readonly reader: MirrorReader;
  readonly userId: string;
  /**
   * For times of the day. Without a zone of the client's own they are read on this machine's clock:
   * UTC, in which every screen counts such a client's days, would be hours off for nearly everyone.
   */
  readonly clockZone: string;
  readonly now: number;
  /** On which a look back ends: nobody knows yet what the client has done since. */
  readonly lastKnownDay: string;
  readonly contracts: readonly TableRow<'client_contracts'>[];
}

export function clientFrame(reader: MirrorReader, userId: string, now = Date.now()): ClientFrame {
  const { timezone, source } = resolveClientZone(reader.get('profiles', userId)?.timezone);
  const clockZone =
    source === 'profile' ? timezone : new Intl.DateTimeFormat().resolvedOptions().timeZone;
  const day = { today: todayInZone(timezone, now), timeZone: timezone };
  const contracts = reader.rows('client_contracts', { where: { client_id: userId } });
  const calendar = clientCalendar(contracts, day, reader.recordsFetchedAt());
  const lastKnownDay = calendar.unknownDays[0] ?? calendar.today;
  return { ...calendar, reader, userId, clockZone, now, contracts, lastKnownDay };
}

/**
 * An instant cut to the second. Stored instants differ in their fractions, and as text each of them
 * sorts at or after this prefix.
 */
export const secondOf = (instant: string): string => instant.slice(0, 19);

export const dayStart = (day: string, timeZone: string): string =>
  firstInstantOfDay(day, timeZone).toISOString();

/** The condition on an instant column for the client's days `from` through `to`. */
export const duringDays = ({ timeZone }: ClientFrame, from: string | null, to: string) => ({
  gte: from ? secondOf(dayStart(from, timeZone)) : undefined,
  lt: secondOf(dayStart(addDays(to, 1), timeZone)),
});
