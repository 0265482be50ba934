/*
 * Builds the row of a contract's new plan from one of three sources: a template, a blank form or
 * another plan. Each path ends in `createWithDeepCopy`, which stores the row and copies the
 * source's parts when it is given a source id.
 */
import { copiedColumns } from '@shared/training/copied-plan';
import type { PlanPeriod, PlanSource } from '@/features/plans/lib/plan-assignment';
import { i18n } from '@/i18n';
import { WordedError } from '@/lib/friendly-error';
import { ipc } from '@/lib/ipc';
import type { QueryClient } from '@/lib/query/view-query';
import { useAuthStore } from '@/stores/auth-store';
import { createWithDeepCopy } from './deep-copy';
import { buildPlanFromTemplate } from './plan-rows';

/** Gives a contract a new plan, and returns its id. The repository publishes it at once. */
export async function assignPlan(
  cache: QueryClient,
  contractId: string,
  source: PlanSource,
  { startDate, endDate }: PlanPeriod,
): Promise<string> {
  const { userId } = useAuthStore.getState();
  if (source.mode === 'template') {
    const { id, name, description: text } = source;
    const row = buildPlanFromTemplate(id, name, contractId, startDate, endDate, userId, text);
    return createWithDeepCopy(cache, row, id);
  }
  // Date fields left empty arrive as empty strings and are stored as null.
  const common = {
    client_contract_id: contractId,
    start_date: startDate || null,
    end_date: endDate || null,
    is_template: false,
  };
  if (source.mode === 'create') {
    const { name, description } = source;
    // The null source id makes a plan without days.
    return createWithDeepCopy(cache, { ...common, name, description: description || null }, null);
  }
  const read = await ipc.entity('workoutPlans').get(source.id);
  if (!read.success) throw new WordedError(read.error || i18n.t('workouts.plans.loadSourceFailed'));
  if (!read.data) throw new WordedError(i18n.t('workouts.plans.sourceNotFound'));
  // The order of the spreads matters: the copied columns come after the common ones, and the
  // suffixed name comes last so that it replaces any copied name.
  const copy = {
    ...common,
    ...copiedColumns('workout_plans', read.data),
    name: i18n.t('workouts.plans.copySuffix', { name: read.data.name, lng: source.language }),
  };
  return createWithDeepCopy(cache, copy, source.id);
}
