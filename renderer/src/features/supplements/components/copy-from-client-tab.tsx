import { useTranslation } from 'react-i18next';
import { Badge } from '@/components/ui';
import {
  type CopyFromClientTabProps,
  PlanCopySource,
} from '@/features/plans/components/plan-copy-source';
import { enumLabel } from '@/lib/enum-label';
import { useClientSupplementPlans } from '../hooks/use-supplement-plans';
import { planStatusVariant } from '../lib/supplement-records';

export function CopyFromClientTab(props: CopyFromClientTabProps) {
  const { t } = useTranslation();
  const { plans = [], ...query } = useClientSupplementPlans(props.source.clientId);
  return (
    <div className="flex flex-col gap-2">
      <h4 className="font-medium">{t('supplements.plan.sourceClient')}</h4>
      <PlanCopySource
        {...props}
        query={query}
        plans={plans.map(({ status, ...plan }) => ({
          ...plan,
          description: (
            <Badge variant={planStatusVariant(status)}>
              {enumLabel(t, 'supplementPlanStatus', status, status)}
            </Badge>
          ),
        }))}
      />
    </div>
  );
}
