import { useMemo, useState } from 'react';
import {
  matchesPlanFilter,
  orderPlans,
  type PlanFilter,
  type PlanListEntry,
} from '../lib/plan-list';

export interface PlanListControls extends PlanFilter {
  /** The opened plan is shown although the filter would hide it. */
  readonly openOutsideFilter: boolean;
  setAll(all: boolean): void;
  setSearch(search: string): void;
  setStatus(status: PlanFilter['status']): void;
}

export interface PlanListView<Plan extends PlanListEntry> extends PlanListControls {
  readonly ordered: readonly Plan[];
  visible(plan: Plan): boolean;
  /** A row that was ever opened stays mounted, hidden, so that a save in flight isn't lost. */
  shouldRender(plan: Plan): boolean;
}

export function usePlanListView<Plan extends PlanListEntry>(
  plans: readonly Plan[],
  today: string,
  expandedId: string | null,
): PlanListView<Plan> {
  const [all, setAll] = useState(false);
  const [search, setSearch] = useState('');
  const [status, setStatus] = useState<PlanFilter['status']>('all');
  const [opened, setOpened] = useState<readonly string[]>([]);
  if (expandedId !== null && !opened.includes(expandedId)) setOpened([...opened, expandedId]);

  const matches = (plan: Plan) => matchesPlanFilter(plan, today, { all, search, status });
  const visible = (plan: Plan) => plan.id === expandedId || matches(plan);
  return {
    ordered: useMemo(() => orderPlans(plans, today), [plans, today]),
    visible,
    shouldRender: (plan) => visible(plan) || opened.includes(plan.id),
    openOutsideFilter: plans.some((plan) => plan.id === expandedId && !matches(plan)),
    all,
    setAll,
    search,
    setSearch,
    status,
    setStatus,
  };
}
