/*
 * Pins down which doses supplement schedules ask for, from the text of a rule up to the counts of
 * a day. The first group parses rules and lists the days they fire on; the second checks items,
 * plan spans and supplements that two plans ask for at once. The last one resolves a day into
 * slots and then matches confirmations against those same slots. Where an item changes midway, its
 * earlier version from pastCopyOf goes in beside the changed one. Today is passed in as a fixed
 * day wherever it matters, so the results do not hang on the clock.
 */
import { describe, expect, it } from 'vitest';
import { eachDay } from '../days/civil-day';
import { pastCopyOf } from '../sdk/past-copies';
import {
  confirmationsOf,
  supplementDayCounter,
  supplementDaySlotCounts,
  supplementDaySlotResolver,
} from './dose-slots';
import { doubledSupplements } from './doubled-doses';
import { parseSupplementRule } from './rule';
import { rruleFiresOn } from './rule-days';
import { doseTimes, supplementItemFiresOn, supplementPlanSpan } from './schedule';
import { SUPPLEMENT_SEARCH_ALIASES } from './supplement-catalogue';

describe('rules', () => {
  // The last text ends in a valid frequency and is refused all the same, because one unknown FREQ
  // spoils the rule. The line break is refused before the parts are split; otherwise the text
  // would have a usable start.
  it.each([null, ' ', 'FREQ=HOURLY', 'COUNT=2', 'FREQ=DAILY\nCOUNT=2', 'FREQ=X;FREQ=DAILY'])(
    'refuses %j',
    (text) => expect(parseSupplementRule(text)).toBeNull(),
  );

  it('reads past what it does not understand', () => {
    // Upper case comes first, then the prefix up to the colon is cut, parameter included.
    // INTERVAL=NO is no number and falls back to 1, while COUNT=2ABC still reads as 2. In BYDAY,
    // the ordinal 0 becomes null and XX is dropped; of the month days, 0 and 32 are out of range.
    const text =
      'rrule;X=1:freq=monthly; INTERVAL=no;COUNT=2abc;BYDAY=-1fr,0MO,XX;BYMONTHDAY=0,32,-3';
    // Fields left out here, such as `until`, are not compared, but the lists have to match in
    // length, so a stray XX or 32 would fail.
    expect(parseSupplementRule(text)).toMatchObject({
      freq: 'MONTHLY',
      interval: 1,
      count: 2,
      byDay: [
        { ordinal: -1, weekday: 5 },
        { ordinal: null, weekday: 1 },
      ],
      byMonthDay: [-3],
    });
  });

  // Month and day of each occurrence from the anchor through the last day.
  it.each([
    ['FREQ=DAILY;INTERVAL=2', '2026-10-01', '2026-10-06', '10-01 10-03 10-05'],
    ['FREQ=DAILY;COUNT=2;BYDAY=SU', '2026-10-01', '2026-10-06', '10-01 10-02'],
    ['FREQ=DAILY; UNTIL=20261002T235959Z', '2026-10-01', '2026-10-06', '10-01 10-02'],
    ['FREQ=WEEKLY;BYDAY=MO,WE,FR;COUNT=4', '2026-10-07', '2026-11-30', '10-07 10-09 10-12 10-14'],
    ['FREQ=WEEKLY;INTERVAL=2;BYDAY=MO,FR;COUNT=3', '2026-10-07', '2026-11-30', '10-09 10-19 10-23'],
    ['FREQ=MONTHLY', '2026-01-31', '2026-04-30', '01-31 03-31'],
    ['FREQ=MONTHLY;BYMONTHDAY=-1', '2026-01-01', '2026-02-28', '01-31 02-28'],
    ['FREQ=MONTHLY;BYDAY=-1FR,5MO', '2026-02-01', '2026-03-31', '02-27 03-27 03-30'],
    ['FREQ=MONTHLY;BYMONTHDAY=1;BYDAY=MO', '2026-01-01', '2026-02-28', '01-01 02-01'],
    ['FREQ=MONTHLY;INTERVAL=2;BYMONTHDAY=1,20;COUNT=2', '2026-11-10', '2027-06-01', '11-20 01-01'],
    ['FREQ=YEARLY;BYDAY=MO', '2026-03-20', '2026-12-31', '03-23 03-30'],
    ['FREQ=YEARLY;BYMONTH=9,2;COUNT=2', '2026-03-05', '2028-12-31', '09-05 02-05'],
  ])('%s from %s', (rule, anchor, last, days) => {
    // The days begin before the earliest anchor, so a rule that fired ahead of its anchor would
    // show up. With INTERVAL=2, BYDAY=MO,FR and COUNT=3 from Wednesday 7 October, the Monday of
    // that week is past and uses up no count: Friday the 9th is first, the next week is left out,
    // and the 19th and 23rd complete the three.
    const fired = eachDay('2025-12-01', last).filter((day) => rruleFiresOn(rule, anchor, day));
    // Dropping the year keeps the table short, though some rows cross into the next one: '11-20
    // 01-01' runs from November 2026 to January 2027.
    expect(fired.map((day) => day.slice(5)).join(' ')).toBe(days);
  });
});

