import { expect, it } from 'vitest';
import { zonedParts } from './zoned-clock';

const QUARTER_HOUR_MS = 15 * 60_000;

it.each([
  ['Europe/Berlin', '2026-03-29'],
  ['America/Denver', '2026-11-01'],
  // Skips its midnight.
  ['America/Santiago', '2026-09-06'],
  // Moves by half an hour.
  ['Australia/Lord_Howe', '2026-10-04'],
  // Three quarters of an hour beside the full one.
  ['Pacific/Chatham', '2026-04-05'],
  // Left out a whole day.
  ['Pacific/Apia', '2011-12-30'],
])('follows the clocks of %s around their change on %s', (timeZone, day) => {
  const clock = new Intl.DateTimeFormat('sv-SE', {
    timeZone,
    dateStyle: 'short',
    timeStyle: 'short',
  });
  for (let step = -3 * 96; step < 3 * 96; step += 1) {
    const at = Date.parse(day) + step * QUARTER_HOUR_MS;
    const shown = clock.format(at);
    expect(zonedParts(at, timeZone)).toEqual({
      day: shown.slice(0, 10),
      hour: Number(shown.slice(11, 13)),
    });
  }
});

it.each([
  [0, 'Nowhere/Land'],
  [0, ' '],
  [Number.NaN, 'UTC'],
])('has no parts for %d in "%s"', (at, zone) => expect(zonedParts(at, zone)).toBeNull());
