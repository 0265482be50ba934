import type { EntityId } from '@shared/bridge/entity-access';
import type { PagedResult, PageParams, PageQuery } from '@shared/mirror/page-query';
import type { EntityName } from '@shared/sdk/entity-channels';
import type { EntityRows } from '@shared/sdk/table-row';
import { type EntityUpdates, ipc, unwrap } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';
import { readAllLibraryPages } from '@/lib/query/library-pages';
import { entityInvalidationKeys } from '@/lib/query/table-reads';
import { useQuery } from '@/lib/query/view-query';
import { type IpcMutationOptions, useIpcMutation } from './use-ipc-mutation';
import { type IpcQueryOptions, ipcQueryFn, useIpcQuery } from './use-ipc-query';

type Row<E extends EntityName> = EntityRows[E];

export const useEntityPage = <E extends EntityName, Selected = PagedResult<Row<E>>>(
  entity: E,
  params?: PageParams,
  options?: IpcQueryOptions<PagedResult<Row<E>>, Selected>,
) =>
  useIpcQuery(
    queryKeys.entity.list(entity, params),
    () => ipc.entity(entity).getPage(params),
    options,
  );

export type EntityPageOptions<Data, Selected> = IpcQueryOptions<Data, Selected> & {
  /** Every matching row, read in pages of the query's `limit`. */
  readonly allPages?: boolean;
};

/** The query behind `useEntityPageAdvanced`, to load rows ahead of their screen. */
export const entityPageQuery = <E extends EntityName>(
  entity: E,
  query: PageQuery,
  allPages = false,
) => {
  const readPage = (page: PageQuery) => ipc.entity(entity).getPageAdvanced(page);
  const readAll = async () => ({
    success: true as const,
    data: await readAllLibraryPages(
      async (offset, limit) => unwrap(await readPage({ ...query, offset, limit })),
      query.limit,
    ),
  });
  return {
    queryKey: queryKeys.entity.advancedList(entity, allPages ? { ...query, allPages } : query),
    queryFn: ipcQueryFn(allPages ? readAll : () => readPage(query)),
  };
};

/** The rows that a query finds: `useEntityPageAdvanced('tasks', { filters: […] })`. */
export const useEntityPageAdvanced = <E extends EntityName, Selected = PagedResult<Row<E>>>(
  entity: E,
  query: PageQuery,
  { allPages, ...options }: EntityPageOptions<PagedResult<Row<E>>, Selected> = {},
) => useQuery({ ...options, ...entityPageQuery(entity, query, allPages) });

/** The query behind `useEntityDetail`. */
export const entityDetailQuery = <E extends EntityName>(
  entity: E,
  id: EntityId | null | undefined,
) => ({
  queryKey: queryKeys.entity.detail(entity, id),
  queryFn: ipcQueryFn(() => ipc.entity(entity).get(id ?? '')),
});

/** One row, or null when there is none; without an id nothing is fetched. */
export const useEntityDetail = <E extends EntityName>(entity: E, id: EntityId | null | undefined) =>
  useQuery({
    ...entityDetailQuery(entity, id),
    enabled: id !== null && id !== undefined && id !== '',
  });

/** What a form was opened for as it is now, though its list may be filtered or on another page. */
export function useOpened<
  E extends EntityName,
  Item extends { readonly id: string } | null | undefined,
>(entity: E, opened: Item, toItem: (row: Row<E>) => NonNullable<Item>): Item {
  // What an earlier look has left in the cache may be older than the list.
  const { data: row, isFetchedAfterMount } = useEntityDetail(entity, opened?.id);
  return row && isFetchedAfterMount ? toItem(row) : opened;
}

/** Writes of an entity refresh every screen that shows its rows; `invalidate` adds to that. */
export const useEntityCreate = <E extends EntityName>(
  entity: E,
  { invalidate, ...options }: IpcMutationOptions<Row<E>, EntityUpdates<Row<E>>> = {},
) =>
  useIpcMutation((fields: EntityUpdates<Row<E>>) => ipc.entity(entity).create(fields), {
    ...options,
    invalidate: entityInvalidationKeys(entity, invalidate),
  });

export interface EntityUpdate<Row> {
  readonly id: EntityId;
  /** The changed fields alone. */
  readonly updates: EntityUpdates<Row>;
  /** What `mergeEdit` says that the user didn't get. */
  readonly lost?: EntityUpdates<Row> | undefined;
}

export const useEntityUpdate = <E extends EntityName>(
  entity: E,
  { invalidate, ...options }: IpcMutationOptions<Row<E> | null, EntityUpdate<Row<E>>> = {},
) =>
  useIpcMutation(
    ({ id, updates, lost }: EntityUpdate<Row<E>>) =>
      ipc.entity(entity).update(id, updates, ...(lost ? [lost] : [])),
    { ...options, invalidate: entityInvalidationKeys(entity, invalidate) },
  );

export const useEntityDelete = <E extends EntityName>(
  entity: E,
  { invalidate, onSuccess, ...options }: IpcMutationOptions<boolean, EntityId> = {},
) =>
  useIpcMutation((id: EntityId) => ipc.entity(entity).delete(id), {
    ...options,
    invalidate: entityInvalidationKeys(entity, invalidate),
    onSuccess: (result, id, prepared, context) => {
      context.client.removeQueries({ queryKey: queryKeys.entity.detail(entity, id) });
      return onSuccess?.(result, id, prepared, context);
    },
  });

const SILENT = { meta: { silent: true } };

/** All writes of an entity. A failure rejects, and is the caller's to show; `onCreate` isn't waited for. */
export function useEntityWrites<E extends EntityName>(
  entity: E,
  onCreate?: (row: Row<E>) => unknown,
) {
  type Updates = EntityUpdates<Row<E>>;
  const { mutateAsync } = useEntityUpdate(entity, SILENT);
  return {
    create: useEntityCreate(entity, { ...SILENT, onSuccess: (row) => void onCreate?.(row) })
      .mutateAsync,
    update: (id: EntityId, updates: Updates, lost?: Updates) => mutateAsync({ id, updates, lost }),
    remove: useEntityDelete(entity, SILENT).mutateAsync,
  };
}
