/** Rules for the server's progression engine. Nothing here computes a progression. */

import { isFiniteNumber, isOneOf, isText } from '@shared/core/guards';
import { jsonRecord } from '@shared/core/json-column';
import type { TableRow } from '@shared/sdk/table-row';
import {
  APPLY_MODES,
  defaultConfigForType,
  PROGRESSION_NUMBER_KEYS,
  PROGRESSION_RULE_TYPES,
  type ProgressionConfig,
  type ProgressionRuleType,
  sanitizeProgressionConfig,
} from '@shared/training/progression-vocabulary';
import type { TemplateProgressionRuleData } from '@shared/training/template-data';

/** The numbers that the form offers: the type's own, and any that a saved template brought along. */
export const configKeysFor = (type: ProgressionRuleType, config: ProgressionConfig) =>
  PROGRESSION_NUMBER_KEYS.filter(
    (key) => type === 'custom' || key in defaultConfigForType(type) || key in config,
  );

/**
 * Keeps only what this vocabulary knows, and judges each key by itself: a number that fails the
 * check is left out, and the others stay. Left out means absent, not null, which matters to
 * `configKeysFor`, since it asks with `in` whether a key is there.
 */
export function parseProgressionConfig(value: unknown): ProgressionConfig {
  const stored = jsonRecord(value);
  const { notes, applyMode } = stored;
  return {
    ...Object.fromEntries(
      PROGRESSION_NUMBER_KEYS.filter((key) => isFiniteNumber(stored[key])).map((key) => [
        key,
        stored[key],
      ]),
    ),
    ...(isText(notes) && { notes }),
    ...(isOneOf(APPLY_MODES, applyMode) && { applyMode }),
  };
}

/**
 * Only a row can name a plan. A template's rule has no such field, hence the optional one here,
 * and its view gets `planId: null`.
 */
type StoredRule = Pick<
  TableRow<'progression_rules'>,
  'id' | 'name' | 'type' | 'config' | 'is_active' | 'exercise_id' | 'exercise_name'
> & { readonly workout_plan_id?: string | null };

/** Takes a rule row or a template's rule. */
export const toProgressionRuleView = (rule: StoredRule) => ({
  id: rule.id,
  name: rule.name ?? '',
  type: isOneOf(PROGRESSION_RULE_TYPES, rule.type) ? rule.type : 'custom',
  exerciseId: rule.exercise_id ?? null,
  exerciseName: rule.exercise_name ?? null,
  planId: rule.workout_plan_id ?? null,
  isActive: rule.is_active !== false,
  config: parseProgressionConfig(rule.config),
});

export type ProgressionRuleView = ReturnType<typeof toProgressionRuleView>;

/**
 * A link that is null, undefined or empty is left out of the payload, not written as null, so this
 * can set a link but can't clear one. The rule starts out active: a caller who wants otherwise has
 * to overwrite `is_active` after the spread.
 */
export const buildRulePayload = (
  name: string,
  type: string,
  config: unknown,
  exerciseId?: string | null,
  exerciseName?: string | null,
  planId?: string | null,
) => ({
  name,
  type,
  config: sanitizeProgressionConfig(config),
  is_active: true,
  ...(exerciseId && { exercise_id: exerciseId }),
  ...(exerciseName && { exercise_name: exerciseName }),
  ...(planId && { workout_plan_id: planId }),
});

/**
 * `is_active` has to stand below the spread, which brings `true` along: a rule that is switched
 * off in the template stays off in the plan.
 */
export const buildRulePayloadFromTemplateRule = (
  rule: TemplateProgressionRuleData,
  planId: string,
  userId?: string,
) => ({
  ...buildRulePayload(
    rule.name,
    rule.type,
    rule.config,
    rule.exercise_id,
    rule.exercise_name,
    planId,
  ),
  is_active: rule.is_active,
  ...(userId && { created_by: userId }),
});

export interface ProgressionTemplate
  extends Pick<ProgressionRuleView, 'id' | 'name' | 'type' | 'config'> {
  /**
   * Tells what `id` refers to: the rule it was read from for 'saved', a made-up key such as
   * `builtin:` and the type for 'builtin'.
   */
  readonly source: 'saved' | 'builtin';
}

/** Their names are translated from their type. */
export const BUILTIN_PROGRESSION_TEMPLATES: readonly ProgressionTemplate[] =
  PROGRESSION_RULE_TYPES.filter((type) => type !== 'custom').map((type) => ({
    id: `builtin:${type}`,
    name: type,
    type,
    config: defaultConfigForType(type),
    source: 'builtin',
  }));

/**
 * Bound to neither a plan nor an exercise. `exerciseName` and `isActive` aren't asked, so a rule
 * that has only a name of an exercise, or is switched off, counts as well.
 */
export const isSavedTemplate = (rule: ProgressionRuleView): boolean =>
  !rule.planId && !rule.exerciseId;

/**
 * The saved ones come first, in the order given.
 */
export const progressionTemplateList = (
  savedRules: readonly ProgressionRuleView[],
): ProgressionTemplate[] => [
  ...savedRules
    .filter(isSavedTemplate)
    .map(({ id, name, type, config }) => ({ id, name, type, config, source: 'saved' as const })),
  ...BUILTIN_PROGRESSION_TEMPLATES,
];

/**
 * The config is copied because the builtin ones are made once, when the module loads, and shared
 * by all who list them. The copy is shallow, and carries neither id nor name of the template.
 */
export const instantiateTemplate = ({ type, config }: ProgressionTemplate) => ({
  type,
  config: { ...config },
});
