import { useState } from 'react';
import { useIpcMutation } from '@/hooks/use-ipc-mutation';
import { finishBeforeClosing } from '@/lib/editors/finish-before-closing';
import { queryKeys } from '@/lib/query/keys';
import type { PlanChange } from '../components/client-plan-row';
import { type LeftBehind, moveAlong, PLANS } from '../lib/move-along';

/** Saves a plan's period or phase as `moveAlong` does. Silent: its row shows a failure. */
export function usePlanChange(entity: keyof typeof PLANS, clientId: string, planId: string) {
  const [leftBehind] = useState<LeftBehind>(() => new Map());
  return useIpcMutation(
    async (change: PlanChange) => ({
      success: true,
      data: await finishBeforeClosing(moveAlong(entity, clientId, planId, change, leftBehind)),
    }),
    { invalidate: [entity, PLANS[entity][0]].map(queryKeys.entity.all), meta: { silent: true } },
  );
}
