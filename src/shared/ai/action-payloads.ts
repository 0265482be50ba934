/*
 * Holds a zod schema for the payload of each action, keyed by the action's name. Small field
 * schemas are built first and reused in the record, beside larger ones imported for workouts and
 * nutrition. The action list and the payload types at the end are derived from that record, so a
 * new entry reaches both. Parsing also changes values, by trimming, blank-to-null and defaults, so
 * later code has to work with the parsed result and not with the raw input.
 */
import { z } from 'zod';
import { MAX_NOTE_LENGTH, NOTE_CATEGORIES } from '../clients/note-categories';
import { DAY_OVERRIDE_FEATURES, DAY_OVERRIDE_MODES } from '../contracts/day-overrides';
import { GOAL_CATEGORY_VALUES } from '../goals/goal-category';
import { PHASE_INTENTS } from '../habits/phase-intents';
import { HABIT_KINDS } from '../habits/vocabulary';
import { DAY_TEMPLATE_MAX_ID_CODEPOINTS } from '../nutrition/day-template';
import { parseUnitInput, SUPPLEMENT_UNIT_SUGGESTIONS } from '../supplements/units';
import { TASK_PRIORITIES } from '../tasks/vocabulary';
import {
  distinct,
  doseRule,
  isoDate,
  isoDateTime,
  longText,
  name,
  planFields,
  reference,
  rule,
  text,
  times,
} from './payloads/fields';
import { nutritionPlan } from './payloads/nutrition';
import { progressionRule, workoutEntry, workoutPlan, workoutSession } from './payloads/workouts';

/**
 * The limit is tested before trimming, so outer spaces count towards the 100. " Caps " becomes
 * "Caps" and "   " becomes null, the same as an explicit null. An absent field stays undefined,
 * which keeps it distinct from an emptied one.
 */
const shortText = z
  .string()
  .max(100)
  .transform((text) => text.trim() || null)
  .nullish();
/**
 * Signed, so a day can be lowered as well as raised. One bound serves both kilocalories and grams.
 */
const adjustment = z.number().min(-100_000).max(100_000);

/**
 * Only the length is tested, so a key that no metric has passes here as well.
 */
const metricKey = z
  .string()
  .min(1)
  .max(200)
  .describe('Aus qv_list_metrics, zum Beispiel body_weight oder waist_cm.');

/**
 * Two capsules of 200 mg are amount 2, unit capsules, dosage "200 mg"; given by weight they are
 * amount 400, unit mg, dosage null. The schema does not compare these three fields, so this text
 * alone conveys the rule.
 */
export const DOSE_RULE =
  'amount und unit gelten je Einnahme, etwa 2 capsules oder 400 mg. In dosage steht die Stärke eines Stücks, neben einer Menge in mg, g, ml oder IE null.';

/**
 * Nothing is required, so a change can name just the fields it touches. The record extends this
 * shape twice, with `item_ref` inside a plan and `plan_ref` for a single item; both stay strict,
 * so neither accepts the other's reference. `parseUnitInput` sees only a trimmed, non-blank unit.
 */
const supplementItem = z.strictObject({
  name: name.max(100).optional(),
  brand: shortText,
  dosage: shortText,
  amount: z.number().positive().max(100_000).nullish().describe(DOSE_RULE),
  unit: shortText
    .transform((unit) => unit && parseUnitInput(unit))
    .describe(SUPPLEMENT_UNIT_SUGGESTIONS.join(', ')),
  category: shortText,
  comment: longText.optional(),
  rrule_string: doseRule.optional(),
  scheduled_times: times.optional(),
});

/**
 * The limit of 7 weekdays is tested before `distinct` runs, so a list of eight is refused even if
 * days repeat. `planFields` is spread last: a key added there replaces a field of the same name
 * here.
 */
const habit = z.strictObject({
  name,
  description: text.optional(),
  kind: z.enum(HABIT_KINDS).default('build'),
  weekdays: z
    .array(z.int().min(1).max(7))
    .max(7)
    .transform(distinct)
    .optional()
    .describe('1 ist der Montag.'),
  weekly_target_count: z.int().min(1).max(7).optional(),
  rrule_string: rule.optional(),
  scheduled_times: times.optional(),
  cue_text: text.optional(),
  ...planFields,
});

/**
 * `partial` alone would let {} through, which the last check refuses. It counts keys, not values,
 * so { phone: null } passes.
 */
const profileFields = z
  .strictObject({
    first_name: name.max(100),
    last_name: name.max(100),
    phone: shortText,
    bio: longText,
    timezone: z.string().max(100),
    language: z.enum(['de', 'en']),
  })
  .partial()
  .refine((fields) => Object.keys(fields).length > 0, 'Mindestens ein Feld ist erforderlich.');

/**
 * What an assistant can propose: every proposal is exactly one of these. All are strict: a field
 * that would be ignored is refused instead.
 */
