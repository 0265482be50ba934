import { useIpcMutation } from '@/hooks/use-ipc-mutation';
import { queryKeys } from '@/lib/query/keys';
import type { PlanChange } from '../components/client-plan-row';
import { moveAlong, PLANS } from '../lib/move-along';

/** Saves a plan's period or phase as `moveAlong` does. Silent: its row shows a failure. */
export const usePlanChange = (entity: keyof typeof PLANS, clientId: string, planId: string) =>
  useIpcMutation(
    async (change: PlanChange) => ({
      success: true,
      data: await moveAlong(entity, clientId, planId, change),
    }),
    { invalidate: [entity, PLANS[entity][0]].map(queryKeys.entity.all), meta: { silent: true } },
  );
