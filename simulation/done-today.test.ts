// @vitest-environment jsdom
import { clientFrame } from '@main/services/activity/client-frame';
import { buildActivityDetail } from '@main/services/activity/detail/activity-detail';
import { captureLog } from '@main/testing/captured-log';
import { asRecord } from '@shared/core/guards';
import { sum } from '@shared/core/numbers';
import type { EntityName } from '@shared/sdk/entity-channels';
import type { TableName } from '@shared/sdk/schema/tables';
import fc from 'fast-check';
import { afterAll, expect, test } from 'vitest';
import type { CalendarEventCategory } from '@/features/calendar/lib/calendar-event';
import { loadTexts } from '@/i18n';
import { ipc, unwrap } from '@/lib/ipc';
import { CLIENT, ClientLife } from './client-life';
import { lookAtScreens, type Screens } from './client-screens';
import { DoseDay, type DoseStep, HOURS, someDoseSteps } from './dose-day';
import { beginLife } from './trainer-actions';

await loadTexts('de');
const log = captureLog();
afterAll(() => log.release());

/**
 * Takes the category first and returns the counter that KINDS stores. A day without an entry and
 * an event without outcomes both count as 0, and only 'hit' counts, so pending and missed ones
 * leave the number alone.
 */
const metInCalendar = (category: CalendarEventCategory) => (screens: Screens, day: string) =>
  (screens.calendar.get(day)?.events ?? [])
    .filter((event) => event.category === category)
    .flatMap(({ outcomes }) => outcomes ?? [])
    .filter((outcome) => outcome === 'hit').length;

/** Where it is prescribed, what the client's phone stores once it is done, and who counts that. */
const KINDS = {
  dose: {
    source: ['supplement_plan_items', 'supplementPlanItems'],
    fact: ['supplement_completions', 'plan_item_id', 'COMPLETED'],
    met: metInCalendar('supplement'),
  },
  'check-in': {
    source: ['surveys', 'surveys'],
    fact: ['survey_completions', 'survey_id', 'COMPLETED'],
    // The day is not used here: the actual counts of all rates are added up. The expected 1
    // therefore holds only as long as no other check-in of this client has been counted.
    met: ({ analytics }: Screens) =>
      sum(analytics.checkIns.completionRates.map(({ actual }) => actual)),
  },
  habit: {
    source: ['habits', 'habits'],
    fact: ['habit_completions', 'habit_id', 'completed'],
    met: metInCalendar('habit'),
  },
  workout: {
    source: ['workouts', 'workouts'],
    fact: ['workout_sessions', 'workout_id', 'completed'],
    met: metInCalendar('workout'),
  },
} as const satisfies Record<
  string,
  {
    /**
     * The same prescription under two names: the table for rows that the test reads and changes
     * directly through the life, the entity for edits that go through ipc as the trainer's.
     */
    readonly source: readonly [TableName, EntityName];
    /**
     * The link is the column that points back to the prescription. The spelling of the status
     * differs by table, upper case for doses and check-ins, lower case for habits and workouts,
     * and has to be kept.
     */
    readonly fact: readonly [table: TableName, link: string, status: string];
    readonly met: (screens: Screens, day: string) => number;
  }
>;

/** What the trainer makes of it at noon; null deletes it. */
const EDITS: Readonly<Record<string, readonly [keyof typeof KINDS, object | null]>> = {
  'a dose whose amount changes': ['dose', { amount: 3 }],
  'a dose whose time changes': ['dose', { scheduled_times: ['06:30'] }],
  'a dose that is removed': ['dose', null],
  'a check-in whose time changes': ['check-in', { scheduled_times: ['20:00'] }],
  'a check-in that moves': ['check-in', { rrule_string: 'FREQ=WEEKLY;BYDAY=FR' }],
  'a habit that moves': ['habit', { schedule_kind: 'weekdays', weekdays: '{5}' }],
  'a workout that moves': ['workout', { rrule: 'FREQ=WEEKLY;BYDAY=FR' }],
  'a workout that is deleted': ['workout', null],
};

