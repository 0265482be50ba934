import {
  completedSessionDays,
  gradeTrainingDays,
  type TrainingAdherence,
} from '@shared/analytics/adherence';
import { windowFromRange } from '@shared/analytics/adherence-window';
import {
  buildPlannedDayIndex,
  type PlannedDayIndex,
  type TrainingPlans,
} from '@shared/analytics/planned-days';
import {
  buildRiverezu,
  type InsightsRiverezuPayload,
  RIVEREZU_LOAD_DAYS,
  RIVEREZU_WINDOW_DAYS,
  type RiverezuAxisSample,
} from '@shared/analytics/riverezu';
import { clamp } from '@shared/core/numbers';
import { addDays, eachDay } from '@shared/days/civil-day';
import { instantMs, todayInZone } from '@shared/days/client-day';
import {
  type SupplementDayCounts,
  supplementDayCounter,
  totalDoseCounts,
} from '@shared/supplements/dose-slots';
import type { ConsistencyRows } from './consistency-rows';
import { between, daysBefore, daysSince, type Timed } from './time-spans';

/** Null where there is nothing to keep to. */
const ratioOf = (done: number, total: number): number | null =>
  total > 0 ? Math.min(1, done / total) : null;

/**
 * Measures a client's consistency at any instant of the last months. The trend takes some ninety
 * samples, so plans, doses and days are worked out once. The pillar, the cards and the attention
 * rules all ask here, and so agree.
 */
export class ConsistencySampler {
  readonly #plans: TrainingPlans;
  readonly #plannedDays: PlannedDayIndex;
  readonly #trainedDays: ReadonlySet<string>;
  readonly #sessions: readonly Timed[];
  readonly #entries: readonly (Timed & { readonly day: string })[];
  readonly #countDoses: (day: string) => SupplementDayCounts;
  readonly #doses = new Map<string, SupplementDayCounts>();

  constructor(private readonly rows: ConsistencyRows) {
    const { today, timeZone } = rows;
    this.#plans = {
      plans: rows.workoutPlans,
      workouts: rows.planWorkouts,
      skipDates: rows.workoutSkipDates,
    };
    this.#plannedDays = buildPlannedDayIndex(
      this.#plans,
      addDays(today, -RIVEREZU_LOAD_DAYS),
      today,
    );
    this.#trainedDays = completedSessionDays(rows.workoutSessions, timeZone);
    this.#sessions = rows.workoutSessions.filter(({ status }) => status === 'completed');
    this.#entries = rows.ownEntries.map(({ at }) => ({ at, day: todayInZone(timeZone, at) }));
    this.#countDoses = supplementDayCounter({
      plans: rows.supplementPlans,
      items: rows.supplementItems,
      overrides: rows.supplementOverrides,
      completions: rows.supplementCompletions,
      today,
      timeZone,
    });
  }

  /** Null when the profile doesn't tell since when the client has been here. */
  tenureDaysAt(at: number): number | null {
    const since = instantMs(this.rows.profile?.created_at);
    return since === null ? null : daysSince(since, at);
  }

  /** Only the real today goes ungraded, so a window in the past counts in full. */
  trainingAdherenceAt(at: number, windowDays: number): TrainingAdherence {
    const last = todayInZone(this.rows.timeZone, at);
    const window = windowFromRange(addDays(last, 1 - windowDays), last, this.rows.today);
    return gradeTrainingDays(this.#plans, this.#trainedDays, window, this.#plannedDays);
  }

  /** The day of `at` is always left out, as the running one. */
  supplementDoses(at: number, windowDays: number): SupplementDayCounts {
    const last = todayInZone(this.rows.timeZone, at);
    const days = eachDay(addDays(last, 1 - windowDays), addDays(last, -1));
    return totalDoseCounts(days.map((day) => this.#dosesOn(day)));
  }

  riverezuAxesAt(at: number): RiverezuAxisSample {
    const inWindow = <T extends Timed>(items: readonly T[]) =>
      between(items, daysBefore(at, RIVEREZU_WINDOW_DAYS), at + 1);
    const { planned, completed } = this.trainingAdherenceAt(at, RIVEREZU_WINDOW_DAYS);
    const { scheduled, taken } = this.supplementDoses(at, RIVEREZU_WINDOW_DAYS);
    const tenureDays = this.tenureDaysAt(at);
    // A client who joined yesterday is graded on two days.
    const gradedDays = clamp((tenureDays ?? Infinity) + 1, 1, RIVEREZU_WINDOW_DAYS);
    const loggedDays = new Set(inWindow(this.#entries).map(({ day }) => day)).size;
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
      sessionCount: inWindow(this.#sessions).length,
    };
  }

  buildRiverezuPillar(trendDays?: number): InsightsRiverezuPayload {
    return buildRiverezu({
      sample: (at) => this.riverezuAxesAt(at),
      trendDays,
      now: this.rows.now,
    });
  }

  #dosesOn(day: string): SupplementDayCounts {
    const counts = this.#doses.get(day) ?? this.#countDoses(day);
    this.#doses.set(day, counts);
    return counts;
  }
}
