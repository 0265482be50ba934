/*
 * Brings the stored media links of an exercise in line with the media it refers to. The references
 * become a wanted list, and its difference from the stored links says what to create, update and
 * delete. Those writes gather in one WriteSet, which is stored at the end. Links are matched by
 * medium, so a new order of the same media updates rows instead of replacing them.
 */
import type { TableRow } from '@shared/sdk/table-row';
import { WriteSet } from '@/lib/ipc';
import { fetchAllEntityRows } from '@/lib/query/fetch-all-entity-rows';
import { whereEquals } from '@/lib/query/filters';

type Refs = readonly { readonly mediaId?: string | undefined }[];

/**
 * The first place is primary: references to b, a and b again become b at 0 as primary and a at 1
 * as gallery.
 */
interface DesiredLink {
  readonly mediaId: string;
  readonly mediaRole: 'primary' | 'gallery';
  readonly sortOrder: number;
}

/** Only uploads are linked; outside addresses live in the exercise's row alone. */
export const buildExerciseEntityMediaLinks = (mediaRefs: Refs): DesiredLink[] =>
  [...new Set(mediaRefs.flatMap(({ mediaId }) => mediaId || []))].map((mediaId, sortOrder) => ({
    mediaId,
    mediaRole: sortOrder === 0 ? 'primary' : 'gallery',
    sortOrder,
  }));

/** Of two links to one medium, the first is kept. */
export function diffExerciseEntityMediaLinks(
  existing: readonly TableRow<'entity_media'>[],
  desired: readonly DesiredLink[],
) {
  const pairs = desired.map((wanted) => ({
    wanted,
    link: existing.find(({ media_id }) => media_id === wanted.mediaId),
  }));
  // With stored links a at 0, a at 1 and b at 2, and b, a wanted, b moves to 0, the first a moves
  // to 1 and the second a is deleted.
  return {
    create: pairs.filter(({ link }) => !link).map(({ wanted }) => wanted),
    update: pairs.flatMap(({ link, wanted: { mediaRole, sortOrder } }) =>
      link && (link.media_role !== mediaRole || link.sort_order !== sortOrder)
        ? { id: link.id, mediaRole, sortOrder }
        : [],
    ),
    deleteIds: existing
      .filter((row) => !pairs.some(({ link }) => link === row))
      .map(({ id }) => id),
  };
}

/** Plans from the links as they are. */
export async function syncExerciseMediaLinks(exerciseId: string, mediaRefs: Refs): Promise<void> {
  const writes = new WriteSet();
  const ofExercise = [whereEquals('entity_type', 'exercise'), whereEquals('entity_id', exerciseId)];
  // The ascending order decides which of two duplicate links survives: the one with the lower
  // place.
  const existing = await fetchAllEntityRows('entityMedia', {
    filters: ofExercise,
    orderBy: 'sort_order',
    orderDir: 'ASC',
  });
  const plan = diffExerciseEntityMediaLinks(existing, buildExerciseEntityMediaLinks(mediaRefs));
  for (const id of plan.deleteIds) writes.delete('entityMedia', id);
  for (const { id, mediaRole, sortOrder } of plan.update)
    writes.update('entityMedia', id, { media_role: mediaRole, sort_order: sortOrder });
  for (const { mediaId, mediaRole, sortOrder } of plan.create)
    writes.create('entityMedia', {
      entity_type: 'exercise',
      entity_id: exerciseId,
      media_id: mediaId,
      media_role: mediaRole,
      sort_order: sortOrder,
    });
  await writes.store();
}
