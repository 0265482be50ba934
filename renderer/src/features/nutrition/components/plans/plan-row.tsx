/*
 * Fills the shared ClientPlanRow with what is particular to a nutrition plan: the activation
 * button, summary, activity settings, notice and embedded editor. The plan and its display state
 * come in as props, while the client's other plans are read here to tell which one applies today.
 * Saving and deleting go through the mutations bound to this plan's id.
 */
import { earlierDay, laterDay } from '@shared/days/civil-day';
import { selectNutritionPlanForDay } from '@shared/nutrition/nutrition-day';
import { isWaiting } from '@shared/nutrition/waiting-plan';
import { useTranslation } from 'react-i18next';
import { Button } from '@/components/ui';
import { ClientPlanRow } from '@/features/plans/components/client-plan-row';
import type { PlanRowProps } from '@/features/plans/hooks/use-client-plans';
import { useAction } from '@/hooks/use-action';
import { useClientDay } from '@/hooks/use-client-day';
import { useTablePermission } from '@/hooks/use-table-permission';
import {
  useClientNutritionPlans,
  useDeleteNutritionPlan,
  useToggleNutritionPlanActive,
  useUpdateNutritionPlan,
} from '../../hooks/use-nutrition-plans';
import type { NutritionPlanDetail } from '../../lib/nutrition-records';
import { NutritionTemplateEditorPage } from '../../pages/nutrition-template-editor-page';
import { PlanActivitySettings } from '../activity/plan-activity-settings';
import { NutritionPlanSummary } from './nutrition-plan-summary';

export function PlanRow({ plan, state, clientId, contractId }: PlanRowProps<NutritionPlanDetail>) {
  const { t } = useTranslation();
  const { today } = useClientDay(clientId);
  // Decides here only whether the activation button appears.
  const { canEdit } = useTablePermission('nutrition_plans');
  const { updatePlan } = useUpdateNutritionPlan();
  const { toggleActive } = useToggleNutritionPlanActive();
  const { deletePlan } = useDeleteNutritionPlan();
  // Disables the activation button while a toggle is running, so a second click can't send the
  // opposite change.
  const { run, isBusy } = useAction();
  const { rows = [] } = useClientNutritionPlans(clientId);
  // Chosen among all the client's plans, not just this one, because an upcoming plan's notice
  // names what applies until it begins. An empty list, as before the plans load, yields no
  // followed plan.
  const followed = selectNutritionPlanForDay(rows, today);
  const { id, name, startDate, endDate, active } = plan;
  // The summary's day is today held within the plan's period. With today at 2026-03-10, a plan
  // from 2026-04-01 shows its first day, and one that ended on 2026-02-28 shows that last day.
  // Without a start, today is used. Without an end, '9' serves as the bound, since it sorts after
  // any day key beginning with 1 or 2. The start is applied before the end, so the end has the
  // last word.
  return (
    <ClientPlanRow
      kind="nutritionPlan"
      clientId={clientId}
      plan={plan}
      state={state}
      tab={{
        id: `nutrition-plan-${id}`,
        type: 'nutrition-plan',
        title: name,
        params: { templateId: id, clientId, clientContractId: contractId },
      }}
      actions={
        canEdit && (
          <Button
            variant={active ? 'ghost' : 'secondary'}
            size="sm"
            disabled={isBusy}
            onClick={() => run(() => toggleActive(id, !active))}
          >
            {t(active ? 'nutrition.plan.deactivate' : 'nutrition.plan.activate')}
          </Button>
        )
      }
      summary={
        <NutritionPlanSummary
          plan={{ data: plan.data, start_date: startDate }}
          day={earlierDay(laterDay(today, startDate ?? today), endDate ?? '9')}
        />
      }
      settings={<PlanActivitySettings plan={plan} userId={clientId} />}
      notice={
        state.status === 'upcoming' && (
          <p className="text-2xs text-foreground-muted">
            {isWaiting(plan) && `${t('nutrition.plan.waits')} `}
            {t(`nutrition.plan.${followed ? 'followed' : 'noneFollowed'}`, {
              name: followed?.name,
            })}
          </p>
        )
      }
      editor={
        <NutritionTemplateEditorPage
          embedded
          mode="plan"
          templateId={id}
          clientId={clientId}
          contractId={contractId}
        />
      }
      onSave={(updates) => updatePlan(id, updates)}
      onDelete={() => deletePlan(id)}
    />
  );
}
