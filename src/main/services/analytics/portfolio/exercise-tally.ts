/*
 * Finds out which exercises clients have done in their recent completed sessions, and adds them up
 * over a portfolio. One part narrows a list of clients to those who trained at all, another turns
 * one client's sessions into a summary for each exercise, and the tally merges such summaries by
 * exercise id. Counts are summed on merging, so a client must be added to a tally only once.
 */
import type { PortfolioExerciseSummary } from '@shared/analytics/portfolio-metrics';
import { groupBy } from '@shared/core/group-by';
import { roundTo } from '@shared/core/numbers';
import { epley1RM } from '@shared/training/personal-records';
import { repsOf, weightOf } from '@shared/training/session-reports';
import { z } from 'zod';
import { COMPLETED_SESSIONS, sessionsSince } from '../../training/sessions/completed-sessions';
import { BUNDLE_DAYS } from '../client/client-data';
import type { Subject } from '../client/consistency-rows';
import { isPrEligibleSet, loadSessionDetail } from '../client/session-detail';
import { daysBefore, isoInstant } from '../client/time-spans';
import type { JobReads } from '../job-reads';

type BestSet = Pick<PortfolioExerciseSummary, 'bestWeight' | 'bestSetReps'>;

/**
 * Both figures come from the same set. The weight decides and the repetitions break a tie: 100 × 3
 * beats 90 × 10, but loses to 100 × 5. Without sets both are 0.
 */
const bestOf = (sets: readonly BestSet[]): BestSet => {
  const [best] = sets.toSorted(
    (a, b) => b.bestWeight - a.bestWeight || b.bestSetReps - a.bestSetReps,
  );
  return { bestWeight: best?.bestWeight ?? 0, bestSetReps: best?.bestSetReps ?? 0 };
};

/**
 * Gives false when no estimate is above 0, and spreading false adds nothing, so est1RM is then
 * absent rather than 0. The leading 0 keeps Math.max from giving -Infinity for an empty list.
 */
function bestEstimate(estimates: readonly number[]) {
  const est1RM = Math.max(0, ...estimates);
  return est1RM > 0 && { est1RM: roundTo(est1RM, 1) };
}

/**
 * A list of conditions, not a single one: callers run a query for each and join what they find.
 */
const completedSince = (now: number) =>
  sessionsSince(isoInstant(daysBefore(now, BUNDLE_DAYS))).map((when) => ({
    ...when,
    ...COMPLETED_SESSIONS,
  }));

const client = z.object({ user_id: z.string() });

/** Those who completed a session in the last 90 days. */
export async function clientsWhoTrained(
  reads: JobReads,
  clientIds: readonly string[],
): Promise<string[]> {
  const found = await reads.sliced.over(clientIds, ({ in: ids }, reader) => {
    const trained = new Set<string>();
    for (const when of completedSince(reads.now())) {
      // Whoever was found under an earlier condition needn't be looked up again.
      const others = ids.filter((id) => !trained.has(id));
      const rows = reader.aggregate({
        from: { workout_sessions: when },
        // Ends at a client's first session, where a DISTINCT would read all of them.
        sql: `SELECT value AS user_id FROM json_each(?)
          WHERE EXISTS (SELECT 1 FROM workout_sessions WHERE user_id = value)`,
        values: [JSON.stringify(others)],
        row: client,
      });
      for (const { user_id } of rows) trained.add(user_id);
    }
    return [...trained];
  });
  const trained = new Set(found);
  // Filtering the argument keeps the caller's order, whatever order the rows were found in.
  return clientIds.filter((clientId) => trained.has(clientId));
}

/** One client's exercises, from the completed sessions of the last 90 days. */
export async function readExerciseSummaries(
  reads: JobReads,
  { clientId, now }: Subject,
): Promise<PortfolioExerciseSummary[]> {
  const sessions = await Promise.all(
    completedSince(now).map((when) =>
      reads.fields('workout_sessions', ['status'], { user_id: clientId, ...when }),
    ),
  );
  const performed = await loadSessionDetail(
    reads,
    sessions.flat().map(({ id }) => ({ id, at: now })),
  );
  return [...groupBy(performed, (entry) => entry.exerciseId)].flatMap(([exerciseId, entries]) => {
    // Entries without an exercise id can't be merged across clients, so they are dropped.
    if (!exerciseId) return [];
    // Only the best set and the estimate depend on eligible sets. An exercise without any still
    // counts its sessions, with a best weight of 0 and no est1RM.
    const sets = entries.flatMap((entry) => entry.sets.filter(isPrEligibleSet));
    return {
      exerciseId,
      name: entries[0]?.name ?? '',
      clientCount: 1,
      totalSessions: new Set(entries.map(({ sessionId }) => sessionId)).size,
      ...bestEstimate(sets.map((set) => epley1RM(weightOf(set), repsOf(set)))),
      ...bestOf(sets.map((set) => ({ bestWeight: weightOf(set), bestSetReps: repsOf(set) }))),
    };
  });
}

const merged = (
  a: PortfolioExerciseSummary,
  b: PortfolioExerciseSummary,
): PortfolioExerciseSummary => ({
  exerciseId: a.exerciseId,
  name: a.name || b.name,
  clientCount: a.clientCount + b.clientCount,
  totalSessions: a.totalSessions + b.totalSessions,
  ...bestEstimate([a.est1RM ?? 0, b.est1RM ?? 0]),
  ...bestOf([a, b]),
});

/** Sums up a portfolio's exercises one client at a time. */
export class ExerciseTally {
  readonly #byId = new Map<string, PortfolioExerciseSummary>();

  addClient(summaries: readonly PortfolioExerciseSummary[]): void {
    for (const summary of summaries) {
      const known = this.#byId.get(summary.exerciseId);
      // The first summary is stored as it came. Merging builds a new object, so the caller's
      // summaries are never altered.
      this.#byId.set(summary.exerciseId, known ? merged(known, summary) : summary);
    }
  }

  /** The most widely trained first. */
  summaries(): PortfolioExerciseSummary[] {
    return [...this.#byId.values()].sort(
      (a, b) =>
        b.clientCount - a.clientCount ||
        b.totalSessions - a.totalSessions ||
        a.name.localeCompare(b.name),
    );
  }
}