// The key of each entry serves as the title, and the test itself ignores it.
test.each(Object.entries(EDITS))(
  'what a client has done today stays done: %s',
  async (_, [kind, columns]) => {
    const life = await ClientLife.begin();
    const {
      source: [table, entity],
      fact: [facts, link, status],
      met,
    } = KINDS[kind];
    try {
      await beginLife(life);
      await life.letDaysPass(2);
      const { today } = life;
      // If the table were empty, the id would be '' and the first count below would have no row to
      // rest on.
      const id = life.rows(table)[0]?.id ?? '';
      const isTimed = kind === 'dose' || kind === 'check-in';
      // A timed kind is moved to 07:00 first, so that the completion below names an hour that is
      // really prescribed. Habits and workouts are confirmed for the day as a whole and need no
      // hour.
      if (isTimed) life.change(table, id, { scheduled_times: ['07:00'] });
      // The computed key writes the id into the column that this kind links by. For an untimed
      // kind, spreading false adds nothing, so its row has neither an hour nor a moment of
      // completion.
      life.add(facts, {
        ...{ user_id: CLIENT, [link]: id, scheduled_date: today, status },
        ...(isTimed && { scheduled_time: '07:00', completed_at: new Date().toISOString() }),
      });
      // Reads the screens anew at each call, but always for the day fixed above. After the night
      // has passed, the same call therefore asks about yesterday.
      const count = async () => met(await lookAtScreens(life), today);
      // Without this first count, a 1 after the edit could not be told from one that the edit
      // itself brought about.
      expect(await count()).toBe(1);
      const stored = ipc.entity(entity);
      if (columns) unwrap(await stored.update(id, columns));
      else unwrap(await stored.delete(id));
      expect(await count()).toBe(1);
      // The count is repeated once the day is over, because a past day may be worked out from
      // other rows than the current one.
      await life.letDaysPass(1);
      expect(await count()).toBe(1);
    } finally {
      life.end();
    }
  },
);

// The calendar has its own word for a check-in, 'survey', so the category is given beside the
// kind.
test.each([
  ['dose', 'supplement'],
  ['check-in', 'survey'],
  ['habit', 'habit'],
] as const)(
  'once the first %s of the day is done, nobody misses a later one that was removed',
  async (kind, category) => {
    const life = await ClientLife.begin();
    const {
      source: [table, entity],
      fact: [facts, link, status],
    } = KINDS[kind];
    try {
      await beginLife(life);
      await life.letDaysPass(2);
      const { today } = life;
      const id = life.rows(table)[0]?.id ?? '';
      // Two hours are prescribed and only 07:00 gets done; the edit then takes 23:00 away before
      // it has come. With the removed hour still counted, the day would end as a hit and a miss.
      life.change(table, id, { scheduled_times: ['07:00', '23:00'] });
      life.add(facts, {
        ...{ user_id: CLIENT, [link]: id, scheduled_date: today, status },
        ...{ scheduled_time: '07:00', completed_at: new Date().toISOString() },
      });
      // This comes after the completion and before midnight, so the later hour is gone by the time
      // the day closes.
      unwrap(await ipc.entity(entity).update(id, { scheduled_times: ['07:00'] }));
      await life.letDaysPass(1);
      const { calendar } = await lookAtScreens(life);
      const events = calendar.get(today)?.events.filter((event) => event.category === category);
      // A missing day gives undefined and an event without outcomes gives a list holding
      // undefined, so neither can pass for a single hit.
      expect(events?.flatMap(({ outcomes }) => outcomes)).toEqual(['hit']);
    } finally {
      life.end();
    }
  },
);

// An hour counts only if it comes after the assignment: 08:00 had passed and is not missed, while
// 21:00 was still ahead and is missed once.
test.each([
  [['08:00'], 0],
  [['08:00', '21:00'], 1],
])('what is assigned at 20:00 for %j misses %i on that day', async (scheduled_times, count) => {
  const life = await ClientLife.begin();
  try {
    await beginLife(life);
    // The clock moves by 540 minutes before created_at is taken below; in the other order the rows
    // would look assigned earlier in the day.
    life.letMinutesPass(9 * 60);
    const { today } = life;
    const assigned = { created_at: new Date().toISOString(), scheduled_times };
    const categories = ['supplement', 'survey', 'habit'];
    // All three kinds get the same hours and the same moment of creation, so one expectation can
    // cover them.
    for (const table of ['supplement_plan_items', 'surveys', 'habits'] as const)
      for (const { id } of life.rows(table)) life.change(table, id, assigned);
    await life.letDaysPass(1);
    const { calendar } = await lookAtScreens(life);
    const events = calendar.get(today)?.events ?? [];
    const outcomesOf = (kind: string) =>
      events.flatMap(({ category, outcomes = [] }) => (category === kind ? outcomes : []));
    // Gives one list for each category: three empty lists for a count of 0, three lists with a
    // single 'miss' for 1. An outcome too many in one category cannot make up for one lacking in
    // another.
    expect(categories.map(outcomesOf)).toEqual(categories.map(() => Array(count).fill('miss')));
  } finally {
    life.end();
  }
});

