/*
 * Checks the rules of cycle tracking without rendering: which phase a day falls in, which period
 * counts, how stored symptoms are read and when the cycle is shown at all. Most cases build
 * periods through `toPeriodItem`, so the conversion of rows is tested along with the phases.
 */
import { parseSymptoms } from '@shared/cycle/tokens';
import { addDays } from '@shared/days/civil-day';
import { expect, it } from 'vitest';
import { readCycleTrackingState, shouldShowCycleSurfaces } from '@/lib/cycle-tracking-state';
import { getPhaseForDate } from './cycle-phase';
import { toPeriodItem } from './cycle-records';

const START = '2026-03-01';
/**
 * The cycle length is a string on purpose, as stored numbers may arrive as text.
 */
const USUAL = { cycle_length: '28', period_length: 4 };

// With 28 days, ovulation is centred on 28 − 14 = 14 and takes in a day on either side, so 13 to
// 15. Day 29 has passed the length and has no phase. Without settings, menstruation is taken to
// last 5 days, and nothing places day 6.
it.each([
  [4, USUAL, 'menstrual'],
  [5, USUAL, 'follicular'],
  [12, USUAL, 'follicular'],
  [13, USUAL, 'ovulation'],
  [15, USUAL, 'ovulation'],
  [16, USUAL, 'luteal'],
  [28, USUAL, 'luteal'],
  [29, USUAL, null],
  [5, undefined, 'menstrual'],
  [6, undefined, null],
])('places day %i with the settings %o', (day, settings, phase) => {
  // The latest day tested is 29 March, so the start in April always lies ahead and is skipped, and
  // the one in February loses to the later `START`.
  const periods = ['2026-04-20', START, '2026-02-01'].map((start_date) =>
    toPeriodItem({ id: start_date, start_date }),
  );
  expect(getPhaseForDate(addDays(START, day - 1), periods, settings)).toMatchObject({ day, phase });
});

// Both ends count, so 1 to 3 March is 3 days. An entered end beats the 4 days of the settings,
// whether it is earlier or later.
it.each([
  ['2026-03-03', 3, 'menstrual'],
  ['2026-03-03', 4, 'follicular'],
  ['2026-03-07', 7, 'menstrual'],
])('ends the menstruation on the entered %s: day %i', (end_date, day, phase) => {
  const period = toPeriodItem({ id: 'a', start_date: START, end_date });
  expect(getPhaseForDate(addDays(START, day - 1), [period], USUAL)).toMatchObject({ phase });
});

it('counts the days of an overdue cycle, but not against a length that it has passed', () => {
  const period = toPeriodItem({ id: 'a', start_date: START });
  const lengthOn = (day: number) =>
    getPhaseForDate(addDays(START, day - 1), [period], USUAL)?.cycleLength;
  // Day 28 still fits the expected 28; on day 29 the length becomes null.
  expect([28, 29].map(lengthOn)).toEqual([28, null]);
});

// A predicted start is ranked 14 days earlier than its date. So `c`, on 3 March, ranks as 17
// February and loses to the recorded `b` of 1 March, while `d`, on 31 March, ranks as 17 March and
// wins.
it("prefers a recorded period to a predicted one, and its length to the settings'", () => {
  const periods = [
    toPeriodItem({ id: 'a', start_date: START, is_predicted: true }),
    toPeriodItem({ id: 'b', start_date: START, cycle_length: '32' }),
    toPeriodItem({ id: 'c', start_date: addDays(START, 2), is_predicted: true }),
    toPeriodItem({ id: 'd', start_date: addDays(START, 30), is_predicted: true }),
  ];
  // Here `day` is an offset from `START`, so `on(0)` is day 1 and `on(4)` day 5.
  const on = (day: number) => getPhaseForDate(addDays(START, day), periods, USUAL);
  expect([on(0), on(4)]).toMatchObject([{ day: 1, cycleLength: 32 }, { day: 5 }]);
  expect(on(30)).toMatchObject({ day: 1, isPredicted: true });
});

// A JSON string stays one symptom despite its comma, while plain text is split at commas. JSON
// that is neither a list nor a string gives none.
it.each([
  ['["cramps","fatigue"]', ['cramps', 'fatigue']],
  ['"sore, stiff"', ['sore, stiff']],
  ['cramps, fatigue', ['cramps', 'fatigue']],
  ['{"a":1}', []],
  [null, []],
])('reads the symptoms %s', (stored, symptoms) => expect(parseSymptoms(stored)).toEqual(symptoms));

// Missing settings show the cycle. A client's own `true` overrides a default of `false`, but the
// text `'true'` does not count.
it.each([
  [undefined, true],
  [[], true],
  [{ cycle_tracking_effective: false }, false],
  [{ cycle_tracking_default: false }, false],
  [{ cycle_tracking_default: false, cycle_tracking_enabled: true }, true],
  [{ cycle_tracking_default: false, cycle_tracking_enabled: 'true' }, false],
])('with the settings %o shows the cycle: %s', (settings, shows) => {
  expect(shouldShowCycleSurfaces(readCycleTrackingState(settings))).toBe(shows);
});
