/** Carries dictated steps out, in a template's editor or as the rows of a plan. */

import { failureText } from '@shared/core/failure-text';
import type { EntityRows } from '@shared/sdk/table-row';
import { serializePrescription } from '@shared/training/prescription';
import { dlog } from '@/lib/data-logger';
import { type EntityUpdates, ipc } from '@/lib/ipc';
import {
  buildActivityPayload,
  buildExercisePayload,
  buildWorkoutPayload,
  nextIndex,
} from '../plan-rows';
import type { StructureOperations } from '../structure-operations';
import {
  type DictationApplyPlan,
  type DictationApplyStep,
  type DictationOutcome,
  resolveDayTarget,
} from './apply-plan';

export interface DictationApplyProgress {
  readonly stepsDone: number;
  /** Row ids by the draft's day ids. */
  readonly createdDays: Readonly<Record<string, string>>;
}

/** Only part of a plan was written. Those rows stay, and `progress` resumes behind them. */
export class PlanDictationApplyError extends Error {
  override readonly name = 'PlanDictationApplyError';
  readonly applied: number;

  constructor(
    cause: unknown,
    readonly total: number,
    readonly createdEntryIds: readonly string[],
    readonly progress: DictationApplyProgress,
  ) {
    super(failureText(cause), { cause });
    this.applied = progress.stepsDone;
  }
}

type DictationOutcomeReporter = (
  draftId: string,
  request: DictationOutcome['request'],
) => Promise<void>;

const reportDictationOutcome: DictationOutcomeReporter = async (draftId, request) => {
  const response = await ipc.planDictation.outcome(draftId, request);
  if (!response.success) throw new Error(response.error);
};

/** Never awaited, and never logs what was dictated. */
async function sendDictationOutcome(
  { outcome }: DictationApplyPlan,
  report: DictationOutcomeReporter,
): Promise<void> {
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
  const createdDays = new Map<string, string>();
  const entryIds: string[] = [];
  for (const step of plan.steps) {
    if (step.op === 'addDay') {
      createdDays.set(step.ref, editor.addDay({ name: step.name, rrule: step.rrule }));
      continue;
    }
    const dayId = resolveDayTarget(step.day, createdDays);
    if (!dayId) continue;
    const stored = serializePrescription(step.prescription);
    const entryId =
      step.op === 'addExercise'
        ? editor.addExercise(dayId, step.exerciseId, stored)
        : editor.addActivity(dayId, step.activityType, stored);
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
  createWorkout(payload: EntityUpdates<EntityRows['workouts']>): Promise<{ id: string }>;
  createEntry(payload: EntityUpdates<EntityRows['workoutExercises']>): Promise<{ id: string }>;
  listEntryOrderIndexes(workoutId: string): Promise<Indexes>;
}

/** Row by row, starting behind `from`. Returns the ids of the entries written in this run. */
export async function applyDictationToPlan(
  plan: DictationApplyPlan,
  ports: DictationPlanPorts,
  from: DictationApplyProgress | null,
  report = reportDictationOutcome,
): Promise<string[]> {
  const createdDays = new Map(Object.entries(from?.createdDays ?? {}));
  const nextOrder = new Map<string, number>();
  const entryIds: string[] = [];
  let dayIndex = nextIndex(ports.existingDayIndexes);
  let stepsDone = from?.stepsDone ?? 0;

  async function run(step: DictationApplyStep): Promise<void> {
    if (step.op === 'addDay') {
      const { name, rrule } = step;
      const { id } = await ports.createWorkout({
        ...buildWorkoutPayload(ports.planId, dayIndex++),
        ...(name && { name }),
        ...(rrule && { rrule }),
      });
      createdDays.set(step.ref, id);
      nextOrder.set(id, 0);
      return;
    }
    const dayId = resolveDayTarget(step.day, createdDays);
    if (!dayId) throw new Error('dictation: day of step not created');
    const order = nextOrder.get(dayId) ?? nextIndex(await ports.listEntryOrderIndexes(dayId));
    const rest = [order, step.prescription, step.notes] as const;
    const { id } = await ports.createEntry(
      step.op === 'addExercise'
        ? buildExercisePayload(dayId, step.exerciseId, ...rest)
        : buildActivityPayload(dayId, step.activityType, ...rest),
    );
    entryIds.push(id);
    nextOrder.set(dayId, order + 1);
  }

  try {
    for (const step of plan.steps.slice(stepsDone)) {
      await run(step);
      stepsDone += 1;
    }
  } catch (error) {
    throw new PlanDictationApplyError(error, plan.steps.length, entryIds, {
      stepsDone,
      createdDays: Object.fromEntries(createdDays),
    });
  }
  void sendDictationOutcome(plan, report);
  return entryIds;
}
