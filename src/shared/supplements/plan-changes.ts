import type { TableRow } from '../sdk/table-row';

type PlanColumns = Partial<TableRow<'supplement_plans'>>;

export const isPlanOpen = ({ status }: { readonly status?: string | null }): boolean =>
  (status ?? 'active') === 'active';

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
