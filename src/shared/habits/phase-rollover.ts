/** Which ended phases still hold habits or plans. `today` is always the client's day. */

export interface RolloverPhase {
  readonly id: string;
  readonly name: string;
  readonly startDate: string;
  /** Empty for a phase that never ends. */
  readonly endDate?: string | null | undefined;
  readonly isTemplate?: boolean;
  readonly deleted?: boolean;
}

export interface RolloverHabit {
  readonly id: string;
  readonly phaseId: string | null;
  /** False also for whatever is archived. */
  readonly isActive: boolean;
  readonly deleted?: boolean;
}

export type RolloverKind = 'habit' | 'workout_plan' | 'nutrition_plan' | 'supplement_plan';

export interface RolloverBinding extends RolloverHabit {
  readonly kind: RolloverKind;
}

export function phaseLifecycle(
  { startDate, endDate }: Pick<RolloverPhase, 'startDate' | 'endDate'>,
  today: string,
): 'upcoming' | 'active' | 'ended' {
  // Day keys compare as text, and the slice drops a time part if there is one. The end day still
  // counts: a phase that ends on 2026-02-28 is active on that day and ended from 2026-03-01. An
  // empty, null or missing end skips this test.
  if (endDate && endDate.slice(0, 10) < today) return 'ended';
  return startDate.slice(0, 10) > today ? 'upcoming' : 'active';
}

const isLive = ({ isTemplate, deleted }: RolloverPhase): boolean => !isTemplate && !deleted;

/** The most recently ended first. */
export function endedPhasesWithBindings(
  phases: readonly RolloverPhase[],
  bindings: readonly RolloverBinding[],
  today: string,
) {
  return phases
    .filter((phase) => isLive(phase) && phaseLifecycle(phase, today) === 'ended')
    .toSorted((a, b) => (b.endDate ?? '').localeCompare(a.endDate ?? ''))
    .flatMap((phase) => {
      // Built anew for each phase and with a list for every kind, so the push below needs no check
      // and a kind without bindings reads as an empty list.
      const byKind: Record<RolloverKind, string[]> = {
        habit: [],
        workout_plan: [],
        nutrition_plan: [],
        supplement_plan: [],
      };
      const bound = bindings.filter(
        ({ phaseId, isActive, deleted }) => phaseId === phase.id && isActive && !deleted,
      );
      for (const { kind, id } of bound) byKind[kind].push(id);
      // flatMap removes the empty list, so an ended phase without live bindings leaves no entry.
      return bound.length > 0 ? { phase, byKind } : [];
    });
}

export const endedPhasesWithHabits = (
  phases: readonly RolloverPhase[],
  habits: readonly RolloverHabit[],
  today: string,
) =>
  endedPhasesWithBindings(
    phases,
    habits.map((habit) => ({ ...habit, kind: 'habit' })),
    today,
  ).map(({ phase, byKind }) => ({ phase, habitIds: byKind.habit }));

/** The successor is the earliest phase that starts after the ended one and hasn't ended itself. */
export function pendingPhaseRollover(
  phases: readonly RolloverPhase[],
  bindings: readonly RolloverBinding[],
  today: string,
) {
  // Phases that already run qualify as well as upcoming ones. The sort lets `find` below return
  // the earliest.
  const candidates = phases
    .filter((phase) => isLive(phase) && phaseLifecycle(phase, today) !== 'ended')
    .toSorted((a, b) => a.startDate.localeCompare(b.startDate));
  // An ended phase without a successor is passed over, and an older one may still give a result.
  // For a phase that started on 2026-02-01, one running since 2026-01-01 is no successor, and a
  // start on 2026-03-02 wins over 2026-05-01.
  for (const { phase: from, byKind } of endedPhasesWithBindings(phases, bindings, today)) {
    const to = candidates.find(({ startDate }) => startDate > from.startDate);
    if (to) return { from, to, byKind };
  }
  return null;
}
