/*
 * Shows a plan's daily targets for one day. They are resolved from the plan's data, the day and
 * the plan's start, and those with a value are joined into one line.
 */
import { resolveDailyTargets, toDateKey } from '@shared/nutrition/plan-data';
import type { TableRow } from '@shared/sdk/table-row';
import { useTranslation } from 'react-i18next';
import { formatDayMonth, formatNumber } from '@/lib/format';

const TARGETS = [
  ['calories', 'calories', 'kcal'],
  ['protein_g', 'protein', 'g'],
  ['carbs_g', 'carbs', 'g'],
  ['fat_g', 'fat', 'g'],
] as const;

interface NutritionPlanSummaryProps {
  plan: Pick<TableRow<'nutrition_plans'>, 'data' | 'start_date'>;
  day: string | Date;
}

export function NutritionPlanSummary({ plan, day }: NutritionPlanSummaryProps) {
  const { t } = useTranslation();
  const targets = resolveDailyTargets(plan.data, day, plan.start_date ?? null);
  // An empty array makes `flatMap` drop the entry. A target of 0 is dropped like a missing one,
  // and with none left the joined text is empty, so the "no targets" text shows instead.
  const values = TARGETS.flatMap(([field, label, unit]) => {
    const value = targets?.[field];
    return value ? `${t(`dayTemplates.${label}`)} ${formatNumber(value)} ${unit}` : [];
  });
  return (
    <div className="text-2xs text-foreground-muted">
      <p>{t('clients.planList.targetsFor', { date: formatDayMonth(toDateKey(day) ?? day) })}</p>
      <p className="figures">{values.join(' · ') || t('clients.planList.noTargets')}</p>
    </div>
  );
}
