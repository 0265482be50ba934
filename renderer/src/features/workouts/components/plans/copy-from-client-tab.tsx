import { useTranslation } from 'react-i18next';
import {
  type CopyFromClientTabProps,
  PlanCopySource,
} from '@/features/plans/components/plan-copy-source';
import { useClientWorkoutPlans } from '@/features/plans/hooks/use-client-workout-plans';

/** Also the client's own plans: a copy with another start is how a race programme is moved. */
export function CopyFromClientTab(props: CopyFromClientTabProps) {
  const { t } = useTranslation();
  const { plans = [], ...query } = useClientWorkoutPlans(props.source.clientId);
  return (
    <>
      <p className="text-foreground-muted">{t('workouts.plans.copyHelp')}</p>
      <PlanCopySource
        {...props}
        texts={{
          pickClient: t('workouts.plans.searchForClient'),
          selectPlan: t('workouts.plans.selectPlanToCopy'),
          noPlans: t('workouts.plans.clientNoPlans'),
        }}
        query={query}
        plans={plans}
      />
    </>
  );
}
