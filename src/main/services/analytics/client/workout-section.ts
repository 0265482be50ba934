/*
 * Works out a client's workout analytics from rows that are already loaded.
 * computeWorkoutAnalytics sets two 30-day windows on the client's calendar and passes them, with
 * the sessions and performed exercises, to helpers for comparisons, weekly trends, muscle groups,
 * records and habits. Completed sessions have to come oldest first, because the last session and
 * the gaps between training days are found by position. The order of the performed exercises
 * decides which of two equal lifts dates a record.
 */
import type {
  PersonalRecord,
  TimeSeriesPoint,
  WorkoutAnalytics,
} from '@shared/analytics/client-analytics';
import type { AnalyticsComparison } from '@shared/analytics/comparison';
import { contractTerms } from '@shared/contracts/contract-life';
import { countEach } from '@shared/core/count-each';
import { groupBy } from '@shared/core/group-by';
import { finiteOrNull, mean, percentOf, roundTo, sum } from '@shared/core/numbers';
import { addDays, daysBetween, earlierDay } from '@shared/days/civil-day';
import { type ClientDay, instantMs } from '@shared/days/client-day';
import { epley1RM, prBaselineKey } from '@shared/training/personal-records';
import { repsOf, weightOf } from '@shared/training/session-reports';
import { isSessionCompleted, isSessionFinished } from '@shared/training/session-status';
import type { ClientData } from './client-data';
import { type Session, sessionDay, sessionsOfLastDays } from './consistency-rows';
import { isKgWorkingSet, isPrEligibleSet, type PerformedExercise } from './session-detail';
import {
  between,
  daysBefore,
  daysSince,
  isoInstant,
  startOfLastDays,
  type Timed,
} from './time-spans';
import { directionOf } from './trend-direction';

const TREND_WEEKS = 12;
const WEEKDAYS = ['Sunday', 'Monday', 'Tuesday', 'Wednesday', 'Thursday', 'Friday', 'Saturday'];

/** Each with the hour before which it ends. */
const TIMES_OF_DAY = [
  [6, 'Early Morning (12am-6am)'],
  [12, 'Morning (6am-12pm)'],
  [17, 'Afternoon (12pm-5pm)'],
  [21, 'Evening (5pm-9pm)'],
  [24, 'Night (9pm-12am)'],
] as const;

/**
 * A session without a stored total counts as 0. Called with a single session, this also tells
 * whether it has any volume.
 */
const storedVolume = (sessions: readonly Session[]): number =>
  sum(sessions.map((session) => finiteOrNull(session.total_volume_kg) ?? 0));

/**
 * Each working set weighs the same, whatever its repetitions: sets of 100 kg and 60 kg average 80.
 * No working sets give 0.
 */
const averageIntensity = (performed: readonly PerformedExercise[]): number =>
  mean(performed.flatMap(({ sets }) => sets.filter(isKgWorkingSet).map(weightOf))) ?? 0;

/** When the client's last 30 days began, and the 30 before them. */
type Months = readonly [month: number, monthBefore: number];

function monthOnMonth<T extends Timed>(
  items: readonly T[],
  [month, monthBefore]: Months,
  measure: (items: T[]) => number,
): AnalyticsComparison {
  // The current window has no end and the earlier one stops where it begins, so an item on the
  // boundary is counted once, in the current one.
  return comparisonOf(measure(between(items, month)), measure(between(items, monthBefore, month)));
}

function comparisonOf(current: number, previous: number): AnalyticsComparison {
  // The direction has a tolerance that the change lacks: 10.4 against 10 shows a change of 0.4 but
  // is stable, since 0.4 is within 5 percent of 10.
  return {
    current,
    previous,
    change: current - previous,
    changePercent: percentOf(current - previous, previous) ?? 0,
    direction: directionOf(current, previous),
  };
}

/** Rolling weeks that end now, oldest first, each dated by its start. */
const weeklyTrend = <T extends Timed>(
  items: readonly T[],
  now: number,
  measure: (items: T[]) => number,
): TimeSeriesPoint[] =>
  Array.from({ length: TREND_WEEKS }, (_, index) => {
    // Index 0 starts 84 days before now and index 11 starts 7 days before. The negative count
    // below moves forward a week, so each window ends exactly where the next begins.
    const start = daysBefore(now, 7 * (TREND_WEEKS - index));
    return {
      date: isoInstant(start),
      value: measure(between(items, start, daysBefore(start, -7))),
    };
  });

