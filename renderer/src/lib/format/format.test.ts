/*
 * Checks how days, instants, numbers and measured values are written, and how typed or pasted
 * numbers are read back. Time zone and interface language are state that the formatters share, so
 * a test that changes one sets it again for those that follow.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { showLanguage } from '@/i18n';
import {
  calendarDatePart,
  formatCalendarDate,
  formatDate,
  formatDayMonth,
  formatDistanceMeters,
  formatFixed,
  formatHealthMetricValue,
  formatInputNumber,
  formatMetricValue,
  formatNumber,
  formatShortMonthDate,
  formatTime,
  formatWeekdayDate,
  formatWeight,
  machineDayKey,
  metricStepFor,
  NOMINAL_TZ,
  parseDayKey,
  parseInputNumber,
  unitScale,
} from '.';
import { pastedNumber } from './numbers';

// One zone behind UTC and one ahead: midnight UTC on 21 December is still the 20th in Los Angeles,
// so a bare day handled as an instant would slip there.
describe.each(['America/Los_Angeles', 'Pacific/Auckland'])('dates on a machine in %s', (zone) => {
  beforeEach(() => {
    vi.stubEnv('TZ', zone);
  });
  afterEach(() => {
    vi.unstubAllEnvs();
  });

  it('a bare day stays that day in every form', () => {
    expect(formatDate('2026-12-21')).toBe('21.12.2026');
    expect(formatWeekdayDate('2026-12-21')).toBe('Mo., 21.12.2026');
    expect(machineDayKey('2026-12-21')).toBe('2026-12-21');
    expect(machineDayKey(parseDayKey('2026-12-21'))).toBe('2026-12-21');
    expect(formatDayMonth(Date.UTC(2026, 11, 21), '', NOMINAL_TZ)).toBe('21.12.');
  });

  it('a date with a meaningless time loses the time, not the day', () => {
    // This instant is 31 March in Los Angeles, so the day has to come from the text itself, not
    // from a conversion.
    expect(formatCalendarDate('1990-04-01T00:00:00.000Z')).toBe('01.04.1990');
    expect(formatCalendarDate('1990-04-01T23:59:59+14:00')).toBe('01.04.1990');
  });
});

it('names days and months in the interface language', async () => {
  await showLanguage('en');
  expect([formatWeekdayDate('2026-12-21'), formatShortMonthDate('2026-12-21')]).toEqual([
    'Mon, 21.12.2026',
    'Dec 21, 2026',
  ]);
  // Without the check for a real day, the English form would join two empty texts into ", " and
  // lose the fallback.
  expect(formatWeekdayDate('2026-02-30', 'none')).toBe('none');
  await showLanguage('de');
  expect(formatShortMonthDate('2026-12-21')).toBe('21. Dez. 2026');
});

it('shows an instant on the clock of the zone asked for', () => {
  expect(formatTime('2026-12-21T17:05:00Z', '', 'Europe/Berlin')).toBe('18:05');
});

it.each([null, '', 'soon', '2026-02-30', '2026-2-3'])('%j is not a calendar day', (text) => {
  expect(calendarDatePart(text)).toBeNull();
  expect(formatCalendarDate(text)).toBe('—');
  expect(parseDayKey(text)).toBeNull();
});

it('reads a typed number the German way, and never a blank as 0', () => {
  // Pairs with `read` by position. A point before three digits marks a group, so "1.500" is 1500,
  // but "0.125" stays a fraction.
  const typed = ['72,5', '72.5', '0.125', ' 3. ', '1.500', '1.234,5', '', ' ', '7 kg', '0x10'];
  const read = [72.5, 72.5, 0.125, 3, 1500, 1234.5, null, null, null, null];
  expect(typed.map((text) => parseInputNumber(text))).toEqual(read);
});

it('reads one pasted number, with its unit or its groups', () => {
  // The result is text for a field, with a decimal comma and no groups; two separate numbers, as
  // in "3 20", give null instead of being joined.
  const pasted = [
    '2.450 kcal',
    '72,5%',
    '−3,5 kg',
    '49,00 €',
    '2 450',
    "1'234'567",
    '1.5',
    '1\n200',
    '3 20',
    'kcal',
  ];
  const read = ['2450', '72,5', '-3,5', '49,00', '2450', '1234567', '1,5', null, null, null];
  expect(pasted.map((text) => pastedNumber(text))).toEqual(read);
});

it('writes numbers the German way', () => {
  expect(formatNumber(1234.5, 2)).toBe('1.234,50');
  expect(formatNumber(-0.04, 1)).toBe('0,0');
  expect(formatFixed('7.25', 1)).toBe('7,3');
  expect(formatFixed(null, 1, 'none')).toBe('none');
  expect(formatFixed(Number.NaN, 1)).toBe('—');
});

// The first column is computed while the file loads, before any test switches the language. 60 kg
// is 132.28 lb and reads 132,5, so shown pounds go to the nearest half; 999.7 m rounds to 1000 and
// so moves up to kilometres.
it.each([
  [formatWeight(82.5), '82,5 kg'],
  [formatWeight(80), '80 kg'],
  [formatWeight(100, 1, '', 'imperial'), '220,5 lb'],
  [formatWeight(null, 1, 'none'), 'none'],
  [formatWeight(60, 1, '', 'imperial'), '132,5 lb'],
  [formatDistanceMeters(800), '800 m'],
  [formatDistanceMeters(999.7), '1 km'],
  [formatDistanceMeters(12_480), '12,5 km'],
  [formatDistanceMeters(12_480, 'imperial'), '7,8 mi'],
  [formatMetricValue(12, 'Wdh.'), '12 Wdh.'],
  [formatMetricValue(12.345, null, 2), '12,35'],
  [formatMetricValue(97.155, 'cm', 1, '', 'imperial'), '38,25 in'],
  [formatInputNumber(0.125), '0,125'],
  [formatInputNumber(1.125), '1,13'],
])('%s', (written, expected) => expect(written).toBe(expected));

it.each([
  ['kg', 152.3, 69.082],
  ['cm', 31.25, 79.375],
])('gives back what was typed for a stored unit of %s', (unit, typed, stored) => {
  const { toShown, toStored } = unitScale(unit, 'imperial');
  expect(toStored(typed)).toBeCloseTo(stored, 3);
  // Exact on purpose: 152.3 lb must not return as 152.5, the half pound that `formatWeight` would
  // show, nor with a conversion's stray decimals.
  expect(toShown(toStored(typed))).toBe(typed);
});

// 479.6 minutes must round to 480 before the split into hours, or it would read "7h 60m". Only
// keys that begin with `sleep_` take that form; other minutes keep their unit.
it.each([
  ['sleep_asleep_min', 452, '7h 32m'],
  ['sleep_asleep_min', 479.6, '8h 00m'],
  ['exercise_minutes', 90, '90 min'],
  ['steps', 9412.4, '9.412'],
  ['mood', 3.5, '3,5'],
  ['bmi', 23.44, '23,4'],
  ['daily_water_ml', 2214.3, '2.214 mL'],
  ['distance_meters', 5230, '5,2 km'],
  ['distance_km', 0.8, '800 m'],
  ['body_weight', 68.2, '68,2 kg'],
  ['metric_of_a_trainer', 7, '7'],
])('%s of %d reads %s', (key, value, expected) => {
  expect(formatHealthMetricValue(key, value, '')).toBe(expected);
});

it.each([
  ['steps', 1],
  ['daily_water_ml', 1],
  ['body_weight', 'any'],
])('takes values of %s in steps of %s', (key, step) => expect(metricStepFor(key)).toBe(step));

it('converts health values for an imperial viewer', () => {
  expect(formatHealthMetricValue('body_weight', 100, 'kg', 'imperial')).toBe('220,5 lb');
  expect(formatHealthMetricValue('waist_circumference', 74, 'cm', 'imperial')).toBe('29,13 in');
});

it.each(['metric', 'imperial'] as const)(
  "rounds no company's own metres as a way: %s",
  (system) => {
    // The catalogue has no unit for this key, so the "m" passed in is only a label and the value
    // skips the rounding and conversion of distances.
    expect(formatHealthMetricValue('metric_long_jump', 2.4, 'm', system)).toBe('2,4 m');
  },
);
