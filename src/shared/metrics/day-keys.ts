import { zonedParts } from '../days/zoned-clock';
import { bareMetricKey } from './keys';
import { METRIC_DISPLAY_PAGES } from './pages';

const HALF_DAY_MS = 12 * 3_600_000;
const DAY_MS = 24 * 3_600_000;

const utcDay = (time: number): string => new Date(time).toISOString().slice(0, 10);

/** The time of an instant text, or null for a mere date and for what is no instant. */
function instantOf(text: string): number | null {
  const time = /[T ]/.test(text) ? Date.parse(text) : Number.NaN;
  return Number.isNaN(time) ? null : time;
}

type Zone = string | null | undefined;

/** The civil day of a reading in a zone; without a usable zone its day in UTC. */
export function localDayKey(timestamp: string, zone: Zone): string {
  const time = instantOf(timestamp);
  if (time === null) return timestamp.slice(0, 10);
  return zonedParts(time, zone)?.day ?? utcDay(time);
}

/** Nights run from noon to noon and belong to the day of waking. */
function sleepWakeDayKey(timestamp: string, zone: Zone): string {
  const time = instantOf(timestamp);
  if (time === null) return timestamp.slice(0, 10);
  const local = zonedParts(time, zone);
  if (!local) return utcDay(time + HALF_DAY_MS);
  return local.hour >= 12 ? utcDay(Date.parse(local.day) + DAY_MS) : local.day;
}

const WAKE_DAY_KEYS: ReadonlySet<string> = new Set(
  [...METRIC_DISPLAY_PAGES.sleep.keys, 'sleep_hours', 'sleep_efficiency_pct', 'sleep_score'].map(
    bareMetricKey,
  ),
);

/** How readings of a metric find their day in the client's zone. */
export function dayKeyFnFor(key: string, zone: Zone): (timestamp: string) => string {
  const dayKey = WAKE_DAY_KEYS.has(bareMetricKey(key)) ? sleepWakeDayKey : localDayKey;
  return (timestamp) => dayKey(timestamp, zone);
}