export const ACTION_PAYLOADS = {
  workout_plan: workoutPlan,
  nutrition_plan: nutritionPlan,
  supplement_plan: z.strictObject({
    notes: longText.optional(),
    ...planFields,
    status: z
      .enum(['active', 'completed', 'archived'])
      .optional()
      .describe('Ein beendeter Plan gilt heute noch.'),
    items: z
      .array(supplementItem.extend({ item_ref: reference.optional() }))
      .min(1)
      .max(100)
      .optional()
      .describe('Mit item_ref wird ein Eintrag geändert, ohne wird einer angehängt.'),
  }),
  habits: z
    .strictObject({ items: z.array(habit).min(1).max(50) })
    .describe('Nur neue. Bisherige ändert und beendet der Trainer selbst.'),
  goals: z.strictObject({
    title: name,
    category: z.string().min(1).max(100).describe(GOAL_CATEGORY_VALUES.join(', ')),
    target_value: z.number(),
    start_value: z.number(),
    unit: z.string().trim().min(1).max(50),
    deadline: isoDate,
    entry_date: isoDate,
    linked_metric_keys: z.array(metricKey).optional(),
  }),
  task: z.strictObject({
    title: name,
    description: text.optional(),
    due_date: isoDate.optional(),
    priority: z.enum(TASK_PRIORITIES).optional().describe('Bei einer neuen Aufgabe sonst medium.'),
  }),
  note: z.strictObject({
    body: text.max(MAX_NOTE_LENGTH).optional().describe('Nötig bei einer neuen Notiz.'),
    category: z.enum(NOTE_CATEGORIES).optional(),
    is_pinned: z.boolean().optional(),
  }),
  message: z.strictObject({ conversation_ref: reference, body: text }),
  schedule_change: z.strictObject({
    item_ref: reference
      .optional()
      .describe(
        'Bei replace: die Einheit, der Plan oder der Fragebogen, statt allem, was ansteht.',
      ),
    date: isoDate,
    scope: z
      .enum(['training_day', 'day'])
      .describe('training_day gilt nur für das Training, day für den Bereich in feature.'),
    feature: z.enum(DAY_OVERRIDE_FEATURES).default('workout'),
    action: z
      .enum([...DAY_OVERRIDE_MODES, 'reset'])
      .describe('note lässt im Übrigen, was für den Tag gilt.'),
    note: longText.optional(),
    adjust: z
      .strictObject({
        calories: adjustment,
        protein_g: adjustment.optional(),
        carbs_g: adjustment.optional(),
        fat_g: adjustment.optional(),
      })
      .optional()
      .describe(
        'Abweichung vom Plan oder von der Tagesvorlage, etwa calories 400 mit carbs_g 100. Ersetzt eine frühere ganz.',
      ),
    day_template_id: z.string().min(1).max(DAY_TEMPLATE_MAX_ID_CODEPOINTS).optional(),
  }),
  profile_update: z.strictObject({ fields: profileFields }),
  survey_assignment: z.strictObject({ survey_ref: reference, start_date: isoDate.optional() }),
  knowledge_assignment: z.strictObject({ course_ref: reference }),
  video_feedback: z.strictObject({ media_ref: reference, at_ms: z.int().min(0), comment: text }),
  progression_decision: z.strictObject({
    progression_ref: reference,
    decision: z.enum(['accept', 'dismiss']),
  }),
  metric_entry: z.strictObject({
    metric_key: metricKey,
    value: z.number().describe('In der Einheit der Messgröße, etwa kg oder cm.'),
    measured_at: isoDateTime,
    notes: text.optional(),
  }),
  phase_change: z.strictObject({
    name,
    start_date: isoDate,
    end_date: isoDate.nullable().describe('null: ohne Ende.'),
    intent: z.enum(PHASE_INTENTS).optional().describe('Bei einer neuen Phase sonst other.'),
    notes: text.optional(),
  }),
  workout_session: workoutSession,
  workout_entry: workoutEntry,
  progression_rule: progressionRule,
  supplement_item: supplementItem.extend({ plan_ref: reference.optional() }),
  plan_lifecycle: z.strictObject({
    action: z.enum(['publish', 'unpublish']).describe('Für Trainingspläne.'),
  }),
  record_delete: z
    .strictObject({})
    .describe(
      'Gelöscht wird der Datensatz in target_ref. Ein Plan fehlt dann auch an vergangenen Tagen: Beende ihn sonst mit end_date.',
    ),
  program_assignment: z.strictObject({ program_ref: reference, start_date: isoDate }),
  plan_copy: z.strictObject({
    source_ref: reference.describe('Ein Trainings-, Ernährungs- oder Supplementplan des Klienten.'),
    name: name.optional().describe('Nicht bei Supplementplänen.'),
    ...planFields,
    start_date: isoDate,
  }),
  habit_rollover: z.strictObject({
    from_phase_ref: reference,
    to_phase_ref: reference,
    habit_refs: z.array(reference).max(50).describe('Die übrigen Gewohnheiten der Phase enden.'),
  }),
} as const satisfies Record<string, z.ZodType>;

/**
 * `satisfies` checks the record without widening its keys, so this is a union of the exact names.
 * An annotation as `Record<string, z.ZodType>` would turn it into plain string.
 */
export type AiAction = keyof typeof ACTION_PAYLOADS;
/**
 * Follows the order of the record, from `workout_plan` to `habit_rollover`. The cast is needed
 * because `Object.keys` returns plain strings.
 */
export const AI_ACTIONS = Object.keys(ACTION_PAYLOADS) as readonly AiAction[];

/**
 * The types after parsing, not before: a `schedule_change` sent without `feature` arrives with
 * 'workout', so the field is not optional here.
 */
export type AiPayloads = { [Action in AiAction]: z.output<(typeof ACTION_PAYLOADS)[Action]> };
