import type { TableRow } from '@shared/sdk/table-row';
import { daysPutOff, movedSchedule } from '@shared/training/moved-schedule';
import { isAssignedPlan } from '@shared/training/planned-days';
import { clientDay } from '@/hooks/use-client-day';
import { finishBeforeClosing } from '@/lib/editors/finish-before-closing';
import { flushPendingEditorWrite } from '@/lib/editors/pending-editor-writes';
import { ipc, unwrap } from '@/lib/ipc';
import { fetchAllEntityRows } from '@/lib/query/fetch-all-entity-rows';
import { holdingRefreshes } from '@/lib/query/refresh-batch';
import { childrenOf } from './children-of';
import type { PlanListEntry } from './plan-list';

const PLAN_IDS = { workouts: 'workout_plan_id', supplementPlanItems: 'plan_id' } as const;

type Entity = keyof typeof PLAN_IDS;

async function move(entity: Entity, planId: string, days: number): Promise<void> {
  await flushPendingEditorWrite(planId);
  const rows = await fetchAllEntityRows(entity, childrenOf(PLAN_IDS[entity], planId));
  for (const row of rows) {
    const updates = movedSchedule(row, days);
    if (Object.keys(updates).length > 0) unwrap(await ipc.entity(entity).update(row.id, updates));
  }
}

/**
 * Until a plan begins, the fixed dates and last days of what is in it go along with its start, as in a
 * copy. Returns by how many days.
 */
export async function moveAlong(
  entity: Entity,
  clientId: string,
  { id, listStartDate }: PlanListEntry,
  saved: Partial<TableRow<'workout_plans'>> | null,
): Promise<number> {
  if (!saved) return 0;
  const isHidden = entity === 'workouts' && !isAssignedPlan(saved, clientId);
  const before = { start_date: listStartDate };
  const days = daysPutOff(before, saved, clientDay(clientId), isHidden);
  // A program has a row for each of its days, and the screens take longer than all of them.
  if (days !== 0) await finishBeforeClosing(holdingRefreshes(move(entity, id, days)));
  return days;
}
