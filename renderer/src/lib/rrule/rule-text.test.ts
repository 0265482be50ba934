/*
 * Pins how recurrence rule texts are read into a state, written back in one canonical form,
 * matched to presets and put into words. Texts go through parseRRuleString before the writer or a
 * describer is checked, so a change in the reader can break several groups at once. Two property
 * tests add generated input to the tables: canonical texts must survive the round trip unchanged,
 * and arbitrary ones must still give a rule and a sentence. Summaries are compared word for word
 * in English and German, so a changed translation fails here too.
 */
import fc from 'fast-check';
import { describe, expect, it } from 'vitest';
import { i18n } from '@/i18n';
import {
  buildRRuleString,
  defaultRRuleState,
  describeFixedDates,
  describeRRuleState,
  describeRRuleStateI18n,
  describeRule,
  isReadableRule,
  matchPreset,
  PRESETS,
  parseRRuleString,
  type RRuleState,
} from './rrule-utils';

/**
 * Reading and then writing yields the canonical form, so the cases compare strings and need not
 * spell out the state in between.
 */
const rewrite = (text: string) => buildRRuleString(parseRRuleString(text));

describe('reading and writing', () => {
  // Keys are matched in either case but day codes are not, so `tu` is dropped, as is ` WE` for its
  // space. Of a repeated key the last value counts. BYDAY keeps the order it was given, whereas
  // BYMONTH and BYMONTHDAY come out ascending. Whatever equals the default is left out, such as
  // WKST=MO, and so is an interval or a count of 0. UNTIL beats COUNT and keeps just its day:
  // 20261231T080000Z is written as 20261231T235959Z.
  it.each([
    ['RRULE:FREQ=DAILY', 'FREQ=DAILY'],
    ['RRULE;TZID=Europe/Berlin:FREQ=WEEKLY;BYDAY=MO', 'FREQ=WEEKLY;BYDAY=MO'],
    ['DTSTART:20260101T080000Z\r\nRRULE:FREQ=MONTHLY\r\n', 'FREQ=MONTHLY'],
    ['freq=weekly;byday=MO,tu, WE', 'FREQ=WEEKLY;BYDAY=MO'],
    ['FREQ=DAILY; INTERVAL=3', 'FREQ=DAILY'],
    ['FREQ=DAILY;INTERVAL=0', 'FREQ=DAILY'],
    ['FREQ=DAILY;INTERVAL=x', 'FREQ=DAILY'],
    ['FREQ=DAILY;INTERVAL=2;INTERVAL=3', 'FREQ=DAILY;INTERVAL=3'],
    ['FREQ=WEEKLY;BYDAY=FR,WE,MO', 'FREQ=WEEKLY;BYDAY=FR,WE,MO'],
    ['FREQ=MONTHLY;BYDAY=+1MO,0TU,-1FR', 'FREQ=MONTHLY;BYDAY=1MO,TU,-1FR'],
    ['FREQ=YEARLY;BYMONTHDAY=15,-1;BYMONTH=6,3', 'FREQ=YEARLY;BYMONTH=3,6;BYMONTHDAY=-1,15'],
    ['FREQ=WEEKLY;WKST=MO', 'FREQ=WEEKLY'],
    ['FREQ=WEEKLY;WKST=SU', 'FREQ=WEEKLY;WKST=SU'],
    ['FREQ=DAILY;UNTIL=20261231', 'FREQ=DAILY;UNTIL=20261231T235959Z'],
    ['FREQ=DAILY;COUNT=5;UNTIL=20261231T080000Z', 'FREQ=DAILY;UNTIL=20261231T235959Z'],
    ['FREQ=DAILY;COUNT=0', 'FREQ=DAILY'],
  ])('%s becomes %s', (text, canonical) => expect(rewrite(text)).toBe(canonical));

  it('leaves texts in the canonical form as they are', () => {
    const days = fc.constantFrom('MO', 'TU', 'WE', 'TH', 'FR', 'SA', 'SU');
    const dayEntries = fc
      .tuple(fc.constantFrom('', '1', '2', '-1'), days)
      .map((pair) => pair.join(''));
    // A list without values adds no part. Duplicates are ruled out, and `sorted` is for the keys
    // that the writer puts in ascending order; the comparison is numeric because the default sort
    // would put 10 before 9.
    const listOf = (key: string, values: fc.Arbitrary<string | number>, sorted = false) =>
      fc
        .uniqueArray(values, { maxLength: 4 })
        .map((list) => (sorted ? list.sort((a, b) => Number(a) - Number(b)) : list))
        .map((list) => (list.length ? `${key}=${list.join(',')}` : ''));
    // The parts stand in the order in which buildRRuleString writes them, from FREQ to the end of
    // the rule. In another order a text would come back rearranged and fail, so a new part belongs
    // at the writer's place for it. An interval of 1 is left out here because the canonical form
    // omits it.
    const rule = fc
      .tuple(
        fc.constantFrom('DAILY', 'WEEKLY', 'MONTHLY', 'YEARLY').map((freq) => `FREQ=${freq}`),
        fc.integer({ min: 1, max: 999 }).map((n) => (n > 1 ? `INTERVAL=${n}` : '')),
        listOf('BYDAY', dayEntries),
        listOf('BYMONTH', fc.integer({ min: 1, max: 12 }), true),
        listOf('BYMONTHDAY', fc.integer({ min: -31, max: 31 }), true),
        listOf('BYSETPOS', fc.integer({ min: -5, max: 5 })),
        listOf('BYHOUR', fc.integer({ min: 0, max: 23 })),
        listOf('BYMINUTE', fc.integer({ min: 0, max: 59 })),
        fc.constantFrom('', 'WKST=SU', 'WKST=TU'),
        fc.constantFrom('', 'UNTIL=20270228T235959Z', 'COUNT=12'),
      )
      .map((parts) => parts.filter(Boolean).join(';'));
    fc.assert(
      fc.property(rule, (text) => {
        expect(rewrite(text)).toBe(text);
      }),
    );
  });

  it('never fails, whatever it is given', () => {
    // Mixes plain noise with key=value parts, since noise alone would seldom hold a key that the
    // reader acts on. The fixed values add a negative number, one beyond the safe integer range
    // and a day list with empty entries.
    const hostile = fc.oneof(
      fc.string(),
      fc
        .array(
          fc.tuple(
            fc.constantFrom('FREQ', 'INTERVAL', 'BYDAY', 'BYMONTH', 'UNTIL', 'COUNT', 'WKST', ''),
            fc.oneof(fc.string(), fc.constantFrom('WEEKLY', '-1', '99999999999999999999', '1MO,,')),
          ),
        )
        .map((parts) => parts.map((pair) => pair.join('=')).join(';')),
    );
    fc.assert(
      fc.property(hostile, (text) => {
        // A text without a usable frequency is read as daily, so even noise is written back as a
        // rule.
        expect(rewrite(text)).toMatch(/^FREQ=/);
        expect(describeRRuleStateI18n(parseRRuleString(text), i18n.t)).not.toBe('');
      }),
    );
  });

  it.each([
    ['FREQ=WEEKLY', true],
    ['RRULE:freq=daily', true],
    ['FREQ=HOURLY', false],
    ['BYDAY=MO', false],
    ['every Monday', false],
    [' ', false],
    [null, false],
  ])('%j is readable: %s', (text, readable) => {
    expect(isReadableRule(text)).toBe(readable);
    // An unreadable text still parses, as a daily rule. The state alone therefore can't tell
    // `every Monday` from FREQ=DAILY; whoever must not show a false schedule has to ask
    // isReadableRule about the text.
    if (!readable) expect(parseRRuleString(text).freq).toBe('daily');
  });
});

