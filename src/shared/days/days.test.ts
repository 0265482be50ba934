/*
 * Checks day arithmetic, the client's calendar, past forms of rows, timeframes and gaps in fetched
 * records, mostly through tables of inputs and expected results. Zones and moments are passed in
 * where a function takes them. Where it reads the machine's clock or zone instead, some tests
 * replace these, and a shared cleanup restores them after each test.
 */
import { afterEach, describe, expect, it, vi } from 'vitest';
import { addDays, dateOnly, daysBetween, eachDay, isoWeekNumber, toDayKey } from './civil-day';
import {
  dayInZonePlus,
  dayKeyInZone,
  localDay,
  resolveClientZone,
  workoutDayKey,
} from './client-day';
import { formOnDay, formsOf, pastRowId } from './past-rows';
import { subPeriodsOf } from './sub-periods';
import { normalizeTimeframeSelection, periodForSelection, summaryWindowDays } from './timeframe';
import { unknownDays } from './unknown-days';

afterEach(() => {
  vi.useRealTimers();
  // A leftover Tokyo zone would put both moments of the first `unknownDays` case on 10 March, and
  // its expected gap would vanish.
  vi.unstubAllEnvs();
});

describe('day keys', () => {
  // The offset is ignored, since only the written day counts. 29 February 2026 has a valid shape
  // and fails only against the length of its month.
  it.each([
    ['2026-03-01T23:30:00-08:00', '2026-03-01'],
    ['2028-02-29', '2028-02-29'],
    ['2026-02-29', null],
    ['2026-13-01', null],
    [20260301, null],
  ])('reads %s as %s', (value, day) => expect(dateOnly(value)).toBe(day));

  it.each(['America/Los_Angeles', 'Europe/Berlin', 'Pacific/Auckland'])(
    'count whole days across a clock change on a machine in %s',
    (zone) => {
      vi.stubEnv('TZ', zone);
      // 31 days of March and 30 of April. The span holds the spring or autumn clock change of each
      // of the three zones, so counting from local midnights would be an hour off.
      expect(daysBetween('2026-03-01', '2026-05-01')).toBe(61);
      expect(addDays('2026-11-02', -60)).toBe('2026-09-03');
      expect(eachDay('2026-03-28', '2026-03-30')).toEqual([
        '2026-03-28',
        '2026-03-29',
        '2026-03-30',
      ]);
    },
  );

  it('give neutral results for unreadable input', () => {
    expect([addDays('soon', 1), eachDay('soon', '2026-01-01')]).toEqual(['', []]);
    expect([daysBetween('', '2026-01-01'), toDayKey(new Date(Number.NaN))]).toEqual([0, null]);
  });

  // The week's Thursday decides: for 3 January 2027 it is 31 December 2026, 364 days after 1
  // January, so 364 / 7 + 1 = 53.
  it.each([
    ['2025-12-29', 1],
    ['2027-01-03', 53],
    ['2027-01-04', 1],
  ])('%s is in week %i', (day, week) => expect(isoWeekNumber(day)).toBe(week));
});

describe("the client's day", () => {
  // In Tokyo 15:20 UTC is already 00:20 the next day. A bare day is returned before its zone
  // matters, and an unknown zone counts as UTC.
  it.each([
    ['2026-09-03T15:20:00Z', 'Asia/Tokyo', '2026-09-04'],
    ['2026-09-03T15:20:00Z', ' Europe/Berlin ', '2026-09-03'],
    ['2026-01-01T11:00:00Z', 'Pacific/Auckland', '2026-01-02'],
    ['2026-09-04T03:00:00Z', 'America/Los_Angeles', '2026-09-03'],
    ['2026-09-04', 'America/Los_Angeles', '2026-09-04'],
    ['2026-09-03T23:59:00Z', 'Mars/Olympus', '2026-09-03'],
    ['', 'UTC', null],
    ['whenever', 'UTC', null],
  ])('%s in %s is %s', (instant, zone, day) => expect(dayKeyInZone(instant, zone)).toBe(day));

  it('falls back to UTC or to the machine, depending on the function', () => {
    vi.stubEnv('TZ', 'Asia/Tokyo');
    const instant = '2026-09-03T15:20:00Z';
    expect([dayKeyInZone(instant, null), localDay(instant)]).toEqual(['2026-09-03', '2026-09-04']);
  });

  it.each([
    [' Asia/Tokyo ', 'Europe/Berlin', { timezone: 'Asia/Tokyo', source: 'profile' }],
    ['Mars/Olympus', 'Europe/Berlin', { timezone: 'Europe/Berlin', source: 'entity' }],
    [null, ' ', { timezone: 'UTC', source: 'default' }],
  ])('resolves %s and %s', (profile, entity, zone) =>
    expect(resolveClientZone(profile, entity)).toEqual(zone),
  );

  it('adds calendar days, not 24 hours, across a clock change', () => {
    // This is 23:30 in Berlin, the night the clocks go forward. Adding 24 hours would land at
    // 00:30 on 30 March and skip a day.
    vi.setSystemTime('2026-03-28T22:30:00Z');
    expect(dayInZonePlus('Europe/Berlin', 1)).toBe('2026-03-29');
  });

  it('keeps a session on the day it was scheduled for', () => {
    const started = '2026-09-04T03:00:00Z';
    // Read as an instant, this UTC midnight would be 31 August in Denver.
    expect(workoutDayKey('2026-09-01T00:00:00Z', started, 'America/Denver')).toBe('2026-09-01');
    expect(workoutDayKey(null, started, 'America/Denver')).toBe('2026-09-03');
  });
});

