/*
 * Turns one AI action into the list of steps that make up a proposed change. A table supplies the
 * builder for the action, and `buildSteps` prepares its input: it checks the domain, resolves the
 * target and parses the payload. The builder then adds steps to a shared StepBuilder, and a fixed
 * series of checks and amendments works on those same steps. Their order matters, since some of
 * them add values that the final list must contain.
 */
import { ACTION_PAYLOADS, type AiAction, type AiPayloads } from '@shared/ai/action-payloads';
import { AiError, requireInput } from '@shared/ai/ai-error';
import type { AiDomain } from '@shared/ai/domain-sources';
import { asRecord } from '@shared/core/guards';
import { type ZodType, z } from 'zod';
import type { Preparation, PreparedChange } from '../ai-deps';
import { parseInput } from '../parse-input';
import { requireDomain } from '../require-domain';
import { REMOVED } from '../sanitize';
import * as client from './client-records';
import { buildPlanLifecycle, buildRecordDelete, showNewEnd } from './lifecycle';
import { makeRoom } from './make-room';
import { buildNutritionPlan, guardNutrition } from './nutrition-plans';
import { onlyChanges } from './only-changes';
import { buildPlanCopy } from './plan-copy';
import { refuseNeverDue } from './plan-fields';
import { refuseWithoutContract } from './planned-under';
import { refuseReliedOn } from './relied-on';
import { buildScheduleChange } from './schedule-change';
import * as special from './special-actions';
import { StepBuilder, valuesBefore } from './step-builder';
import { buildSupplementItem, buildSupplementPlan, refuseDoubledDoses } from './supplement-plans';
import * as workouts from './workout-plans';

/**
 * An entry without `edits` makes `buildSteps` refuse a payload that comes with a target_ref, so
 * such a builder runs without one having been resolved.
 */
interface ActionBuilder<Payload> {
  /** Absent where it is that of the referenced record, which was read within the grant. */
  readonly domain?: AiDomain;
  /** Whether it can change an existing record. */
  readonly edits?: true;
  /**
   * Steps are handed over through `builder`; the result is awaited but not used, so synchronous
   * and asynchronous builders both fit.
   */
  build(payload: Payload, builder: StepBuilder): unknown;
}

/**
 * Runs like any other builder, so the payload has been parsed by the time this refuses it.
 */
function refuseProgram(): never {
  throw new AiError(
    'unsupported',
    'Programmübernahmen veröffentlichen automatisch und stehen der KI derzeit nicht zur Verfügung.',
  );
}

/**
 * The mapped type demands an entry for each AiAction, with a builder that takes that action's
 * payload, so a new action doesn't compile until it is entered here.
 */
const BUILDERS: { readonly [Action in AiAction]: ActionBuilder<AiPayloads[Action]> } = {
  workout_plan: { domain: 'workout_plans', edits: true, build: workouts.buildWorkoutPlan },
  workout_session: { domain: 'workout_plans', edits: true, build: workouts.buildWorkoutSession },
  workout_entry: { domain: 'workout_plans', edits: true, build: workouts.buildWorkoutEntry },
  progression_rule: { domain: 'workout_plans', edits: true, build: workouts.buildProgressionRule },
  progression_decision: { domain: 'workout_plans', build: special.buildProgressionDecision },
  program_assignment: { build: refuseProgram },
  nutrition_plan: { domain: 'nutrition_plans', edits: true, build: buildNutritionPlan },
  supplement_plan: { domain: 'supplements', edits: true, build: buildSupplementPlan },
  supplement_item: { domain: 'supplements', edits: true, build: buildSupplementItem },
  plan_copy: { build: buildPlanCopy },
  plan_lifecycle: { edits: true, build: buildPlanLifecycle },
  record_delete: { edits: true, build: buildRecordDelete },
  habits: { domain: 'habits', build: client.buildHabits },
  habit_rollover: { domain: 'habits', build: special.buildHabitRollover },
  goals: { domain: 'goals', edits: true, build: client.buildGoal },
  task: { domain: 'tasks', edits: true, build: client.buildTask },
  note: { domain: 'notes', edits: true, build: client.buildNote },
  phase_change: { domain: 'phases', edits: true, build: client.buildPhase },
  profile_update: { domain: 'profile', build: client.buildProfileUpdate },
  metric_entry: { domain: 'metrics', build: client.buildMetricEntry },
  survey_assignment: { domain: 'surveys', build: client.buildSurveyAssignment },
  knowledge_assignment: { domain: 'knowledge', build: client.buildKnowledgeAssignment },
  message: { domain: 'messages', build: special.buildMessage },
  schedule_change: { domain: 'schedules', build: buildScheduleChange },
  video_feedback: { domain: 'video_feedback', build: special.buildVideoFeedback },
};