function volumeByMuscleGroup(performed: readonly PerformedExercise[]) {
  const shares = performed.flatMap(({ sets, engagements, sessionId }) => {
    // A stored volume wins, even a 0; only without one is it weight times repetitions, such as 50
    // × 10 = 500. A group with 60 percent of that gets 300.
    const volume = sum(
      sets
        .filter(isKgWorkingSet)
        .map((set) => finiteOrNull(set.volume_kg) ?? weightOf(set) * repsOf(set)),
    );
    return engagements.map(({ group, percent }) => ({
      group,
      sessionId,
      volume: (volume * percent) / 100,
    }));
  });
  // Shares of 0 go before the grouping, or a session without volume would still count for the
  // group. The set of session ids counts a session once even when several of its exercises work
  // the same group.
  return [
    ...groupBy(
      shares.filter(({ volume }) => volume > 0),
      ({ group }) => group,
    ),
  ]
    .map(([group, ofGroup]) => ({
      group,
      volume: roundTo(sum(ofGroup.map(({ volume }) => volume))),
      sessions: new Set(ofGroup.map(({ sessionId }) => sessionId)).size,
    }))
    .sort((a, b) => b.volume - a.volume);
}

/** To the gram, so that 60 × 30 and 90 × 10 are the equal estimates that they are on paper. */
const estimateOf = ({ weight, reps }: Pick<PersonalRecord, 'weight' | 'reps'>): number =>
  roundTo(epley1RM(weight, reps), 3);

/** The best set of each exercise and machine. Repeating a record doesn't make it a new one. */
function personalRecords({
  performed,
  earlierRecords,
}: Pick<ClientData, 'performed' | 'earlierRecords'>): PersonalRecord[] {
  const records = new Map<string, PersonalRecord>();
  for (const { exerciseId, equipmentVariantId, name, at, sets } of performed) {
    // An exercise without an id is known by its name. The variant is part of the key, so each
    // machine keeps its own record.
    const identity = prBaselineKey(exerciseId ?? name, equipmentVariantId);
    for (const set of sets.filter(isPrEligibleSet)) {
      const lift = { weight: weightOf(set), reps: repsOf(set) };
      const held = records.get(identity);
      // Equal estimates give 0, which falls through to the weight: 90 × 10 replaces 60 × 30 with a
      // lead of 30, but not the other way round. An identical lift leads by 0 and leaves the first
      // date standing. The first eligible set has nothing to beat.
      const lead = held ? estimateOf(lift) - estimateOf(held) || lift.weight - held.weight : 1;
      if (lead > 0)
        records.set(identity, { exercise: name, exerciseId, ...lift, date: isoInstant(at) });
    }
  }
  for (const earlier of earlierRecords) {
    const identity = prBaselineKey(earlier.exercise_id, earlier.equipment_variant_id);
    // An earlier record counts only for an exercise that also has one among the performed sets;
    // others are passed over.
    const record = records.get(identity);
    const older = record && {
      ...record,
      weight: finiteOrNull(earlier.max_weight_kg) ?? 0,
      reps: finiteOrNull(earlier.reps_at_max) ?? 0,
      date: isoInstant(instantMs(earlier.achieved_at) ?? 0),
    };
    // A tie goes to the earlier record, so merely matching it doesn't put the lift among the
    // recent records.
    if (older && estimateOf(older) >= estimateOf(record)) records.set(identity, older);
  }
  return [...records.values()].sort((a, b) => estimateOf(b) - estimateOf(a));
}

/**
 * The sort is stable, so values with equal counts stay in the order in which countEach gives them.
 */
const mostFrequent = (values: readonly string[], count: number): string[] =>
  [...countEach(values)]
    .sort(([, a], [, b]) => b - a)
    .slice(0, count)
    .map(([value]) => value);

function patternsOf(sessions: readonly Session[], client: ClientDay) {
  const days = sessions.map(({ at }) => new Date(at));
  const starts = sessions.flatMap(({ started_at }) => (started_at ? new Date(started_at) : []));
  const trained = sessions.map((session) => sessionDay(session, client));
  // After slice(1) the index points at the preceding day, so each day is measured from the one
  // before it. Two sessions on Monday and one on Thursday give 0 and 3; the 0 is dropped below and
  // the 3 becomes 2 rest days.
  const gaps = trained.slice(1).map((day, index) => daysBetween(trained[index] ?? day, day));
  // Takes the first entry whose end lies beyond the hour: 12 is not below 12, so noon falls into
  // the afternoon.
  const timeOfDay = (start: Date) =>
    TIMES_OF_DAY.find(([end]) => start.getHours() < end)?.[1] ?? [];
  // A duration of 0 is left out like a missing one, so it doesn't pull the average down.
  return {
    avgSessionDuration:
      mean(sessions.flatMap((session) => finiteOrNull(session.duration_minutes) || [])) ?? 0,
    preferredDays: mostFrequent(
      days.flatMap((day) => WEEKDAYS[day.getDay()] ?? []),
      3,
    ),
    preferredTimes: mostFrequent(starts.flatMap(timeOfDay), 2),
    restDayPattern: mean(gaps.filter((days) => days > 0).map((days) => days - 1)) ?? 0,
  };
}

