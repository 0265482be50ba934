import { useMemo, useState } from 'react';
import {
  matchesPlanFilter,
  orderPlans,
  type PlanFilter,
  type PlanListEntry,
} from '../lib/plan-list';

export type PlanListView<Plan extends PlanListEntry> = ReturnType<typeof usePlanListView<Plan>>;
export type PlanListControls = Omit<
  PlanListView<PlanListEntry>,
  'ordered' | 'matches' | 'visible' | 'shouldRender'
>;

export function usePlanListView<Plan extends PlanListEntry>(
  plans: readonly Plan[],
  today: string,
  expandedId: string | null,
) {
  const [all, setAll] = useState(false);
  const [search, setSearch] = useState('');
  const [status, setStatus] = useState<PlanFilter['status']>('all');
  const [opened, setOpened] = useState<readonly string[]>([]);
  if (expandedId !== null && !opened.includes(expandedId)) setOpened([...opened, expandedId]);

  const matches = (plan: Plan) => matchesPlanFilter(plan, today, { all, search, status });
  const visible = (plan: Plan) => plan.id === expandedId || matches(plan);
  return {
    ordered: useMemo(() => orderPlans(plans, today), [plans, today]),
    matches,
    visible,
    /** A row that was ever opened stays mounted, hidden, so that a save in flight isn't lost. */
    shouldRender: (plan: Plan) => visible(plan) || opened.includes(plan.id),
    /** The opened plan is shown although the filter would hide it. */
    openOutsideFilter: plans.some((plan) => plan.id === expandedId && !matches(plan)),
    all,
    setAll,
    search,
    setSearch,
    status,
    setStatus,
  };
}
