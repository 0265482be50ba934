import type { TableRow } from '@shared/sdk/table-row';
import { daysPutOff, movedSchedule } from '@shared/training/moved-schedule';
import { isAssignedPlan } from '@shared/training/planned-days';
import { clientDay } from '@/hooks/use-client-day';
import { useEntityWrites } from '@/hooks/use-entity';
import { finishBeforeClosing } from '@/lib/editors/finish-before-closing';
import { flushPendingEditorWrite } from '@/lib/editors/pending-editor-writes';
import { fetchAllEntityRows } from '@/lib/query/fetch-all-entity-rows';
import { childrenOf } from '../lib/children-of';
import type { PlanListEntry } from '../lib/plan-list';

const PLAN_IDS = { workouts: 'workout_plan_id', supplementPlanItems: 'plan_id' } as const;

/**
 * Until a plan begins, the fixed dates and last days of what is in it go along with its start, as in a
 * copy. Returns by how many days.
 */
export function useMoveAlong(entity: keyof typeof PLAN_IDS, clientId: string) {
  const { update } = useEntityWrites(entity);

  async function move(planId: string, days: number): Promise<void> {
    await flushPendingEditorWrite(planId);
    const rows = await fetchAllEntityRows(entity, childrenOf(PLAN_IDS[entity], planId));
    for (const row of rows) {
      const updates = movedSchedule(row, days);
      if (Object.keys(updates).length > 0) await update(row.id, updates);
    }
  }
  return async (
    { id, listStartDate }: PlanListEntry,
    saved: Partial<TableRow<'workout_plans'>> | null,
  ): Promise<number> => {
    if (!saved) return 0;
    const isHidden = entity === 'workouts' && !isAssignedPlan(saved, clientId);
    const before = { start_date: listStartDate };
    const days = daysPutOff(before, saved, clientDay(clientId), isHidden);
    if (days !== 0) await finishBeforeClosing(move(id, days));
    return days;
  };
}
