import { contractTerms, withinContract } from '@shared/contracts/contract-life';
import { dateOnly } from '@shared/days/civil-day';
import { useClientContracts } from '@/hooks/use-client-contracts';
import { useClientDay } from '@/hooks/use-client-day';
import { useCompletePlanRows } from '@/hooks/use-complete-plan-rows';
import { whereIn } from '@/lib/query/filters';
import type { PlanKind } from '../lib/plan-kinds';

/** Supplements aren't listed here: their panel shows the client's plans of every contract. */
const ENTITIES = { workoutPlan: 'workoutPlans', nutritionPlan: 'nutritionPlans' } as const;

/** Another contract of the client with a current or upcoming plan, which this one's panel lacks. */
export function useContractWithPlans(
  kind: PlanKind,
  clientId: string,
  contractId: string,
  isWanted: boolean,
) {
  const { today } = useClientDay(clientId);
  const contracts = useClientContracts(clientId).data ?? [];
  const others = contracts.filter(({ id }) => id !== contractId);
  const { data } = useCompletePlanRows(
    kind === 'nutritionPlan' ? ENTITIES.nutritionPlan : ENTITIES.workoutPlan,
    {
      filters: [
        whereIn(
          'client_contract_id',
          others.map(({ id }) => id),
        ),
      ],
    },
    isWanted && kind in ENTITIES && others.length > 0,
  );
  const terms = contractTerms(contracts, today);
  const isOpen = (plan: NonNullable<typeof data>['items'][number]) => {
    const own = { from: dateOnly(plan.start_date), to: dateOnly(plan.end_date) };
    const term = withinContract(own, plan.client_contract_id, terms);
    return plan.is_active !== false && !plan.archived_at && term && (term.to ?? today) >= today;
  };
  const plan = data?.items.find(isOpen);
  return others.find(({ id }) => id === plan?.client_contract_id);
}
