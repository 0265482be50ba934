import { parseRRuleString } from '@shared/rrule/rule-text';
import type { RowFields, TableRow } from '@shared/sdk/table-row';
import { daysMoved, daysPutOff, movedSchedule } from '@shared/training/moved-schedule';
import { isAssignedPlan } from '@shared/training/planned-days';
import { toast } from 'sonner';
import { clientDay } from '@/hooks/use-client-day';
import { i18n } from '@/i18n';
import { finishBeforeClosing } from '@/lib/editors/finish-before-closing';
import { flushPendingEditorWrite } from '@/lib/editors/pending-editor-writes';
import { ipc, unwrap } from '@/lib/ipc';
import { fetchAllEntityRows } from '@/lib/query/fetch-all-entity-rows';
import { holdingRefreshes } from '@/lib/query/refresh-batch';
import { childrenOf } from './children-of';
import type { PlanListEntry } from './plan-list';

const PLAN_IDS = { workouts: 'workout_plan_id', supplementPlanItems: 'plan_id' } as const;

type Entity = keyof typeof PLAN_IDS;
type Part = RowFields<'workouts', 'name' | 'rrule'> &
  RowFields<'supplement_plan_items', 'rrule_string'>;

const partsOf = (entity: Entity, planId: string) =>
  fetchAllEntityRows(entity, childrenOf(PLAN_IDS[entity], planId));

async function move(entity: Entity, planId: string, days: number): Promise<void> {
  await flushPendingEditorWrite(planId);
  for (const row of await partsOf(entity, planId)) {
    const updates = movedSchedule(row, days);
    if (Object.keys(updates).length > 0) unwrap(await ipc.entity(entity).update(row.id, updates));
  }
}

async function tellLastDays(entity: Entity, planId: string, today: string): Promise<void> {
  const names = (await partsOf(entity, planId)).flatMap(({ name, ...row }: Part) => {
    const { until } = parseRRuleString(row.rrule ?? row.rrule_string);
    return until && until >= today ? name : [];
  });
  if (names.length > 0)
    toast.warning(i18n.t('clients.planList.lastDaysStay', { names: names.join(', ') }));
}

/**
 * Until a plan begins, the fixed dates and last days of what is in it go along with its start, as in a
 * copy. Returns by how many days. Afterwards those last days stay, which is told.
 */
export async function moveAlong(
  entity: Entity,
  clientId: string,
  { id, startDate = null, listStartDate }: PlanListEntry,
  saved: Partial<TableRow<'workout_plans'>> | null,
): Promise<number> {
  if (!saved) return 0;
  const isHidden = entity === 'workouts' && !isAssignedPlan(saved, clientId);
  const before = { start_date: listStartDate };
  const calendar = clientDay(clientId);
  const days = daysPutOff(before, saved, calendar, isHidden);
  // A program has a row for each of its days, and the screens take longer than all of them.
  if (days !== 0) await finishBeforeClosing(holdingRefreshes(move(entity, id, days)));
  else if (daysMoved({ ...saved, start_date: startDate }, saved, () => calendar) !== 0)
    await tellLastDays(entity, id, calendar.today);
  return days;
}
