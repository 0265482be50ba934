import { joinFacts } from '@shared/text/join-facts';
import { useTranslation } from 'react-i18next';
import { Badge } from '@/components/ui';
import {
  type CopyFromClientTabProps,
  PlanCopySource,
} from '@/features/plans/components/plan-copy-source';
import { formatCalendarDate } from '@/lib/format';
import { useClientNutritionPlansToday } from '../../hooks/use-nutrition-plans';

export function CopyFromClientTab(props: CopyFromClientTabProps) {
  const { t } = useTranslation();
  const { plans = [], ...query } = useClientNutritionPlansToday(props.source.clientId);
  return (
    <div className="flex flex-col gap-2">
      <h4 className="font-medium">{t('nutrition.plan.sourceClient')}</h4>
      <PlanCopySource
        {...props}
        texts={{
          pickClient: t('nutrition.plan.pickClientToCopy'),
          selectPlan: t('nutrition.plan.selectPlan'),
          noPlans: t('nutrition.plan.noPlansToCopy'),
        }}
        query={query}
        plans={plans.map(({ id, name, startDate, isActive }) => ({
          id,
          name: joinFacts(name, startDate && formatCalendarDate(startDate)),
          description: isActive && <Badge variant="success">{t('nutrition.plan.active')}</Badge>,
        }))}
      />
    </div>
  );
}
