import { addDays, DAY_MS, ymdUtc } from '../days/civil-day';
import type { Zone } from '../days/client-day';
import { zonedParts } from '../days/zoned-clock';
import { bareMetricKey } from './keys';
import { METRIC_DISPLAY_PAGES } from './pages';

const HALF_DAY_MS = DAY_MS / 2;

/** The time of an instant text, or null for a mere date and for an invalid one. */
function instantOf(text: string): number | null {
  const time = /[T ]/.test(text) ? Date.parse(text) : Number.NaN;
  return Number.isNaN(time) ? null : time;
}

/** The civil day of a reading in a zone; without a usable zone its day in UTC. */
export function localDayKey(timestamp: string, zone: Zone): string {
  const time = instantOf(timestamp);
  if (time === null) return timestamp.slice(0, 10);
  return zonedParts(time, zone)?.day ?? ymdUtc(time);
}

/** Nights run from noon to noon and belong to the day of waking. */
function sleepWakeDayKey(timestamp: string, zone: Zone): string {
  const time = instantOf(timestamp);
  if (time === null) return timestamp.slice(0, 10);
  const local = zonedParts(time, zone);
  if (!local) return ymdUtc(time + HALF_DAY_MS);
  return local.hour >= 12 ? addDays(local.day, 1) : local.day;
}

/** What devices measure. People report their sleep on the day after, however late. */
const WAKE_DAY_KEYS: ReadonlySet<string> = new Set(
  [...METRIC_DISPLAY_PAGES.sleep.keys, 'sleep_efficiency_pct', 'sleep_score'].map(bareMetricKey),
);

export const isNightMetricKey = (key: string): boolean => WAKE_DAY_KEYS.has(bareMetricKey(key));

/** How readings of a metric find their day in the client's zone. */
export function dayKeyFnFor(key: string, zone: Zone): (timestamp: string) => string {
  const dayKey = isNightMetricKey(key) ? sleepWakeDayKey : localDayKey;
  return (timestamp) => dayKey(timestamp, zone);
}
