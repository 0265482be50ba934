/*
 * Builds the list of a client's planned activities, each with what fulfilled it, together with the
 * recent recordings that belong to no entry and the state of the consent. Plans lead to workouts
 * and workouts to entries; one lookup, prepared for all the entries at once, then finds the
 * recording or tick for each. Recordings left unmatched come from a separate query over a window
 * of days, whereas the lookup for entries has no such limit.
 */
import {
  ACTIVITY_CONSENT_CATEGORY,
  type ActivityFulfilment,
  type PlannedActivitiesArgs,
  type PlannedActivitiesResult,
  type PlannedActivityEntry,
  type UnmatchedActivityRecording,
} from '@shared/activity/planned-activities';
import { compareText } from '@shared/core/compare-text';
import { groupBy } from '@shared/core/group-by';
import { isFiniteNumber } from '@shared/core/guards';
import { jsonRecord } from '@shared/core/json-column';
import { finiteOrNull, sum } from '@shared/core/numbers';
import { DAY_MS } from '@shared/days/civil-day';
import { localDay } from '@shared/days/client-day';
import { isLiveConsent } from '@shared/sdk/health-consent';
import type { TableRow } from '@shared/sdk/table-row';
import { canonicalActivityType } from '@shared/training/activity-catalogue';
import { withoutRepeats } from '@shared/training/recorded-twice';
import { inDayOrder, onlyDay } from '@shared/training/workout-order';
import { ofClient } from '../persistence/reader/of-client';
import { type ClientFrame, secondOf } from './client-frame';
import { healthConsentRows } from './consent-rows';

const RECORDING_WINDOW_DAYS = 28;
const UNMATCHED_SHOWN = 100;

type Recording = TableRow<'external_workouts'>;

/**
 * `sets` may be a list of rows or a plain number: a list of three gives 3, the number 2.7 gives 2,
 * and zero, a negative number or anything else gives 0.
 */
function prescriptionRowCount(prescription: unknown): number {
  const { sets } = jsonRecord(prescription);
  if (Array.isArray(sets)) return sets.length;
  return isFiniteNumber(sets) && sets > 0 ? Math.floor(sets) : 0;
}

const recordedFacts = (recording: Recording) => ({
  activityType: canonicalActivityType(recording.activity_type),
  durationSeconds: finiteOrNull(recording.duration_s),
  distanceMetres: finiteOrNull(recording.distance_m),
  linkedToSession: Boolean(recording.matched_session_id),
});

/**
 * Only the source type `manual` counts as entered by hand. Any other, also a missing one, makes
 * the fulfilment `imported`.
 */
const recordingToFulfilment = (recording: Recording): ActivityFulfilment => ({
  kind: recording.source_type === 'manual' ? 'manual' : 'imported',
  sourceType: recording.source_type ?? null,
  occurredAt: recording.started_at ?? null,
  ...recordedFacts(recording),
});

/**
 * A tick has a time but no measurements, hence the nulls. It comes from a session row, so the link
 * to a session is a given.
 */
const tickToFulfilment = (tick: { completed_at?: string | null }): ActivityFulfilment => ({
  kind: 'ticked',
  sourceType: null,
  activityType: null,
  occurredAt: tick.completed_at ?? null,
  durationSeconds: null,
  distanceMetres: null,
  linkedToSession: true,
});

const toUnmatchedRecording = (recording: Recording): UnmatchedActivityRecording => ({
  recordingId: recording.id,
  title: recording.title ?? null,
  sourceType: recording.source_type ?? 'unknown',
  startedAt: recording.started_at ?? null,
  ...recordedFacts(recording),
});

/** A pause may end one recording and begin the next. */
function joinParts(recordings: readonly Recording[]): Recording | undefined {
  // Repeats have to go before the totals are made, or the same minutes recorded by two devices
  // would be added twice.
  const parts = withoutRepeats(recordings);
  const [first] = parts;
  // Parts without a figure are passed over: null and 3000 m give 3000 m. If no part has one, the
  // total is null rather than 0, which would read as a measurement.
  const total = (column: 'duration_s' | 'distance_m') => {
    const figures = parts.flatMap((part) => finiteOrNull(part[column]) ?? []);
    return figures.length > 0 ? sum(figures) : null;
  };
  // Everything but the two totals, such as the id, the start and the source, is taken from the
  // first part. Without parts the result is undefined.
  return first && { ...first, duration_s: total('duration_s'), distance_m: total('distance_m') };
}

