import { useTranslation } from 'react-i18next';
import { PlanSummary, type PlanSummaryProps } from '@/features/plans/components/plan-summary';
import { childrenOf } from '@/features/plans/lib/children-of';
import { useCompletePlanRows } from '@/hooks/use-complete-plan-rows';
import { doseLanguage, supplementDoseLine } from '../lib/dose-line';
import { repeatsOf } from '../lib/item-form';
import { toPlanItemView } from '../lib/supplement-records';

export function SupplementPlanSummary({ planId, ...days }: PlanSummaryProps) {
  const read = useCompletePlanRows(
    'supplementPlanItems',
    // As the plan's editor lists them.
    childrenOf('plan_id', planId, 'name'),
  );
  const language = doseLanguage(useTranslation().i18n.language);
  const lines = read.data?.items.map(toPlanItemView).map((item) => ({
    id: item.id,
    // The whole line: the strength alone would read as the dose of someone who takes two capsules.
    facts: [item.name, supplementDoseLine(item, language).line, ...item.scheduledTimes],
    rule: repeatsOf(item.rruleString, item.fixedDates),
  }));
  return <PlanSummary countKey="supplementsCount" read={read} lines={lines} {...days} />;
}
