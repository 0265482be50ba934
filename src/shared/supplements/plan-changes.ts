import { addDays } from '../days/civil-day';
import { dayKeyInZone, type Zone } from '../days/client-day';
import type { TableRow } from '../sdk/table-row';

type PlanColumns = Partial<TableRow<'supplement_plans'>>;

/** Of a row, or of what an assistant was given of it. */
interface PlanState {
  readonly status?: string | null;
  readonly archived_at?: string | null;
  readonly updated_at?: string | null;
}

const isPlanOpen = ({ status }: PlanState): boolean => (status ?? 'active') === 'active';

/**
 * Whether days have passed for which a plan was closed. Its row has no room for them, so it can't run
 * again without turning them into missed ones: a copy that begins today can.
 */
export const hasBeenClosed = (plan: PlanState, today: string, zone: Zone): boolean =>
  !isPlanOpen(plan) &&
  (dayKeyInZone(plan.archived_at ?? plan.updated_at, zone) ?? today) < addDays(today, -1);

/**
 * An edit of a plan, with the instant of its closing. Without one, every later edit would move the
 * day on which the plan was closed.
 */
export function supplementPlanChanges(
  stored: PlanColumns,
  changes: PlanColumns,
  now: string,
): PlanColumns {
  const wasOpen = isPlanOpen(stored);
  if (isPlanOpen({ ...stored, ...changes }))
    return wasOpen ? changes : { archived_at: null, ...changes };
  if (wasOpen) return { archived_at: now, ...changes };
  return stored.archived_at ? changes : { archived_at: stored.updated_at ?? null, ...changes };
}
