import { useTranslation } from 'react-i18next';
import {
  type CopyFromClientTabProps,
  PlanCopySource,
} from '@/features/plans/components/plan-copy-source';
import { useClientWorkoutPlans } from '@/features/plans/hooks/use-client-workout-plans';

export function CopyFromClientTab(props: CopyFromClientTabProps) {
  const { t } = useTranslation();
  const { plans = [], ...query } = useClientWorkoutPlans(props.source.clientId);
  return (
    <>
      <p className="text-foreground-muted">{t('workouts.plans.copyHelp')}</p>
      <PlanCopySource {...props} query={query} plans={plans} />
    </>
  );
}
