import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Button, EmptyState, ErrorState, Spinner, UIcon } from '@/components/ui';
import { ClientPlanListControls } from '@/features/clients/components/client-plan-list';
import { useWorkspaceContract } from '@/features/clients/hooks/use-client-contracts';
import {
  useClientSetupIntent,
  useOncePerRequest,
} from '@/features/clients/hooks/use-client-setup-intent';
import { usePlanListView } from '@/features/clients/hooks/use-plan-list-view';
import { planListStatus, planStartDay } from '@/features/clients/lib/plan-list';
import type { PanelProps } from '@/features/contribution';
import { useClientDay } from '@/hooks/use-client-day';
import { useTablePermission } from '@/hooks/use-table-permission';
import { useAuthStore } from '@/stores/auth-store';
import { AssignPlanForm } from '../components/plans/assign-plan-form';
import { PlanRow } from '../components/plans/plan-row';
import { useClientWorkoutPlans } from '../hooks/use-workout-plans';

export function ClientWorkoutPlanPanelWrapper(props: PanelProps) {
  const { t } = useTranslation();
  const companyId = useAuthStore((state) => state.companyId);
  const { contract, contracts } = useWorkspaceContract(props.clientId);
  if (contracts.isLoading) return <Spinner size="sm" />;
  if (contracts.error && !contract)
    return <ErrorState variant="compact" error={contracts.error} onRetry={contracts.refetch} />;
  if (!contract) return <EmptyState icon="dumbbell" title={t('workouts.plans.noContract')} />;
  const isPreparing =
    contract.status === 'pending' &&
    !contract.deleted_at &&
    contract.client_id === props.clientId &&
    contract.company_id === companyId;
  return (
    <ClientWorkoutPlanPanel
      key={`${props.clientId}:${contract.id}`}
      {...props}
      contractId={contract.id}
      preparingContract={isPreparing}
    />
  );
}

interface ClientWorkoutPlanPanelProps extends PanelProps {
  contractId: string;
  preparingContract: boolean;
}

function ClientWorkoutPlanPanel({
  clientId,
  contractId,
  preparingContract,
  onExpandWorkspace,
}: ClientWorkoutPlanPanelProps) {
  const { t } = useTranslation();
  const { canCreate } = useTablePermission('workout_plans');
  const { today, timezone } = useClientDay(clientId);
  const { plans, isLoading, error, refetch } = useClientWorkoutPlans(contractId);
  const [form, setForm] = useState<{ startDate: string } | null>(null);
  const [openId, setOpenId] = useState<string | null>(null);
  const entries = plans.map((plan) => ({
    ...plan,
    listStartDate: planStartDay(plan.startDate, plan.createdAt, timezone),
    active: plan.isActive,
    archived: plan.archivedAt !== null,
  }));
  const view = usePlanListView(entries, today, openId);

  function open(planId: string | null): void {
    setOpenId(planId);
    if (planId) onExpandWorkspace?.();
  }

  const request = useClientSetupIntent('workoutPlan', clientId, contractId);
  useOncePerRequest(isLoading ? undefined : request, ({ action, entityId, startDate = '' }) => {
    const plan = entityId ? plans.find(({ id }) => id === entityId) : view.ordered[0];
    if (action === 'create' || (!plan && !entityId)) setForm({ startDate });
    else if (plan) open(plan.id);
  });

  return (
    <div className="flex flex-col gap-3">
      <div className="relative">
        <ClientPlanListControls family="Workout" view={view} />
        {canCreate && !form && (
          <Button
            variant="secondary"
            size="sm"
            className="absolute top-0 right-0"
            onClick={() => setForm({ startDate: '' })}
          >
            <UIcon name="plus" size={14} />
            {t('workouts.plans.assign')}
          </Button>
        )}
      </div>
      {preparingContract && (
        <p className="text-2xs text-foreground-muted">{t('workouts.plans.preparing')}</p>
      )}
      {form && (
        <AssignPlanForm
          clientId={clientId}
          contractId={contractId}
          initialStartDate={form.startDate}
          onClose={() => setForm(null)}
          onAssigned={(planId, mode) => {
            setForm(null);
            if (mode === 'create') open(planId);
          }}
        />
      )}
      {isLoading && <Spinner size="sm" />}
      {error && <ErrorState variant="compact" error={error} onRetry={refetch} />}
      {!isLoading && !error && !form && !entries.some(view.visible) && (
        <EmptyState
          icon="dumbbell"
          title={t(view.all ? 'common.nothingFound' : 'workouts.plans.empty')}
          description={t('workouts.plans.emptyHelp')}
        />
      )}
      {view.ordered.filter(view.shouldRender).map((plan) => (
        <PlanRow
          key={plan.id}
          plan={plan}
          clientId={clientId}
          contractId={contractId}
          status={planListStatus(plan, today)}
          anchorDay={plan.listStartDate}
          hidden={!view.visible(plan)}
          isOpen={plan.id === openId}
          onToggle={() => open(plan.id === openId ? null : plan.id)}
        />
      ))}
    </div>
  );
}
