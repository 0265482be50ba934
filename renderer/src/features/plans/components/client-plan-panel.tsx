/*
 * Lays out one kind of plan for a client: list controls, the button that starts an assignment, the
 * form, loading and error states, and the rows. The `plans` object brings the data, the view and
 * the state of each row; the caller brings the form and the component that draws a row. PLAN_KINDS
 * turns the kind into the table for permissions, the family for texts and the icon.
 */
import type { ComponentType, ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { Button, EmptyState, ErrorState, Spinner, UIcon } from '@/components/ui';
import { useTablePermission } from '@/hooks/use-table-permission';
import type { ClientPlans, PlanRowProps } from '../hooks/use-client-plans';
import { PLAN_KINDS } from '../lib/plan-kinds';
import { latestPlan, type PlanListEntry } from '../lib/plan-list';
import { ClientPlanListControls } from './client-plan-list';

interface ClientPlanPanelProps<Plan extends PlanListEntry> {
  plans: ClientPlans<Plan>;
  notice?: ReactNode;
  /** Shown while `plans.form` is set. */
  form: ReactNode;
  /**
   * Gets the plan, its row state and the ids of client and contract. The panel knows no more of a
   * plan than PlanListEntry.
   */
  Row: ComponentType<PlanRowProps<Plan>>;
  children?: ReactNode;
}

/** The list of a client's plans of one kind, with the form that assigns another above it. */
export function ClientPlanPanel<Plan extends PlanListEntry>({
  plans,
  notice,
  form,
  Row,
  children,
}: ClientPlanPanelProps<Plan>) {
  const { t } = useTranslation();
  const { kind, clientId, contractId, read, view, isReady, rowState } = plans;
  const { table, family, icon } = PLAN_KINDS[kind];
  // Decides whether the assign button exists. While the form is open the button is merely hidden,
  // not removed.
  const { canCreate } = useTablePermission(table);
  // Waits for `isReady`, so a list that is still loading isn't called empty. Matching counts here,
  // whereas the rows are chosen by `shouldRender`, a separate test.
  const isEmpty = isReady && !plans.form && !view.ordered.some(view.matches);
  // Taken from the unfiltered list, to tell "no plans" from "none that match".
  const hidden = latestPlan(view.ordered);
  // With no plan, the text explains how to begin. With plans but no match, the full list suggests
  // another search, and the overview names the latest plan and the list that has it.
  const whyHidden = view.all ? 'searchHelp' : 'notRunningHelp';
  return (
    <div className="flex flex-col gap-3">
      <div className="relative">
        <ClientPlanListControls family={family} view={view} />
        {canCreate && (
          <Button
            hidden={plans.form !== null}
            variant="secondary"
            size="sm"
            className="absolute top-0 right-0"
            onClick={plans.startForm}
          >
            <UIcon name="plus" size={14} />
            {t('clients.planList.assign')}
          </Button>
        )}
      </div>
      {notice}
      {plans.form && form}
      {read.isLoading && <Spinner size="sm" />}
      {read.error && <ErrorState variant="compact" error={read.error} onRetry={read.refetch} />}
      {isEmpty && (
        <EmptyState
          icon={icon}
          title={t(view.all ? 'common.nothingFound' : 'clients.planList.empty')}
          description={t(`clients.planList.${hidden ? whyHidden : 'emptyHelp'}`, {
            name: hidden?.name,
            list: t(`clients.planList.all${family}`),
          })}
        />
      )}
      {view.ordered.filter(view.shouldRender).map((plan) => (
        <Row key={plan.id} state={rowState(plan)} {...{ plan, clientId, contractId }} />
      ))}
      {children}
    </div>
  );
}
