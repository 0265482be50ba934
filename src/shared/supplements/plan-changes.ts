import { fnv1a } from '../core/fnv1a';
import { addDays, dateOnly } from '../days/civil-day';
import { dayKeyInZone, type Zone } from '../days/client-day';
import type { TableRow } from '../sdk/table-row';

type PlanColumns = Partial<TableRow<'supplement_plans'>>;

/** Of a row, or of what an assistant was given of it. */
interface PlanState {
  readonly status?: string | null;
  readonly archived_at?: string | null;
  readonly updated_at?: string | null;
  readonly end_date?: string | null;
}

export const isPlanOpen = ({ status }: PlanState): boolean => (status ?? 'active') === 'active';

/**
 * Whether days have passed for which a plan was closed or had ended. Its row has no room for them, so it
 * can't run again without turning them into missed ones: a copy that begins today can.
 */
export const hasBeenClosed = (plan: PlanState, today: string, zone: Zone): boolean =>
  (dateOnly(plan.end_date) ?? today) < today ||
  (!isPlanOpen(plan) &&
    (dayKeyInZone(plan.archived_at ?? plan.updated_at, zone) ?? today) < addDays(today, -1));

/**
 * The id under which a closed plan, or one of its supplements, runs again. It follows from the old one:
 * a second request, or another device, finds the row instead of prescribing the doses twice.
 */
export const successorId = (id: string): string => id.slice(0, -8) + fnv1a(id);

/** Said of each successor: in place of one that was deleted, it would take these over from it. */
export const SUCCESSOR_BASE = { archived_at: null, end_date: null, notes: null } as const;

/** The plan that runs in place of a closed one: its latest successor, or itself. */
export function latestSuccessor<Plan extends { readonly id?: unknown }>(
  plan: Plan,
  plans: readonly Plan[],
): Plan {
  const next = plans.find(({ id }) => id === successorId(String(plan.id)));
  return next ? latestSuccessor(next, plans) : plan;
}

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
