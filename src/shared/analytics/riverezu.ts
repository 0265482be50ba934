/** Riverezu, the consistency score: one number for a client on every screen. */

import { groupBy } from '../core/group-by';
import { clamp, mean, roundTo, sum } from '../core/numbers';
import { addDays, DAY_MS, eachDay, isoMonday } from '../days/civil-day';
import { localDay } from '../days/client-day';
import {
  KENNZAHLEN,
  PILLAR_REASON_NEEDS_DAYS,
  PILLAR_REASON_NO_DATA,
  PILLAR_REASON_OK,
} from './kennzahlen';

export const RIVEREZU_WINDOW_DAYS = 30;
/**
 * Twelve whole weeks, counted in days and including today.
 */
export const RIVEREZU_TREND_DAYS = 12 * 7;
/** Far enough back that the oldest day of the trend is graded against a full window. */
export const RIVEREZU_LOAD_DAYS = RIVEREZU_TREND_DAYS + RIVEREZU_WINDOW_DAYS + 6;
export const RIVEREZU_MIN_WINDOW_DAYS = KENNZAHLEN.riverezu.minData.count;
/**
 * An account of exactly 14 days is no longer new.
 */
export const RIVEREZU_GRACE_DAYS = 14;

/**
 * These keys look up the weights and also name the rows in the payload, so a renamed key must
 * change in both places.
 */
export const RIVEREZU_AXIS_TRAINING = 'training';
export const RIVEREZU_AXIS_ERFASSUNG = 'erfassung';
export const RIVEREZU_AXIS_ZIELE = 'ziele';
export const RIVEREZU_AXIS_SUPPLEMENTE = 'supplemente';

/**
 * Only their proportions matter to the score, as the mean divides by the weights in use.
 */
const WEIGHTS = KENNZAHLEN.riverezu.constants;

/** Each 0 to 1; null for an axis without a basis, which then doesn't count against the client. */
export interface RiverezuRatios {
  readonly workoutCompletion: number | null;
  /**
   * Never null, so at least this axis has a basis and the mean has a weight to divide by.
   */
  readonly progressTracking: number;
  readonly goalAchievement: number | null;
  readonly planAdherence: number | null;
}

export interface RiverezuScoreInput extends RiverezuRatios {
  readonly windowDays: number;
  /**
   * An unknown tenure counts as an old account.
   */
  readonly tenureDays?: number | null;
  /**
   * Above 0, it makes even a score of 0 count as data.
   */
  readonly sessionCount?: number | null;
}

/** The four axes at one instant, each with the pair that it was counted from. */
export interface RiverezuAxisSample extends RiverezuScoreInput {
  /**
   * The pairs are for display only; the score is taken from the ratios.
   */
  readonly workoutDone: number | null;
  readonly workoutTotal: number | null;
  readonly loggedDays: number;
  readonly gradedDays: number;
  readonly goalsDone: number | null;
  readonly goalsTotal: number | null;
  readonly dosesTaken: number | null;
  readonly dosesScheduled: number | null;
}

/**
 * The order here is the order of the rows in the payload. `as const` keeps the field names
 * literal, so that a sample can be indexed by them with type checks.
 */
const AXES = [
  {
    key: RIVEREZU_AXIS_TRAINING,
    ratio: 'workoutCompletion',
    done: 'workoutDone',
    total: 'workoutTotal',
  },
  {
    key: RIVEREZU_AXIS_ERFASSUNG,
    ratio: 'progressTracking',
    done: 'loggedDays',
    total: 'gradedDays',
  },
  { key: RIVEREZU_AXIS_ZIELE, ratio: 'goalAchievement', done: 'goalsDone', total: 'goalsTotal' },
  {
    key: RIVEREZU_AXIS_SUPPLEMENTE,
    ratio: 'planAdherence',
    done: 'dosesTaken',
    total: 'dosesScheduled',
  },
] as const;

export interface RiverezuScore {
  readonly overall: number;
  readonly hasData: boolean;
  /** For a note on the screens; it doesn't change the score. */
  readonly isNewAccount: boolean;
  /**
   * The sum of the weights of the axes with a basis; 0 when the window is too short.
   */
  readonly weightUsed: number;
}

