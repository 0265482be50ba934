/*
 * Assembles one workout session from its row, its exercises, their sets, the swap logs and the
 * matched recordings. The related rows are read up front and joined in memory. Each set then
 * passes through a chain: targets of a replaced exercise are blanked, figures of a set that wasn't
 * performed are removed, the row is brought into its final shape, and the rests are derived last,
 * over the whole list. The rests depend on the sets being read in the order of their numbers.
 */
import type {
  SessionDetailSet,
  SessionDetailSummary,
  WorkoutSessionDetail,
} from '@shared/activity/activity-detail';
import { sessionRecordingTotals } from '@shared/activity/session-recording';
import { groupBy } from '@shared/core/group-by';
import { isFiniteNumber } from '@shared/core/guards';
import { jsonRecord } from '@shared/core/json-column';
import { finiteOrNull } from '@shared/core/numbers';
import { instantMs } from '@shared/days/client-day';
import type { TableRow } from '@shared/sdk/table-row';
import { SHOWN_IN_OWN_COLUMN } from '@shared/training/planned-metrics';
import { withoutRepeats } from '@shared/training/recorded-twice';
import { isReplaced, OUTDATED_TARGETS } from '@shared/training/replaced-entry';
import { resolveItemDisplayStatus } from '@shared/training/session-status';
import { performedName } from '@shared/training/session-views';
import type { MirrorReader } from '../../persistence/reader/mirror-reader';
import { nameMap } from '../name-map';

/**
 * Keeps the entries that hold a finite number and have no column of their own, so that no figure
 * is shown twice. Null instead of an empty object tells that nothing is left to show.
 */
function figuresIn(metrics: unknown): Record<string, number> | null {
  const figures = Object.entries(jsonRecord(metrics)).filter(
    (entry): entry is [string, number] =>
      isFiniteNumber(entry[1]) && !SHOWN_IN_OWN_COLUMN.has(entry[0]),
  );
  return figures.length > 0 ? Object.fromEntries(figures) : null;
}

/**
 * Spread over a raw row to blank what was done along with the values computed from it. The planned
 * columns are left out on purpose, as they hold for an open set too. A further column of performed
 * figures has to be added here as well.
 */
const NOT_PERFORMED = {
  actual_reps: null,
  actual_weight_kg: null,
  actual_rpe: null,
  actual_rest_seconds: null,
  actual_metrics: null,
  reps_variance: null,
  weight_variance_kg: null,
  volume_kg: null,
  effective_load_kg: null,
};

/** A set that was reopened, or typed but never logged, still holds figures, which nobody has lifted. */
const asPerformed = (set: TableRow<'workout_session_sets'>): TableRow<'workout_session_sets'> => {
  // A set without any status is not taken for open and keeps its figures. So does one with a
  // completion time, whatever its status says.
  const isOpen = set.status && resolveItemDisplayStatus(set.status, true) === 'not_done';
  return isOpen && !set.completed_at ? { ...set, ...NOT_PERFORMED } : set;
};

/**
 * Flags that are null or missing become false. The derived rest starts as null, to be filled by
 * withDerivedRest.
 */
const toDetailSet = (set: TableRow<'workout_session_sets'>): SessionDetailSet => ({
  id: set.id,
  set_number: finiteOrNull(set.set_number) ?? 0,
  planned_reps: finiteOrNull(set.planned_reps),
  planned_weight_kg: finiteOrNull(set.planned_weight_kg),
  planned_rpe: finiteOrNull(set.planned_rpe),
  planned_tempo: set.planned_tempo ?? null,
  planned_rest_seconds: finiteOrNull(set.planned_rest_seconds),
  planned_metrics: figuresIn(set.planned_metrics),
  actual_reps: finiteOrNull(set.actual_reps),
  actual_weight_kg: finiteOrNull(set.actual_weight_kg),
  actual_rpe: finiteOrNull(set.actual_rpe),
  actual_rest_seconds: finiteOrNull(set.actual_rest_seconds),
  actual_metrics: figuresIn(set.actual_metrics),
  reps_variance: finiteOrNull(set.reps_variance),
  weight_variance_kg: finiteOrNull(set.weight_variance_kg),
  volume_kg: finiteOrNull(set.volume_kg),
  effective_load_kg: finiteOrNull(set.effective_load_kg),
  load_basis: set.load_basis ?? null,
  load_display_unit: set.load_display_unit ?? null,
  status: set.status ?? '',
  is_warmup: set.is_warmup === true,
  is_dropset: set.is_dropset === true,
  is_rest_pause: set.is_rest_pause === true,
  is_failure: set.is_failure === true,
  completed_at: set.completed_at ?? null,
  derived_rest_seconds: null,
  notes: set.notes ?? null,
  video_media_id: set.video_media_id ?? null,
});

