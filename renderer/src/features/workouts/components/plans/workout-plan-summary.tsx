import { inDayOrder } from '@shared/training/workout-order';
import {
  childrenOf,
  PlanSummary,
  type PlanSummaryProps,
} from '@/features/plans/components/plan-summary';
import { onlyDate } from '@/features/plans/lib/workout-days';
import { useCompletePlanRows } from '@/hooks/use-complete-plan-rows';

export function WorkoutPlanSummary({ planId, anchorDay }: PlanSummaryProps) {
  const read = useCompletePlanRows(
    'workouts',
    childrenOf('workout_plan_id', planId, 'id'),
    Boolean(planId),
  );
  const lines =
    read.data &&
    inDayOrder(read.data.items).map(({ id, name, specific_dates, scheduled_time, rrule }) => ({
      id,
      facts: [name, onlyDate(specific_dates), scheduled_time],
      rule: rrule,
    }));
  return <PlanSummary countKey="workoutsCount" read={read} lines={lines} anchorDay={anchorDay} />;
}
