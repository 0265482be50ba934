import type { RolloverBinding, RolloverKind } from '@shared/habits/phase-rollover';

/** By habit or plan id. Everything is carried unless it was switched off. */
export type CarryState = Readonly<Record<string, boolean>>;

export interface PhaseBoundPlan extends RolloverBinding {
  readonly kind: Exclude<RolloverKind, 'habit'>;
  readonly name: string;
}

export type PlanRebindTarget = Pick<PhaseBoundPlan, 'id' | 'kind' | 'phaseId'>;

type Listed = readonly { readonly id: string }[];

export const carries = (state: CarryState, id: string): boolean => state[id] !== false;

/** The server archives every other habit of the old phase. */
export const carriedHabitIds = (habits: Listed, state: CarryState): string[] =>
  habits.map(({ id }) => id).filter((id) => carries(state, id));

/** A plan that is left behind keeps running, without a phase. */
export const planRebindTargets = (
  plans: readonly PhaseBoundPlan[],
  state: CarryState,
  toPhaseId: string,
): PlanRebindTarget[] =>
  plans.map(({ id, kind }) => ({ id, kind, phaseId: carries(state, id) ? toPhaseId : null }));

const leftBehind = (bindings: Listed, state: CarryState): number =>
  bindings.filter(({ id }) => !carries(state, id)).length;

export const archivedHabitCount = leftBehind;
export const unboundPlanCount = leftBehind;
