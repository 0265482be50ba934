/*
 * Saves an edited goal together with the milestones that depend on its unit. `updateGoal` gathers
 * the changes in one `WriteSet` and stores them at the end, and `useGoalUpdate` runs it as a
 * mutation that invalidates both goals and milestones.
 */
import { finiteOrNull } from '@shared/core/numbers';
import { useIpcMutation } from '@/hooks/use-ipc-mutation';
import { WriteSet } from '@/lib/ipc';
import { fetchAllEntityRows } from '@/lib/query/fetch-all-entity-rows';
import { whereEquals } from '@/lib/query/filters';
import { entityInvalidationKeys } from '@/lib/query/table-reads';
import { type Goal, type GoalValues, goalChanges } from '../lib/goal-form';

type ToStored = (amount: number) => number;

/** Takes the amounts of its milestones along into another unit. */
async function updateGoal(
  goal: Goal,
  values: GoalValues,
  initial: GoalValues,
  toStored: ToStored,
): Promise<void> {
  const writes = new WriteSet();
  writes.update('clientGoals', goal.id, goalChanges(values, initial, goal));
  const filters = [whereEquals('goal_id', goal.id)];
  // Milestones are read only when the unit changes, since other edits leave their amounts valid.
  const milestones =
    values.unit === initial.unit ? [] : await fetchAllEntityRows('goalMilestones', { filters });
  for (const { id, target_value } of milestones) {
    const amount = finiteOrNull(target_value);
    const target = amount === null ? null : toStored(amount);
    // Without a finite amount both sides are null and the milestone is left alone, as is one whose
    // amount the conversion doesn't change.
    if (target !== amount) writes.update('goalMilestones', id, { target_value: target });
  }
  await writes.store();
}

export function useGoalUpdate() {
  const { mutateAsync } = useIpcMutation(
    async (edit: Parameters<typeof updateGoal>) => ({
      success: true,
      data: await updateGoal(...edit),
    }),
    { invalidate: entityInvalidationKeys('clientGoals', entityInvalidationKeys('goalMilestones')) },
  );
  return (...edit: Parameters<typeof updateGoal>) => mutateAsync(edit);
}
