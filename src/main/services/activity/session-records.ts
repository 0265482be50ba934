import type { SessionPersonalRecord } from '@shared/activity/activity-feed';
import { groupBy } from '@shared/core/group-by';
import { prBaselineKey } from '@shared/training/personal-records';

/** The best figures of one exercise in one session; 0 where it has none. */
export interface SessionBest {
  readonly sessionId: string;
  readonly exerciseId: string;
  readonly machineId: string | null;
  readonly exerciseName: string | null;
  readonly e1rm: number;
  readonly weight: number;
  readonly reps: number;
}

/** By session id. A session without a record is absent. */
export type SessionRecords = ReadonlyMap<string, readonly SessionPersonalRecord[]>;

/** A session that beats several of these holds only the first. */
const RECORD_KINDS = ['e1rm', 'weight', 'reps'] as const;

function recordsOfExercise(sessions: readonly SessionBest[]) {
  const held = { e1rm: 0, weight: 0, reps: 0 };
  return sessions.flatMap(({ sessionId, exerciseId, exerciseName, ...best }) => {
    const previous = { ...held };
    for (const kind of RECORD_KINDS) held[kind] = Math.max(held[kind], best[kind]);
    const kind = RECORD_KINDS.find(
      (each) =>
        previous[each] > 0 && best[each] > previous[each] && (each !== 'reps' || best.weight === 0),
    );
    if (!kind) return [];
    const exercise = { exercise_id: exerciseId, exercise_name: exerciseName };
    const record = { ...exercise, kind, value: best[kind], previous: previous[kind] };
    return { sessionId, record };
  });
}

/**
 * Takes the sessions in the order in which they count. Each is judged by those before it, so a record
 * stays one when it is beaten in turn.
 */
export function computeSessionRecords(bests: readonly SessionBest[]): SessionRecords {
  const records = [...groupBy(bests, (best) => prBaselineKey(best.exerciseId, best.machineId))]
    .sort(([a], [b]) => (a < b ? -1 : 1))
    .flatMap(([, sessions]) => recordsOfExercise(sessions));
  const bySession = groupBy(records, ({ sessionId }) => sessionId);
  return new Map([...bySession].map(([id, found]) => [id, found.map(({ record }) => record)]));
}
