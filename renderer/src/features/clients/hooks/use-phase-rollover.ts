/*
 * Brings a client's workout, nutrition and supplement plans into one shape, with the phase and
 * whether each is active, and offers the writes that move plans and habits to another phase. Plans
 * are updated one by one from here, whereas habits go out in a single request. Both writes
 * invalidate what they touched, so the lists are read again.
 */
import type { DesktopApi } from '@shared/bridge/bridge-members';
import { dateOnly } from '@shared/days/civil-day';
import { standingPlans } from '@shared/nutrition/nutrition-day';
import { useClientContracts } from '@/hooks/use-client-contracts';
import { useClientDay } from '@/hooks/use-client-day';
import { useClientPlanRows } from '@/hooks/use-client-plan-rows';
import { useIpcMutation } from '@/hooks/use-ipc-mutation';
import { ipc, unwrap } from '@/lib/ipc';
import { invalidateEntityQueries } from '@/lib/query/query-invalidation';
import { combineReads } from '@/lib/query/read-state';
import { entityInvalidationKeys } from '@/lib/query/table-reads';
import { useQueryClient } from '@/lib/query/view-query';
import { writeForEach } from '@/lib/write-for-each';
import type { PhaseBoundPlan, PlanRebindTarget } from '../lib/rollover-decisions';

/**
 * Leads from a plan's kind to the entity that stores it. The values also say what to invalidate
 * after a rebind, so a kind added here is covered there too.
 */
const PLAN_ENTITIES = {
  workout_plan: 'workoutPlans',
  nutrition_plan: 'nutritionPlans',
  supplement_plan: 'supplementPlans',
} as const;

/**
 * A missing `phase_id` becomes null, so that unbound plans have a single form to compare with.
 */
const boundPlan = (
  kind: PhaseBoundPlan['kind'],
  row: { readonly id: string; readonly phase_id?: string | null },
  name: string | null | undefined,
  isActive: boolean,
): PhaseBoundPlan => ({
  id: row.id,
  kind,
  name: name ?? '',
  phaseId: row.phase_id ?? null,
  isActive,
});

export function usePhaseBoundPlans(clientId: string) {
  const cache = useQueryClient();
  const { today } = useClientDay(clientId);
  const { data: contracts = [] } = useClientContracts(clientId);
  const workouts = useClientPlanRows('workoutPlans', clientId);
  const nutrition = useClientPlanRows('nutritionPlans', clientId);
  const supplements = useClientPlanRows('supplementPlans', clientId);
  const nutritionPlans = nutrition.rows ?? [];
  // Nutrition plans are judged together and against the contracts, not row by row like the others.
  // The `includes` below compares by identity, so it needs the very row objects that were passed
  // in.
  const standing = standingPlans(nutritionPlans, contracts, today);
  // The last day still counts: a plan that ends on 10 May is over from 11 May. Without an end,
  // today takes its place and the plan is never over.
  const isOver = ({ end_date }: { readonly end_date?: string | null }) =>
    (dateOnly(end_date) ?? today) < today;
  const plans = [
    ...(workouts.rows ?? []).map((row) =>
      boundPlan('workout_plan', row, row.name, !row.archived_at && !isOver(row)),
    ),
    ...nutritionPlans.map((row) =>
      boundPlan('nutrition_plan', row, row.name, standing.includes(row)),
    ),
    ...(supplements.rows ?? []).map((row) =>
      boundPlan(
        'supplement_plan',
        row,
        row.source_template_name,
        row.status === 'active' && !isOver(row),
      ),
    ),
  ];

  /** Writes `phase_id` alone: a whole row would overwrite what somebody else just changed. */
  async function rebindPlans(targets: readonly PlanRebindTarget[]): Promise<void> {
    const { failed } = await writeForEach(targets, async ({ id, kind, phaseId }) =>
      unwrap(await ipc.entity(PLAN_ENTITIES[kind]).update(id, { phase_id: phaseId })),
    );
    // Must come before the throw, because some plans may have been stored although others failed,
    // and the lists would go on showing their old phase.
    await invalidateEntityQueries(cache, ...Object.values(PLAN_ENTITIES));
    // Of several failures the caller learns only the first.
    if (failed[0]) throw failed[0].error;
  }

  return {
    plans,
    rebindPlans,
    ...combineReads(workouts, nutrition, supplements),
  };
}

/** One server transaction: it also records each carried habit's streak. */
export function useRolloverHabits() {
  const { mutateAsync } = useIpcMutation(
    (request: Parameters<DesktopApi['rolloverHabits']>[0]) => ipc.phases.rolloverHabits(request),
    {
      meta: { silent: true },
      invalidate: (['habits', 'habitStreaks', 'phases'] as const).flatMap((entity) =>
        entityInvalidationKeys(entity),
      ),
    },
  );
  return {
    rolloverHabits: (
      clientId: string,
      fromPhaseId: string,
      toPhaseId: string,
      habitIds: readonly string[],
    ) => mutateAsync({ clientId, fromPhaseId, toPhaseId, habitIds }),
  };
}
