import { useTranslation } from 'react-i18next';
import {
  type CopyFromClientTabProps,
  PlanCopySource,
} from '@/features/plans/components/plan-copy-source';
import { useClientWorkoutPlans } from '@/features/plans/hooks/use-client-workout-plans';
import { useCopySourceContract } from '@/hooks/use-client-contracts';
import { combineReads } from '@/lib/query/read-state';

export function CopyFromClientTab(props: CopyFromClientTabProps) {
  const { t } = useTranslation();
  const { contract, contracts } = useCopySourceContract(props.source.clientId);
  const list = useClientWorkoutPlans(contract?.id);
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
        query={combineReads(contracts, list)}
        plans={list.plans}
      />
    </>
  );
}
