import type { IpcResponse } from '@shared/core/ipc-response';
import { present } from '@shared/core/present';
import { slices } from '@shared/core/slices';
import { CATALOG_MAX_IDS, type ExerciseCatalogScope } from '@shared/exercises/catalog-requests';
import type { ExerciseListItem } from '@shared/exercises/list-item';
import { ipc, unwrap } from '@/lib/ipc';
import { useAuthStore } from '@/stores/auth-store';

export type ExerciseIds = readonly (string | null | undefined)[];

export const CATALOG_LIFETIME = { staleTime: 30_000, gcTime: 30_000 };

/** The same set of ids always makes the same request, and so shares one cache entry. */
export const normalizeIds = (ids: ExerciseIds): string[] => [...new Set(present(ids))].sort();

export const idChunks = (ids: ExerciseIds) => [...slices(normalizeIds(ids), CATALOG_MAX_IDS)];

function assertScope(scope: ExerciseCatalogScope): void {
  const { isAuthenticated, userId, companyId } = useAuthStore.getState();
  if (!isAuthenticated || userId !== scope.actorId || companyId !== scope.companyId) {
    throw new Error('Catalog scope changed');
  }
}

/** Fails instead of returning the rows of an account that is no longer signed in. */
export async function inScope<Data>(
  scope: ExerciseCatalogScope,
  call: () => Promise<IpcResponse<Data>>,
): Promise<IpcResponse<Data>> {
  assertScope(scope);
  const response = await call();
  assertScope(scope);
  return response;
}

/** The result is not in the order of `ids`; see `inOrderOf`. */
export async function readExerciseDetails(
  ids: ExerciseIds,
  scope: ExerciseCatalogScope,
  includeDeleted = false,
): Promise<ExerciseListItem[]> {
  const items: ExerciseListItem[] = [];
  for (const chunk of idChunks(ids)) {
    const read = () => ipc.exerciseCatalog.details({ ...scope, ids: chunk, includeDeleted });
    items.push(...unwrap(await inScope(scope, read)));
  }
  return items;
}

export const inOrderOf = (ids: readonly string[], items: readonly ExerciseListItem[]) =>
  [...new Set(ids)].flatMap((id) => items.find((item) => item.id === id) ?? []);
