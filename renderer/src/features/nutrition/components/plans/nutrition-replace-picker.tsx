/*
 * Shows two linked selects that build the payload of a day's replacement. The parent owns that
 * payload: the picker keeps no state and derives both selections from it at each render. Either
 * select reports a whole new payload through onChange. A template travels in the payload as a full
 * copy rather than an id, so it has to be matched against what the plans hold now.
 */
import { isSameJson } from '@shared/core/canonical-json';
import { textOrNull, type UnknownRecord } from '@shared/core/guards';
import {
  type NutritionDayTemplate,
  readDayTemplate,
  readDayTemplates,
} from '@shared/nutrition/day-template';
import { selectNutritionPlanForDay } from '@shared/nutrition/nutrition-day';
import { planCoversDay } from '@shared/nutrition/plan-terms';
import { useTranslation } from 'react-i18next';
import { ErrorState, Select } from '@/components/ui';
import type { DayOverridePanelProps } from '@/features/day-overrides/components/day-override-panel';
import { planLabel } from '@/features/plans/lib/plan-label';
import { formatNumber } from '@/lib/format';
import { useClientNutritionPlans } from '../../hooks/use-nutrition-plans';

/** Null for a replacement that also adjusts single targets, which no choice here could show. */
export const nutritionReplacePicker =
  (clientId: string): NonNullable<DayOverridePanelProps['replacePicker']> =>
  (payload, onChange, date) =>
    payload?.adjust === undefined ? (
      <NutritionReplacePicker
        clientId={clientId}
        payload={payload}
        date={date}
        onChange={onChange}
      />
    ) : null;

interface NutritionReplacePickerProps {
  clientId: string;
  payload: UnknownRecord | null;
  date: string;
  onChange: (payload: UnknownRecord | null) => void;
}

/** Another plan for the day, a day template's targets, or both. */
function NutritionReplacePicker({
  clientId,
  payload,
  date,
  onChange,
}: NutritionReplacePickerProps) {
  const { t } = useTranslation();
  const { plans = [], rows = [], error, refetch } = useClientNutritionPlans(clientId);
  if (error) return <ErrorState variant="compact" error={error} onRetry={refetch} />;

  // Null stands for the day's own plan, which the select shows as the empty value.
  const planId = textOrNull(payload?.nutrition_plan_id);
  // Nobody follows a plan outside its period, whatever the day names.
  const isOutOfPeriod = rows.some((row) => row.id === planId && !planCoversDay(row, date));
  const chosen = readDayTemplate(payload?.day_template);
  /** Plans from one source share its templates, whose targets may have been changed in any of them. */
  function templatesWith(id: string | null): NutritionDayTemplate[] {
    // Without an id, the plan that the day follows anyway takes the lead. The leading plan stands
    // in the list twice, and the filter keeps the first template of each id, so its version wins.
    // If it holds template x at 1800 kcal and another plan holds x at 2000, only the 1800 one is
    // offered.
    const followedId = id ?? selectNutritionPlanForDay(rows, date)?.id;
    return [...plans.filter((plan) => plan.id === followedId), ...plans]
      .flatMap(({ data }) => readDayTemplates(data))
      .filter((each, index, all) => all.findIndex((other) => other.id === each.id) === index);
  }
  const offered = templatesWith(planId);
  // Compares the whole content, not the id. A copy whose targets have since changed counts as not
  // offered and is appended as an option of its own, so two options can share an id.
  const isOffered = !chosen || offered.some((template) => isSameJson(template, chosen));
  // Its plan may have changed or lost it since.
  const templates = isOffered ? offered : [...offered, chosen];
  // Leaves out the key of an empty half, as spreading null adds nothing. With both halves empty
  // the payload itself is null.
  const change = (nutrition_plan_id: string | null, day_template: NutritionDayTemplate | null) =>
    onChange(
      nutrition_plan_id || day_template
        ? { ...(nutrition_plan_id && { nutrition_plan_id }), ...(day_template && { day_template }) }
        : null,
    );
  function changePlan(id: string | null): void {
    // Moves the choice to the new plan's version of the same template, with that plan's targets.
    // If no plan holds the id any more, the copy already chosen is kept.
    change(id, templatesWith(id).find((template) => template.id === chosen?.id) ?? chosen);
  }
  // Template options use their position as the value, since ids may repeat. Position 0 is the
  // string "0", which is truthy, so only the empty option leads to null.
  return (
    <div className="grid grid-cols-2 gap-4">
      <Select
        label={t('nutrition.replaceDay.plan')}
        hint={isOutOfPeriod ? t('nutrition.replaceDay.outOfPeriod') : undefined}
        options={[
          { value: '', label: t('nutrition.replaceDay.ownPlan') },
          ...plans.map((plan) => ({ value: plan.id, label: planLabel(plan) })),
        ]}
        value={planId ?? ''}
        onChange={({ target }) => changePlan(target.value || null)}
      />
      <Select
        label={t('nutrition.replaceDay.template')}
        hint={templates.length === 0 ? t('nutrition.replaceDay.noTemplates') : undefined}
        disabled={templates.length === 0}
        options={[
          { value: '', label: t('nutrition.replaceDay.ownTargets') },
          ...templates.map(({ name, calories }, index) => ({
            value: `${index}`,
            label: `${name} · ${formatNumber(calories)} kcal`,
          })),
        ]}
        value={chosen ? `${templates.findIndex((template) => isSameJson(template, chosen))}` : ''}
        onChange={({ target }) =>
          change(planId, (target.value && templates[Number(target.value)]) || null)
        }
      />
    </div>
  );
}
