import { heavyTurn } from '@main/services/heavy-turn';
import { compareText } from '@shared/core/compare-text';
import { forgetOldest } from '@shared/core/forget-oldest';
import { groupBy } from '@shared/core/group-by';
import { parseJson } from '@shared/core/guards';
import { roundTo } from '@shared/core/numbers';
import { slices } from '@shared/core/slices';
import { instantMs } from '@shared/days/client-day';
import { DIAL_UNITS } from '@shared/training/load-units';
import { epley1RM } from '@shared/training/personal-records';
import { z } from 'zod';
import { type ReadPremises, ReadScope, sessionPremises } from '../analytics/read-scope';
import { registerLocalReadCache } from '../persistence/query/read-caches';
import { type MirrorReader, mirrorReader } from '../persistence/reader/mirror-reader';
import { COMPLETED_SESSIONS } from '../training/sessions/completed-sessions';
import { computeSessionRecords, type SessionBest, type SessionRecords } from './session-records';

const SESSIONS_PER_TURN = 30;
const REMEMBERED_CLIENTS = 16;

const exerciseSets = z.object({
  sessionId: z.string(),
  entryId: z.string(),
  exerciseId: z.string(),
  machineId: z.string().nullable(),
  exerciseName: z.string().nullable().catch(null),
  /** The weight and repetitions of each set. */
  sets: z
    .string()
    .transform(parseJson)
    .pipe(z.array(z.tuple([z.number(), z.number()]))),
});

function sessionBests(reader: MirrorReader, sessionIds: readonly string[]): SessionBest[] {
  const exercises = reader.aggregate({
    from: {
      workout_session_exercises: {
        workout_session_id: { in: sessionIds },
        exercise_id: { not: null },
      },
      workout_session_sets: {
        status: 'completed',
        is_warmup: { not: true },
        is_dropset: { not: true },
        is_failure: { not: true },
        // A position on a machine is not a weight.
        load_display_unit: { notIn: [...DIAL_UNITS] },
      },
    },
    sql: `SELECT e.workout_session_id AS sessionId, e.id AS entryId, e.exercise_id AS exerciseId,
        e.equipment_variant_id AS machineId,
        iif(json_valid(e.exercise_snapshot), e.exercise_snapshot ->> 'name', NULL) AS exerciseName,
        json_group_array(json_array(coalesce(s.actual_weight_kg, 0), coalesce(s.actual_reps, 0))) AS sets
      FROM workout_session_exercises e
      CROSS JOIN workout_session_sets s ON s.workout_session_exercise_id = +e.id
      GROUP BY e.workout_session_id, +e.id`,
    row: exerciseSets,
  });
  const bySession = groupBy(exercises, ({ sessionId }) => sessionId);
  const inOrder = sessionIds.flatMap((id) => bySession.get(id) ?? []);
  return inOrder.map(({ sets, ...exercise }) => ({
    ...exercise,
    // To the gram: 60 × 30 and 90 × 10 are the same estimate.
    e1rm: roundTo(
      Math.max(0, ...sets.map(([kg, reps]) => (kg > 0 && reps > 0 ? epley1RM(kg, reps) : 0))),
      3,
    ),
    weight: Math.max(0, ...sets.map(([kg]) => kg)),
    reps: Math.max(0, ...sets.map(([, reps]) => reps)),
  }));
}

/**
 * A record is judged against a client's whole history, which is too much to read in one turn of the
 * event loop, or again for every page. So it is read in slices and kept until the client's rows change.
 */
export class SessionRecordsService {
  readonly #known = new Map<string, { revision: string; records: Promise<SessionRecords> }>();

  constructor(
    private readonly reader: MirrorReader,
    private readonly premises: ReadPremises,
  ) {
    registerLocalReadCache(this);
  }

  sessionPersonalRecords(userId: string): Promise<SessionRecords> {
    if (this.premises.inputRevision(userId) === null) return this.#read(userId);
    const revision = new ReadScope(this.premises).watch(userId);
    const known = this.#known.get(userId);
    if (known?.revision === revision) return known.records;

    const records = this.#read(userId);
    records.catch(() => this.#known.delete(userId));
    this.#known.set(userId, { revision, records });
    forgetOldest(this.#known, REMEMBERED_CLIENTS);
    return records;
  }

  clearCache(): void {
    this.#known.clear();
  }

  /** Their ids, as they took place: one done late keeps the day that it was planned for. */
  #completedSessions(userId: string): string[] {
    return this.reader
      .fields('workout_sessions', ['scheduled_date', 'started_at'], {
        where: { user_id: userId, ...COMPLETED_SESSIONS },
      })
      .map(({ id, scheduled_date, started_at }) => ({
        id,
        time: instantMs(started_at ?? scheduled_date) ?? 0,
      }))
      .sort((a, b) => a.time - b.time || compareText(a.id, b.id))
      .map(({ id }) => id);
  }

  /**
   * A write between two slices needs no check: it bumps the revision and makes the pages refetch.
   */
  async #read(userId: string): Promise<SessionRecords> {
    const scope = new ReadScope(this.premises);
    const sessions = this.#completedSessions(userId);
    const bests: SessionBest[] = [];
    for (const slice of slices(sessions, SESSIONS_PER_TURN)) {
      bests.push(...sessionBests(this.reader, slice));
      await heavyTurn();
      scope.assertSameSession();
    }
    return computeSessionRecords(bests);
  }
}

export const sessionRecordsService = new SessionRecordsService(mirrorReader, sessionPremises);
