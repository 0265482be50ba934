import { useState } from 'react';
import type { PanelProps } from '@/features/contribution';
import { useCalendarNavigation } from '@/hooks/use-calendar-navigation';
import { useClientDay } from '@/hooks/use-client-day';
import { useClientSetupIntent, useOncePerRequest } from '@/hooks/use-client-setup-intent';
import type { PlanKind } from '../lib/plan-kinds';
import {
  datedPlan,
  followingStart,
  type PlanListEntry,
  type PlanListStatus,
  planListStatus,
  type StoredPlan,
} from '../lib/plan-list';
import { usePlanListView } from './use-plan-list-view';

interface ClientPlansOptions<Plan extends StoredPlan> extends PanelProps {
  kind: PlanKind;
  contractId: string;
  read: {
    /** Undefined until they are read. */
    readonly plans: readonly Plan[] | undefined;
    readonly isLoading: boolean;
    readonly error: Error | null;
    refetch(): unknown;
  };
}

/** How a row of the list stands: unfolded or not, and kept out of sight when it was open before. */
export interface PlanRowState {
  readonly status: PlanListStatus;
  readonly isHidden: boolean;
  readonly isOpen: boolean;
  onToggle(): void;
}

export interface PlanRowProps<Plan> {
  readonly plan: Plan & PlanListEntry;
  readonly state: PlanRowState;
  readonly clientId: string;
  readonly contractId: string;
}

export type ClientPlans<Plan extends PlanListEntry> = ReturnType<typeof useClientPlans<Plan>>;

/** A client's plans of one kind: which are listed, which one is unfolded, and the form for another. */
export function useClientPlans<Plan extends StoredPlan>({
  kind,
  clientId,
  contractId,
  read,
  onExpandWorkspace,
}: ClientPlansOptions<Plan>) {
  const { today, timezone } = useClientDay(clientId);
  const plans = (read.plans ?? []).map((plan) => datedPlan(plan, timezone));
  const [form, setForm] = useState<{ readonly startDate: string } | null>(null);
  const [openId, setOpenId] = useState<string | null>(null);
  const view = usePlanListView(plans, today, openId);
  // A refetch that fails leaves the plans that are known.
  const isReady = read.plans !== undefined;

  function open(planId: string | null): void {
    setOpenId(planId);
    if (planId) onExpandWorkspace?.();
  }

  const request = useClientSetupIntent(kind, clientId, contractId);
  useOncePerRequest(isReady ? request : undefined, ({ action, entityId, startDate = '' }) => {
    const plan = entityId ? plans.find(({ id }) => id === entityId) : view.ordered[0];
    if (action === 'create' || (!plan && !entityId)) setForm({ startDate });
    else if (plan) open(plan.id);
  });

  return {
    kind,
    clientId,
    contractId,
    calendar: useCalendarNavigation(clientId, kind),
    read,
    view,
    isReady,
    form,
    initialStartDate: form?.startDate || followingStart(plans, { today, timezone }),
    startForm: () => setForm({ startDate: '' }),
    /** Unfolds the plan that the form made, if it is named. */
    closeForm(planId?: string): void {
      setForm(null);
      if (planId) open(planId);
    },
    rowState: (plan: (typeof plans)[number]): PlanRowState => ({
      status: planListStatus(plan, today),
      isHidden: !view.visible(plan),
      isOpen: plan.id === openId,
      onToggle: () => open(plan.id === openId ? null : plan.id),
    }),
  };
}
