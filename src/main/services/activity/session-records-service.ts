import { setImmediate as nextTurn } from 'node:timers/promises';
import { slices } from '@shared/core/slices';
import { epley1RM } from '@shared/training/personal-records';
import { z } from 'zod';
import { type ReadPremises, ReadScope, sessionPremises } from '../analytics/read-scope';
import { registerLocalReadCache } from '../persistence/query/read-caches';
import { type MirrorReader, mirrorReader } from '../persistence/reader/mirror-reader';
import { computeSessionRecords, type SessionBest, type SessionRecords } from './session-records';

const SESSIONS_PER_TURN = 30;
const REMEMBERED_CLIENTS = 16;

const eligibleSet = z.object({
  sessionId: z.string(),
  exerciseId: z.string(),
  exerciseName: z.string().nullable().catch(null),
  weight: z.number(),
  reps: z.number(),
});

function sessionBests(reader: MirrorReader, sessionIds: readonly string[]): SessionBest[] {
  const sets = reader.aggregate({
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
        // A position on a machine is no weight.
        load_display_unit: { notIn: ['plate', 'level'] },
      },
    },
    sql: `SELECT e.workout_session_id AS sessionId, e.exercise_id AS exerciseId,
        iif(json_valid(e.exercise_snapshot), e.exercise_snapshot ->> 'name', NULL) AS exerciseName,
        coalesce(s.actual_weight_kg, 0) AS weight, coalesce(s.actual_reps, 0) AS reps
      FROM workout_session_exercises e
      CROSS JOIN workout_session_sets s ON s.workout_session_exercise_id = +e.id`,
    row: eligibleSet,
  });
  const bests = new Map<string, SessionBest>();
  for (const { weight, reps, ...set } of sets) {
    const key = `${set.sessionId} ${set.exerciseId}`;
    const best = bests.get(key);
    bests.set(key, {
      ...set,
      e1rm: Math.max(best?.e1rm ?? 0, weight > 0 && reps > 0 ? epley1RM(weight, reps) : 0),
      weight: Math.max(best?.weight ?? 0, weight),
      reps: Math.max(best?.reps ?? 0, reps),
    });
  }
  return [...bests.values()];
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
    const [oldest = ''] = this.#known.keys();
    if (this.#known.size > REMEMBERED_CLIENTS) this.#known.delete(oldest);
    return records;
  }

  clearCache(): void {
    this.#known.clear();
  }

  /** A write between two slices needs no check: it moves the revision and makes the pages ask again. */
  async #read(userId: string): Promise<SessionRecords> {
    const scope = new ReadScope(this.premises);
    const sessions = this.reader.columns('workout_sessions', ['id'], {
      where: { user_id: userId, status: 'completed' },
    });
    const bests: SessionBest[] = [];
    for (const slice of slices(sessions, SESSIONS_PER_TURN)) {
      bests.push(
        ...sessionBests(
          this.reader,
          slice.map(({ id }) => String(id)),
        ),
      );
      await nextTurn();
      scope.assertSameSession();
    }
    return computeSessionRecords(bests);
  }
}

export const sessionRecordsService = new SessionRecordsService(mirrorReader, sessionPremises);
