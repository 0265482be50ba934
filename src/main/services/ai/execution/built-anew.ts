import { AiError, requireAi } from '@shared/ai/ai-error';
import type { AiChangeStep, AiProposal } from '@shared/ai/records';
import { isSameJson } from '@shared/core/canonical-json';
import { addDays, dateOnly, daysBetween } from '@shared/days/civil-day';
import { resolveClientZone, todayInZone } from '@shared/days/client-day';
import { movedSchedule } from '@shared/training/moved-schedule';
import { key } from '../digests';
import type { AiReadSession } from '../reads/read-session';
import { AiReferences } from '../references';
import { buildSteps } from '../steps/build-steps';
import { onlyChanges } from '../steps/only-changes';
import { validatePlanDates } from '../steps/plan-fields';
import { omit, PLACES } from '../steps/step-builder';
import { matchesServerField } from './server-fields';

const DATA_CHANGED = 'Die Daten wurden seit der Vorschau geändert.';

/** What may still be right is up to the assistant, which has to read anew. */
const asConflict = (error: unknown): never => {
  const isOutdated =
    error instanceof AiError && (error.code === 'invalid_input' || error.code === 'not_found');
  throw isOutdated ? new AiError('version_conflict', error.message) : error;
};

const isSameTarget = (a: AiChangeStep, b: AiChangeStep): boolean =>
  a.table === b.table &&
  a.operation === b.operation &&
  (a.targetId ? a.targetId === b.targetId : a.id === b.id);

/** Whether a step writes what was shown, over what was shown, or what another approval has written already. */
function isAsShown({ table, values, before }: AiChangeStep, shown: AiChangeStep): boolean {
  const isSame = (name: string, a: unknown = null, b: unknown = null) =>
    matchesServerField(table, name, a, b);
  return Object.keys(omit({ ...shown.values, ...values }, PLACES)).every((name) => {
    const [now, then] = [values[name], shown.values[name]];
    if (!(name in shown.values)) return before !== undefined && isSame(name, before[name], now);
    const earlier = shown.before && [shown.before[name], then];
    return (
      isSame(name, then, now) &&
      (!earlier || earlier.some((value) => isSame(name, value, before?.[name])))
    );
  });
}

function areAsShown(steps: readonly AiChangeStep[], shown: readonly AiChangeStep[]): boolean {
  const nothing = (step: AiChangeStep) => ({ ...step, values: {}, before: {} });
  const isIdle = (step: AiChangeStep) =>
    step.operation === 'update' && isAsShown(step, nothing(step));
  const isShown = (step: AiChangeStep) => {
    const same = shown.find((each) => isSameTarget(each, step));
    if (!same) return isIdle(step);
    return step.operation === 'special'
      ? isSameJson([step.values, step.before], [same.values, same.before])
      : isAsShown(step, same);
  };
  const isLeft = (step: AiChangeStep) =>
    Object.keys(omit(step.values, PLACES)).length === 0 && step.operation === 'update';
  return (
    steps.every(isShown) &&
    shown.every((step) => isLeft(step) || steps.some((each) => isSameTarget(each, step)))
  );
}

const BEGINNING = ['workout_plans', 'nutrition_plans', 'supplement_plans', 'surveys'];

/** What was to begin by now begins today, or its client has missed days already. What lies in it moves along. */
async function notBegunYet(
  steps: readonly AiChangeStep[],
  { createdAt, payload }: AiProposal,
  reads: AiReadSession,
): Promise<readonly AiChangeStep[]> {
  const { timezone } = resolveClientZone(await reads.timeZone());
  const [proposedOn, today] = [todayInZone(timezone, createdAt), todayInZone(timezone)];
  const startOf = ({ table, values }: AiChangeStep) =>
    BEGINNING.includes(table) ? dateOnly(values.start_date) : null;
  const late = steps.find((step) => {
    const start = startOf(step);
    return start && proposedOn <= start && start < today;
  });
  if (!late) return steps;
  const first = startOf(late) ?? today;
  const days = daysBetween(first, today);
  const end = dateOnly(late.values.end_date);
  // That of a copy follows from its first day.
  const isOwnEnd = end && !late.targetId && payload.end_date === undefined;
  const term = { start_date: today, ...(isOwnEnd && { end_date: addDays(end, days) }) };
  const { rows } = await reads.table(late.table);
  const row = rows.find((each) => key(each) === late.targetId);
  validatePlanDates({ ...row, ...late.values, ...term });
  return steps.map((step) => ({
    ...step,
    values: {
      ...step.values,
      ...movedSchedule(step.values, first, days),
      ...(step === late && term),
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
