/*
 * Pins down how typed repetition ranges, tempos, paces, rests and durations are read, and how
 * stored ones are shown. `parseTempo` and `parsePace` take what they can from a half-typed text,
 * while `readTempo`, `readPace` and `readRest` answer null when a text is incomplete or ambiguous.
 * Several texts go through both kinds, with different results.
 */
import { describe, expect, it } from 'vitest';
import { parseMinutesSeconds } from '../text/clock-text';
import {
  durationMinutesToSeconds,
  durationSecondsToMinutes,
  formatPace,
  parsePace,
  readPace,
  readRest,
} from './activity-units';
import { EMPTY_REP_RANGE, formatRepRange, judgeRepRange, parseRepRange } from './rep-range';
import { formatTempo, parseTempo, readTempo } from './tempo';

describe('repetition ranges', () => {
  // The upper bound doubles as the target in `reps`.
  const range = { reps: 14, min: 11, max: 14 };

  it.each(['11-14', '14 – 11', '11—14', '11..14', '11 BIS 14', '11 to 14'])('reads %j', (text) => {
    expect(parseRepRange(text)).toEqual(range);
  });

  // A half-typed "11-" is refused rather than read as 11, and a single dot or comma is no range,
  // although two dots are.
  it.each(['11-14-17', '-5', '11-', '12.5', '8,12', '3x10', '10 Wdh', '1e3', '9'.repeat(20)])(
    'refuses %j',
    (text) => {
      expect(parseRepRange(text)).toBeNull();
    },
  );

  it('reads equal bounds as one target and a blank as none', () => {
    expect(parseRepRange('12-12')).toEqual({ reps: 12, min: null, max: null });
    expect(parseRepRange(' ')).toEqual(EMPTY_REP_RANGE);
  });

  // Bounds win over a target that disagrees with them, so 20 isn't shown; a lone bound is shown
  // like a target.
  it.each([
    [{ ...range, reps: 20 }, '11–14'],
    [{ ...EMPTY_REP_RANGE, min: 14 }, '14'],
    [EMPTY_REP_RANGE, ''],
  ])('shows %j as %j', (stored, text) => expect(formatRepRange(stored)).toBe(text));

  it('judges with inclusive bounds', () => {
    const verdicts = [10, 11, 14, 15].map((logged) => judgeRepRange(logged, range));
    expect(verdicts).toEqual(['under', 'in', 'in', 'over']);
    expect(judgeRepRange(12, EMPTY_REP_RANGE)).toBe('unknown');
  });
});

// 99 is above the limit of 30 seconds, so it is read as null and shown as 0. The leading dash of
// "-3-1" leaves an empty piece, which is dropped, so 3 is the first phase.
it.each([
  [' 3/1 1-0 ', [3, 1, 1, 0], '3-1-1-0'],
  ['3110', [3, 1, 1, 0], '3-1-1-0'],
  ['30X0', [3, 0, null, 0], '3-0-0-0'],
  ['99-1-1-0', [null, 1, 1, 0], '0-1-1-0'],
  ['-3-1', [3, 1, null, null], '3-1-0-0'],
  ['', [null, null, null, null], ''],
])('reads the tempo %j', (text, phases, shown) => {
  // Relies on the order in which `parseTempo` sets its keys.
  expect(Object.values(parseTempo(text))).toEqual(phases);
  expect(formatTempo(parseTempo(text))).toBe(shown);
});

it.each([
  ['3-1-1-0', '3-1-1-0'],
  ['3.1.1.0', '3-1-1-0'],
  ['3,1,1,0', '3-1-1-0'],
  ['3:1:1:0', '3-1-1-0'],
  ['3–1–1–0', '3-1-1-0'],
  ['3, 1, 1, 0', '3-1-1-0'],
  ['3110', '3-1-1-0'],
  ['30X0', '3-0-0-0'],
  ['3-0-x-0', '3-0-0-0'],
  ['3-1', '3-1-0-0'],
  ['3', '3-0-0-0'],
  [' ', ''],
  ['3o-1-1-0', null],
  ['3-1-1-0-2', null],
  ['3-99-1-0', null],
  ['2.5-0-1', null],
  ['3+1+1+0', null],
  ['31100', null],
  ['3 Sek.', null],
  ['langsam', null],
  ['-', null],
])('stores all or nothing of the tempo "%s"', (text, shown) => {
  // Null means refused. A blank text gives an object of nulls instead, shown as '', which clears
  // the field.
  const read = readTempo(text);
  expect(read && formatTempo(read)).toBe(shown);
});

describe('paces and durations', () => {
  // 299.6 is rounded before it is split; otherwise it would show 60 seconds.
  it.each([
    [305, '5:05'],
    [299.6, '5:00'],
    [3600, '60:00'],
    [-1, ''],
    [Number.NaN, ''],
  ])('shows the pace %d as %j', (seconds, text) => expect(formatPace(seconds)).toBe(text));

  it.each([
    ['5.30', 330],
    ['5:3', 303],
    ['5:', 300],
    ['5', 5],
    ['abc', null],
  ])('reads the pace %j as %j', (text, seconds) => expect(parsePace(text)).toBe(seconds));

  // The number of a bare "5" means minutes for a time or a pace, but seconds for a rest.
  it.each([
    ['5', 300, 300, 5],
    ['5:30', 330, 330, 330],
    ['5.30', 330, 330, 330],
    ['5,30', 330, 330, 330],
    ['5:', 300, 300, 300],
    ['0:45', 45, 45, 45],
    // An hour and a half on the bike, but one minute and a half for a kilometre or between two sets.
    ['90', 5400, 90, 90],
    ['330', 19_800, 330, 330],
    // Half a minute or five seconds, on the way to "5:30" too.
    ['5,5', null, null, null],
    ['5:3', null, null, null],
    ['5:90', null, null, null],
    ['5:30 min', null, null, null],
    ['5-30', null, null, null],
    ['9'.repeat(400), null, null, null],
    ['', null, null, null],
  ])('reads "%s" as a time of %s seconds, a pace of %s and a rest of %s', (text, ...read) => {
    expect([parseMinutesSeconds, readPace, readRest].map((reader) => reader(text))).toEqual(read);
  });

  it('converts between seconds and minutes without inventing a target', () => {
    // 50 / 60 is rounded to two places. Zero stays zero and null stays null, so neither turns into
    // the other.
    expect([50, 0, null].map(durationSecondsToMinutes)).toEqual([0.83, 0, null]);
    expect([7.35, 0, Number.NaN].map(durationMinutesToSeconds)).toEqual([441, 0, null]);
  });
});