// In both cases 07:00 is taken and only the second hour moves: from 20:00 back to 09:00, or from
// 10:00 on to 18:00.
test.each([
  ['to an hour that had passed', ['07:00', '20:00'], ['07:00', '09:00']],
  ['after its hour had passed', ['07:00', '10:00'], ['07:00', '18:00']],
])('the second dose of the day stays one when it moves %s', async (_, before, after) => {
  const life = await ClientLife.begin();
  try {
    await beginLife(life);
    await life.letDaysPass(2);
    const { today } = life;
    const id = life.rows('supplement_plan_items')[0]?.id ?? '';
    // The hours before the move are set directly in the row, the hours after it through ipc, so
    // that the move is the trainer's edit.
    life.change('supplement_plan_items', id, { scheduled_times: before });
    life.add('supplement_completions', {
      ...{ user_id: CLIENT, plan_item_id: id, status: 'COMPLETED' },
      ...{ scheduled_date: today, scheduled_time: '07:00' },
    });
    unwrap(await ipc.entity('supplementPlanItems').update(id, { scheduled_times: after }));
    // No day passes before this look, so the second dose is still open. Were the old and the new
    // hour both kept, there would be three outcomes instead of two.
    const { calendar } = await lookAtScreens(life);
    const doses = calendar.get(today)?.events.find(({ id }) => id.includes('supplement'));
    expect(doses?.outcomes).toEqual(['hit', 'pending']);
  } finally {
    life.end();
  }
});

test('every dose that was taken stays so, however often its time changes', async () => {
  const life = await ClientLife.begin();
  try {
    await beginLife(life);
    const [item] = life.rows('supplement_plan_items');
    // Both days are named before the clock moves. The loop then lets one day pass before it writes
    // to each, so every completion is dated on the day it happens.
    const [days, times] = [
      [life.day(1), life.day(2)],
      ['07:00', '12:00', '20:00'],
    ];
    for (const scheduled_date of days) {
      await life.letDaysPass(1);
      for (const scheduled_time of times) {
        // The new hour replaces the only one there is. After the last round the row knows just
        // 20:00, and the doses taken at 07:00 and 12:00 can no longer be found in its current
        // hours.
        const columns = { scheduled_times: [scheduled_time] };
        unwrap(await ipc.entity('supplementPlanItems').update(item?.id ?? '', columns));
        life.add('supplement_completions', {
          ...{ user_id: CLIENT, plan_item_id: item?.id, status: 'COMPLETED' },
          ...{ scheduled_date, scheduled_time },
        });
        // Time has to pass between a completion and the next edit, so that the dose was taken
        // before its hour changed.
        life.letMinutesPass();
      }
    }
    const { calendar } = await lookAtScreens(life);
    const doses = days.map((day) =>
      calendar.get(day)?.events.find(({ id }) => id.includes('supplement')),
    );
    // Two days with three hits each. A dose that was lost, doubled or turned into a miss would
    // change the length or content of its list.
    expect(doses.map((event) => event?.outcomes)).toEqual(days.map(() => times.map(() => 'hit')));
  } finally {
    life.end();
  }
});

test('a dose keeps the name under which it was taken, also after its plan is deleted', async () => {
  const life = await ClientLife.begin();
  try {
    await beginLife(life);
    await life.letDaysPass(2);
    const [{ today }, [item]] = [life, life.rows('supplement_plan_items')];
    // Within its plan, the server's item may name no client.
    life.change('supplement_plan_items', item?.id ?? '', { user_id: null });
    // This completion names its plan as well as its item, and no hour, so the name has to be found
    // without one.
    life.add('supplement_completions', {
      ...{ user_id: CLIENT, plan_id: item?.plan_id, plan_item_id: item?.id, status: 'COMPLETED' },
      ...{ scheduled_date: today, completed_at: new Date().toISOString() },
    });
    await life.letDaysPass(1);
    unwrap(await ipc.entity('supplementPlanItems').update(item?.id ?? '', { name: 'Zinc' }));
    // Collects the name from two places, the items of the calendar event and the detail of the
    // day. The detail is returned whole, so the last comparison covers all of its fields and not
    // just the name.
    const named = async () => {
      const { calendar } = await lookAtScreens(life);
      const event = calendar.get(today)?.events.find(({ id }) => id.includes('supplement'));
      const detail = buildActivityDetail(clientFrame(life.reader, CLIENT), {
        ...{ type: 'supplement_day', key: today },
      });
      return [event?.items?.().map(({ title }) => title), detail];
    };
    const before = await named();
    // The item is already called Zinc by now, yet the day before must still show the old name.
    // This also keeps the final comparison from passing on two equally empty results.
    expect(before).toMatchObject([[item?.name], { doses: [{ name: item?.name }] }]);
    await life.letDaysPass(1);
    unwrap(await ipc.entity('supplementPlans').delete(item?.plan_id ?? ''));
    expect(await named()).toEqual(before);
  } finally {
    life.end();
  }
});

