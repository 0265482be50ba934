import { parseRRuleString } from '@shared/rrule/rule-text';
import type { RowFields, TableRow } from '@shared/sdk/table-row';
import { daysMoved, daysPutOff, movedSchedule } from '@shared/training/moved-schedule';
import { isAssignedPlan, planAnchorDay } from '@shared/training/planned-days';
import { toast } from 'sonner';
import { clientDay } from '@/hooks/use-client-day';
import { i18n } from '@/i18n';
import { flushPendingEditorWrite } from '@/lib/editors/pending-editor-writes';
import { IpcError, ipc, unwrap, WriteSet } from '@/lib/ipc';
import { fetchAllEntityRows } from '@/lib/query/fetch-all-entity-rows';
import { childrenOf } from './children-of';

/** Where a plan is, and by which column its parts name it. */
export const PLANS = {
  workouts: ['workoutPlans', 'workout_plan_id'],
  supplementPlanItems: ['supplementPlans', 'plan_id'],
} as const;

type Part = RowFields<'workouts', 'name' | 'rrule'> &
  RowFields<'supplement_plan_items', 'rrule_string'>;

function tellLastDays(parts: readonly Part[], today: string): void {
  const names = parts.flatMap(({ name, ...row }) => {
    const { until } = parseRRuleString(row.rrule ?? row.rrule_string);
    return until && until >= today ? name : [];
  });
  if (names.length > 0)
    toast.warning(i18n.t('clients.planList.lastDaysStay', { names: names.join(', ') }));
}

async function readParts(entity: keyof typeof PLANS, planId: string) {
  await flushPendingEditorWrite(planId);
  return fetchAllEntityRows(entity, childrenOf(PLANS[entity][1], planId));
}

type Start = TableRow<'workout_plans'>['start_date'];

/** By a start that a plan was given without its dates: the one that these belong to. */
export type LeftBehind = Map<Start, Start>;

/**
 * Stores another period or phase of a plan. Until it begins, the fixed dates and last days of what is in
 * it go along with its start, as in a copy. Returns by how many days. Afterwards those last days stay,
 * which is told. While `leftBehind` is kept, a start that is mistyped and put right counts as one change.
 */
export async function moveAlong(
  entity: keyof typeof PLANS,
  clientId: string,
  planId: string,
  change: Partial<TableRow<'workout_plans'>>,
  leftBehind: LeftBehind = new Map(),
): Promise<number> {
  const writes = new WriteSet();
  const [plans] = PLANS[entity];
  const stored = unwrap(await ipc.entity(plans).get(planId));
  if (!stored) throw new IpcError('The plan no longer exists', { status: 404 });
  const after = { ...stored, ...change };
  const { start_date } = stored;
  const before =
    'start_date' in change && leftBehind.has(start_date)
      ? { ...stored, start_date: leftBehind.get(start_date) }
      : stored;
  const calendar = clientDay(clientId);
  const isHidden = entity === 'workouts' && !isAssignedPlan(before, clientId);
  const days = daysPutOff(before, after, calendar, isHidden);
  const isOtherStart = daysMoved(before, after, () => calendar) !== 0;
  const parts = isOtherStart ? await readParts(entity, planId) : [];
  writes.update(plans, planId, change);
  const first = planAnchorDay(before, calendar.timezone) ?? calendar.today;
  for (const row of days === 0 ? [] : parts) {
    const moved = movedSchedule(row, first, days);
    if (Object.keys(moved).length > 0) writes.update(entity, row.id, moved);
  }
  await writes.store();
  if (days !== 0) return days;
  if (isOtherStart) leftBehind.set(after.start_date, before.start_date);
  tellLastDays(parts, calendar.today);
  return 0;
}
