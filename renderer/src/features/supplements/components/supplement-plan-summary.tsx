import { jsonList } from '@shared/core/json-column';
import { finiteOrNull } from '@shared/core/numbers';
import { useTranslation } from 'react-i18next';
import {
  childrenOf,
  PlanSummary,
  type PlanSummaryProps,
} from '@/features/plans/components/plan-summary';
import { useCompletePlanRows } from '@/hooks/use-complete-plan-rows';
import { doseLanguage, supplementDoseLine } from '../lib/dose-line';

export function SupplementPlanSummary({ planId, ...days }: PlanSummaryProps) {
  const read = useCompletePlanRows(
    'supplementPlanItems',
    // As the plan's editor lists them.
    childrenOf('plan_id', planId, 'name'),
    Boolean(planId),
  );
  const language = doseLanguage(useTranslation().i18n.language);
  const lines = read.data?.items.map((item) => {
    // The whole line: the strength alone would read as the dose of someone who takes two capsules.
    const { line } = supplementDoseLine({ ...item, amount: finiteOrNull(item.amount) }, language);
    return {
      id: item.id,
      facts: [item.name, line, ...jsonList(item.scheduled_times)],
      rule: item.rrule_string,
    };
  });
  return <PlanSummary countKey="supplementsCount" read={read} lines={lines} {...days} />;
}
