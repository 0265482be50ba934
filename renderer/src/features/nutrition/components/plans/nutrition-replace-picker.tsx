import { textOrNull, type UnknownRecord } from '@shared/core/guards';
import { readDayTemplate, readDayTemplates } from '@shared/nutrition/day-template';
import { selectNutritionPlanForDay } from '@shared/nutrition/nutrition-day';
import { planCoversDay } from '@shared/nutrition/plan-terms';
import { formatUpTo } from '@shared/text/format-number';
import { joinFacts } from '@shared/text/join-facts';
import { useTranslation } from 'react-i18next';
import { ErrorState, Select } from '@/components/ui';
import type { DayOverridePanelProps } from '@/features/day-overrides/components/day-override-panel';
import { formatCalendarDate } from '@/lib/format';
import { useClientNutritionPlans } from '../../hooks/use-nutrition-plans';

/** Null for a replacement that also adjusts single targets, which no choice here could show. */
export const nutritionReplacePicker =
  (contractId: string | null): NonNullable<DayOverridePanelProps['replacePicker']> =>
  (payload, onChange, date) =>
    payload?.adjust === undefined ? (
      <NutritionReplacePicker
        contractId={contractId}
        payload={payload}
        date={date}
        onChange={onChange}
      />
    ) : null;

interface NutritionReplacePickerProps {
  contractId: string | null;
  payload: UnknownRecord | null;
  date: string;
  onChange: (payload: UnknownRecord | null) => void;
}

/** Another plan for the day, a day template's targets, or both. */
function NutritionReplacePicker({
  contractId,
  payload,
  date,
  onChange,
}: NutritionReplacePickerProps) {
  const { t, i18n } = useTranslation();
  const { plans, rows = [], error, refetch } = useClientNutritionPlans(contractId);
  if (error) return <ErrorState variant="compact" error={error} onRetry={refetch} />;

  const planId = textOrNull(payload?.nutrition_plan_id);
  // Nobody follows a plan outside its period, whatever the day names.
  const isOutOfPeriod = plans.some(
    ({ id, startDate, endDate }) =>
      id === planId && !planCoversDay({ start_date: startDate, end_date: endDate }, date),
  );
  const chosen = readDayTemplate(payload?.day_template);
  const followedId = planId ?? selectNutritionPlanForDay(rows, date)?.id;
  const followedFirst = [
    ...plans.filter(({ id }) => id === followedId),
    ...plans.filter(({ id }) => id !== followedId),
  ];
  // Plans from one source share its templates, whose targets may have been changed in any of them.
  // A chosen one may be gone from all.
  const templates = [
    ...(chosen ? [chosen] : []),
    ...followedFirst.flatMap(({ data }) => readDayTemplates(data)),
  ].filter(({ id }, index, all) => all.findIndex((other) => other.id === id) === index);
  const change = (nutrition_plan_id: string | null, day_template = chosen) =>
    onChange(
      nutrition_plan_id || day_template
        ? { ...(nutrition_plan_id && { nutrition_plan_id }), ...(day_template && { day_template }) }
        : null,
    );
  return (
    <div className="grid grid-cols-2 gap-4">
      <Select
        label={t('nutrition.replaceDay.plan')}
        hint={isOutOfPeriod ? t('nutrition.replaceDay.outOfPeriod') : undefined}
        options={[
          { value: '', label: t('nutrition.replaceDay.ownPlan') },
          ...plans.map(({ id, name, startDate }) => ({
            value: id,
            label: joinFacts(name, startDate && formatCalendarDate(startDate)),
          })),
        ]}
        value={planId ?? ''}
        onChange={({ target }) => change(target.value || null)}
      />
      <Select
        label={t('nutrition.replaceDay.template')}
        hint={templates.length === 0 ? t('nutrition.replaceDay.noTemplates') : undefined}
        disabled={templates.length === 0}
        options={[
          { value: '', label: t('nutrition.replaceDay.ownTargets') },
          ...templates.map(({ id, name, calories }) => ({
            value: id,
            label: `${name} · ${formatUpTo(calories, 0, i18n.language)} kcal`,
          })),
        ]}
        value={chosen?.id ?? ''}
        onChange={({ target }) =>
          change(planId, templates.find(({ id }) => id === target.value) ?? null)
        }
      />
    </div>
  );
}
