/*
 * Shows a client's workout plans in the shared plan panel. The wrapper waits for a contract and
 * hands its id down; the inner component joins the workout query with the shared plan state, and
 * passes the result to the panel, the assignment form and the override toolbar.
 */
import { useTranslation } from 'react-i18next';
import { WithWorkspaceContract } from '@/components/with-workspace-contract';
import type { PanelProps } from '@/features/contribution';
import { FeatureOverrideToolbar } from '@/features/day-overrides/components/feature-override-toolbar';
import { ClientPlanPanel } from '@/features/plans/components/client-plan-panel';
import { useClientPlans } from '@/features/plans/hooks/use-client-plans';
import { useClientWorkoutPlans } from '@/features/plans/hooks/use-client-workout-plans';
import { AssignPlanForm } from '../components/plans/assign-plan-form';
import { PlanRow } from '../components/plans/plan-row';

/**
 * The inner panel is a component of its own because its hooks need a contract id, which is known
 * only inside this render function.
 */
export function ClientWorkoutPlanPanelWrapper(props: PanelProps) {
  return (
    <WithWorkspaceContract clientId={props.clientId}>
      {(contract) => (
        <ClientWorkoutPlanPanel
          {...props}
          contractId={contract.id}
          preparingContract={contract.status === 'pending'}
        />
      )}
    </WithWorkspaceContract>
  );
}

interface ClientWorkoutPlanPanelProps extends PanelProps {
  contractId: string;
  preparingContract: boolean;
}

/**
 * `preparingContract` is taken out first, so it does not reach useClientPlans with the other
 * props.
 */
function ClientWorkoutPlanPanel({ preparingContract, ...props }: ClientWorkoutPlanPanelProps) {
  const { t } = useTranslation();
  const { clientId, contractId } = props;
  const read = useClientWorkoutPlans(clientId);
  const plans = useClientPlans({ ...props, kind: 'workoutPlan', read });
  // After an assignment in the mode "create", closeForm gets the new plan's id; in other modes it
  // gets undefined, as when the form is simply closed.
  return (
    <ClientPlanPanel
      plans={plans}
      notice={
        preparingContract && (
          <p className="text-2xs text-foreground-muted">{t('workouts.plans.preparing')}</p>
        )
      }
      form={
        <AssignPlanForm
          clientId={clientId}
          contractId={contractId}
          initialStartDate={plans.initialStartDate}
          onClose={() => plans.closeForm()}
          onAssigned={(planId, mode) => plans.closeForm(mode === 'create' ? planId : undefined)}
        />
      }
      Row={PlanRow}
    >
      <FeatureOverrideToolbar
        feature="workout"
        clientContractId={contractId}
        calendar={plans.calendar}
      />
    </ClientPlanPanel>
  );
}
