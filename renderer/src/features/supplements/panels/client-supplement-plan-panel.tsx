/*
 * Shows a client's supplement plans, with a form to assign one and a toolbar for day overrides.
 * The wrapper gets the contract id and hands it to the inner panel, which needs it for both the
 * form and the toolbar. The inner panel passes its read of the plans to the shared plan hook, and
 * the hook's result drives the shared panel.
 */
import { WithWorkspaceContract } from '@/components/with-workspace-contract';
import type { PanelProps } from '@/features/contribution';
import { FeatureOverrideToolbar } from '@/features/day-overrides/components/feature-override-toolbar';
import { ClientPlanPanel } from '@/features/plans/components/client-plan-panel';
import { useClientPlans } from '@/features/plans/hooks/use-client-plans';
import { AssignPlanForm } from '../components/assign-plan-form';
import { SupplementPlanRow } from '../components/supplement-plan-row';
import { useClientSupplementPlans } from '../hooks/use-supplement-plans';

export function ClientSupplementPlanPanelWrapper(props: PanelProps) {
  return (
    <WithWorkspaceContract clientId={props.clientId}>
      {({ id }) => <ClientSupplementPlanPanel {...props} contractId={id} />}
    </WithWorkspaceContract>
  );
}

/**
 * Apart from the wrapper, so that its hooks run with a contract id already there. The form reports
 * the new plan's id on closing only in mode create; otherwise it closes with undefined.
 */
function ClientSupplementPlanPanel(props: PanelProps & { contractId: string }) {
  const { clientId, contractId } = props;
  const read = useClientSupplementPlans(clientId);
  const plans = useClientPlans({ ...props, kind: 'supplementPlan', read });
  return (
    <ClientPlanPanel
      plans={plans}
      form={
        <AssignPlanForm
          clientId={clientId}
          contractId={contractId}
          initialStartDate={plans.initialStartDate}
          onClose={() => plans.closeForm()}
          onAssigned={(planId, mode) => plans.closeForm(mode === 'create' ? planId : undefined)}
        />
      }
      Row={SupplementPlanRow}
    >
      <FeatureOverrideToolbar
        feature="supplement"
        clientContractId={contractId}
        calendar={plans.calendar}
      />
    </ClientPlanPanel>
  );
}
