/*
 * Describes the changes to training that an assistant may propose. A set is assembled from the
 * metric registry and the stored wire fields, then nested into prescription, entry, session and
 * plan. The inner schemas carry no reference of their own; each place that uses one adds the
 * reference it needs, so the same shape serves inside a plan and alone. Every object is strict, so
 * an unknown key is refused at any depth.
 */
import { z } from 'zod';
import { canonicalActivityType } from '../../training/activity-catalogue';
import { ACTIVITY_TYPES } from '../../training/activity-types';
import { listAvailableMetricFields } from '../../training/metric-fields';
import { isUsableMetricKey } from '../../training/metric-schema';
import {
  APPLY_MODES,
  PROGRESSION_NUMBER_KEYS,
  PROGRESSION_RULE_TYPES,
} from '../../training/progression-vocabulary';
import { setFieldSchema, targetSchema } from '../../training/set-prescription-schema';
import { SET_SPEC_TYPED_REGISTRY_KEYS, SET_SPEC_WIRE_FIELDS } from '../../training/set-spec';
import { SUPERSET_IDS } from '../../training/supersets';
import { longText, name, planFields, reference, rule, text, timeOfDay } from './fields';

/** What the set editor has columns for, under the names that are stored. */
const set = z.strictObject(
  Object.fromEntries([
    ...listAvailableMetricFields()
      .filter(({ key }) => !SET_SPEC_TYPED_REGISTRY_KEYS.includes(key))
      .map(({ key, label, unit = label }) => [key, targetSchema(key).describe(unit)]),
    ...SET_SPEC_WIRE_FIELDS.map((field) => [field.key, setFieldSchema(field)]),
  ]),
);

/** Under the name of a set's own field, what is typed into its column would be lost. */
const metric = name.refine(isUsableMetricKey, 'Etwa weight oder duration, ohne Einheit.');

/**
 * `sets` is the one required key, and it can't be empty: a prescription may shorten the list to a
 * single set but never to none.
 */
const prescription = z.strictObject({
  sets: z
    .array(set)
    .min(1)
    .max(50)
    .describe(
      'Alle Sätze. Jeder ändert den alten an seiner Stelle, {} lässt ihn, wie er ist. Ein Satz weniger: [{}, {}, {}] statt bisher vier, der letzte fällt weg. Ein neuer steht am Ende, mit seiner Last. An einem Gerät mit Stufen oder Platten ist weight_kg deren Zahl, sonst immer Kilogramm.',
    ),
  fields: z
    .array(z.strictObject({ key: metric, label: name.optional() }))
    .max(30)
    .optional()
    .describe('Alles, was zu einem Satz erfasst wird, auch das Bisherige.'),
  supersetId: z.enum(SUPERSET_IDS).nullish(),
  customName: z.string().max(200).optional(),
});
export type PrescriptionPatch = z.output<typeof prescription>;

/**
 * Whole numbers only: nothing goes between two places as 1.5, so several new entries share one
 * number instead.
 */
const position = z.int().min(0).max(1000);

/**
 * No key is required, since the schema can't tell a new entry from a changed one; what a new one
 * needs stands in the descriptions. The length of `activity_type` is checked before it is made
 * canonical, and a missing one skips that step.
 */
export const entry = z.strictObject({
  kind: z.enum(['exercise', 'activity']).optional(),
  activity_type: z
    .string()
    .max(100)
    .transform(canonicalActivityType)
    .optional()
    .describe(`Nur mit kind activity: ${ACTIVITY_TYPES.map(({ key }) => key).join(' ')}`),
  display_name: z.string().max(200).nullish(),
  notes: longText.optional(),
  order_index: position
    .optional()
    .describe('Vor der Übung, die dort steht. Mehrere neue hintereinander nennen denselben Platz.'),
  exercise_ref: reference.nullish(),
  equipment_variant_ref: reference.nullish(),
  prescription: prescription
    .optional()
    .describe(
      'Nötig bei einem neuen Eintrag. Eine andere Übung bekommt sonst die Sätze der bisherigen, ohne Last.',
    ),
});
export type EntryPayload = z.output<typeof entry>;

/**
 * `rule` turns a blank text into an empty one, and the second transform makes that null. So '  '
 * and null both end as null, while a missing rule stays undefined and can be told apart. `entries`
 * must be there but may be empty.
 */
const session = z.strictObject({
  name,
  rrule: rule
    .transform((text) => text || null)
    .nullish()
    .describe('Ohne Regel steht eine neue Einheit an keinem Tag.'),
  scheduled_time: timeOfDay.nullish(),
  entries: z
    .array(entry.extend({ entry_ref: reference.optional() }))
    .max(100)
    .describe('Mit entry_ref wird ein Eintrag geändert, ohne wird einer angehängt.'),
});

/**
 * `sessions` is left out to change only the plan's own fields; an empty list is refused. Within
 * it, each session needs its name and entries, even one with a `workout_ref`.
 */
export const workoutPlan = z.strictObject({
  name: name.optional(),
  description: longText.optional(),
  notes: longText.optional(),
  ...planFields,
  sessions: z
    .array(session.extend({ workout_ref: reference.optional() }))
    .min(1)
    .max(100)
    .optional()
    .describe('Mit workout_ref wird eine Einheit geändert, ohne wird eine angehängt.'),
});

/**
 * `partial` makes name and entries optional here, unlike in a plan. It reaches only the session's
 * own keys, so the rules inside each entry still hold.
 */
export const workoutSession = session.partial().extend({ plan_ref: reference.optional() });
/**
 * Without `plan_ref`, a session taken from a plan's list fits this type as well.
 */
export type SessionPayload = Omit<z.output<typeof workoutSession>, 'plan_ref'>;

export const workoutEntry = entry.extend({ workout_ref: reference.optional() });

/**
 * The number keys are accepted for every type, each from 0 to 1000; which of them a type needs
 * isn't checked here. `notes` can't be blank or null, unlike the notes of a plan or an entry.
 */
export const progressionRule = z.strictObject({
  plan_ref: reference.optional(),
  name: name.optional(),
  type: z
    .enum(PROGRESSION_RULE_TYPES)
    .optional()
    .describe('Nötig bei einer neuen Regel. Eine bisherige ändert nur is_active.'),
  exercise_ref: reference.optional(),
  is_active: z.boolean().optional(),
  config: z
    .strictObject({
      ...Object.fromEntries(
        PROGRESSION_NUMBER_KEYS.map((key) => [key, z.number().min(0).max(1000).optional()]),
      ),
      notes: text.optional(),
      applyMode: z.enum(APPLY_MODES).optional(),
    })
    .optional()
    .describe(
      'Mit allen Zahlen des Typs. An einem Gerät mit Stufen oder Platten zählt weightIncrementKg diese.',
    ),
});