export interface RiverezuAxisRow {
  readonly key: keyof typeof WEIGHTS;
  readonly done: number | null;
  readonly total: number | null;
  readonly ratio: number | null;
  readonly weight: number;
  readonly previousRatio: number | null;
}

export interface InsightsRiverezuPayload extends Omit<RiverezuScore, 'overall'> {
  /**
   * Null whenever `hasData` is false, so a screen can't show an empty state as 0.
   */
  readonly score: number | null;
  readonly previousScore: number | null;
  readonly windowDays: number;
  readonly minWindowDays: number;
  readonly graceDays: number;
  readonly reason:
    | typeof PILLAR_REASON_OK
    | typeof PILLAR_REASON_NO_DATA
    | typeof PILLAR_REASON_NEEDS_DAYS;
  readonly axes: readonly RiverezuAxisRow[];
  readonly series: readonly { readonly day: string; readonly score: number | null }[];
  readonly weeks: readonly {
    readonly weekStart: string;
    readonly score: number | null;
    /** The days that have a score. */
    readonly dayCount: number;
  }[];
}

/**
 * Drops null but keeps 0: an axis without a basis takes its weight along, while a failed one pulls
 * the score down.
 */
const axesWithBasis = (ratios: RiverezuRatios) =>
  AXES.flatMap((axis) => {
    const ratio = ratios[axis.ratio];
    return ratio === null ? [] : [{ ratio, weight: WEIGHTS[axis.key] }];
  });

const weightUsedBy = (axes: ReturnType<typeof axesWithBasis>): number =>
  sum(axes.map(({ weight }) => weight));

/**
 * Ratios of 0.9 at weight 20 and 0 at weight 25 give 18 / 45, so 40. The result isn't rounded yet.
 */
function weightedMean(axes: ReturnType<typeof axesWithBasis>): number {
  const weighted = sum(axes.map(({ ratio, weight }) => ratio * weight));
  return clamp((weighted / weightUsedBy(axes)) * 100, 0, 100);
}

/**
 * Skips the checks for a short window and for missing data, which `riverezuScore` makes.
 */
export const riverezuWeightedMean = (ratios: RiverezuRatios): number =>
  weightedMean(axesWithBasis(ratios));

export const riverezuDisplayPct = (overall: number): number => roundTo(overall);

export function riverezuScore(input: RiverezuScoreInput): RiverezuScore {
  // Worked out before the early return, so that a short window still carries the flag.
  const isNewAccount = (input.tenureDays ?? Infinity) < RIVEREZU_GRACE_DAYS;
  if (input.windowDays < RIVEREZU_MIN_WINDOW_DAYS) {
    return { overall: 0, hasData: false, isNewAccount, weightUsed: 0 };
  }
  const axes = axesWithBasis(input);
  return {
    overall: weightedMean(axes),
    // Nothing done at all is an empty state, not a score of zero.
    hasData: Boolean(input.sessionCount) || axes.some(({ ratio }) => ratio > 0),
    isNewAccount,
    weightUsed: weightUsedBy(axes),
  };
}

/**
 * The headline, the trend and the portfolio all go through here, which keeps their rounding and
 * their null rule the same.
 */
function displayScore(sample: RiverezuScoreInput): number | null {
  const { overall, hasData } = riverezuScore(sample);
  return hasData ? riverezuDisplayPct(overall) : null;
}

/**
 * Caps the count at its total, 31 of 30 becoming 30, and shows no count if either half is unknown.
 * The ratio is passed on as sampled.
 */
const axisRows = (head: RiverezuAxisSample, previous: RiverezuAxisSample): RiverezuAxisRow[] =>
  AXES.map((axis) => {
    const [done, total] = [head[axis.done], head[axis.total]];
    return {
      key: axis.key,
      done: done === null || total === null ? null : Math.min(done, total),
      total,
      ratio: head[axis.ratio],
      weight: WEIGHTS[axis.key],
      previousRatio: previous[axis.ratio],
    };
  });

/**
 * Called for `now`, for one window earlier and for each day of the trend, so it must be able to
 * answer for past instants.
 */
type Sampler = (at: number) => RiverezuAxisSample;

