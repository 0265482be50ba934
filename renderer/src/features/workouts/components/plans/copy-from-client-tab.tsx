import { useTranslation } from 'react-i18next';
import {
  type CopyFromClientTabProps,
  PlanCopySource,
} from '@/features/clients/components/plan-copy-source';
import { useClientContracts } from '@/features/clients/hooks/use-client-contracts';
import { useClientWorkoutPlans } from '../../hooks/use-workout-plans';

export function CopyFromClientTab(props: CopyFromClientTabProps) {
  const { t } = useTranslation();
  const contracts = useClientContracts(props.source.clientId);
  const contract = contracts.data?.find(({ status }) => status === 'active') ?? contracts.data?.[0];
  const list = useClientWorkoutPlans(contract?.id);
  const isLoading = contracts.isLoading || list.isLoading;
  const { error, refetch } = contracts.error ? contracts : list;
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
        query={{ isLoading, error, refetch }}
        plans={list.plans}
      />
    </>
  );
}
