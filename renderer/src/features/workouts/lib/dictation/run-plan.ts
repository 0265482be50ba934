/** Carries dictated steps out, in a template's editor or as the rows of a plan. */

import { serializePrescription } from '@shared/training/prescription';
import { dlog } from '@/lib/data-logger';
import { ipc, WriteSet } from '@/lib/ipc';
import {
  buildActivityPayload,
  buildExercisePayload,
  buildWorkoutPayload,
  nextIndex,
} from '../plan-rows';
import type { StructureOperations } from '../structure-operations';
import { type DictationApplyPlan, type DictationOutcome, resolveDayTarget } from './apply-plan';

type DictationOutcomeReporter = (
  draftId: string,
  request: DictationOutcome['request'],
) => Promise<void>;

/**
 * The bridge reports a failure in its result, so it is thrown here for sendDictationOutcome to
 * catch.
 */
const reportDictationOutcome: DictationOutcomeReporter = async (draftId, request) => {
  const response = await ipc.planDictation.outcome(draftId, request);
  if (!response.success) throw new Error(response.error);
};

/** Never awaited, and never logs what was dictated. */
async function sendDictationOutcome(
  { outcome }: DictationApplyPlan,
  report: DictationOutcomeReporter,
): Promise<void> {
  // The await has to stay inside the try. Callers drop the promise, so a rejection that got past
  // this point would go unhandled.
  try {
    if (outcome) await report(outcome.draftId, outcome.request);
  } catch {
    dlog.warn('[PlanDictation]', 'outcome report failed');
  }
}

type DictationTemplateEditorPort = Pick<
  StructureOperations,
  'addDay' | 'addExercise' | 'addActivity' | 'updateExerciseNotes'
>;

/** Without any wait, so that all of it is saved in one write. Returns the new entries' ids. */
export function applyDictationToTemplateEditor(
  plan: DictationApplyPlan,
  editor: DictationTemplateEditorPort,
  report = reportDictationOutcome,
): string[] {
  // Maps the ref of an 'addDay' step to the id that the editor gave the day. Later steps can then
  // name a day that did not exist when the plan was made, which is why the steps have to run in
  // order.
  const createdDays = new Map<string, string>();
  const entryIds: string[] = [];
  for (const step of plan.steps) {
    if (step.op === 'addDay') {
      createdDays.set(step.ref, editor.addDay({ name: step.name, rrule: step.rrule }));
      continue;
    }
    const dayId = resolveDayTarget(step.day, createdDays);
    // An entry whose day can't be resolved is skipped here and has no id in the result, whereas
    // applyDictationToPlan gives up altogether.
    if (!dayId) continue;
    const stored = serializePrescription(step.prescription);
    const entryId =
      step.op === 'addExercise'
        ? editor.addExercise(dayId, step.exerciseId, stored)
        : editor.addActivity(dayId, step.activityType, stored);
    // The notes need a second call, since they belong to an entry whose id is only known once it
    // has been added.
    if (step.notes) editor.updateExerciseNotes(dayId, entryId, step.notes);
    entryIds.push(entryId);
  }
  void sendDictationOutcome(plan, report);
  return entryIds;
}

type Indexes = readonly (number | null | undefined)[];

export interface DictationPlanPorts {
  readonly planId: string;
  readonly existingDayIndexes: Indexes;
  listEntryOrderIndexes(workoutId: string): Promise<Indexes>;
}

/** Stores all of it or nothing. Returns the new entries' ids. */
export async function applyDictationToPlan(
  plan: DictationApplyPlan,
  ports: DictationPlanPorts,
  report = reportDictationOutcome,
): Promise<string[]> {
  // Rows are only gathered here until store() is called, so an error thrown halfway through the
  // steps leaves nothing behind.
  const writes = new WriteSet();
  const createdDays = new Map<string, string>();
  const nextOrder = new Map<string, number>();
  const entryIds: string[] = [];
  // Counted up locally, because the days gathered so far are not among the existing ones: after 0
  // and 1, two new days get 2 and 3.
  let dayIndex = nextIndex(ports.existingDayIndexes);
  for (const step of plan.steps) {
    if (step.op === 'addDay') {
      // An empty name is left out below, so that the default name from buildWorkoutPayload stands.
      const { name, rrule } = step;
      const id = writes.create('workouts', {
        ...buildWorkoutPayload(ports.planId, dayIndex++),
        ...(name && { name }),
        ...(rrule && { rrule }),
      });
      createdDays.set(step.ref, id);
      // A new day has no entries to look up, so its first one gets 0 without a call to
      // listEntryOrderIndexes.
      nextOrder.set(id, 0);
      continue;
    }
    const dayId = resolveDayTarget(step.day, createdDays);
    if (!dayId) throw new Error('dictation: day of step not created');
    // An existing day is asked for its indexes once, at its first step. With 0 and 1 stored, the
    // first new entry gets 2 and the next takes 3 from the map, as a second lookup would not show
    // the unsaved one.
    const order = nextOrder.get(dayId) ?? nextIndex(await ports.listEntryOrderIndexes(dayId));
    const rest = [order, step.prescription, step.notes] as const;
    const payload =
      step.op === 'addExercise'
        ? buildExercisePayload(dayId, step.exerciseId, ...rest)
        : buildActivityPayload(dayId, step.activityType, ...rest);
    entryIds.push(writes.create('workoutExercises', payload));
    nextOrder.set(dayId, order + 1);
  }
  await writes.store();
  // Comes after the store, so a plan that could not be saved is never reported as applied.
  void sendDictationOutcome(plan, report);
  return entryIds;
}
