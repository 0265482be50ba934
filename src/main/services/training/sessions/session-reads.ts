/*
 * Reads training sessions from the mirror and shapes them into a session's detail, a contract's
 * session list, compliance figures and a progress report. The list, the figures and the report
 * take the reader as an argument and start from the same rows of one contract; the detail goes
 * through the shared mirrorReader. Dates are compared as instants after the rows are read, and the
 * arithmetic itself is left to the shared report functions.
 */
import { heavyTurn } from '@main/services/heavy-turn';
import { groupBy } from '@shared/core/group-by';
import type { TableRow } from '@shared/sdk/table-row';
import {
  type ComplianceStats,
  complianceOf,
  exerciseFigures,
  type ProgressEntry,
  type SessionDetail,
} from '@shared/training/session-reports';
import { isSessionCompleted } from '@shared/training/session-status';
import { z } from 'zod';
import { type MirrorReader, mirrorReader } from '../../persistence/reader/mirror-reader';
import { instantOf } from '../../persistence/store/instants';
import { getWorkoutSessionComplete } from '../../sync/composite-reads';

type Session = TableRow<'workout_sessions'>;

const idsOf = (rows: readonly { readonly id: string }[]) => rows.map(({ id }) => id);

const sessionsOf = (reader: MirrorReader, contractId: string) =>
  reader.rows('workout_sessions', { where: { client_contract_id: contractId } });

/**
 * Gives a lookup by exercise id. Entries without an exercise are dropped and repeated ids collapse
 * in the set. Deleted exercises are included, so that an old session still shows the name of what
 * was trained.
 */
const catalogueRowsOf = (
  reader: MirrorReader,
  entries: readonly TableRow<'workout_session_exercises'>[],
) =>
  reader.byIds('exercises', new Set(entries.flatMap((entry) => entry.exercise_id ?? [])), {
    includeDeleted: true,
  });

export function readSessionDetail(sessionId: string): SessionDetail {
  const { session, exercises } = getWorkoutSessionComplete(sessionId);
  if (!session) throw new Error('Session not found');
  const catalogue = catalogueRowsOf(
    mirrorReader,
    exercises.map(({ exercise }) => exercise),
  );
  return {
    session,
    exercises: exercises.map(({ exercise, sets }) => {
      const exerciseDetails = catalogue.get(exercise.exercise_id ?? '');
      // An exercise that the catalogue lacks leaves the key out altogether, instead of setting it
      // to undefined.
      return { ...exercise, sets, ...(exerciseDetails && { exerciseDetails }) };
    }),
  };
}

/** The newest first; those that never started come last. */
export const readSessionsOfContract = (reader: MirrorReader, contractId: string): Session[] =>
  sessionsOf(reader, contractId).sort(
    (a, b) => (instantOf(b.started_at) || 0) - (instantOf(a.started_at) || 0),
  );

/** Both bounds are included. One that isn't an instant matches nothing. */
export function readComplianceStats(
  reader: MirrorReader,
  contractId: string,
  start: string,
  end: string,
): ComplianceStats {
  const [from, to] = [instantOf(start), instantOf(end)];
  // Compared here rather than in SQL, since one instant has many spellings.
  const isInRange = ({ started_at }: Session) =>
    instantOf(started_at) >= from && instantOf(started_at) <= to;
  // Bounds in the wrong order end here as well: from <= to is false, the sessions aren't read at
  // all and the figures are those of an empty list.
  return complianceOf(from <= to ? sessionsOf(reader, contractId).filter(isInRange) : []);
}

/**
 * The keys must match the columns and the alias that readLoggedSets selects. The coercion turns a
 * warm-up flag of 1 into true, and 0 or null into false.
 */
const loggedSet = z.object({
  entry_id: z.string(),
  status: z.string().nullable(),
  is_warmup: z.coerce.boolean(),
  load_display_unit: z.string().nullable(),
  actual_reps: z.number().nullable(),
  actual_weight_kg: z.number().nullable(),
});

/** Only the columns that the figures need: years of whole rows would stall the main loop. */
const readLoggedSets = (reader: MirrorReader, entryIds: readonly string[]) =>
  reader.aggregate({
    from: { workout_session_sets: { workout_session_exercise_id: { in: entryIds } } },
    sql: `SELECT workout_session_exercise_id AS entry_id, status, is_warmup, load_display_unit,
      actual_reps, actual_weight_kg FROM workout_session_sets`,
    row: loggedSet,
  });

/** The oldest first. Four statements, however long the history is. */
export async function readProgressReport(
  reader: MirrorReader,
  contractId: string,
  exerciseId?: string,
): Promise<ProgressEntry[]> {
  const sessions = sessionsOf(reader, contractId).filter(isSessionCompleted);
  const entries = reader.rows('workout_session_exercises', {
    where: {
      workout_session_id: { in: idsOf(sessions) },
      ...(exerciseId && { exercise_id: exerciseId }),
    },
  });
  // The reads run synchronously, so these awaits are the only points at which other work can get
  // in between them. Rows may change meanwhile, but the sessions and entries of the report are
  // settled by now.
  await heavyTurn();
  const sets = groupBy(readLoggedSets(reader, idsOf(entries)), (set) => set.entry_id);
  await heavyTurn();
  const catalogue = catalogueRowsOf(reader, entries);
  const starts = new Map(sessions.map(({ id, started_at }) => [id, started_at]));
  // An entry without sets still gets a line. A session without a start counts as instant 0, so its
  // entries open the report, whereas readSessionsOfContract puts such a session last.
  return entries
    .map((entry) => ({
      sessionDate: starts.get(entry.workout_session_id ?? '') ?? null,
      ...exerciseFigures(entry, sets.get(entry.id) ?? []),
      sessionId: entry.workout_session_id ?? undefined,
      exerciseId: entry.exercise_id ?? undefined,
      exerciseName: catalogue.get(entry.exercise_id ?? '')?.name ?? undefined,
    }))
    .sort((a, b) => (instantOf(a.sessionDate) || 0) - (instantOf(b.sessionDate) || 0));
}