/** Over one exercise's sets in order. A set that wasn't completed doesn't break the chain. */
function withDerivedRest(sets: readonly SessionDetailSet[]): SessionDetailSet[] {
  // NaN makes the first gap NaN as well, which fails the comparison with 0, so the first completed
  // set gets null without a case of its own.
  let previous = Number.NaN;
  return sets.map((set) => {
    const completed = instantMs(set.completed_at);
    if (completed === null) return set;
    const gap = completed - previous;
    // Moved on even when the gap was negative. After completions at 04:00 and then 03:00, a set at
    // 05:00 rests 120 seconds, not 60.
    previous = completed;
    return { ...set, derived_rest_seconds: gap >= 0 ? Math.round(gap / 1000) : null };
  });
}

const toSummary = (
  reader: MirrorReader,
  session: TableRow<'workout_sessions'>,
): SessionDetailSummary => ({
  workout_name: nameMap(reader, 'workouts', [session.workout_id])(session.workout_id),
  started_at: session.started_at ?? null,
  completed_at: session.completed_at ?? null,
  status: session.status ?? '',
  overall_rating: finiteOrNull(session.overall_rating),
  notes: session.notes ?? null,
  trainer_notes: session.trainer_notes ?? null,
});

/**
 * The session row may be absent: the summary is then empty, but exercises, sets and recordings are
 * found by the session's id and still returned.
 */
export function sessionDetail(reader: MirrorReader, sessionId: string, language: string) {
  const session = reader.get('workout_sessions', sessionId);
  const recordings = reader.rows('external_workouts', { where: { matched_session_id: sessionId } });
  const entries = reader.rows('workout_session_exercises', {
    where: { workout_session_id: sessionId },
    orderBy: { order_index: 'asc' },
  });
  const sets = reader.rows('workout_session_sets', {
    where: { workout_session_exercise_id: { in: entries.map(({ id }) => id) } },
    orderBy: { set_number: 'asc' },
  });
  const swaps = reader.rows('exercise_swap_logs', {
    where: { user_id: session?.user_id ?? '', workout_session_id: sessionId },
    orderBy: { swapped_at: 'asc' },
  });
  const setsByEntry = groupBy(sets, (set) => set.workout_session_exercise_id);
  function setsOf(entry: TableRow<'workout_session_exercises'>) {
    // Either false or the fields to blank. Spreading false adds nothing, so the sets of an
    // exercise that still stands pass unchanged.
    const outdated = isReplaced(entry, entries, swaps) && {
      ...OUTDATED_TARGETS,
      weight_variance_kg: null,
    };
    // The blanked fields come last in the spread, or the stored targets would win over them.
    return (setsByEntry.get(entry.id) ?? []).map((set) => ({ ...set, ...outdated }));
  }
  const catalogueName = nameMap(
    reader,
    'exercises',
    entries.map((entry) => entry.exercise_id),
  );

  // Recordings of the same activity are dropped before the totals, which would count them twice. A
  // name from the entry's snapshot goes before the catalogue's. In the chain for the sets,
  // asPerformed needs the raw row, and withDerivedRest has to follow toDetailSet, which would
  // reset the rests to null.
  return {
    kind: 'workout_session',
    summary: session && toSummary(reader, session),
    recording: sessionRecordingTotals(withoutRepeats(recordings), sessionId),
    exercises: entries.map((entry) => ({
      id: entry.id,
      planned_exercise_id: entry.planned_exercise_id ?? null,
      exercise_id: entry.exercise_id ?? null,
      name:
        performedName(entry.exercise_snapshot, language) ?? catalogueName(entry.exercise_id) ?? '',
      superset_id: entry.superset_id ?? null,
      order_index: entry.order_index ?? null,
      status: entry.status ?? '',
      started_at: entry.started_at ?? null,
      completed_at: entry.completed_at ?? null,
      average_rpe: finiteOrNull(entry.average_rpe),
      total_volume_kg: finiteOrNull(entry.total_volume_kg),
      notes: entry.notes ?? null,
      sets: withDerivedRest(setsOf(entry).map(asPerformed).map(toDetailSet)),
    })),
  } satisfies WorkoutSessionDetail;
}
