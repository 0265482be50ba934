import type { TableRow } from '@shared/sdk/table-row';
import { ipc, unwrap } from '@/lib/ipc';
import { whereEquals } from '@/lib/query/filters';

type Refs = readonly { readonly mediaId?: string | undefined }[];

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

/** Safe to repeat after a failure: it plans from the links as they are. */
export async function syncExerciseMediaLinks(exerciseId: string, mediaRefs: Refs): Promise<void> {
  const links = ipc.entity('entityMedia');
  const { items } = unwrap(
    await links.getPageAdvanced({
      offset: 0,
      limit: 500,
      orderBy: 'sort_order',
      orderDir: 'ASC',
      filters: [whereEquals('entity_type', 'exercise'), whereEquals('entity_id', exerciseId)],
    }),
  );
  const plan = diffExerciseEntityMediaLinks(items, buildExerciseEntityMediaLinks(mediaRefs));
  await Promise.all(plan.deleteIds.map(async (id) => unwrap(await links.delete(id))));
  await Promise.all(
    plan.update.map(async ({ id, mediaRole, sortOrder }) =>
      unwrap(await links.update(id, { media_role: mediaRole, sort_order: sortOrder })),
    ),
  );
  await Promise.all(
    plan.create.map(async ({ mediaId, mediaRole, sortOrder }) =>
      unwrap(
        await links.create({
          id: crypto.randomUUID(),
          entity_type: 'exercise',
          entity_id: exerciseId,
          media_id: mediaId,
          media_role: mediaRole,
          sort_order: sortOrder,
        }),
      ),
    ),
  );
}
