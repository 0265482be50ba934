/*
 * Offers the supplement plans of the chosen client for copying, by loading them and handing them
 * to the shared plan picker with a status badge each.
 */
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
  // The status is taken out of the plan and returns as a badge; its raw value is the fallback
  // label.
  const choices = plans.map(({ status, ...plan }) => ({
    ...plan,
    description: (
      <Badge variant={planStatusVariant(status)}>
        {enumLabel(t, 'supplementPlanStatus', status, status)}
      </Badge>
    ),
  }));
  const help = t('supplements.plan.copyHelp');
  return <PlanCopySource {...props} help={help} query={query} plans={choices} />;
}
