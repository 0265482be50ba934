/** What a trainer types in a client's name, and how it is stored. */
import { finiteOrNull } from '@shared/core/numbers';
import { HOUR_MS } from '@shared/days/civil-day';
import { noonOfZonedDay } from '@shared/days/zoned-clock';
import { metricDefinition } from '@shared/metrics/catalogue';
import { dayKeyFnFor } from '@shared/metrics/day-keys';
import { metricScaleBounds } from './metric-scale';

const THREE_HOURS_MS = 3 * HOUR_MS;

/**
 * Why a typed text isn't a valid value of a metric. Only a company's own metric can be below zero.
 */
export function typedValueProblem(key: string, text: string) {
  const value = finiteOrNull(text);
  if (value === null) return 'needsNumber';
  const bounds = metricScaleBounds(key);
  if (bounds && (value < bounds.min || value > bounds.max)) return 'outsideScale';
  return value < 0 && metricDefinition(key) ? 'negative' : null;
}

/**
 * Noon UTC, unless the client's calendar files that under another day: far east of UTC, and for
 * sleep, whose day turns at local noon. Then nine in the client's morning.
 */
export function measuredAtFor(day: string, metricKey: string, zone: string): string {
  const noonUtc = `${day}T12:00:00.000Z`;
  if (dayKeyFnFor(metricKey, zone)(noonUtc) === day) return noonUtc;
  const localNoon = noonOfZonedDay(day, zone);
  return localNoon ? new Date(localNoon.getTime() - THREE_HOURS_MS).toISOString() : noonUtc;
}

/**
 * A typed value corrects what was measured later that day, too. It takes the instant of the last of
 * these readings, since of equal instants the newest entry counts.
 */
export function correctingInstant(
  day: string,
  metricKey: string,
  zone: string,
  readings: readonly { readonly measured_at?: string | null }[],
): string {
  const typedAt = measuredAtFor(day, metricKey, zone);
  const dayOf = dayKeyFnFor(metricKey, zone);
  return readings
    .flatMap(({ measured_at }) => (measured_at && dayOf(measured_at) === day ? measured_at : []))
    .reduce(
      (latest, instant) => (Date.parse(instant) > Date.parse(latest) ? instant : latest),
      typedAt,
    );
}
