/** What a trainer types in a client's name, and how it is stored. */
import { finiteOrNull } from '../core/numbers';
import { HOUR_MS } from '../days/civil-day';
import { instantMs } from '../days/client-day';
import { noonOfZonedDay } from '../days/zoned-clock';
import { metricDefinition, metricUnitFor } from './catalogue';
import { dayKeyFnFor } from './day-keys';
import { metricScaleBounds } from './display';

const THREE_HOURS_MS = 3 * HOUR_MS;

/** Between which a typed value must lie: the metric's scale, or the whole that it is a part of. */
export const typedValueBounds = (key: string): { min: number; max: number } | null =>
  metricScaleBounds(key) ?? (metricUnitFor(key) === '%' ? { min: 0, max: 100 } : null);

/**
 * Why a typed text isn't a valid value of a metric. Only a company's own metric can be below zero.
 */
export function typedValueProblem(key: string, text: string) {
  const value = finiteOrNull(text);
  if (value === null) return 'needsNumber';
  const bounds = typedValueBounds(key);
  if (bounds && (value < bounds.min || value > bounds.max)) return 'outsideScale';
  return value < 0 && metricDefinition(key) ? 'negative' : null;
}

/**
 * Noon UTC, unless the client's calendar files that under another day: far east of UTC, and for
 * sleep, whose day turns at local noon. Then nine in the client's morning.
 */
export function measuredAtFor(day: string, metricKey: string, zone: string): string {
  const noonUtc = `${day}T12:00:00.000Z`;
  const dayOf = dayKeyFnFor(metricKey, zone);
  const now = new Date().toISOString();
  // From later on, it would outrank what the client enters until then.
  if (now < noonUtc && dayOf(now) === day) return now;
  if (dayOf(noonUtc) === day) return noonUtc;
  const localNoon = noonOfZonedDay(day, zone);
  return localNoon ? new Date(localNoon.getTime() - THREE_HOURS_MS).toISOString() : noonUtc;
}

/**
 * A typed value corrects what was measured or typed for its day before, so it follows the last of
 * these readings by a second: every list then shows them in the order of their entry. Less would not
 * do, since instants are sorted as text, and some are stored without a fraction.
 */
export function correctingInstant(
  measuredAt: string,
  metricKey: string,
  zone: string,
  readings: readonly { readonly measured_at?: string | null }[],
): string {
  const dayOf = dayKeyFnFor(metricKey, zone);
  const readAt = readings
    .flatMap(({ measured_at }) => instantMs(measured_at) ?? [])
    // Nothing of the day follows its last second.
    .flatMap((ms) => [ms, ms + 1000])
    .map((ms) => new Date(ms).toISOString())
    .filter((instant) => dayOf(instant) === dayOf(measuredAt));
  return [...readAt, measuredAt].reduce((a, b) => (a > b ? a : b));
}
