import { finiteOrNull } from '@shared/core/numbers';
import { readCompleteRows } from '@/hooks/use-complete-plan-rows';
import { useEntityUpdate } from '@/hooks/use-entity';
import { whereEquals } from '@/lib/query/filters';
import { type Goal, type GoalValues, goalChanges } from '../lib/goal-form';

/** Saves an edited goal, and takes the amounts of its milestones along into another unit. */
export function useGoalUpdate() {
  const goals = useEntityUpdate('clientGoals');
  const milestones = useEntityUpdate('goalMilestones');
  return async (
    goal: Goal,
    values: GoalValues,
    initial: GoalValues,
    toStored: (amount: number) => number,
  ): Promise<void> => {
    const filters = [whereEquals('goal_id', goal.id)];
    const { items } =
      values.unit === initial.unit
        ? { items: [] }
        : await readCompleteRows('goalMilestones', { filters });
    const converted = items.flatMap(({ id, target_value }) => {
      const amount = finiteOrNull(target_value);
      const target = amount === null ? null : toStored(amount);
      return target === amount ? [] : { id, updates: { target_value: target } };
    });
    await Promise.all([
      goals.mutateAsync({ id: goal.id, updates: goalChanges(values, initial, goal) }),
      ...converted.map((change) => milestones.mutateAsync(change)),
    ]);
  };
}
