/*
 * Turns a database row into the exercise object that lists, filters and search work on.
 * `toExerciseListItem` needs the row alone and leaves brands, equipment names and subtitle empty.
 * `enrichExerciseListItem` then takes that item, the same row and the linked records, and returns
 * a copy with the final names, subtitle and equipment. An item that skips the second step shows
 * its raw name and is never marked as a variant. `exerciseSearchMeta` reads the finished item,
 * since brands and equipment names are found only once they have been added.
 */
import type { TableRow } from '../sdk/table-row';
import { shownMuscleNames } from '../training/muscle-names';
import {
  type EquipmentClass,
  equipmentClassLabel,
  normalizeEquipmentClasses,
} from './equipment-classes';
import {
  extractLocalizedNameMap,
  type MediaRef,
  type MuscleEngagement,
  parseMediaRefs,
  parseMuscleEngagements,
  parseStringArray,
} from './exercise-columns';
import {
  buildExerciseContextLabel,
  normalizeExerciseBaseName,
  uniqueStrings,
} from './variant-names';

export type ExerciseRow = TableRow<'exercises'>;

/** The one shape in which every screen handles an exercise. */
export interface ExerciseListItem {
  readonly id: string;
  readonly name: string;
  readonly description: string | null;
  readonly instructions: string | null;
  readonly difficulty: string | null;
  readonly muscleEngagements: readonly MuscleEngagement[];
  readonly tags: readonly string[];
  readonly categories: readonly string[];
  /**
   * Free text from the row, not checked against the known patterns, so readers must narrow it with
   * `isMovementPattern` first.
   */
  readonly movementPattern: string | null;
  readonly modality: string | null;
  readonly nameI18n: Readonly<Record<string, string>>;
  /**
   * The values of `nameI18n` without their languages, so that a search can match a name in any of
   * them.
   */
  readonly localizedNames: readonly string[];
  readonly aliases: readonly string[];
  readonly isFoundational: boolean;
  readonly scope: 'private' | 'company' | 'global';
  readonly ownerUserId: string | null;
  readonly companyId: string | null;
  readonly isTemplate: boolean;
  readonly mediaRefs: readonly MediaRef[];
  /**
   * Left out, not null, when the column is empty. The same holds for `defaultPrescription` and
   * `updatedAt`.
   */
  readonly metricsSchema?: unknown;
  readonly defaultPrescription?: unknown;
  readonly updatedAt?: string;
  /** The exercise that this one is a variant of. */
  readonly sourceTemplateId: string | null;
  /**
   * The parent's id for a variant and otherwise the exercise's own, so all variants of one parent
   * share it.
   */
  readonly canonicalExerciseId: string;
  readonly canonicalName: string;
  readonly displayName: string;
  readonly displaySubtitle: string | null;
  readonly brandNames: readonly string[];
  readonly equipmentNames: readonly string[];
  readonly equipmentIds: readonly string[];
  readonly equipmentClasses: readonly EquipmentClass[];
  /**
   * Also true for a branded exercise without a parent, so it doesn't imply a `sourceTemplateId`.
   */
  readonly isVariant: boolean;
  /** In the viewer's language. */
  readonly displayDescription?: string | null;
  readonly displayInstructions?: string | null;
}

/**
 * A user id outweighs a company id: a row with both is 'private'. `exerciseSourceOf` in the filter
 * tests the owner first as well, so the two agree.
 */
function scopeOf(row: ExerciseRow): ExerciseListItem['scope'] {
  if (row.user_id) return 'private';
  return row.company_id ? 'company' : 'global';
}

