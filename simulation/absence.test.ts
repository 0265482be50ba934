// @vitest-environment jsdom
import { captureLog } from '@main/testing/captured-log';
import type { TableName } from '@shared/sdk/schema/tables';
import fc from 'fast-check';
import { afterAll, expect, it } from 'vitest';
import { CLIENT, ClientLife } from './client-life';
import type { Question } from './client-screens';
import { type Look, look } from './life-rules';
import { beginLife } from './trainer-actions';

const log = captureLog();
afterAll(() => log.release());

/**
 * These days are fetched in both lives, so the screens have a known past to keep to once the
 * machine is away.
 */
const DAYS_BEFORE = 8;

/** What the client did on each day on which the machine was away from the server. */
const absence = fc.array(fc.record({ ate: fc.boolean(), trained: fc.boolean() }), {
  maxLength: 24,
});

/**
 * Inferred from the arbitrary, so a new property of a day reaches liveThroughAbsence without a
 * second declaration.
 */
type Absence = typeof absence extends fc.Arbitrary<infer Days> ? Days : never;

/** Where an answer other than 0 or false asks the client for something that isn't recorded. */
const DEMANDS: Partial<Record<Question, readonly string[]>> = {
  'trainings missed': ['calendar', 'rail', 'analytics'],
  // The feed ends on the day of the fetch, of which it says what was due as it did then.
  'doses due': ['analytics'],
  'habits due': ['card'],
  'check-ins due': ['card'],
  'meals to be logged': ['rail'],
};

/**
 * Gives one line for each claim, so an empty list means that no screen claimed anything of those
 * days. Two scheduled doses in the analytics of 10 March become "2026-03-10: doses due, says the
 * analytics"; an answer of 0, false, null or undefined gives no line.
 */
function claimsOf({ answers, screens }: Look, days: readonly string[]): string[] {
  const demands = Object.entries(DEMANDS) as [Question, readonly string[]][];
  return days.flatMap((day) => [
    ...(screens.calendar.get(day)?.events ?? [])
      .filter(({ outcomes }) => outcomes?.includes('miss'))
      .map(({ id }) => `${day}: ${id} is missed in the calendar`),
    ...demands.flatMap(([question, screensAsked]) =>
      screensAsked
        .filter((who) => answers.get(question)?.get(day)?.[who])
        .map((who) => `${day}: ${question}, says the ${who}`),
    ),
  ]);
}

/**
 * Keeps just plain values, since the two lives that are compared here have separate stores and
 * services.
 */
const figuresOf = ({ screens: { analytics, status, comparison } }: Look) => ({
  risks: analytics.figures.risks.map(({ type, value }) => [type, value]),
  streaks: analytics.figures.streaks.map(({ type, current, isActive }) => [
    type,
    current,
    isActive,
  ]),
  engagement: analytics.figures.engagement,
  checkIns: analytics.checkIns.completionRates.map(({ expected, rate }) => [expected, rate]),
  week: status.weekAdherence,
  openSurveys: status.openItems.unansweredSurveys.length,
  adherence: comparison.adherence,
});

/** What keeps to the moment at which the records were fetched. Only the contract runs on. */
const asOfFetch = ({ screens: { analytics, status } }: Look) => {
  // The contract and its risk count down with the calendar, even when nothing is fetched, so
  // comparing them would fail after the first day away. Of the other risks the type is compared
  // and not the value.
  const { contract: _, risks, ...figures } = analytics.figures;
  return {
    figures,
    risks: risks.filter(({ type }) => type !== 'contract_days_left').map(({ type }) => type),
    week: status.weekAdherence,
  };
};

/** Looks at a client before, at the end of, and after such days. */
async function liveThroughAbsence(days: Absence, isAway: boolean) {
  const life = await ClientLife.begin();
  try {
    await beginLife(life);
    await life.letDaysPass(DAYS_BEFORE);
    life.markRecordsFetched();
    const before = await look(life);
    // While the machine is away, writes wait here as functions and reach its store together at the
    // end.
    const onServer: (() => void)[] = [];
    for (const { ate, trained } of days) {
      // Both are taken before the day ends. A row that arrives days later thus carries the stamps
      // of the day it was written, because add lets the columns of a row replace its own stamps.
      const [day, now] = [life.today, new Date().toISOString()];
      const record = (table: TableName, row: object) => {
        const stamps = { user_id: CLIENT, created_at: now, updated_at: now };
        onServer.push(() => life.add(table, { ...stamps, ...row }));
      };
      if (ate) record('nutrition_entries', { entry_date: day, calories: 2000 });
      if (trained)
        record('workout_sessions', { status: 'completed', scheduled_date: day, started_at: now });
      // Emptying the queue matters: the loop after the look would otherwise add the same rows a
      // second time.
      if (!isAway) for (const arrive of onServer.splice(0)) arrive();
      life.endDay();
      // The mark follows the end of the day. Set before it, it would lag a day behind today.
      if (!isAway) life.markRecordsFetched();
    }
    // Read before the mark moves below, since the getter computes the days anew at each call.
    const { unknownDays } = life;
    const during = await look(life);
    for (const arrive of onServer) arrive();
    life.markRecordsFetched();
    return { before, during, unknownDays, after: await look(life) };
  } finally {
    life.end();
  }
}

it('claims nothing of the days that it could not fetch, and afterwards shows them as ever', async () => {
  await fc.assert(
    fc.asyncProperty(absence, async (days) => {
      // The lives run one after the other because each replaces the global Date and the bridge of
      // the page.
      const away = await liveThroughAbsence(days, true);
      const present = await liveThroughAbsence(days, false);
      expect(present.unknownDays).toEqual([]);
      // Guards the next check, which an empty list of days would pass without looking at anything.
      // Three days away must give three unknown days.
      expect(away.unknownDays).toHaveLength(days.length);
      expect(claimsOf(away.during, away.unknownDays)).toEqual([]);
      expect(away.after.answers).toEqual(present.after.answers);
      expect(figuresOf(away.after)).toEqual(figuresOf(present.after));

      expect(asOfFetch(away.during)).toEqual(asOfFetch(away.before));
    }),
    { numRuns: 12, seed: 1 },
  );
}, 120_000);