describe('items and plans', () => {
  it.each([
    [{ end_date: '2031-01-31' }, { start_date: '2031-02-01' }, []],
    [{ end_date: '2031-01-31' }, { start_date: '2031-01-15' }, ['Zinc']],
    [{}, { start_date: '2031-02-01' }, ['Zinc']],
    [{ end_date: '2030-12-01' }, { start_date: '2030-11-01', end_date: '2030-12-31' }, []],
    [{ status: 'completed', updated_at: '2030-12-01T00:00:00Z' }, {}, []],
  ] as const)('%j beside %j asks twice for %j', (first, second, doubled) => {
    // The days of a row come last and so win over the common start. A row that names no start
    // begins on 2030-01-01, well before today.
    const plans = [first, second].map((days, index) => ({
      ...{ id: `${index}`, start_date: '2030-01-01' },
      ...days,
    }));
    // Zinc appears twice within each plan, yet a plan is expected to be named once, and repeats
    // inside one plan do not count as doubled. The third item has a different name in each plan
    // and must not be reported.
    const items = plans.flatMap(({ id: plan_id }) => [
      // One in the morning, one in the evening.
      ...[1, 2].map(() => ({ plan_id, name: 'Zinc' })),
      { plan_id, name: `Only in ${plan_id}` },
    ]);
    // Today decides the fourth row: its plans overlapped in November, but the first ended on 1
    // December, so nothing is asked for twice from today on.
    const client = { today: '2030-12-31', timeZone: 'UTC' };
    // One finding per plan, in the order of the plans. The length is compared as well, so an empty
    // expectation means no finding at all.
    expect(doubledSupplements(plans, items, client)).toMatchObject(
      plans.flatMap(({ id: planId }) => doubled.map((name) => ({ planId, name }))),
    );
  });

  // Names meet through the catalogue's search terms or a looser spelling, but a shared beginning
  // is not enough: NAC is not Nachtkerzenöl, and B1 is not B12. Magnesium and its citrate are
  // separate entries and stay apart. The findings carry the names as typed, not those of the
  // catalogue.
  it.each([
    ['Kreatin', 'Creatine monohydrate', ['Kreatin', 'Creatine monohydrate']],
    ['Beta Alanin', 'Beta-alanine', ['Beta Alanin', 'Beta-alanine']],
    ['Theanin', 'L-Theanine', ['Theanin', 'L-Theanine']],
    ['Creatine', 'Kreatin', ['Creatine', 'Kreatin']],
    ['Vitamin D', 'Vitamin D3', ['Vitamin D', 'Vitamin D3']],
    ['Curcumin', 'Kurkuma', ['Curcumin', 'Kurkuma']],
    ['NAC', 'Nachtkerzenöl', []],
    ['Magnesium', 'Magnesium citrate', []],
    ['Vitamin B1', 'Vitamin B12', []],
    ['Vitamin B', 'B-Komplex', ['Vitamin B', 'B-Komplex']],
    ['Vitamin B-Complex', 'B complex', ['Vitamin B-Complex', 'B complex']],
    ['', 'Jod', []],
  ])('%s beside %s is asked for twice as %j', (first, second, doubled) => {
    // Neither item has a schedule and the plans share their start without an end, so the names
    // alone decide.
    const items = [first, second].map((name, n) => ({ plan_id: `${n}`, name }));
    const plans = items.map(({ plan_id: id }) => ({ id, start_date: '2031-01-01' }));
    const found = doubledSupplements(plans, items, { today: '2031-01-01', timeZone: 'UTC' });
    expect(found.map(({ name }) => name)).toEqual(doubled);
  });

  it('lists no search term that its name already holds', () => {
    // Case is ignored, but spaces count: 'Magnesiumglycinat' may stand beside 'Magnesium
    // glycinate', since the name does not contain it as one word.
    const held = Object.entries(SUPPLEMENT_SEARCH_ALIASES).flatMap(([name, terms]) =>
      terms.filter((term) => name.toLowerCase().includes(term.toLowerCase())),
    );
    expect(held).toEqual([]);
  });

  it('lets another plan go on with what one asks for until a day', () => {
    const plans = [{ id: 'half' }, { id: 'full', start_date: '2031-03-01' }];
    // The time after the date in UNTIL plays no part, as the parser reads the first eight digits
    // and includes that day.
    const doubledUntil = (day: string) => {
      const items = [
        { plan_id: 'half', name: 'Zinc', rrule_string: `FREQ=DAILY;UNTIL=${day}T235959Z` },
        { plan_id: 'full', name: 'Zinc' },
      ];
      // The plan's own start wins, so 'full' keeps 1 March and 'half' gets 1 January.
      const begun = plans.map((plan) => ({ start_date: '2031-01-01', ...plan }));
      return doubledSupplements(begun, items, { today: '2031-01-01', timeZone: 'UTC' }).length;
    };
    // Ending on 28 February leaves no common day with a start on 1 March. Ending on 1 March shares
    // that one day, and both plans are reported.
    expect([doubledUntil('20310228'), doubledUntil('20310301')]).toEqual([0, 2]);
  });

  // The plans start on Wednesday 1 January 2031, which is why a weekly rule without days meets
  // BYDAY=WE. Five daily doses last from the 1st to Sunday the 5th, and the first Monday is the
  // 6th, so those two never meet.
  it.each([
    ['FREQ=WEEKLY;BYDAY=MO,WE', 'FREQ=WEEKLY;BYDAY=TU,TH', 0],
    ['FREQ=WEEKLY;BYDAY=MO,WE', 'FREQ=WEEKLY;BYDAY=WE', 2],
    ['FREQ=WEEKLY;BYDAY=WE', 'FREQ=WEEKLY', 2],
    // A loading week that is over lets the usual dose follow.
    ['FREQ=DAILY;COUNT=5', 'FREQ=WEEKLY;BYDAY=MO', 0],
    // Phones ask for it every day, whatever days it names.
    ['FREQ=WEEKLY;BYDAY=MO', 'FREQ=DAILY;BYDAY=TU', 2],
  ])('%s beside %s is asked for twice in %i plans', (first, second, expected) => {
    const rules = [first, second];
    const plans = rules.map((_, n) => ({ id: `${n}`, start_date: '2031-01-01' }));
    const items = rules.map((rrule_string, n) => ({ plan_id: `${n}`, name: 'Zinc', rrule_string }));
    const client = { today: '2031-01-01', timeZone: 'UTC' };
    expect(doubledSupplements(plans, items, client)).toHaveLength(expected);
  });

  // A blank rule, or a list whose one date does not exist, counts as no schedule and is daily from
  // the anchor. A rule that is present but refused does not fall back to daily: the last item is
  // never due. One-off dates hold even before the anchor, as 30 September shows.
  it.each([
    [{ rruleString: '   ' }, '01 02 03 04'],
    [{ specificDates: '["2026-10-02"]' }, '02'],
    [{ specificDates: ['2026-02-30'] }, '01 02 03 04'],
    [{ rruleString: 'FREQ=WEEKLY', specificDates: [{ date: '2026-09-30' }] }, '30 01'],
    [{ rruleString: 'FREQ=HOURLY', specificDates: 'not json' }, ''],
  ])('%j is due on %s', (item, days) => {
    const due = eachDay('2026-09-29', '2026-10-04').filter((day) =>
      supplementItemFiresOn(item, '2026-10-01', day),
    );
    expect(due.map((day) => day.slice(8)).join(' ')).toBe(days);
  });

  // The first plan has no start and takes the day it was assigned; having no end, it runs until
  // today. A closed plan ends on the day of its update, and an end date outranks the archiving. A
  // plan that starts tomorrow without an end would end before it begins, so it has no span.
  it.each([
    [{ assignedDay: '2026-10-09' }, { from: '2026-10-09', to: '2026-10-10' }],
    [
      { startDate: '2026-10-01', status: 'completed', updatedDay: '2026-10-05' },
      { from: '2026-10-01', to: '2026-10-05' },
    ],
    [
      { startDate: '2026-10-01', archivedDay: '2026-10-10', endDate: '2026-11-30' },
      { from: '2026-10-01', to: '2026-11-30' },
    ],
    [{ startDate: '2026-10-11' }, null],
    [{ startDate: '2026-10-01', deleted: true }, null],
  ])('the plan %j', (plan, span) => expect(supplementPlanSpan(plan, '2026-10-10')).toEqual(span));

  // '8:00' and '08:00:00' become the same time and make one dose. Entries without a time are
  // dropped, and if nothing is left, one dose at the empty time remains.
  it.each([
    ['["8:00","08:00:00","14:30"]', ['08:00', '14:30']],
    [[null, ' '], ['']],
    [{}, ['']],
  ])('the dose times %j', (raw, times) => expect(doseTimes(raw)).toEqual(times));
});

