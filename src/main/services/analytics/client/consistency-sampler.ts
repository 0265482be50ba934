import { type TrainingAdherence, trainedDays } from '@shared/analytics/adherence';
import {
  buildRiverezu,
  type InsightsRiverezuPayload,
  RIVEREZU_LOAD_DAYS,
  RIVEREZU_WINDOW_DAYS,
  type RiverezuAxisSample,
} from '@shared/analytics/riverezu';
import { workoutExceptions } from '@shared/contracts/day-overrides';
import { clamp, percentOf } from '@shared/core/numbers';
import { addDays, daysBetween, eachDay } from '@shared/days/civil-day';
import { instantMs, todayInZone } from '@shared/days/client-day';
import { type SupplementDayCounts, supplementDayCounter } from '@shared/supplements/dose-slots';
import { expandPlannedDays } from '@shared/training/planned-days';
import { isSessionCompleted } from '@shared/training/session-status';
import type { ConsistencyRows } from './consistency-rows';
import { between, daysBefore, daysSince, type Timed } from './time-spans';

const EPOCH = '1970-01-01';

/** Sums the values from one position up to another, which is left out, in constant time. */
type RangeSum = (from: number, to: number) => number;

function rangeSums(values: readonly number[]): RangeSum {
  const totals = [0];
  for (const value of values) totals.push((totals.at(-1) ?? 0) + value);
  const before = (position: number) => totals[clamp(position, 0, values.length)] ?? 0;
  return (from, to) => before(to) - before(from);
}

/** The first and the last instant of each day that has any of the items, which are oldest first. */
function spansByDay(items: readonly Timed[], timeZone: string) {
  const spans = new Map<string, { readonly first: number; readonly last: number }>();
  for (const { at } of items) {
    const day = todayInZone(timeZone, at);
    spans.set(day, { first: spans.get(day)?.first ?? at, last: at });
  }
  return [...spans.values()];
}

const MAX_DAY_NUMBERS = 2000;
const dayNumbers = new Map<string, number>();

/** Remembers them, since the trend asks about the same midnights for every client of a zone. */
function dayNumberAt(at: number, timeZone: string): number {
  const key = `${at} ${timeZone}`;
  const known = dayNumbers.get(key);
  if (known !== undefined) return known;
  const day = daysBetween(EPOCH, todayInZone(timeZone, at));
  if (dayNumbers.size >= MAX_DAY_NUMBERS) dayNumbers.clear();
  dayNumbers.set(key, day);
  return day;
}

/** Null where there is nothing to keep to. */
const ratioOf = (done: number, total: number): number | null =>
  total > 0 ? Math.min(1, done / total) : null;

/**
 * Measures a client's consistency at any instant of the last months. The trend takes some ninety
 * samples, so plans, doses and days are worked out once. The pillar, the cards and the attention
 * rules all ask here, and so agree.
 */
export class ConsistencySampler {
  /** As a number of days since the epoch. */
  readonly #firstDay: number;
  readonly #training: Readonly<Record<'planned' | 'completed', RangeSum>>;
  readonly #doses: Readonly<Record<keyof SupplementDayCounts, RangeSum>>;
  readonly #sessions: readonly Timed[];
  readonly #loggedDays: ReturnType<typeof spansByDay>;

