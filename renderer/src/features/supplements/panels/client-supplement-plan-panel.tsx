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
import { FeatureOverrideToolbar } from '@/features/day-overrides/components/feature-override-toolbar';
import { useClientDay } from '@/hooks/use-client-day';
import { useTablePermission } from '@/hooks/use-table-permission';
import { openTab } from '@/stores/layout-store';
import { AssignPlanForm } from '../components/assign-plan-form';
import { SupplementPlanRow } from '../components/supplement-plan-row';
import { usePlanAssignment } from '../hooks/use-plan-assignment';
import { useClientSupplementPlans } from '../hooks/use-supplement-plans';
import { supplementPlanTab } from '../lib/supplement-library';

export function ClientSupplementPlanPanelWrapper(props: PanelProps) {
  const { t } = useTranslation();
  const { contract, contracts } = useWorkspaceContract(props.clientId);
  if (contract)
    return (
      <ClientSupplementPlanPanel
        key={`${props.clientId}:${contract.id}`}
        {...props}
        clientContractId={contract.id}
      />
    );
  if (contracts.isLoading) return <Spinner size="sm" />;
  if (contracts.error)
    return <ErrorState variant="compact" error={contracts.error} onRetry={contracts.refetch} />;
  return (
    <EmptyState
      icon="flask"
      title={t('supplements.plan.noContract')}
      description={t('supplements.plan.noContractDesc')}
    />
  );
}

function ClientSupplementPlanPanel({
  clientId,
  clientContractId,
  onExpandWorkspace,
}: PanelProps & { clientContractId: string }) {
  const { t } = useTranslation();
  const { canCreate } = useTablePermission('supplement_plans');
  const { today, timezone } = useClientDay(clientId);
  const { plans, isLoading, error, refetch } = useClientSupplementPlans(clientId);
  const [form, setForm] = useState<{ startDate: string }>();
  const [openId, setOpenId] = useState<string | null>(null);
  const entries = plans.map((plan) => ({
    ...plan,
    description: plan.notes,
    listStartDate: planStartDay(plan.startDate, plan.assignedAt, timezone),
    active: plan.status === 'active',
    archived: plan.status === 'archived',
  }));
  const view = usePlanListView(entries, today, openId);

  function open(planId: string | null): void {
    setOpenId(planId);
    if (planId) onExpandWorkspace?.();
  }
  const assignment = usePlanAssignment(clientContractId, (planId, mode) => {
    setForm(undefined);
    if (mode === 'create') open(planId);
  });
  const request = useClientSetupIntent('supplementPlan', clientId, clientContractId);
  useOncePerRequest(isLoading ? undefined : request, ({ action, entityId, startDate = '' }) => {
    const planId = entityId ?? view.ordered[0]?.id;
    if (action === 'create' || !planId) setForm({ startDate });
    else open(planId);
  });

  return (
    <div className="flex flex-col gap-3">
      <div className="relative">
        <ClientPlanListControls family="Supplement" view={view} />
        {canCreate && !form && (
          <Button
            variant="secondary"
            size="sm"
            className="absolute top-0 right-0"
            onClick={() => setForm({ startDate: '' })}
          >
            <UIcon name="plus" size={14} />
            {t('supplements.plan.assign')}
          </Button>
        )}
      </div>
      {assignment.partialPlanId && (
        <ErrorState
          variant="compact"
          message={assignment.failure}
          retryLabel={t('supplements.plan.removePartial')}
          retryDisabled={assignment.isBusy}
          onRetry={assignment.removePartial}
        />
      )}
      {form && (
        <AssignPlanForm
          clientId={clientId}
          initialStartDate={form.startDate}
          assignment={assignment}
          onClose={() => {
            setForm(undefined);
            assignment.dismissFailure();
          }}
        />
      )}
      {isLoading && <Spinner size="sm" />}
      {error && <ErrorState variant="compact" error={error} onRetry={refetch} />}
      {!isLoading && !error && !form && !entries.some(view.visible) && (
        <EmptyState
          icon="flask"
          title={t(view.all ? 'common.nothingFound' : 'supplements.plan.empty')}
          description={t('supplements.plan.emptyHelp')}
        />
      )}
      {view.ordered.filter(view.shouldRender).map((plan) => (
        <SupplementPlanRow
          key={plan.id}
          plan={plan}
          clientId={clientId}
          listStatus={planListStatus(plan, today)}
          hidden={!view.visible(plan)}
          isOpen={plan.id === openId}
          onToggle={() => open(plan.id === openId ? null : plan.id)}
          onOpenTab={() => openTab(supplementPlanTab(plan, clientId, clientContractId))}
        />
      ))}
      <FeatureOverrideToolbar compact feature="supplement" clientContractId={clientContractId} />
    </div>
  );
}