/** For how many days the client has been coached, or has trained in the last 30 days, today included. */
function coachedDays(
  { contracts, today }: Pick<ClientData, 'contracts' | 'today'>,
  trainedSince: string,
): number {
  const terms = [...contractTerms(contracts, today).values()].flatMap((term) => term ?? []);
  // The earliest start comes first. A term without a start sorts ahead of the others and makes the
  // result Infinity.
  const [first] = terms.map(({ from }) => from ?? '').sort();
  // While a contract is only being prepared, there is no first day yet.
  return first && first <= today
    ? daysBetween(earlierDay(first, trainedSince), today) + 1
    : Infinity;
}

type WorkoutRows = Pick<
  ClientData,
  | 'contracts'
  | 'workoutSessions'
  | 'completedSessions'
  | 'performed'
  | 'earlierRecords'
  | 'now'
  | 'timeZone'
  | 'today'
>;

export function computeWorkoutAnalytics(data: WorkoutRows): WorkoutAnalytics {
  const { workoutSessions, completedSessions: sessions, performed, now } = data;
  // The second start lies 60 days back, not 30, because the earlier window runs from there up to
  // the first start.
  const months: Months = [startOfLastDays(30, data), startOfLastDays(60, data)];
  const [month, monthBefore] = months;
  // Sorted so that the search below meets the earliest recent day first and the last element is
  // the latest training day.
  const trained = sessions.map((session) => sessionDay(session, data)).sort();
  // Without recent training this is today, which can't come before the contract's start and so
  // leaves that start in force.
  const trainedSince = trained.find((day) => day > addDays(data.today, -30)) ?? data.today;
  // Divides the sessions in perWeek, held between 7 and 30: 5 sessions in 10 days make 3.5 a week.
  // Infinity therefore means the full 30 days.
  const days = coachedDays(data, trainedSince);
  // One workout on the first day isn't seven a week.
  const perWeek = (from: number, to?: number) =>
    (between(sessions, from, to).length / Math.min(Math.max(days, 7), 30)) * 7;
  const last = sessions.at(-1);
  const records = personalRecords(data);
  // A session that is still being trained hasn't been left unfinished.
  const incompleteWorkouts = workoutSessions.filter(
    (session) =>
      !isSessionCompleted(session) &&
      (isSessionFinished(session) || daysSince(session.at, now) > 0),
  ).length;
  // Adherence compares completed sessions with completed and incomplete ones together: 18 and 2
  // give 90 percent. Without completed sessions both trends are empty, not twelve zeros.
  return {
    summary: {
      totalSessions: sessions.length,
      totalSessions30d: sessionsOfLastDays(sessions, 30, data).length,
      totalSessions90d: sessions.length,
      avgSessionsPerWeek: comparisonOf(
        perWeek(month),
        // A client who came in the middle of that month hasn't trained less in it.
        days < 60 ? 0 : perWeek(monthBefore, month),
      ),
      adherenceRate: percentOf(sessions.length, sessions.length + incompleteWorkouts) ?? 0,
      ...(last && {
        lastWorkoutDate: isoInstant(last.at),
        daysSinceLastWorkout: daysBetween(trained.at(-1) ?? data.today, data.today),
      }),
    },
    volume: {
      totalVolume: storedVolume(sessions),
      // A run lifts nothing, and would make whoever runs besides look weaker.
      avgVolumePerSession: monthOnMonth(
        sessions.filter((session) => storedVolume([session]) > 0),
        months,
        (some) => storedVolume(some) / (some.length || 1),
      ),
      volumeTrend: sessions.length ? weeklyTrend(sessions, now, storedVolume) : [],
      volumeByMuscleGroup: volumeByMuscleGroup(performed),
    },
    intensity: {
      avgIntensity: monthOnMonth(performed, months, averageIntensity),
      intensityTrend: sessions.length ? weeklyTrend(performed, now, averageIntensity) : [],
      personalRecords: records,
      recentPRs: records.filter(({ date }) => Date.parse(date) >= month),
    },
    patterns: { ...patternsOf(sessions, data), incompleteWorkouts },
  };
}