  constructor(private readonly rows: ConsistencyRows) {
    const { today, timeZone } = rows;
    const firstDay = addDays(today, -RIVEREZU_LOAD_DAYS);
    this.#firstDay = daysBetween(EPOCH, firstDay);
    // Today is still running, so it is never graded.
    const days = eachDay(firstDay, addDays(today, -1));
    const among = (some: ReadonlySet<string>) =>
      rangeSums(days.map((day) => Number(some.has(day))));
    const plans = {
      timeZone,
      clientId: rows.clientId,
      plans: rows.workoutPlans,
      workouts: rows.planWorkouts,
      ...workoutExceptions(rows.workoutOverrides),
    };
    this.#training = {
      planned: among(expandPlannedDays(plans, firstDay, today)),
      completed: among(trainedDays(plans, rows.workoutSessions)),
    };
    const doses = days.map(
      supplementDayCounter({
        plans: rows.supplementPlans,
        items: rows.supplementItems,
        overrides: rows.supplementOverrides,
        completions: rows.supplementCompletions,
        today,
        timeZone,
      }),
    );
    this.#doses = {
      scheduled: rangeSums(doses.map(({ scheduled }) => scheduled)),
      taken: rangeSums(doses.map(({ taken }) => taken)),
      skipped: rangeSums(doses.map(({ skipped }) => skipped)),
    };
    this.#sessions = rows.workoutSessions.filter(isSessionCompleted);
    this.#loggedDays = spansByDay(rows.ownEntries, timeZone);
  }

  /** Null when the profile doesn't tell since when the client has been here. */
  tenureDaysAt(at: number): number | null {
    const since = instantMs(this.rows.profile?.created_at);
    return since === null ? null : daysSince(since, at);
  }

  /** Only the real today goes ungraded, so a window in the past counts in full. */
  trainingAdherenceAt(at: number, windowDays: number): TrainingAdherence {
    const end = this.#positionOf(at) + 1;
    const planned = this.#training.planned(end - windowDays, end);
    const completed = this.#training.completed(end - windowDays, end);
    return { planned, completed, pct: percentOf(Math.min(completed, planned), planned) };
  }

  /** The day of `at` is always left out, as the running one. */
  supplementDoses(at: number, windowDays: number): SupplementDayCounts {
    const end = this.#positionOf(at);
    const total = (kind: keyof SupplementDayCounts) => this.#doses[kind](end + 1 - windowDays, end);
    return { scheduled: total('scheduled'), taken: total('taken'), skipped: total('skipped') };
  }

  riverezuAxesAt(at: number): RiverezuAxisSample {
    const from = daysBefore(at, RIVEREZU_WINDOW_DAYS);
    const { planned, completed } = this.trainingAdherenceAt(at, RIVEREZU_WINDOW_DAYS);
    const { scheduled, taken } = this.supplementDoses(at, RIVEREZU_WINDOW_DAYS);
    const tenureDays = this.tenureDaysAt(at);
    // A client who joined yesterday is graded on two days.
    const gradedDays = clamp((tenureDays ?? Infinity) + 1, 1, RIVEREZU_WINDOW_DAYS);
    const loggedDays = this.#loggedDays.filter(
      ({ first, last }) => last >= from && first <= at,
    ).length;
    const goals = this.rows.goals.length;
    const goalsDone = this.rows.goals.filter(({ status }) => status === 'completed').length;
    return {
      workoutCompletion: ratioOf(completed, planned),
      workoutDone: planned ? Math.min(completed, planned) : null,
      workoutTotal: planned || null,
      progressTracking: ratioOf(loggedDays, gradedDays) ?? 0,
      loggedDays,
      gradedDays,
      goalAchievement: ratioOf(goalsDone, goals),
      goalsDone: goals ? goalsDone : null,
      goalsTotal: goals || null,
      planAdherence: ratioOf(taken, scheduled),
      dosesTaken: scheduled ? taken : null,
      dosesScheduled: scheduled || null,
      windowDays: RIVEREZU_WINDOW_DAYS,
      tenureDays,
      sessionCount: between(this.#sessions, from, at + 1).length,
    };
  }

  buildRiverezuPillar(trendDays?: number): InsightsRiverezuPayload {
    return buildRiverezu({
      sample: (at) => this.riverezuAxesAt(at),
      trendDays,
      now: this.rows.now,
    });
  }

  #positionOf(at: number): number {
    return dayNumberAt(at, this.rows.timeZone) - this.#firstDay;
  }
}
