import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { EmptyState, ErrorState, Spinner } from '@/components/ui';
import { ClientPlanListControls } from '@/features/clients/components/client-plan-list';
import {
  useClientSetupIntent,
  useOncePerRequest,
} from '@/features/clients/hooks/use-client-setup-intent';
import { usePlanListView } from '@/features/clients/hooks/use-plan-list-view';
import { planListStatus, planStartDay } from '@/features/clients/lib/plan-list';
import type { PanelProps } from '@/features/contribution';
import { FeatureOverrideToolbar } from '@/features/day-overrides/components/feature-override-toolbar';
import { useClientDay } from '@/hooks/use-client-day';
import { useTablePermission } from '@/hooks/use-table-permission';
import { AssignPlanForm } from '../components/plans/assign-plan-form';
import { nutritionReplacePicker } from '../components/plans/nutrition-replace-picker';
import { PlanRow } from '../components/plans/plan-row';
import { RowAction } from '../components/row-action';
import { WithWorkspaceContract } from '../components/with-workspace-contract';
import { useClientNutritionPlans } from '../hooks/use-nutrition-plans';

export function ClientNutritionPlanPanelWrapper(props: PanelProps) {
  const { t } = useTranslation();
  return (
    <WithWorkspaceContract
      clientId={props.clientId}
      noContract={<EmptyState icon="carrot" title={t('nutrition.plan.noContract')} />}
    >
      {(contractId) => <ClientNutritionPlanPanel {...props} contractId={contractId} />}
    </WithWorkspaceContract>
  );
}

function ClientNutritionPlanPanel({
  clientId,
  contractId,
  onExpandWorkspace,
}: PanelProps & { contractId: string }) {
  const { t } = useTranslation();
  const { canCreate } = useTablePermission('nutrition_plans');
  const { today, timezone } = useClientDay(clientId);
  const { plans, hasData, isLoading, error, refetch } = useClientNutritionPlans(contractId);
  const [form, setForm] = useState<{ startDate: string } | null>(null);
  const [openId, setOpenId] = useState<string | null>(null);
  const entries = plans.map((plan) => ({
    ...plan,
    listStartDate: planStartDay(plan.startDate, plan.createdAt, timezone),
    active: plan.isActive,
  }));
  const view = usePlanListView(entries, today, openId);

  function open(planId: string | null): void {
    setOpenId(planId);
    if (planId) onExpandWorkspace?.();
  }

  const request = useClientSetupIntent('nutritionPlan', clientId, contractId);
  useOncePerRequest(hasData ? request : undefined, ({ action, entityId, startDate = '' }) => {
    const planId = entityId ?? view.ordered[0]?.id;
    if (action === 'create' || !planId) setForm({ startDate });
    else open(planId);
  });

  return (
    <div className="flex flex-col gap-3">
      <div className="relative">
        <ClientPlanListControls family="Nutrition" view={view} />
        {canCreate && !form && (
          <RowAction
            icon="plus"
            variant="secondary"
            className="absolute top-0 right-0"
            onClick={() => setForm({ startDate: '' })}
          >
            {t('nutrition.plan.assign')}
          </RowAction>
        )}
      </div>
      {form && (
        <AssignPlanForm
          clientId={clientId}
          contractId={contractId}
          initialStartDate={form.startDate}
          isReady={hasData}
          onClose={() => setForm(null)}
          onAssigned={(planId, mode) => {
            setForm(null);
            // An inactive copy isn't in the overview: opening it keeps it in sight.
            if (mode !== 'template') open(planId);
          }}
        />
      )}
      {isLoading && <Spinner size="sm" />}
      {error && <ErrorState variant="compact" error={error} onRetry={refetch} />}
      {hasData && !form && !entries.some(view.visible) && (
        <EmptyState
          icon="carrot"
          title={t(view.all ? 'common.nothingFound' : 'nutrition.plan.empty')}
          description={t('nutrition.plan.emptyHelp')}
        />
      )}
      {view.ordered.filter(view.shouldRender).map((plan) => (
        <PlanRow
          key={plan.id}
          plan={plan}
          clientId={clientId}
          contractId={contractId}
          today={today}
          status={planListStatus(plan, today)}
          hidden={!view.visible(plan)}
          isOpen={plan.id === openId}
          onToggle={() => open(plan.id === openId ? null : plan.id)}
        />
      ))}
      <FeatureOverrideToolbar
        compact
        feature="nutrition"
        clientContractId={contractId}
        replacePicker={nutritionReplacePicker(contractId)}
      />
    </div>
  );
}
