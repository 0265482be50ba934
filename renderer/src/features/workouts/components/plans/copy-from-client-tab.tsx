/*
 * Loads the workout plans of the client chosen as the source and hands them to the shared copy
 * picker, with an empty list as long as there are none.
 */
import { useTranslation } from 'react-i18next';
import {
  type CopyFromClientTabProps,
  PlanCopySource,
} from '@/features/plans/components/plan-copy-source';
import { useClientWorkoutPlans } from '@/features/plans/hooks/use-client-workout-plans';

export function CopyFromClientTab(props: CopyFromClientTabProps) {
  const { t } = useTranslation();
  const { plans = [], ...query } = useClientWorkoutPlans(props.source.clientId);
  const help = t('workouts.plans.copyHelp');
  return <PlanCopySource {...props} help={help} query={query} plans={plans} />;
}
