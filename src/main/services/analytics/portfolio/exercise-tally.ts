import type { PortfolioExerciseSummary } from '@shared/analytics/portfolio-metrics';
import { groupBy } from '@shared/core/group-by';
import { roundTo } from '@shared/core/numbers';
import { epley1RM } from '@shared/training/personal-records';
import {
  isPrEligibleSet,
  type PerformedExercise,
  repsOf,
  weightOf,
} from '../client/session-detail';

/** Sums up a portfolio's exercises one client at a time, so that no sets need to be kept. */
export class ExerciseTally {
  readonly #byId = new Map<string, PortfolioExerciseSummary>();

  addClient(performed: readonly PerformedExercise[]): void {
    for (const [exerciseId, entries] of groupBy(performed, (entry) => entry.exerciseId)) {
      if (!exerciseId) continue;
      const known = this.#byId.get(exerciseId);
      const sets = entries
        .flatMap((entry) => entry.sets.filter(isPrEligibleSet))
        .map((set) => ({ weight: weightOf(set), reps: repsOf(set) }));
      const [best] = [
        ...sets,
        { weight: known?.bestWeight ?? 0, reps: known?.bestSetReps ?? 0 },
      ].sort((a, b) => b.weight - a.weight || b.reps - a.reps);
      const est1RM = Math.max(known?.est1RM ?? 0, ...sets.map((s) => epley1RM(s.weight, s.reps)));
      this.#byId.set(exerciseId, {
        exerciseId,
        name: known?.name || (entries[0]?.name ?? ''),
        clientCount: (known?.clientCount ?? 0) + 1,
        totalSessions: (known?.totalSessions ?? 0) + new Set(entries.map((e) => e.sessionId)).size,
        ...(est1RM > 0 && { est1RM: roundTo(est1RM, 1) }),
        bestWeight: best?.weight ?? 0,
        bestSetReps: best?.reps ?? 0,
      });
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
