import { describe, expect, it } from 'vitest';
import {
  durationMinutesToSeconds,
  durationSecondsToMinutes,
  formatPace,
  parsePace,
} from './activity-units';
import { EMPTY_REP_RANGE, formatRepRange, judgeRepRange, parseRepRange } from './rep-range';
import { formatTempo, parseTempo } from './tempo';

describe('repetition ranges', () => {
  const range = { reps: 14, min: 11, max: 14 };

  it.each(['11-14', '14 – 11', '11—14', '11..14', '11 BIS 14', '11 to 14'])('reads %j', (text) => {
    expect(parseRepRange(text)).toEqual(range);
  });

  it.each(['11-14-17', '-5', '11-', '12.5', '1e3', '9'.repeat(20)])('refuses %j', (text) => {
    expect(parseRepRange(text)).toBeNull();
  });

  it('reads equal bounds as one target and a blank as none', () => {
    expect(parseRepRange('12-12')).toEqual({ reps: 12, min: null, max: null });
    expect(parseRepRange(' ')).toEqual(EMPTY_REP_RANGE);
  });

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

it.each([
  [' 3/1 1-0 ', [3, 1, 1, 0], '3-1-1-0'],
  ['3110', [3, 1, 1, 0], '3-1-1-0'],
  ['30X0', [3, 0, null, 0], '3-0-0-0'],
  ['99-1-1-0', [null, 1, 1, 0], '0-1-1-0'],
  ['-3-1', [3, 1, null, null], '3-1-0-0'],
  ['', [null, null, null, null], ''],
])('reads the tempo %j', (text, phases, shown) => {
  expect(Object.values(parseTempo(text))).toEqual(phases);
  expect(formatTempo(parseTempo(text))).toBe(shown);
});

describe('paces and durations', () => {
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

  it('converts between seconds and minutes without inventing a target', () => {
    expect([50, 0, null].map(durationSecondsToMinutes)).toEqual([0.83, 0, null]);
    expect([7.35, 0, Number.NaN].map(durationMinutesToSeconds)).toEqual([441, 0, null]);
  });
});