export function toExerciseListItem(row: ExerciseRow): ExerciseListItem {
  const name = row.name ?? '';
  const nameI18n = extractLocalizedNameMap(row.j_name_i18n);
  // The conditional spreads add no key at all when their column is empty. `canonicalExerciseId`
  // uses `||`, so even an empty template id gives way to the row's own id. Names start out equal
  // to the raw name and are settled by `enrichExerciseListItem`.
  return {
    id: row.id,
    name,
    description: row.description ?? null,
    instructions: row.instructions ?? null,
    difficulty: row.difficulty ?? null,
    muscleEngagements: parseMuscleEngagements(row.j_muscle_engagements),
    tags: parseStringArray(row.tags),
    categories: parseStringArray(row.categories),
    movementPattern: row.movement_pattern ?? null,
    modality: row.modality ?? null,
    nameI18n,
    localizedNames: Object.values(nameI18n),
    aliases: parseStringArray(row.j_aliases),
    isFoundational: row.is_foundational === true,
    scope: scopeOf(row),
    ownerUserId: row.user_id ?? null,
    companyId: row.company_id ?? null,
    isTemplate: row.is_template ?? false,
    mediaRefs: parseMediaRefs(row.j_media_refs),
    ...(row.j_metrics_schema != null && { metricsSchema: row.j_metrics_schema }),
    ...(row.j_default_prescription != null && { defaultPrescription: row.j_default_prescription }),
    ...(row.updated_at && { updatedAt: row.updated_at }),
    sourceTemplateId: row.source_template_id ?? null,
    canonicalExerciseId: row.source_template_id || row.id,
    canonicalName: name,
    displayName: name,
    displaySubtitle: null,
    brandNames: [],
    equipmentNames: [],
    equipmentIds: [],
    equipmentClasses: normalizeEquipmentClasses(row.equipment_classes),
    isVariant: false,
  };
}

/**
 * Everything is optional, and a missing list counts as no links. `parent` has an effect only if
 * the exercise turns out to be a variant.
 */
export interface ExerciseLinks {
  readonly parent?: Pick<ExerciseRow, 'name'>;
  readonly brandNames?: readonly string[];
  readonly equipmentNames?: readonly string[];
  readonly equipmentClasses?: readonly string[];
  readonly equipmentIds?: readonly string[];
}

/** Adds brands and equipment. A variant takes the plain name and shows the rest as its subtitle. */
export function enrichExerciseListItem(
  item: ExerciseListItem,
  row: ExerciseRow,
  { parent, equipmentClasses = [], equipmentIds = [], ...links }: ExerciseLinks = {},
): ExerciseListItem {
  // Duplicates go before the names are used, so 'Nord' and ' nord ' show up as one brand in the
  // subtitle.
  const brandNames = uniqueStrings(links.brandNames ?? []);
  const equipmentNames = uniqueStrings(links.equipmentNames ?? []);
  const rawName = (row.name ?? '').trim();
  // One brand is enough, even without a template.
  const isVariant = brandNames.length > 0 || Boolean(row.source_template_id);
  // The parent's name is cleaned without brands, the exercise's own with them. `||` moves on to
  // the own name when there is no parent or nothing is left of its name. With the parent 'Leg
  // Press (45)', the row 'Nord 12 Press' is shown as 'Leg Press'.
  const displayName = isVariant
    ? normalizeExerciseBaseName(parent?.name ?? '') ||
      normalizeExerciseBaseName(rawName, brandNames)
    : rawName;
  // Ids and classes are merged with those already on the item, whereas brand and equipment names
  // replace them. Sorting the ids makes the result independent of the order in which links arrive.
  return {
    ...item,
    canonicalName: displayName,
    displayName,
    displaySubtitle: buildExerciseContextLabel(rawName, displayName, brandNames, equipmentNames),
    brandNames,
    equipmentNames,
    equipmentIds: [...new Set([...item.equipmentIds, ...equipmentIds])].sort(),
    equipmentClasses: normalizeEquipmentClasses([...item.equipmentClasses, ...equipmentClasses]),
    isVariant,
  };
}

/** What a search finds besides the names. Muscles and equipment classes are found in both languages. */
export const exerciseSearchMeta = (item: ExerciseListItem, language: string): string[] => [
  ...(item.description ? [item.description] : []),
  ...item.tags,
  ...item.muscleEngagements.flatMap((engagement) => [
    engagement.muscleName,
    ...shownMuscleNames(engagement.muscleId),
  ]),
  ...item.categories,
  ...item.equipmentNames,
  ...item.brandNames,
  ...item.equipmentClasses.flatMap((key) =>
    [language, 'de', 'en'].map((labelLanguage) => equipmentClassLabel(key, labelLanguage)),
  ),
];