/** What the client last recorded for an entry, or a tick of a later day. */
function fulfilmentLookup({ reader, userId, timeZone }: ClientFrame, entryIds: readonly string[]) {
  // Oldest first: the lookup below takes the last element to find the latest day, and the parts of
  // that day reach `joinParts` in the order they were made.
  const recordings = reader
    .rows('external_workouts', { where: { user_id: userId, matched_entry_id: { in: entryIds } } })
    .sort((a, b) => compareText(a.started_at, b.started_at));
  const performed = reader.rows('workout_session_exercises', {
    where: { planned_exercise_id: { in: entryIds } },
  });
  // Leads an interval back to its planned entry by way of the session exercise it belongs to.
  const plannedIds = new Map(performed.map((entry) => [entry.id, entry.planned_exercise_id]));
  // The client's phone marks only the intervals as done.
  const intervals = reader
    .rows('workout_session_sets', {
      where: { workout_session_exercise_id: { in: [...plannedIds.keys()] }, status: 'completed' },
    })
    .map(({ workout_session_exercise_id: id, completed_at }) => ({
      planned_exercise_id: plannedIds.get(id ?? ''),
      completed_at,
    }));
  // Newest first, the reverse of the recordings, so the first tick of each group is the latest.
  const ticks = [...performed.filter(({ status }) => status === 'completed'), ...intervals].sort(
    (a, b) => compareText(b.completed_at, a.completed_at),
  );
  // An instant without a day becomes an empty text, which compares as earlier than any real day.
  const dayOf = (instant: string | null | undefined) => localDay(instant, timeZone) ?? '';
  const recorded = groupBy(recordings, (recording) => recording.matched_entry_id);
  const ticked = groupBy(ticks, (tick) => tick.planned_exercise_id);
  return (entryId: string): ActivityFulfilment | null => {
    const own = recorded.get(entryId) ?? [];
    const lastDay = dayOf(own.at(-1)?.started_at);
    const recording = joinParts(own.filter((part) => dayOf(part.started_at) === lastDay));
    const tick = ticked.get(entryId)?.[0];
    // Days are compared, not instants. A run started at 15:00 and ticked at 15:40 on the same day
    // stays a recording, with its figures; a run on the 4th gives way to a tick on the 11th.
    const isTickLater = tick && dayOf(tick.completed_at) > dayOf(recording?.started_at);
    if (recording && !isTickLater) return recordingToFulfilment(recording);
    return tick ? tickToFulfilment(tick) : null;
  };
}

function plannedEntries(client: ClientFrame): PlannedActivityEntry[] {
  const { reader } = client;
  const idsOf = (rows: readonly { id: string }[]) => rows.map(({ id }) => id);
  // Plans of the same name are ordered by id, so that their order doesn't change from one call to
  // the next.
  const plans = reader
    .rows('workout_plans', {
      where: { is_template: { not: true }, ...ofClient(reader, client.userId) },
    })
    .sort((a, b) => (a.name ?? '').localeCompare(b.name ?? '') || compareText(a.id, b.id));
  const workouts = inDayOrder(
    reader.rows('workouts', {
      where: { workout_plan_id: { in: idsOf(plans) } },
      orderBy: { id: 'asc' },
    }),
  );
  const entries = reader
    .rows('workout_exercises', { where: { workout_id: { in: idsOf(workouts) }, kind: 'activity' } })
    .sort((a, b) => compareText(a.id, b.id));
  // Called once for all entries, so that recordings, session exercises and sets are each queried a
  // single time rather than per entry.
  const fulfilmentOf = fulfilmentLookup(client, idsOf(entries));
  const workoutsByPlan = groupBy(workouts, (workout) => workout.workout_plan_id);
  const entriesByWorkout = groupBy(entries, (entry) => entry.workout_id);

  // The nesting keeps the order of plans, then of workouts, then of entries. A plan without
  // workouts, or a workout without activities, adds nothing.
  return plans.flatMap((plan) =>
    (workoutsByPlan.get(plan.id) ?? []).flatMap((workout) =>
      (entriesByWorkout.get(workout.id) ?? []).map((entry) => ({
        entryId: entry.id,
        workoutId: workout.id,
        workoutName: workout.name ?? '',
        day: onlyDay(workout.specific_dates),
        planId: plan.id,
        planName: plan.name ?? '',
        activityType: canonicalActivityType(entry.activity_type),
        rowCount: prescriptionRowCount(entry.prescription),
        fulfilment: fulfilmentOf(entry.id),
      })),
    ),
  );
}

/**
 * Without a company there is nothing to look up, which is `unknown` and not a refusal. Otherwise
 * one live row is enough for `granted`, and no rows at all mean `withheld`.
 */
function activityConsent(client: ClientFrame, companyId: string | null | undefined) {
  if (!companyId) return 'unknown';
  const rows = healthConsentRows(client, companyId, ACTIVITY_CONSENT_CATEGORY);
  return rows.some(isLiveConsent) ? 'granted' : 'withheld';
}

export function buildPlannedActivities(
  client: ClientFrame,
  {
    companyId,
    recordingWindowDays = RECORDING_WINDOW_DAYS,
  }: Omit<PlannedActivitiesArgs, 'clientUserId'>,
): PlannedActivitiesResult {
  // The lower bound of 0 keeps the start from falling before 1970. A huge window could otherwise
  // give an invalid date, on which `toISOString` throws.
  const since = new Date(Math.max(0, client.now - recordingWindowDays * DAY_MS)).toISOString();
  const recordings = client.reader.rows('external_workouts', {
    where: { user_id: client.userId, started_at: { gte: secondOf(since) } },
    orderBy: { started_at: 'desc' },
  });
  const isMatched = ({ matched_entry_id }: Recording) => Boolean(matched_entry_id);
  // Matched recordings are removed only after the search for repeats. Removed earlier, a watch's
  // copy of a matched phone recording would have no partner and be listed as unplanned.
  const unmatched = withoutRepeats(recordings, isMatched).filter((each) => !isMatched(each));
  return {
    entries: plannedEntries(client),
    unmatchedRecordings: unmatched.slice(0, UNMATCHED_SHOWN).map(toUnmatchedRecording),
    consent: activityConsent(client, companyId),
  };
}