/**
 * The same object, typed by action, so that `SCHEMAS[action]` yields the very payload type that
 * `build` expects for a generic Action.
 */
const SCHEMAS: { readonly [Action in AiAction]: ZodType<AiPayloads[Action]> } = ACTION_PAYLOADS;

/** Turns a payload into the steps that the trainer previews. Nothing is written here. */
export async function buildSteps<Action extends AiAction>(
  preparation: Preparation & { readonly action: Action },
): Promise<PreparedChange> {
  const { payload, targetRef, refs, reads, shown } = preparation;
  const action: Action = preparation.action;
  const { domain, edits, build } = BUILDERS[action];
  if (domain) requireDomain(reads.context, domain);
  const builder = new StepBuilder(reads, refs, shown);
  if (targetRef !== undefined) {
    requireInput(
      edits,
      'Diese Aktion nimmt kein target_ref an: Bisheriges ändert hier nur der Trainer selbst.',
    );
    // Has to be set before the build: builders read `builder.target` to tell a change from a new
    // record, and `showNewEnd` looks for its step afterwards.
    builder.target = await builder.resolveTarget(targetRef);
  }
  // With `io: 'input'` a field that has a default isn't listed as required, so only what a caller
  // must supply is looked up in the old row.
  const schema = SCHEMAS[action];
  // What a new record must say, a change takes from the old one.
  const kept =
    builder.target &&
    valuesBefore(builder.target.row, z.toJSONSchema(schema, { io: 'input' }).required ?? []);
  // The payload comes last and wins. If `a` and `b` are required and a change names only `b`, `a`
  // comes from the stored row; for a new record `kept` adds nothing and the parser reports `a` as
  // missing.
  const parsed = parseInput(schema, { ...kept, ...asRecord(payload) });
  // Searching the JSON text reaches nested lists and the kept values too, not just the top-level
  // fields.
  requireInput(
    !JSON.stringify(parsed).includes(REMOVED),
    `${REMOVED} steht für eine Adresse, die dir nicht gezeigt wird und verloren ginge. Lass das Feld weg. Geht das nicht, kann es nur der Trainer selbst ändern.`,
  );
  // Must settle first: an asynchronous builder such as `buildGoal` would otherwise still be adding
  // steps while the checks below read them.
  await build(parsed, builder);
  await refuseWithoutContract(builder);
  // Gives exercises whole places again. For place 2, `besidePlace` yields 1.75, or 2.25 if the
  // exercise came from a lower place; the workout is then numbered from 0.
  await makeRoom(builder);
  await showNewEnd(builder);
  await refuseDoubledDoses(builder);
  await refuseNeverDue(builder);
  await guardNutrition(builder);
  await refuseReliedOn(builder);
  const { references, basis, createdAt } = builder;
  // Trimmed only after the amendments above, so that renumbered places and a new end date are
  // weighed as well.
  const steps = shown ? builder.steps : onlyChanges(builder.steps);
  requireInput(steps.length > 0, 'Der Vorschlag enthält keine Änderung.');
  // `createdAt` is also the time that `buildPlanLifecycle` writes as `published_at` for a plan
  // that wasn't published yet.
  return { steps, references, basis, createdAt };
}
