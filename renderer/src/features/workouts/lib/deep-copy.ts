/** Turns a template, or another plan, into a client's plan. */
import type { EntityRows } from '@shared/sdk/table-row';
import { outsideProgram } from '@shared/training/prescription';
import { parseTemplateData, parseTemplateProgressionRules } from '@shared/training/template-data';
import { daysInPlaces } from '@shared/training/workout-order';
import { copyPlanParts, planBeginning } from '@/features/plans/lib/copy-plan-parts';
import { i18n } from '@/i18n';
import { dlog } from '@/lib/data-logger';
import { finishBeforeClosing } from '@/lib/editors/finish-before-closing';
import { flushPendingEditorWrite } from '@/lib/editors/pending-editor-writes';
import { friendlyError, WordedError } from '@/lib/friendly-error';
import { type EntityUpdates, ipc, unwrap, WriteSet } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';
import { refreshReads } from '@/lib/query/refresh-reads';
import type { QueryClient } from '@/lib/query/view-query';
import { refuseEnded } from '@/lib/rrule/ended-rule';
import { useAuthStore } from '@/stores/auth-store';
import { buildExpandedPlanDayPayload, buildExpandedPlanEntryPayload } from './plan-rows';
import { buildRulePayloadFromTemplateRule } from './progression-rules';

type NewPlan = EntityUpdates<EntityRows['workoutPlans']>;

/**
 * A copy can add rows to all four entities, so their cached reads are refreshed together.
 */
const PLAN_READS = (
  ['workoutPlans', 'workouts', 'workoutExercises', 'progressionRules'] as const
).map(queryKeys.entity.all);

/**
 * Queues a template's days, entries and rules without storing them. An empty template is refused
 * before any of them is queued.
 */
function addTemplate(writes: WriteSet, planId: string, data: unknown, start: string): void {
  const { userId } = useAuthStore.getState();
  const days = parseTemplateData(data);
  if (days.length === 0) throw new WordedError(i18n.t('workouts.plans.templateEmptyRemoved'));
  for (const day of daysInPlaces(days)) {
    // An error thrown here, even for the last day, leaves nothing behind, because `create` stores
    // the set only after this function returns.
    refuseEnded({ name: day.name, rule: day.rrule }, start);
    // The id is known before the row is stored, so the day's entries can refer to it within the
    // same set.
    const dayId = writes.create('workouts', buildExpandedPlanDayPayload(day, planId));
    // The position in the list becomes the order, whatever the entry carried: three entries get 0,
    // 1 and 2.
    for (const [order_index, entry] of day.exercises.entries()) {
      // What is trained by a copy says nothing about the program, often another client's.
      const prescription = outsideProgram(entry.prescription);
      const placed = { ...entry, order_index, prescription };
      writes.create('workoutExercises', buildExpandedPlanEntryPayload(placed, dayId));
    }
  }
  for (const rule of parseTemplateProgressionRules(data))
    writes.create('progressionRules', buildRulePayloadFromTemplateRule(rule, planId, userId));
}

/**
 * The source id doesn't say what it belongs to, so it is looked up as a template first and then as
 * a plan. Pending edits of the source are flushed before either read, or the copy would miss them.
 */
async function addParts(writes: WriteSet, planId: string, plan: NewPlan, sourceId: string) {
  await flushPendingEditorWrite(sourceId);
  // Both kinds of source are copied against this same beginning, worked out from the contract and
  // the plan's start date.
  const beginning = await planBeginning(plan.client_contract_id, plan.start_date);
  const template = unwrap(await ipc.entity('workoutTemplates').get(sourceId));
  if (template) return addTemplate(writes, planId, template.data, beginning.start_date);
  const source = unwrap(await ipc.entity('workoutPlans').get(sourceId));
  if (!source) throw new WordedError(i18n.t('workouts.plans.sourceNotFound'));
  await copyPlanParts(writes, 'workout_plans', source, planId, beginning);
}

/**
 * The plan and its parts are gathered in one `WriteSet` and stored by one call at the end. If
 * reading or copying the source fails, that call is never reached and no blank plan is left.
 */
async function create(plan: NewPlan, sourceId: string | null): Promise<string> {
  const writes = new WriteSet();
  const planId = writes.create('workoutPlans', plan);
  if (sourceId) await addParts(writes, planId, plan, sourceId);
  await writes.store();
  return planId;
}

/**
 * Creates a plan with a copy of a template's or plan's days, entries and rules; without a source it
 * stays blank. Returns its id, or rejects with what the user is told.
 */
export async function createWithDeepCopy(
  cache: QueryClient,
  plan: NewPlan,
  sourceId: string | null,
): Promise<string> {
  const planId = await finishBeforeClosing(create(plan, sourceId)).catch((error) => {
    // An error already worded for the user passes unchanged; others are logged in full and wrapped
    // with a friendly reason.
    if (error instanceof WordedError) throw error;
    dlog.error('[WorkoutPlan]', 'not created', error);
    const reason = friendlyError(error);
    throw new WordedError(i18n.t('workouts.plans.copyFailedRemoved', { reason }));
  });
  // Awaited before the id is returned, so that the caller doesn't open the new plan on old lists.
  await refreshReads(cache, PLAN_READS);
  return planId;
}
