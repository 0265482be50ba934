import { isOpenSet, type SetRow, type SetUpdates } from './session-writes';

/**
 * What no longer holds of an open set once another exercise has taken the place of its own: how heavy
 * and how fast it was to be, and the scale of the machine. Repetitions, effort and rest stay.
 */
export const outdatedTargets = (set: SetRow, loadUnit: string | null | undefined): SetUpdates =>
  isOpenSet(set)
    ? {
        planned_weight_kg: null,
        planned_tempo: null,
        planned_metrics: null,
        load_display_unit: loadUnit ?? null,
      }
    : {};
