import { forgetOldest } from '../core/forget-oldest';
import { DAY_MS, HOUR_MS, isDayKey, ymdUtc } from './civil-day';

/** Zones whose formatter is kept; building one costs far more than using it. */
const ZONED_FORMATTER_LIMIT = 64;
/** Longer than any real zone name, so that junk from a profile can't fill the cache. */
const MAX_CACHED_ZONE_LENGTH = 64;

/** Least recently used first. A name that the platform refuses is remembered without a formatter. */
const formatters = new Map<string, Intl.DateTimeFormat | null>();

function build(zone: string): Intl.DateTimeFormat | null {
  try {
    // Swedish writes the parts as 2026-09-04 13:05:00, the form that is split below.
    return new Intl.DateTimeFormat('sv-SE', {
      timeZone: zone,
      hourCycle: 'h23',
      year: 'numeric',
      month: '2-digit',
      day: '2-digit',
      hour: '2-digit',
      minute: '2-digit',
      second: '2-digit',
    });
  } catch {
    return null;
  }
}

let lastZone = '';

function zonedFormatter(zone: string): Intl.DateTimeFormat | null {
  if (zone.length > MAX_CACHED_ZONE_LENGTH) return build(zone);
  const known = formatters.get(zone);
  // Thousands of rows ask for the same zone in a row, and reordering the map isn't free.
  if (known && zone === lastZone) return known;
  lastZone = zone;
  const formatter = known === undefined ? build(zone) : known;
  formatters.delete(zone);
  formatters.set(zone, formatter);
  forgetOldest(formatters, ZONED_FORMATTER_LIMIT);
  return formatter;
}

export type InstantLike = Date | number;

/** Date and time of an instant on the clocks of a zone, `YYYY-MM-DD HH:MM:SS`. */
function wallClock(instant: InstantLike, zone: string | null | undefined): string | null {
  const name = zone?.trim();
  if (!name) return null;
  try {
    return zonedFormatter(name)?.format(instant) ?? null;
  } catch {
    return null;
  }
}

/** Some decades of one zone, or a few months of all that a company's clients live in. */
const KEPT_OFFSETS = 16_384;

/** By zone and UTC day, how far the zone's clocks are ahead when that day begins. */
const offsets = new Map<string, Map<number, number>>();
let offsetCount = 0;

function offsetOn(utcDay: number, zone: string): number {
  const known = offsets.get(zone)?.get(utcDay);
  if (known !== undefined) return known;
  const offset = wallClockTime(utcDay * DAY_MS, zone) - utcDay * DAY_MS;
  if (Number.isNaN(offset)) return offset;
  if (offsetCount % KEPT_OFFSETS === 0) offsets.clear();
  offsetCount += 1;
  offsets.set(zone, (offsets.get(zone) ?? new Map()).set(utcDay, offset));
  return offset;
}

/** Civil day and hour (0 to 23) of an instant in a zone, or null without a usable zone. */
export function zonedParts(
  instant: InstantLike,
  zone: string | null | undefined,
): { readonly day: string; readonly hour: number } | null {
  if (!zone) return null;
  const time = Number(instant);
  const utcDay = Math.floor(time / DAY_MS);
  const offset = offsetOn(utcDay, zone);
  // Formatting is slow, and needed only on the days on which the clocks change.
  const wall = offset === offsetOn(utcDay + 1, zone) ? time + offset : wallClockTime(time, zone);
  return Number.isNaN(wall) ? null : { day: ymdUtc(wall), hour: new Date(wall).getUTCHours() };
}

/** The wall clock of an instant, read as if it were UTC. */
function wallClockTime(instant: number, zone: string): number {
  const text = wallClock(instant, zone);
  return text === null ? Number.NaN : Date.parse(`${text.replace(' ', 'T')}Z`);
}

/** The instant at which the clocks of a zone show a time, given as if it were UTC; null if none. */
function instantOfWallClock(target: number, zone: string): number | null {
  let candidate = target;
  for (let attempt = 0; attempt < 4; attempt += 1) {
    const correction = target - wallClockTime(candidate, zone);
    if (Number.isNaN(correction)) return null;
    if (correction === 0) return candidate;
    candidate += correction;
  }
  return null;
}

/**
 * The instant at which a civil day (`YYYY-MM-DD`) begins in a zone. Null when midnight is skipped
 * there or comes twice and the second one was found: a day never gets a wrong start.
 */
export function startOfZonedDay(day: string, zone: string): Date | null {
  const start = instantOfWallClock(Date.parse(`${day}T00:00:00Z`), zone);
  if (start === null) return null;
  const before = zonedParts(start - 1, zone);
  return before && before.day < day ? new Date(start) : null;
}

const PROBE_MS = 36 * HOUR_MS;

/**
 * The instant at which the clocks of a zone show `HH:MM` on a day. Null when that time is skipped
 * there or comes twice. Throws for an unknown zone.
 */
export function localTimeToInstant(day: string, clock: string, zone: string): number | null {
  if (!isDayKey(day) || !/^([01]\d|2[0-3]):[0-5]\d$/.test(clock)) return null;
  if (!zonedFormatter(zone.trim())) throw new RangeError(`Unknown time zone: ${zone}`);
  const target = Date.parse(`${day}T${clock}:00Z`);
  const probes = [target - PROBE_MS, target, target + PROBE_MS];
  const nearby = new Set(probes.map((probe) => wallClockTime(probe, zone) - probe));
  const [instant = null, second] = [...nearby]
    .map((offset) => target - offset)
    .filter((candidate) => wallClockTime(candidate, zone) === target);
  return second === undefined ? instant : null;
}

export function noonOfZonedDay(day: string, zone: string): Date | null {
  const noon = instantOfWallClock(Date.parse(`${day}T12:00:00Z`), zone);
  return noon === null ? null : new Date(noon);
}

/** Like `startOfZonedDay`, but also for a day whose midnight is skipped or comes twice. */
export function firstInstantOfDay(day: string, zone: string): Date {
  const start = startOfZonedDay(day, zone);
  if (start) return start;
  const noon = noonOfZonedDay(day, zone)?.getTime() ?? Number.NaN;
  const first = [13, 12, 11]
    .map((hours) => noon - hours * HOUR_MS)
    .find((instant) => zonedParts(instant, zone)?.day === day);
  return new Date(first ?? `${day}T00:00:00Z`);
}

/** `HH:MM` on the clocks of a zone, or null without a usable zone. */
export const localClock = (instant: InstantLike, zone: string): string | null =>
  wallClock(instant, zone)?.slice(-8, -3) ?? null;