/**
 * With 4 days, 7 October starts the list at the 4th. `end` is the next midnight in local time, as
 * the string names no zone.
 */
const trendCalendarOf = (today: string, trendDays: number) => ({
  today,
  trendDays,
  days: eachDay(addDays(today, 1 - trendDays), today).map((day) => ({
    day,
    end: new Date(`${addDays(day, 1)}T00:00:00`).getTime(),
    weekStart: isoMonday(day),
  })),
});

/** The last one: thousands of clients ask for the same days in a row. */
let trendCalendar = trendCalendarOf('', 0);

/** The trend runs on this machine's calendar; the axes inside each sample use the client's. */
function trendOf(sample: Sampler, trendDays: number, now: number) {
  const today = localDay(now) ?? '';
  // Both the day and the length must match, or a caller would get the days of another trend.
  if (trendCalendar.today !== today || trendCalendar.trendDays !== trendDays)
    trendCalendar = trendCalendarOf(today, trendDays);
  // Today hasn't ended, so it is sampled at `now`; its point then agrees with the headline score.
  const scored = trendCalendar.days.map(({ day, end, weekStart }) => ({
    weekStart,
    point: { day, score: displayScore(sample(day === today ? now : end)) },
  }));
  const series = scored.map(({ point }) => point);
  const weeks = [...groupBy(scored, (day) => day.weekStart)].map(([weekStart, ofWeek]) => {
    const days = ofWeek.map(({ point }) => point);
    // Removes the days without a score but keeps a 0. A week with none left gets null and a
    // `dayCount` of 0.
    const scores = days.flatMap(({ score }) => score ?? []);
    const score = mean(scores);
    return { weekStart, score: score === null ? null : roundTo(score), dayCount: scores.length };
  });
  return { series, weeks };
}

export function buildRiverezu({
  sample,
  trendDays = RIVEREZU_TREND_DAYS,
  now = Date.now(),
}: {
  readonly sample: Sampler;
  readonly trendDays?: number;
  readonly now?: number;
}): InsightsRiverezuPayload {
  const head = sample(now);
  // Steps back by the window that the sample reports, so the two periods compared lie next to each
  // other.
  const previous = sample(now - head.windowDays * DAY_MS);
  const { hasData, isNewAccount, weightUsed } = riverezuScore(head);
  // Used only without data; a short window is named first, since it rules out a score whatever was
  // logged.
  const withoutData =
    head.windowDays < RIVEREZU_MIN_WINDOW_DAYS ? PILLAR_REASON_NEEDS_DAYS : PILLAR_REASON_NO_DATA;
  return {
    score: displayScore(head),
    previousScore: displayScore(previous),
    hasData,
    isNewAccount,
    weightUsed,
    windowDays: head.windowDays,
    minWindowDays: RIVEREZU_MIN_WINDOW_DAYS,
    graceDays: RIVEREZU_GRACE_DAYS,
    reason: hasData ? PILLAR_REASON_OK : withoutData,
    axes: axisRows(head, previous),
    ...trendOf(sample, trendDays, now),
  };
}

/** One client's score from plain counts. It never depends on how other clients do. */
export function portfolioRiverezu(counts: {
  readonly scheduled: number;
  readonly kept: number;
  readonly loggedDays: number;
  readonly goalsTotal: number;
  readonly goalsDone: number;
  readonly windowDays: number;
}): { readonly score: number; readonly hasData: boolean } {
  // A total of 0 gives null, so the axis drops out, and 12 kept of 10 scheduled counts as 1.
  const share = (done: number, total: number) => (total > 0 ? Math.min(done / total, 1) : null);
  const score = displayScore({
    workoutCompletion: share(counts.kept, counts.scheduled),
    progressTracking: share(counts.loggedDays, counts.windowDays) ?? 0,
    goalAchievement: share(counts.goalsDone, counts.goalsTotal),
    planAdherence: null,
    sessionCount: counts.kept,
    windowDays: counts.windowDays,
  });
  // The 0 stands for no score too, so read `hasData` first. Three kept sessions with none
  // scheduled and nothing logged give 0 with `hasData` true.
  return { score: score ?? 0, hasData: score !== null };
}
