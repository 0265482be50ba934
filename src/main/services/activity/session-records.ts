import type { SessionPersonalRecord } from '@shared/activity/activity-feed';
import { groupBy } from '@shared/core/group-by';
import { prBaselineKey } from '@shared/training/personal-records';

/** The best figures of an exercise, each time that a session has it; 0 where it has none. */
export interface SessionBest {
  readonly sessionId: string;
  readonly entryId: string;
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

function recordsOfExercise(bests: readonly SessionBest[]) {
  const held = { e1rm: 0, weight: 0, reps: 0 };
  return [...groupBy(bests, (best) => best.sessionId)].flatMap(([sessionId, own]) => {
    const previous = { ...held };
    for (const kind of RECORD_KINDS)
      held[kind] = Math.max(held[kind], ...own.map((best) => best[kind]));
    const isWithoutLoad = own.every(({ weight }) => weight === 0);
    const kind = RECORD_KINDS.find(
      (each) =>
        previous[each] > 0 && held[each] > previous[each] && (each !== 'reps' || isWithoutLoad),
    );
    const best = kind && own.find((each) => each[kind] === held[kind]);
    if (!best) return [];
    const record = {
      session_exercise_id: best.entryId,
      exercise_id: best.exerciseId,
      exercise_name: best.exerciseName,
      kind,
      value: held[kind],
      previous: previous[kind],
    };
    return { sessionId, record };
  });
}

/**
 * Takes the sessions in the order in which they took place. Each is judged by those before it, so a
 * record stays one when it is beaten in turn.
 */
export function computeSessionRecords(bests: readonly SessionBest[]): SessionRecords {
  const records = [...groupBy(bests, (best) => prBaselineKey(best.exerciseId, best.machineId))]
    .sort(([a], [b]) => (a < b ? -1 : 1))
    .flatMap(([, sessions]) => recordsOfExercise(sessions));
  const bySession = groupBy(records, ({ sessionId }) => sessionId);
  return new Map([...bySession].map(([id, found]) => [id, found.map(({ record }) => record)]));
}
