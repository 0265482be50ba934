/*
 * Turns exercise rows of the local mirror into list items and gathers what belongs to them from
 * other tables: equipment, brands, the parent of a variant, translations and pictures. Link tables
 * are read once for a whole list of ids and then grouped by exercise, so the number of reads
 * doesn't grow with the list. Details build on the enriched items and lay the translated texts
 * over them, while the pictures of a list are read separately.
 */
import { groupBy } from '@shared/core/group-by';
import { present } from '@shared/core/present';
import type { ExerciseCatalogDetailsRequest } from '@shared/exercises/catalog-requests';
import {
  type ExerciseListItem,
  type ExerciseRow,
  enrichExerciseListItem,
  toExerciseListItem,
} from '@shared/exercises/list-item';
import { exerciseText } from '@shared/exercises/localized-texts';
import type { MirrorReader } from '../../persistence/reader/mirror-reader';

/** By exercise id, the ids that its links name in `column`, in the mirror's order. */
function linkedIds<Link extends { readonly exercise_id?: string | null }>(
  links: readonly Link[],
  idOf: (link: Link) => string | null | undefined,
) {
  // Grouped once, so that `of` is a lookup for each exercise and not another pass over the links.
  // An exercise without links gets an empty list.
  const byExercise = groupBy(links, (link) => link.exercise_id);
  return {
    all: present(links.map(idOf)),
    of: (exerciseId: string) => present((byExercise.get(exerciseId) ?? []).map(idOf)),
  };
}

const ofExercises = (ids: readonly string[]) => ({ where: { exercise_id: { in: ids } } });

function readEquipment(reader: MirrorReader, exerciseIds: readonly string[]) {
  const links = linkedIds(
    reader.rows('exercise_equipment', ofExercises(exerciseIds)),
    (link) => link.equipment_id,
  );
  // Looks up the equipment of the whole list together.
  const rows = reader.byIds('equipment', links.all);
  return {
    idsOf: links.of,
    // A link whose equipment row isn't found is skipped here, though `idsOf` still gives its id.
    of: (id: string) => links.of(id).flatMap((key) => rows.get(key) ?? []),
  };
}

/** Plans go on naming an exercise that is deleted or retired, but nobody chooses it any more. */
export const exerciseRows = (
  reader: MirrorReader,
  ids: readonly string[],
  includeDeleted = false,
): ExerciseRow[] =>
  [...reader.byIds('exercises', ids, { includeDeleted }).values()].filter(
    ({ is_retired }) => includeDeleted || !is_retired,
  );

/** List items with their equipment, brands and variant names. */
export function enrichExercises(
  reader: MirrorReader,
  rows: readonly ExerciseRow[],
): ExerciseListItem[] {
  const ids = rows.map(({ id }) => id);
  const equipment = readEquipment(reader, ids);
  const brandLinks = linkedIds(
    reader.rows('exercise_brands', ofExercises(ids)),
    (link) => link.brand_id,
  );
  const brands = reader.byIds('brands', brandLinks.all);
  // A variant's parent may lie outside `rows`, so the parents are looked up on their own.
  const parents = reader.byIds('exercises', present(rows.map((row) => row.source_template_id)));
  return rows.map((row) =>
    enrichExerciseListItem(toExerciseListItem(row), row, {
      parent: parents.get(row.source_template_id ?? ''),
      equipmentIds: equipment.idsOf(row.id),
      equipmentNames: present(equipment.of(row.id).map(({ name }) => name)),
      equipmentClasses: present(equipment.of(row.id).map(({ category }) => category)),
      brandNames: present(brandLinks.of(row.id).map((id) => brands.get(id)?.name)),
    }),
  );
}

/** Whole items with their texts in the language, in the mirror's order. */
export function readExerciseDetails(
  reader: MirrorReader,
  {
    ids,
    language,
    includeDeleted,
  }: Pick<ExerciseCatalogDetailsRequest, 'ids' | 'language' | 'includeDeleted'>,
): ExerciseListItem[] {
  const translations = groupBy(
    reader.rows('exercise_translations', ofExercises(ids)),
    (row) => row.exercise_id,
  );
  // An id without a row, or one that `exerciseRows` leaves out, is missing from the result, so
  // callers can't match items to ids by position. The translated texts are spread last and replace
  // the item's own fields of the same name.
  return enrichExercises(reader, exerciseRows(reader, ids, includeDeleted)).map((item) => ({
    ...item,
    ...exerciseText(translations.get(item.id) ?? [], language, item),
  }));
}

/** The pictures of a page: each exercise's own first one, and that of its equipment. */
export function readListImages(reader: MirrorReader, ids: readonly string[]) {
  // Other kinds of entity share this table, hence the condition on the type. The sort order must
  // hold within each group, as the first picture wins.
  const pictures = groupBy(
    reader.rows('entity_media', {
      where: { entity_id: { in: ids }, entity_type: 'exercise' },
      orderBy: { sort_order: 'asc' },
    }),
    (row) => row.entity_id,
  );
  const equipment = readEquipment(reader, ids);
  const firstOf = (candidates: (id: string) => readonly (string | null | undefined)[]) =>
    Object.fromEntries(
      ids.flatMap((id) => {
        // Passes over null and empty values, so a second piece of equipment supplies the image if
        // the first has none. An id without any gets no key.
        const first = candidates(id).find(Boolean);
        return first ? [[id, first]] : [];
      }),
    );
  return {
    media: firstOf((id) => (pictures.get(id) ?? []).map((row) => row.media_id)),
    equipmentImages: firstOf((id) => equipment.of(id).map((row) => row.image_url)),
  };
}
