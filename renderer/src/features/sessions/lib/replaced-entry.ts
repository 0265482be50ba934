import type { RowFields, TableRow } from '@shared/sdk/table-row';
import { resolveItemDisplayStatus } from '@shared/training/session-status';
import type { SetRow, SetUpdates } from './session-writes';

const NAMED = ['exercise_id', 'equipment_variant_id'] as const;

/** Whether an entry is trained with another exercise, or on another machine, than its plan names. */
export const isReplaced = (
  planned: RowFields<'workout_exercises', (typeof NAMED)[number]>,
  trained: TableRow<'workout_session_exercises'>,
): boolean =>
  NAMED.some((column) => {
    const [before, now] = [planned[column], trained[column]];
    return Boolean(before && now) && before !== now;
  });

/**
 * What no longer holds of an open set of such an entry: how heavy and how fast it was to be, and the
 * scale of the machine. Repetitions, effort and rest stay.
 */
export const outdatedTargets = (set: SetRow, loadUnit: string | null | undefined): SetUpdates =>
  resolveItemDisplayStatus(set.status, true) === 'not_done'
    ? {
        planned_weight_kg: null,
        planned_tempo: null,
        planned_metrics: null,
        load_display_unit: loadUnit ?? null,
      }
    : {};
