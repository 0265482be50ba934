import {
  CATALOG_MAX_PAGE_SIZE,
  type ExerciseCatalogPage,
  type ExerciseCatalogScope,
} from '@shared/exercises/catalog-requests';
import { EMPTY_EXERCISE_FILTER } from '@shared/exercises/filter';
import { useCallback, useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { useCompanyId } from '@/hooks/use-company-id';
import { usePagedRead } from '@/hooks/use-paged-read';
import { ipc, unwrap } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';
import { useQueries, useQuery } from '@/lib/query/view-query';
import { useAuthStore } from '@/stores/auth-store';
import {
  CATALOG_LIFETIME,
  type ExerciseIds,
  idChunks,
  inScope,
  normalizeIds,
  readExerciseDetails,
} from '../lib/catalog-reads';

type Names = Readonly<Record<string, string>>;

const EMPTY_PAGE: ExerciseCatalogPage = {
  items: [],
  total: 0,
  catalogTotal: 0,
  counts: { gear: {}, movement: {}, source: {}, sourceTotal: 0 },
  muscleOptions: { groups: [], unknown: [] },
  hints: [],
  media: {},
  equipmentImages: {},
};

function useCatalogScope(): ExerciseCatalogScope {
  const actorId = useAuthStore((auth) => auth.userId ?? '');
  const companyId = useCompanyId();
  const { language } = useTranslation().i18n;
  return useMemo(() => ({ actorId, companyId, language }), [actorId, companyId, language]);
}

/** While another filter or page is on its way, the former rows stay. */
export function useExerciseCatalogPage(
  filter = EMPTY_EXERCISE_FILTER,
  excludeIds: ExerciseIds = [],
) {
  const scope = useCatalogScope();
  const { data, error, refetch, paging } = usePagedRead({
    params: { filter, excludeIds: normalizeIds(excludeIds) },
    pageSize: CATALOG_MAX_PAGE_SIZE,
    enabled: Boolean(scope.actorId),
    lifetime: CATALOG_LIFETIME,
    keyOf: (request) => queryKeys.exercises.catalog('page', scope, request),
    read: ({ offset = 0, limit = CATALOG_MAX_PAGE_SIZE, ...params }) =>
      inScope(scope, () => ipc.exerciseCatalog.page({ ...scope, ...params, offset, limit })),
  });
  const { items: exercises, ...page } = data ?? EMPTY_PAGE;
  const isLoading = !data && !error;
  return { ...page, exercises, total: paging.total, isLoading, error, refetch, paging };
}

export type CatalogPageResult = ReturnType<typeof useExerciseCatalogPage>;

/** Plans and sessions go on using an exercise after it has left the library: they include those. */
export function useExerciseDetails(ids: ExerciseIds, includeDeleted = false) {
  const scope = useCatalogScope();
  const wanted = normalizeIds(ids);
  const { data, isLoading, error } = useQuery({
    ...CATALOG_LIFETIME,
    queryKey: queryKeys.exercises.catalog('details', scope, { ids: wanted, includeDeleted }),
    queryFn: () => readExerciseDetails(wanted, scope, includeDeleted),
    enabled: Boolean(scope.actorId) && wanted.length > 0,
  });
  return { exercises: data ?? EMPTY_PAGE.items, isLoading, error };
}

/**
 * For queries at the time of an event, of ids that nothing on screen holds yet. What has left the library may
 * be among them, where a plan is copied.
 */
export function useReadExerciseDetails() {
  const scope = useCatalogScope();
  return useCallback((ids: ExerciseIds) => readExerciseDetails(ids, scope, true), [scope]);
}

const mergeNames = (reads: readonly { data: Names | undefined; isLoading: boolean }[]) => ({
  names: new Map(reads.flatMap(({ data }) => Object.entries(data ?? {}))),
  isLoading: reads.some(({ isLoading }) => isLoading),
});

export function useExerciseNameReads(ids: ExerciseIds, deletedOnly = false) {
  const scope = useCatalogScope();
  // The live and the deleted are read apart, and what was planned or trained may be either.
  const requests = idChunks(ids).flatMap((chunk) =>
    (deletedOnly ? [true] : [false, true]).map((deleted) => ({ ids: chunk, deletedOnly: deleted })),
  );
  return useQueries({
    queries: requests.map((request) => ({
      ...CATALOG_LIFETIME,
      queryKey: queryKeys.exercises.catalog('names', scope, request),
      queryFn: async () =>
        unwrap(await inScope(scope, () => ipc.exerciseCatalog.names({ ...scope, ...request }))),
      enabled: Boolean(scope.actorId),
    })),
    combine: mergeNames,
  });
}

/** Display names by id. Ids whose chunk is loading or has failed are absent. */
export const useExerciseCatalogNames = (
  ids: ExerciseIds,
  deletedOnly = false,
): ReadonlyMap<string, string> => useExerciseNameReads(ids, deletedOnly).names;

/** Undefined while loading and when the server doesn't say. */
export function useCatalogCapabilities() {
  const { data } = useQuery({
    queryKey: queryKeys.catalogCapabilities.all(),
    queryFn: async () => {
      const response = await ipc.exerciseThumbnail.capabilities();
      return (response.success && response.data) || null;
    },
    staleTime: Number.POSITIVE_INFINITY,
    gcTime: Number.POSITIVE_INFINITY,
    meta: { background: true },
  });
  return data ?? undefined;
}
