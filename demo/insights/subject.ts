import { type ClientCalendar, clientCalendar } from '@shared/contracts/client-calendar';
import { withUnjudgedDays } from '@shared/contracts/day-overrides';
import { addDays, eachDay } from '@shared/days/civil-day';
import { resolveClientZone, todayInZone } from '@shared/days/client-day';
import { aggregateDailyHealth } from '@shared/metrics/daily-fold';
import { allKeysFor } from '@shared/metrics/keys';
import type { TableName } from '@shared/sdk/schema/tables';
import type { TableRow } from '@shared/sdk/table-row';
import { forbidden } from '../http/refusal';
import { sampleOf, sharedReadings } from '../metrics/shared-readings';
import type { Caller } from '../people/caller';
import type { ServerParts } from '../route-family';
import type { Row } from '../tables/stored-table';

/** A key of each category that the insights need. */
const KEY_OF = {
  vitals: 'resting_hr_bpm',
  sleep: 'sleep_asleep_min',
  body: 'body_weight',
} as const;

export type ByDay = ReadonlyMap<string, number>;

/** The client whom an insight is about, as far as the caller may see them. */
export class Subject {
  readonly profile: Row;
  readonly zone: string;
  readonly today: string;
  readonly calendar: ClientCalendar;

  constructor(
    readonly parts: ServerParts,
    readonly caller: Caller,
    readonly id: string,
  ) {
    const { database, access } = parts;
    const profile = database.live('profiles', id);
    const contracts = database.find('client_contracts', (row) => row.client_id === id);
    if (!profile || !contracts.some(access.reader(caller, 'client_contracts')))
      throw forbidden('This client is not one of yours');
    this.profile = profile;
    this.zone = resolveClientZone(profile.timezone).timezone;
    const own = this.rows('client_contracts', (row) => row.client_id === id);
    this.today = todayInZone(this.zone, database.clock.now());
    this.calendar = clientCalendar(own, { today: this.today, timeZone: this.zone });
  }

  /** By which the client is judged on these days, the oldest first. */
  exceptions(days: readonly string[]) {
    const [first = this.today, last = first] = [days[0], days.at(-1)];
    return withUnjudgedDays(this.rows('day_overrides'), this.calendar, first, last);
  }

  /** So many days up to today, oldest first. */
  lastDays(count: number): string[] {
    return eachDay(addDays(this.today, 1 - count), this.today);
  }

  /** The client's own rows, unless `fits` says which. Every write was checked against the catalogue. */
  rows<Table extends TableName>(table: Table, fits = (row: Row) => row.user_id === this.id) {
    return this.parts.database.find(table, fits) as (Row & TableRow<Table> & { id: string })[];
  }

  /** Those of the categories that the client doesn't share with the caller. */
  missing(...categories: (keyof typeof KEY_OF)[]): string[] {
    const keys = categories.map((category) => KEY_OF[category]);
    const { withheld } = sharedReadings(this.parts, this.caller, this.id, keys);
    return categories.filter((category) => withheld.includes(KEY_OF[category]));
  }

  /** Oldest first; none of a key that is not shared. */
  readings(key: string): Row[] {
    if (sharedReadings(this.parts, this.caller, this.id, [key]).withheld.length > 0) return [];
    return sharedReadings(this.parts, this.caller, this.id, [key, ...allKeysFor(key)]).rows;
  }

  daily(key: string): ByDay {
    const points = aggregateDailyHealth(this.readings(key).map(sampleOf), key, this.zone);
    return new Map(points.map(({ day, value }) => [day, value]));
  }
}
