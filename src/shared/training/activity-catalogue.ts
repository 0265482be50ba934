import { isText } from '../core/guards';
import { containsText } from '../text/contains-text';
import { type Language, languageOf } from '../text/language';
import { titleCaseKey } from '../text/title-case-key';
import {
  ACTIVITY_FAMILIES,
  ACTIVITY_TIER_METRICS,
  ACTIVITY_TYPES,
  type ActivityFamily,
  type ActivityTier,
  type ActivityTypeDef,
} from './activity-types';

type Key = string | null | undefined;

const BY_KEY = new Map<Key, ActivityTypeDef>(ACTIVITY_TYPES.map((type) => [type.key, type]));
const BY_HEALTH_ENUM = new Map(
  ACTIVITY_TYPES.flatMap((type) => type.healthEnums.map((name) => [name, type] as const)),
);

export const lookupActivityType = (key: Key): ActivityTypeDef | undefined => BY_KEY.get(key);

export const lookupActivityTypeByHealthEnum = (name: string): ActivityTypeDef | undefined =>
  BY_HEALTH_ENUM.get(name);

export const isValidActivityType = (key: Key): boolean => BY_KEY.has(key);

/** A type from a newer app is kept as it is, so that its entry stays recognisable. */
export function canonicalActivityType(value: unknown): string | null {
  const stored = isText(value) ? value.trim() : '';
  return lookupActivityTypeByHealthEnum(stored)?.key ?? (stored || null);
}

/** On a treadmill, a runner runs as before: "running" and "running_treadmill" are one movement. */
export const movementOf = (value: unknown) => canonicalActivityType(value)?.split('_')[0];

/** The catalogue's entry for a stored type in any of its spellings. */
export const resolveActivityType = (value: unknown): ActivityTypeDef | undefined =>
  lookupActivityType(canonicalActivityType(value));

export const catalogLanguage = (languageTag: string | null | undefined): Language =>
  languageOf(languageTag ?? '');

export const activityTypeLabel = (key: Key, language: Language): string =>
  lookupActivityType(key)?.[language] ?? titleCaseKey(key ?? '');

/** An unknown type gets no distance or pace: no recording might be able to fulfil them. */
export const activityTier = (key: Key): ActivityTier => lookupActivityType(key)?.tier ?? 'time_hr';

export const activityMetricKeys = (key: Key): readonly string[] =>
  ACTIVITY_TIER_METRICS[activityTier(key)];

/** So may an exercise, which has no type. */
export const activityTypeHasDistance = (key: Key): boolean =>
  !key || activityMetricKeys(key).includes('distance');

export const activityMetricsSchema = (key: Key) => ({
  fields: activityMetricKeys(key).map((metric) => ({ key: metric })),
});

export interface ActivityFamilyGroup {
  readonly family: ActivityFamily;
  readonly types: readonly ActivityTypeDef[];
}

/** For browsing. The search looks at both languages and the key. */
export function activityFamilyGroups(language: Language, search = ''): ActivityFamilyGroup[] {
  const { compare } = new Intl.Collator(language);
  const found = ACTIVITY_TYPES.filter(({ de, en, key }) => containsText(search, de, en, key)).sort(
    (a, b) => compare(a[language], b[language]),
  );
  return ACTIVITY_FAMILIES.map((family) => ({
    family,
    types: found.filter((type) => type.family === family),
  })).filter(({ types }) => types.length > 0);
}