describe('the doses of a day', () => {
  const day = '2026-10-02';
  // Plan 'b' was assigned at 03:00 UTC on 3 October, which is 21:00 on the 2nd in Denver, so it
  // binds on the tested day. Read in UTC, it would begin a day too late and its dose would be
  // missing. Without overrides, the day has three slots: two of 'timed' and one of 'timeless'.
  const schedules = {
    today: '2026-10-10',
    plans: [
      { id: 'a', start_date: '2026-10-01' },
      { id: 'b', assigned_at: '2026-10-03T03:00:00Z' },
    ],
    items: [
      { id: 'timed', plan_id: 'a', scheduled_times: ['08:00', '20:00'] },
      { id: 'gone', plan_id: 'a', deleted_at: '2026-10-05T00:00:00Z' },
      { id: 'timeless', plan_id: 'b' },
    ],
    timeZone: 'America/Denver',
  };
  const skip = { override_date: day, mode: 'skip', updated_at: '2026-10-01T10:00:00Z' };
  // Shares its update time with the skip, which makes the tie below; there the skip wins.
  const replace = { ...skip, mode: 'replace', payload: '{"supplement_plan_id":"b"}' };

  it.each([
    ['no override', [], 'timed timed timeless'],
    ['a skip', [skip], ''],
    ['a later replacement', [skip, { ...replace, updated_at: '2026-10-01T11:00:00Z' }], 'timeless'],
    ['a tie', [skip, replace], ''],
    ['a replacement without a plan', [{ ...replace, payload: {} }], 'timed timed timeless'],
    ['the skip of a workout', [{ ...skip, feature: 'workout' }], 'timed timed timeless'],
    ['a deleted skip', [{ ...skip, deleted_at: skip.updated_at }], 'timed timed timeless'],
  ])('with %s', (_, overrides, items) => {
    const slots = supplementDaySlotResolver({ ...schedules, overrides })(day);
    expect(slots.map((slot) => slot.itemId).join(' ')).toBe(items);
  });

  // The date carries a time and the time carries seconds, yet this has to match the 08:00 slot of
  // the day.
  const taken = {
    plan_item_id: 'timed',
    scheduled_date: `${day}T00:00:00Z`,
    scheduled_time: '08:00:00',
    status: 'taken',
    updated_at: '2026-10-02T08:00:00Z',
  };

  it.each([
    ['has another dose in the evening', { scheduled_times: ['08:00', '22:00'] }, '08:00 22:00'],
    ['loses the one in the evening', { scheduled_times: ['08:00'] }, '08:00'],
    ['moves to times that are past', { scheduled_times: ['07:00', '11:00'] }, '08:00 11:00'],
    ['is deleted', { deleted_at: '2026-10-02T18:00:00Z' }, '08:00'],
  ])(
    'are what was confirmed at 08:00, once, and what is due since: at noon the item %s',
    (_, change, times) => {
      const item = {
        ...{ id: '5f0a1b2c-3d4e-4f50-8162-738495a6b7c8', plan_id: 'a' },
        scheduled_times: ['08:00', '20:00'],
      };
      // Both values mean the same moment, since 18:00 UTC is noon in Denver. The old times hold
      // before it and the new ones after it, so the old 20:00 is no longer asked for.
      const noon = { until: `${day} 12:00`, now: '2026-10-02T18:00:00Z' };
      const past = pastCopyOf('supplement_plan_items', item, change, noon);
      // If there is no past copy to keep, the changed item stands alone.
      const items = [{ ...item, ...change }, ...(past ? [past] : [])];
      const completions = [{ ...taken, plan_item_id: item.id }];
      const slots = supplementDaySlotResolver({ ...schedules, items, completions })(day);
      expect(slots.map(({ time }) => time).sort()).toEqual(times.split(' '));
    },
  );

  // The columns are the times before and after the change, the times confirmed, and those still
  // open. In 'one of two', 21:00 stands for the old 20:00 and leaves 08:00 open. A confirmation at
  // 10:00, a time in neither version, settles nothing.
  it.each([
    ['moved', '08:00', '09:00', '09:00', ''],
    ['moved, and confirmed again', '08:00 20:00', '09:00 20:00', '08:00 09:00', '20:00'],
    ['one of two', '08:00 20:00', '08:00 21:00', '21:00', '08:00'],
    ['joined by another', '08:00', '07:00 19:00', '07:00 19:00', ''],
    ['moved to where none ever was', '08:00', '09:00', '10:00', '08:00'],
  ])('count once if they are confirmed after a change: %s', (_, before, after, said, missed) => {
    const item = {
      ...{ id: '5f0a1b2c-3d4e-4f50-8162-738495a6b7c8', plan_id: 'a' },
      scheduled_times: before.split(' '),
    };
    const change = { scheduled_times: after.split(' ') };
    // A day without an hour: the old times hold for the whole of 2 October, and the confirmations
    // follow an hour after the change.
    const evening = { until: day, now: '2026-10-03T08:00:00Z' };
    const past = pastCopyOf('supplement_plan_items', item, change, evening);
    const items = [{ ...item, ...change }, ...(past ? [past] : [])];
    const slots = supplementDaySlotResolver({ ...schedules, items })(day);
    const confirmations = said.split(' ').map((scheduled_time) => ({
      ...{ plan_item_id: item.id, scheduled_date: day, scheduled_time },
      ...{ status: 'TAKEN', updated_at: '2026-10-03T09:00:00Z' },
    }));
    // Splitting an empty text gives one empty time rather than none, so it is handled apart.
    const open = missed ? missed.split(' ') : [];
    const confirmed = confirmationsOf(slots, confirmations);
    expect(slots.flatMap((slot) => (confirmed.has(slot) ? [] : slot.time))).toEqual(open);
    // The count has to agree with the matching above, so two confirmations of one moved dose add a
    // single taken one.
    const { taken } = supplementDaySlotCounts(slots, day, confirmations);
    expect(taken).toBe(slots.length - open.length);
  });

  it('look at a confirmation for its own day only, however many days are asked about', () => {
    let reads = 0;
    const days = eachDay('2026-10-01', '2026-12-29');
    const completions = days.map((date) => ({
      ...taken,
      // Counts how often the date is read. Going through the 90 confirmations anew for each of the
      // 90 days would take 8100 reads; the limit is 900.
      get scheduled_date() {
        reads += 1;
        return date;
      },
    }));
    // The counter is made once, before the days are mapped. Today moves to the last day, because
    // plans without an end run no further than today.
    days.map(supplementDayCounter({ ...schedules, today: '2026-12-29', completions }));
    expect(reads).toBeLessThan(10 * days.length);
  });

  // Of two confirmations for one dose, the later update counts, so the correction turns taken into
  // skipped. A missing time settles no dose of an item that has times, whereas an item without
  // times accepts any.
  it.each([
    ['confirmed twice', [taken, taken], 1, 0],
    ['corrected', [taken, { ...taken, status: 'SKIPPED', updated_at: '2026-10-02T09:00Z' }], 0, 1],
    ['confirmed without a time', [{ ...taken, scheduled_time: null }], 0, 0],
    ['timeless, confirmed at any time', [{ ...taken, plan_item_id: 'timeless' }], 1, 0],
    ['pending', [{ ...taken, status: 'PENDING' }], 0, 0],
    ['of another day', [{ ...taken, scheduled_date: '2026-10-03' }], 0, 0],
  ])('counts a dose that is %s', (_, completions, takenCount, skipped) => {
    const slots = supplementDaySlotResolver(schedules)(day);
    expect(supplementDaySlotCounts(slots, day, completions)).toEqual({
      scheduled: 3,
      taken: takenCount,
      skipped,
    });
  });
});
