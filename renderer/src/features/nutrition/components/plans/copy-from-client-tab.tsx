/*
 * Offers the plans of the client picked as the source of a copy, with a badge on an active one,
 * and leaves picking to the shared `PlanCopySource`.
 */
import { useTranslation } from 'react-i18next';
import { Badge } from '@/components/ui';
import {
  type CopyFromClientTabProps,
  PlanCopySource,
} from '@/features/plans/components/plan-copy-source';
import { useClientNutritionPlansToday } from '../../hooks/use-nutrition-plans';

export function CopyFromClientTab(props: CopyFromClientTabProps) {
  const { t } = useTranslation();
  // Without data the list is empty, and the rest of the query result is passed on.
  const { plans = [], ...query } = useClientNutritionPlansToday(props.source.clientId);
  const choices = plans.map(({ isActive, ...plan }) => ({
    ...plan,
    description: isActive && <Badge variant="success">{t('nutrition.plan.active')}</Badge>,
  }));
  const help = t('nutrition.plan.copyHelp');
  return <PlanCopySource {...props} help={help} query={query} plans={choices} />;
}
