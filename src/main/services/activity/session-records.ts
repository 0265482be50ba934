import type { SessionPersonalRecord } from '@shared/activity/activity-feed';
import { groupBy } from '@shared/core/group-by';

/** The best figures of one exercise in one session; 0 where it has none. */
export interface SessionBest {
  readonly sessionId: string;
  readonly exerciseId: string;
  readonly exerciseName: string | null;
  readonly e1rm: number;
  readonly weight: number;
  readonly reps: number;
}

/** By session id. A session without a record is absent. */
export type SessionRecords = ReadonlyMap<string, readonly SessionPersonalRecord[]>;

/** A session that leads in several of these holds only the first. */
const RECORD_KINDS = ['e1rm', 'weight', 'reps'] as const;

function recordsOfExercise(sessions: readonly SessionBest[]) {
  const records = RECORD_KINDS.flatMap((kind) => {
    const [best, second] = sessions.toSorted((a, b) => b[kind] - a[kind]);
    if (!best || !second || second[kind] <= 0 || best[kind] === second[kind]) return [];
    if (kind === 'reps' && best.weight > 0) return [];
    const exercise = { exercise_id: best.exerciseId, exercise_name: best.exerciseName };
    const record = { ...exercise, kind, value: best[kind], previous: second[kind] };
    return { sessionId: best.sessionId, record };
  });
  return records.filter(
    (found) => found === records.find(({ sessionId }) => sessionId === found.sessionId),
  );
}

/** A record beats every other session, later ones included, so only the leader can hold one. */
export function computeSessionRecords(bests: readonly SessionBest[]): SessionRecords {
  const records = [...groupBy(bests, (best) => best.exerciseId)]
    .sort(([a], [b]) => (a < b ? -1 : 1))
    .flatMap(([, sessions]) => recordsOfExercise(sessions));
  const bySession = groupBy(records, ({ sessionId }) => sessionId);
  return new Map([...bySession].map(([id, found]) => [id, found.map(({ record }) => record)]));
}