test('a day that was eaten as planned stays so, whatever the plan asks for from that evening on', async () => {
  const life = await ClientLife.begin();
  try {
    await beginLife(life);
    await life.letDaysPass(2);
    const { today } = life;
    const [plan] = life.rows('nutrition_plans');
    // The amount eaten equals the amount expected as the target, so the slash in the text below
    // matters: it ties the match to the number after it.
    life.add('nutrition_entries', { user_id: CLIENT, entry_date: today, calories: 1800 });
    const stored = ipc.entity('nutritionPlans');
    // As somebody types it.
    for (const calories of [160, 1600]) {
      // Both rounds start from the plan as it was read before the loop and change only the
      // calories. The first stores 160, a number on the way to 1600, and neither may reach the day
      // already eaten.
      const data = { ...asRecord(plan?.data), calories };
      unwrap(await stored.update(plan?.id ?? '', { data }));
    }
    await life.letDaysPass(1);
    const { calendar } = await lookAtScreens(life);
    const eaten = calendar.get(today)?.events.find(({ category }) => category === 'nutrition');
    expect(eaten?.title).toContain('/ 1,800 kcal');
  } finally {
    life.end();
  }
});

test('phone and trainer read the same doses of a day, whatever is changed on it and when', async () => {
  // With neither variable set, 40 lives run from seed 1, so each run is the same. With only the
  // number of lives set, the seed is left out and fast-check picks one. A given seed is used in
  // either case.
  const { QUORVANDEL_LIVES: lives, QUORVANDEL_SEED: seed } = process.env;
  const liveThrough = async (hours: string[], steps: readonly DoseStep[]) => {
    const life = await ClientLife.begin();
    try {
      await beginLife(life);
      const [item] = life.rows('supplement_plan_items');
      // The hours have two digits throughout, so sorting them as text sorts them by time. The
      // array passed in is sorted in place.
      const columns = { scheduled_times: hours.sort(), amount: 1, unit: 'mg' };
      unwrap(await ipc.entity('supplementPlanItems').update(item?.id ?? '', columns));
      await life.letDaysPass(2);
      // Until the next morning.
      life.letMinutesPass(18 * 60);
      // The day is fixed when this is built, so the clock must already have reached the morning
      // that is to be lived through.
      const day = new DoseDay(life);
      for (const step of steps) {
        await day.live(step);
        // While the phone holds something back, the trainer cannot know of it, so the two are
        // compared only once all has been delivered.
        if (day.isHeard) expect(day.forTrainer()).toEqual(day.onPhone());
      }
      // The last step may have been a dose taken offline. It has to arrive before the final state
      // is noted, or the trainer's view would lack it.
      day.hear();
      const last = day.onPhone();
      await life.letDaysPass(1);
      expect(day.forTrainer()).toEqual(last);
      // An edit made the day after: it may move a dose from then on, but the day that is over must
      // read as before.
      await day.live(['move', 1, 5]);
      expect(day.forTrainer()).toEqual(last);
    } finally {
      life.end();
    }
  };
  /** One dose takes the hour that another has had before. */
  const found: readonly [string[], DoseStep[]][] = [
    [
      ['08:00', '10:00', '17:00'],
      [
        ['take', 0, 1],
        ['drop an hour', 0, 1],
      ],
    ],
    [
      ['08:00', '10:00'],
      [
        ['move', 0, 1],
        ['add an hour', 7, 1],
        ['take', 10, 1],
      ],
    ],
  ];
  // Hours are unique because a dose is recognised by its item and hour; the same hour twice could
  // not be told apart.
  const someHours = fc.uniqueArray(fc.constantFrom(...HOURS), { minLength: 2, maxLength: 3 });
  // The examples run along with the random lives. In the second, 08:00 moves to 06:00, then pick 7
  // adds HOURS[7 % 6], which is 08:00 again, so an hour returns that had been moved away.
  await fc.assert(fc.asyncProperty(someHours, someDoseSteps, liveThrough), {
    numRuns: Number(lives ?? 40),
    examples: [...found],
    ...((seed || !lives) && { seed: Number(seed ?? 1) }),
  });
}, 3_600_000);
