/*
 * Sums up a plan with one line for each workout, in day order: its name, fixed dates, time and
 * repeat rule. The lines stay undefined until the workouts are read. The plan's first and last day
 * go both into the wording of the fixed dates and on to the summary.
 */
import { clock } from '@shared/days/time-of-day';
import { inDayOrder } from '@shared/training/workout-order';
import { PlanSummary, type PlanSummaryProps } from '@/features/plans/components/plan-summary';
import { childrenOf } from '@/features/plans/lib/children-of';
import { useCompletePlanRows } from '@/hooks/use-complete-plan-rows';
import { describeFixedDates } from '@/lib/rrule/rrule-utils';

export function WorkoutPlanSummary({ planId, ...days }: PlanSummaryProps) {
  const read = useCompletePlanRows('workouts', childrenOf('workout_plan_id', planId));
  const lines =
    read.data &&
    inDayOrder(read.data.items).map(({ id, name, specific_dates, scheduled_time, rrule }) => ({
      id,
      facts: [
        name,
        describeFixedDates(specific_dates, days.anchorDay, days.lastDay),
        clock(scheduled_time),
      ],
      rule: rrule,
    }));
  return <PlanSummary countKey="workoutsCount" read={read} lines={lines} {...days} />;
}
