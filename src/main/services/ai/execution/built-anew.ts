import { AiError, requireAi } from '@shared/ai/ai-error';
import type { AiChangeStep, AiProposal } from '@shared/ai/records';
import { addDays, dateOnly, daysBetween } from '@shared/days/civil-day';
import { movedSchedule } from '@shared/training/moved-schedule';
import { key } from '../digests';
import type { AiReadSession } from '../reads/read-session';
import { AiReferences } from '../references';
import { matchesServerField } from '../server-fields';
import { buildSteps } from '../steps/build-steps';
import { onlyChanges } from '../steps/only-changes';
import { validatePlanDates } from '../steps/plan-fields';
import { omit, PLACES } from '../steps/step-builder';

const DATA_CHANGED = 'Die Daten wurden seit der Vorschau geändert.';

/** What may still be right is up to the assistant, which has to read anew. */
const asConflict = (error: unknown): never => {
  const isOutdated =
    error instanceof AiError && (error.code === 'invalid_input' || error.code === 'not_found');
  throw isOutdated ? new AiError('version_conflict', error.message) : error;
};

/** What becomes of each column, but for places among others. */
const effectsOf = (steps: readonly AiChangeStep[]) =>
  new Map(
    steps.flatMap(({ table, id, targetId = id, values, before }) =>
      Object.entries(omit(values, PLACES)).map(([name, value]) => {
        const isSame = (a: unknown, b: unknown = null) => matchesServerField(table, name, a, b);
        const former = before && (before[name] ?? null);
        return [`${table} ${targetId} ${name}`, { value, former, isSame }] as const;
      }),
    ),
  );

/** Whether the steps write what was shown, over what was shown, or what another approval has written already. */
function areAsShown(steps: readonly AiChangeStep[], shown: readonly AiChangeStep[]): boolean {
  const [now, then] = [effectsOf(steps), effectsOf(shown)];
  return (
    [...then.keys()].every((name) => now.has(name)) &&
    [...now].every(([name, { value, former, isSame }]) => {
      const seen = then.get(name);
      if (!seen) return former !== undefined && isSame(former, value);
      const isFormer = [seen.former, seen.value].some((each) => isSame(each, former));
      return isSame(seen.value, value) && (seen.former === undefined || isFormer);
    })
  );
}

const BEGINNING = ['workout_plans', 'nutrition_plans', 'supplement_plans', 'surveys'];

/** What was to begin by now begins today, or its client has missed days already. What lies in it moves along. */
async function notBegunYet(
  steps: readonly AiChangeStep[],
  { createdAt, payload }: AiProposal,
  reads: AiReadSession,
): Promise<readonly AiChangeStep[]> {
  const { today: proposedOn } = await reads.clientDay(createdAt);
  const { today } = await reads.clientDay();
  const plan = steps.find(({ table, values }) => BEGINNING.includes(table) && values.start_date);
  const first = dateOnly(plan?.values.start_date);
  if (!plan || !first || first < proposedOn || first >= today) return steps;
  const days = daysBetween(first, today);
  const end = dateOnly(plan.values.end_date);
  // That of a copy follows from its first day.
  const isOwnEnd = end && !plan.targetId && payload.end_date === undefined;
  const term = { start_date: today, ...(isOwnEnd && { end_date: addDays(end, days) }) };
  const { rows } = await reads.table(plan.table);
  const row = rows.find((each) => key(each) === plan.targetId);
  validatePlanDates({ ...row, ...plan.values, ...term });
  return steps.map((step) => ({
    ...step,
    values: {
      ...step.values,
      ...movedSchedule(step.values, first, days),
      ...(step === plan && term),
    },
  }));
}

/**
 * The steps of a proposal from the rows as they are now, by the same rules. They are written only if they are
 * those that the trainer saw: labels don't count, nor places among others.
 */
export async function builtAnew(
  proposal: AiProposal,
  reads: AiReadSession,
): Promise<readonly AiChangeStep[]> {
  const { action, payload, targetRef, references } = proposal;
  const refs = new AiReferences(references);
  const asked = { action, payload, targetRef, refs, reads, shown: proposal };
  const { steps, basis } = await buildSteps(asked).catch(asConflict);
  const isSame = basis === proposal.basis && areAsShown(steps, proposal.steps);
  requireAi(isSame, 'version_conflict', DATA_CHANGED);
  return notBegunYet(onlyChanges(steps), proposal, reads).catch(asConflict);
}
