/*
 * Shows a client's nutrition plans and the form that assigns a new one. The state of the plans and
 * of the form lives in useClientPlans, shared with the generic plan panel; what is specific to
 * nutrition, namely the read, the form, the row and the replace picker, is plugged in here.
 */
import { WithWorkspaceContract } from '@/components/with-workspace-contract';
import type { PanelProps } from '@/features/contribution';
import { FeatureOverrideToolbar } from '@/features/day-overrides/components/feature-override-toolbar';
import { ClientPlanPanel } from '@/features/plans/components/client-plan-panel';
import { useClientPlans } from '@/features/plans/hooks/use-client-plans';
import { AssignPlanForm } from '../components/plans/assign-plan-form';
import { nutritionReplacePicker } from '../components/plans/nutrition-replace-picker';
import { PlanRow } from '../components/plans/plan-row';
import { useClientNutritionPlansToday } from '../hooks/use-nutrition-plans';

export function ClientNutritionPlanPanelWrapper(props: PanelProps) {
  return (
    <WithWorkspaceContract clientId={props.clientId}>
      {({ id }) => <ClientNutritionPlanPanel {...props} contractId={id} />}
    </WithWorkspaceContract>
  );
}

function ClientNutritionPlanPanel(props: PanelProps & { contractId: string }) {
  const { clientId, contractId } = props;
  const read = useClientNutritionPlansToday(clientId);
  // The read is passed in rather than made inside, and kind says which sort of plan it holds.
  const plans = useClientPlans({ ...props, kind: 'nutritionPlan', read });
  // One plans object serves the panel, the form and the toolbar, so they share the same start
  // date, readiness and calendar. Without a chosen date the form starts with an empty one.
  return (
    <ClientPlanPanel
      plans={plans}
      form={
        <AssignPlanForm
          clientId={clientId}
          contractId={contractId}
          initialStartDate={plans.form?.startDate ?? ''}
          isReady={plans.isReady}
          onClose={() => plans.closeForm()}
          // An inactive copy isn't in the overview: opening it keeps it in sight.
          onAssigned={(planId, mode) => plans.closeForm(mode === 'template' ? undefined : planId)}
        />
      }
      Row={PlanRow}
    >
      <FeatureOverrideToolbar
        feature="nutrition"
        clientContractId={contractId}
        replacePicker={nutritionReplacePicker(clientId)}
        calendar={plans.calendar}
      />
    </ClientPlanPanel>
  );
}
