// @vitest-environment jsdom
import { captureLog } from '@main/testing/captured-log';
import { eachDay } from '@shared/days/civil-day';
import type { TableName } from '@shared/sdk/schema/tables';
import { afterAll, expect, test } from 'vitest';
import { ClientLife } from './client-life';
import { PHONE_PAGES, type PhonePage } from './client-phone';
import { look, rewrittenDays } from './life-rules';
import { phoneFaults } from './phone-agrees';
import { type ActionName, act, beginLife, SWITCHED_ON } from './trainer-actions';

const log = captureLog();
afterAll(() => log.release());

/** What is switched off here, and what another application then writes. */
const SWITCHES: readonly (readonly [PhonePage, ActionName, TableName, object])[] = [
  [
    'to train',
    'hide a workout plan or publish it',
    'workout_plans',
    { published_at: '2026-03-09' },
  ],
  ['to eat', 'switch a nutrition plan off or on', 'nutrition_plans', SWITCHED_ON.nutrition_plans],
  [
    'to take',
    'close or reopen a supplement plan',
    'supplement_plans',
    SWITCHED_ON.supplement_plans,
  ],
  ['to tick', 'switch a habit off or on', 'habits', SWITCHED_ON.habits],
  ['to answer', 'switch a questionnaire off or on', 'surveys', SWITCHED_ON.surveys],
  [
    ...(['to answer', 'take a questionnaire off its schedule', 'surveys'] as const),
    { rrule_string: 'FREQ=WEEKLY;BYDAY=MO,WE' },
  ],
];

test.each(SWITCHES)(
  'the phone stops showing what is %s, until another application switches it on, and none of these days is missed: %s',
  async (page, off, table, on) => {
    const life = await ClientLife.begin();
    // These days are fixed before any time passes. The test lets 3 and then 4 days go by, so the
    // first of them is still one day ahead at the end.
    const coming = eachDay(life.day(8), life.day(21));
    const shown = () => coming.map((day) => PHONE_PAGES[page]((name) => life.rows(name), day));
    try {
      await beginLife(life);
      await life.letDaysPass(3);
      const before = shown();
      // A page that was empty from the start would make the comparisons below meaningless.
      expect(before.flat()).not.toEqual([]);
      // With a pick of 0 the action takes the first row it finds.
      await act(life, off, { pick: 0, days: 0 });
      await life.letDaysPass(4);
      expect(shown().flat()).toEqual([]);
      // This look is taken while the thing is still off, so it holds what the screens say of the
      // days spent that way.
      const last = await look(life);
      for (const { id } of life.rows(table)) await life.changeElsewhere(table, id, on);
      expect(shown()).toEqual(before);
      // Days before today must read as they did while it was off: switching on counts from now and
      // must not turn them into missed ones. Today itself may change.
      const rewritten = rewrittenDays(last, await look(life), life.today);
      expect(rewritten.flatMap(([, lines]) => lines)).toEqual([]);
    } finally {
      life.end();
    }
  },
);

test('a supplement plan that is closed ahead of its end ends on the phone, too, and runs until then again once it is reopened', async () => {
  const life = await ClientLife.begin();
  // The range runs past day 30, where the plan is made to end below, so `before` holds days with
  // doses and days without.
  const coming = eachDay(life.day(4), life.day(40));
  const shown = () => coming.map((day) => PHONE_PAGES['to take']((name) => life.rows(name), day));
  try {
    await beginLife(life);
    for (const { id } of life.rows('supplement_plans'))
      life.change('supplement_plans', id, { end_date: life.day(30) });
    await life.letDaysPass(2);
    const before = shown();
    // The first round reopens the plan on the day it was closed, the second a day later. With the
    // 2 days before, 3 have passed by then, and the range begins on day 4.
    for (const days of [0, 1]) {
      await act(life, 'close or reopen a supplement plan', { pick: 0, days: 0 });
      await life.letDaysPass(days);
      expect(shown().flat()).toEqual([]);
      await act(life, 'close or reopen a supplement plan', { pick: 0, days: 0 });
      // Equality over the whole range shows both that the doses are back and that they still stop
      // at the old end.
      expect(shown()).toEqual(before);
    }
    // Now the end is today, and the day that passes next puts it behind, so the plan is closed and
    // reopened after it has run out.
    for (const { id } of life.rows('supplement_plans'))
      life.change('supplement_plans', id, { end_date: life.day(0) });
    await life.letDaysPass(1);
    // The action toggles the status, so the first turn closes and the second reopens. The words in
    // the list are labels for the reader.
    for (const _ of ['closed', 'reopened'])
      await act(life, 'close or reopen a supplement plan', { pick: 0, days: 0 });
    const { screens } = await look(life);
    // Here it doesn't matter what is shown, as long as the phone and the screens show the same.
    expect(phoneFaults(life, screens).flatMap(([, faults]) => faults)).toEqual([]);
  } finally {
    life.end();
  }
});