describe('presets', () => {
  it('match their own texts', () => {
    // Each preset passes through the reader and the writer first, so it must still be recognised
    // in its canonical form. Two presets with the same rule would fail as well, because one id
    // would then stand in both places.
    expect(PRESETS.map(({ rrule }) => matchPreset(rewrite(rrule)))).toEqual(
      PRESETS.map(({ id }) => id),
    );
  });

  // The order of the weekdays and the start of the week make no difference to a match. An end such
  // as COUNT=3 does, and so do all seven weekdays spelled out, which do not count as `daily`. A
  // text that holds no rule reads as daily and matches that preset.
  it.each([
    ['FREQ=WEEKLY;BYDAY=FR,MO,WE;WKST=SU', 'mwf'],
    ['FREQ=MONTHLY;BYDAY=1MO', 'monthly'],
    ['no rule at all', 'daily'],
    ['FREQ=WEEKLY;BYDAY=MO,TU,WE,TH,FR,SA,SU', null],
    ['FREQ=DAILY;COUNT=3', null],
    ['FREQ=MONTHLY;BYMONTHDAY=15', null],
    ['', null],
  ])('%s matches %s', (text, id) => expect(matchPreset(text)).toBe(id));
});

describe('the one-line summary', () => {
  // Lets a case set fields directly on top of the defaults, such as a weekday number that has no
  // name.
  const state = (own: Partial<RRuleState>): RRuleState => ({ ...defaultRRuleState(), ...own });

  // Plain weekdays are named in the order of the week, so TH,TU becomes "Tu, Th", and Monday to
  // Friday shrinks to a range. Weekdays with a position keep the order of the text. What has no
  // word of its own is shown by number: 5MO as "the 5. Monday", month 13 as M13.
  it.each([
    ['FREQ=DAILY', 'Every day · no end', 'Jeden Tag · ohne Ende'],
    ['FREQ=DAILY;INTERVAL=3;COUNT=1', 'Every 3 days · once', 'Alle 3 Tage · einmal'],
    [
      'FREQ=WEEKLY;BYDAY=TH,TU;UNTIL=20261231T235959Z',
      'Every week Tu, Th · until 31.12.2026',
      'Jede Woche Di, Do · bis 31.12.2026',
    ],
    [
      'FREQ=WEEKLY;BYDAY=MO,TU,WE,TH,FR',
      'Every week Mo–Fr · no end',
      'Jede Woche Mo–Fr · ohne Ende',
    ],
    [
      'FREQ=MONTHLY;BYDAY=1TU,-1FR,5MO;COUNT=12',
      'Every month on the 1st Tuesday, on the last Friday, on the 5. Monday · 12 times',
      'Jeden Monat am 1. Dienstag, am letzten Freitag, am 5. Montag · 12-mal',
    ],
    [
      'FREQ=MONTHLY;BYMONTHDAY=15,1',
      'Every month on days 1, 15 · no end',
      'Jeden Monat an den Tagen 1, 15 · ohne Ende',
    ],
    [
      'FREQ=YEARLY;BYMONTH=3,13;BYMONTHDAY=15',
      'Every year Mar, M13 on day 15 · no end',
      'Jedes Jahr Mär, M13 am 15. · ohne Ende',
    ],
  ])('of %s', (text, english, german) => {
    // Fixed translators name the language, so the result does not depend on the one that i18n is
    // set to.
    const read = parseRRuleString(text);
    expect(describeRRuleStateI18n(read, i18n.getFixedT('en'))).toBe(english);
    expect(describeRRuleStateI18n(read, i18n.getFixedT('de'))).toBe(german);
  });

  // The first day fills in what a rule leaves open: 2026-12-06 is a Sunday, so FREQ=WEEKLY reads
  // "Su", while a rule with its own BYDAY ignores it. Daily on certain weekdays is worded as
  // weekly, but not with INTERVAL=2: every second day that is also a Monday comes round every 14
  // days. An unreadable rule is called unknown, although it would parse as daily.
  it.each([
    ['FREQ=WEEKLY', '2026-12-06', 'Every week Su · no end'],
    ['FREQ=WEEKLY;INTERVAL=2;BYDAY=TU', '2026-12-06', 'Every 2 weeks Tu · no end'],
    ['FREQ=MONTHLY', '2026-12-05', 'Every month on day 5 · no end'],
    [
      'FREQ=MONTHLY',
      '2026-12-31',
      'Every month on day 31 (left out in months without that day) · no end',
    ],
    ['FREQ=MONTHLY;BYDAY=1MO', '2026-12-31', 'Every month on the 1st Monday · no end'],
    // "Every day" or "every month" would be another schedule than that of these.
    ['FREQ=DAILY;BYDAY=MO,WE,FR', '2026-12-31', 'Every week Mo, We, Fr · no end'],
    ['FREQ=MONTHLY;BYDAY=MO', '2026-12-31', 'Every week Mo · no end'],
    ['FREQ=DAILY;INTERVAL=2;BYDAY=MO', '2026-12-31', 'Every 2 days Mo · no end'],
    [
      'FREQ=MONTHLY;BYMONTHDAY=-1,1',
      '2026-12-31',
      'Every month on day 1, on the last day · no end',
    ],
    ['FREQ=MONTHLY;BYDAY=FR;BYMONTHDAY=13', '2026-12-31', 'Every month Fr on day 13 · no end'],
    ['FREQ=YEARLY;BYMONTH=1;BYDAY=MO', '2026-12-31', 'Every year Jan Mo · no end'],
    ['FREQ=HOURLY', '2026-12-31', 'Unknown schedule'],
  ])('of %s from %s', (text, firstDay, expected) => {
    const t = i18n.getFixedT('en');
    expect(describeRule(text, t, firstDay)).toBe(expected);
  });

  // Without bounds all dates are named. The first bound is inclusive: from 05-19 to 05-24 the 19th
  // stays, while the 12th lies before and the 26th after.
  it.each([
    [[undefined, undefined], '12.05.2026, 19.05.2026, 26.05.2026'],
    [['2026-05-19', '2026-05-24'], '19.05.2026'],
  ])('of fixed dates names those in the time of the plan, %j', ([first, last], expected) => {
    const dates = ['2026-05-12', '2026-05-19', '2026-05-26'];
    expect(describeFixedDates(dates, first, last)).toBe(expected);
  });

  it('shows what it cannot name', () => {
    // This end has a year and a month but no day; the summary shows the fragment instead of
    // failing or making up a date.
    const cut = parseRRuleString('FREQ=DAILY;UNTIL=202610');
    expect(describeRRuleStateI18n(cut, i18n.getFixedT('en'))).toBe('Every day · until 2026-10-');
    const odd = state({ freq: 'weekly', byWeekday: [9], endType: 'until', until: 'soon' });
    expect(describeRRuleStateI18n(odd, i18n.getFixedT('en'))).toBe('Every week ? · until soon');
  });

  // describeRRuleState takes no translator, answers in English and does not mention a missing end.
  // Its clock has 12 hours: with minute 5, the hours 0, 12 and 13 become 12:05 AM, 12:05 PM and
  // 1:05 PM.
  it.each([
    ['FREQ=MONTHLY;BYDAY=-1FR', 'Every month on last Friday'],
    ['FREQ=DAILY;BYHOUR=0,12,13;BYMINUTE=5', 'Every day at 12:05 AM, 12:05 PM, 1:05 PM'],
  ])('in the words of the companion apps: %s', (text, english) => {
    expect(describeRRuleState(parseRRuleString(text))).toBe(english);
  });
});
