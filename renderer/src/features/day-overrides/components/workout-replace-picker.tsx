/*
 * Lets the user pick one of the client's plans, then a workout of that plan, and reports each
 * choice as a payload. The contract leads to the client, the client to the plans, and the plan to
 * its workouts. The choice isn't stored here: both selects show `value`, so the parent has to pass
 * back what `onChange` gave it. Choosing a plan emits only its id, which drops a workout chosen
 * from the plan before.
 */
import { textOrNull, type UnknownRecord } from '@shared/core/guards';
import { useTranslation } from 'react-i18next';
import { ErrorState, Select } from '@/components/ui';
import { useClientWorkoutPlans } from '@/features/plans/hooks/use-client-workout-plans';
import { planLabel } from '@/features/plans/lib/plan-label';
import { dayLabels } from '@/features/plans/lib/workout-days';
import { useClientOfContract } from '@/hooks/use-client-of-contract';
import { useEntityPageAdvanced } from '@/hooks/use-entity';
import { whereEquals } from '@/lib/query/filters';
import { buildWorkoutReplacePayload, orderReplaceWorkouts } from '../lib/replace-payload';

export interface ReplacePickerProps {
  clientContractId: string | null;
  value: UnknownRecord | null;
  /**
   * Null once the plan is cleared. Clearing only the workout leaves `{ workout_plan_id }`, which
   * can't be saved as a replacement yet.
   */
  onChange: (payload: UnknownRecord | null) => void;
  disabled: boolean;
}

export function WorkoutReplacePicker(props: ReplacePickerProps) {
  const { clientContractId, value, onChange, disabled } = props;
  const { t } = useTranslation();
  const client = useClientOfContract(clientContractId);
  const plans = useClientWorkoutPlans(client.clientId);
  // Undefined while the plans load, and when there are none or several.
  const onlyPlan = plans.plans?.length === 1 ? plans.plans[0]?.id : undefined;
  // A choice in `value` wins over the only plan. That default isn't reported by itself: the parent
  // first gets it in the payload of a chosen workout. An empty id keeps the workouts from being
  // read.
  const planId = textOrNull(value?.workout_plan_id) ?? onlyPlan ?? '';
  const workouts = useEntityPageAdvanced(
    'workouts',
    { filters: [whereEquals('workout_plan_id', planId)], orderBy: 'day_index', limit: 200 },
    { enabled: planId !== '', allPages: true },
  );
  // Retrying refetches just the first read that failed; if another failed too, its error shows
  // next.
  const failed = [client, plans, workouts].find((read) => read.error);
  if (failed) return <ErrorState variant="compact" error={failed.error} onRetry={failed.refetch} />;
  const days = orderReplaceWorkouts(workouts.data?.items ?? [], planId);
  // Matched to `days` by index below, so both must come from the same sorted array.
  const labels = dayLabels(days);
  const hidden = t('workouts.plans.publication.hidden');
  return (
    <div className="grid grid-cols-2 gap-4">
      <Select
        label={t('workouts.overrides.replacePlan')}
        placeholder={t('workouts.overrides.replacePlanPlaceholder')}
        options={
          plans.plans?.map((plan) => ({
            value: plan.id,
            label: planLabel(plan, plan.isSeen ? undefined : hidden),
          })) ?? []
        }
        value={planId}
        disabled={disabled}
        onChange={({ target }) => onChange(target.value ? { workout_plan_id: target.value } : null)}
      />
      <Select
        label={t('workouts.overrides.replaceWorkout')}
        placeholder={t('workouts.overrides.replaceWorkoutPlaceholder')}
        options={days.map(({ id }, index) => ({ value: id, label: labels[index] ?? '' }))}
        value={textOrNull(value?.workout_id) ?? ''}
        disabled={disabled || !planId}
        onChange={({ target: { value: id } }) =>
          onChange(id ? buildWorkoutReplacePayload(id, planId) : { workout_plan_id: planId })
        }
      />
    </div>
  );
}