it('tells in which form a row held on a day, after two changes', () => {
  const id = '41fda160-0ad9-43fe-aae1-7e5179dd20c4';
  const ids = [id, pastRowId(id, '2026-11-30'), pastRowId(id, '2026-08-31')];
  const rows = ids.map((id) => ({ id }));
  const days = ['2026-12-01', '2026-11-30', '2026-08-31 20:00'];
  // A bare day sorts before every moment of that day, so 30 November still finds the copy kept
  // until its end. Where several forms qualify, the one that ended first wins.
  expect(days.map((day) => formOnDay(rows, id, day)?.id)).toEqual(ids);
});

it.each([
  ['2026-10-02T10:00:00+02:00', 'before'],
  ['2026-10-02T05:00:00-04:00', 'after'],
])('knows that %s was %s a change at 08:30 UTC', (doneAt, expected) => {
  const id = '41fda160-0ad9-43fe-aae1-7e5179dd20c4';
  const past = { id: pastRowId(id, '2026-10-02 10:30'), deleted_at: '2026-10-02T08:30:00.000Z' };
  // By the moment alone, 24:00 is past the change at 10:30 and selects the current row. Only
  // `doneAt` can bring the earlier form back, compared as an instant: 10:00+02:00 is 08:00 UTC,
  // but 05:00-04:00 is 09:00 UTC.
  const form = formOnDay([{ id }, past], id, '2026-10-02 24:00', doneAt);
  expect(form === past ? 'before' : 'after').toBe(expected);
});

it('finds the forms of a row without comparing every row with every other', () => {
  let reads = 0;
  const rows = Array.from({ length: 200 }, (_, week) => ({
    get id() {
      reads += 1;
      const id = `5f0a1b2c-3d4e-4f50-8162-${String(week % 20).padStart(12, '0')}`;
      return week < 20 ? id : pastRowId(id, addDays('2026-01-01', week));
    },
  }));
  // 20 current rows share 180 past ones, so each has nine past forms and its own.
  expect(formsOf(rows).filter(({ current }) => current === rows[0])).toHaveLength(10);
  // The limit is 10,000 reads; comparing all pairs would take at least 40,000.
  expect(reads).toBeLessThan(50 * rows.length);
});

describe('timeframes', () => {
  const today = '2026-08-07';

  // A phase without an id and a custom range without a start fall back to seven days. The last
  // range counts both ends, so it has 366 days, one over the limit.
  it.each([
    [{ preset: '3m' }, { type: 'rolling', days: 90 }, 90],
    [{ preset: 'phase' }, { type: 'rolling', days: 7 }, 7],
    [{ preset: 'phase', phaseId: 'p' }, { type: 'phase', phaseId: 'p' }, null],
    [{ preset: 'custom', to: today }, { type: 'rolling', days: 7 }, 7],
    [{ preset: 'custom', from: today }, { type: 'custom', from: today, to: today }, 1],
    [
      { preset: 'custom', from: '2025-08-07' },
      { type: 'custom', from: '2025-08-07', to: today },
      null,
    ],
  ] as const)('%j', (selection, period, days) => {
    expect(periodForSelection(selection, today)).toEqual(period);
    expect(summaryWindowDays(selection, today)).toBe(days);
  });

  // Null phases mean the list is still loading, so the stored phase survives; a loaded list
  // without it resets the selection. An end before the start is dropped, leaving the range open.
  it.each([
    [['4w'], null, { preset: '7d' }],
    [{ preset: '4w', phaseId: 'stale' }, null, { preset: '4w' }],
    [{ preset: 'phase', phaseId: 'p' }, null, { preset: 'phase', phaseId: 'p' }],
    [{ preset: 'phase', phaseId: 'p' }, [{ id: 'other' }], { preset: '7d' }],
    [{ preset: 'custom', from: 'May' }, null, { preset: '7d' }],
    [{ preset: 'custom', from: today, to: '2020-01-01' }, null, { preset: 'custom', from: today }],
  ])('reads the stored %j with the phases %j', (stored, phases, selection) =>
    expect(normalizeTimeframeSelection(stored, phases)).toEqual(selection),
  );

  it('splits a range into weeks, newest first, with partial weeks at the ends', () => {
    // 5 August is a Wednesday: the oldest week keeps its Monday in the key, but starts on the 5th
    // and has five days.
    expect(subPeriodsOf('2026-08-05', '2026-08-18', 'week')).toMatchObject([
      { key: 'w:2026-08-17', end: '2026-08-18', length: 2, isoWeek: 34, completeWeek: false },
      { key: 'w:2026-08-10', length: 7, completeWeek: true },
      { key: 'w:2026-08-03', start: '2026-08-05', length: 5, completeWeek: false },
    ]);
    expect(subPeriodsOf('2026-08-05', '2026-08-04', 'week')).toEqual([]);
  });
});

// A gap counts only if it exceeds an hour and crosses midnight. Seven minutes across midnight is
// none, while a fetch at 23:55 followed by seven hours of silence leaves the whole day unknown.
it.each([
  ['the evening before', '2026-03-09T18:00:00Z', '2026-03-10T07:00:00Z', ['2026-03-09']],
  ['minutes before midnight', '2026-03-09T23:55:00Z', '2026-03-10T07:00:00Z', ['2026-03-09']],
  ['minutes ago, as ever while online', '2026-03-09T23:55:00Z', '2026-03-10T00:02:00Z', []],
  ['today', '2026-03-10T06:00:00Z', '2026-03-10T18:00:00Z', []],
])('knows all of yesterday if records were last fetched %s: %s', (_, fetchedAt, now, unknown) =>
  expect(unknownDays(fetchedAt, '2026-03-10', 'UTC', Date.parse(now))).toEqual(unknown),
);
