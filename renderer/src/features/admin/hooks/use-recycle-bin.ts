/*
 * Lists deleted rows of several tables as one recycle bin, and restores or erases single items.
 * useRecycleBin runs readDeleted once per type and merges the results; each item carries its type,
 * which tells the two mutations which table to write to. After either, that type's queries are
 * invalidated.
 */
import { asRecord, textOrNull } from '@shared/core/guards';
import { mayRestore } from '@shared/sdk/recyclable';
import { withClient } from '@shared/text/with-client';
import { useTranslation } from 'react-i18next';
import { toast } from 'sonner';
import { IpcError, ipc, unwrap } from '@/lib/ipc';
import { fetchAllEntityRows } from '@/lib/query/fetch-all-entity-rows';
import { whereDeleted, whereIn } from '@/lib/query/filters';
import { queryKeys } from '@/lib/query/keys';
import { invalidateEntityQueries } from '@/lib/query/query-invalidation';
import { type QueryClient, useMutation, useQueries } from '@/lib/query/view-query';
import { useAuthStore } from '@/stores/auth-store';
import { useLookupStore } from '@/stores/lookup-store';
import { type DeletedItem, RECYCLABLE_TYPES, type Recyclable } from '../lib/recyclable-types';

export const NEWEST_PER_TYPE = 100;

/**
 * The newest deletions come first, so the limit cuts off the oldest.
 */
const DELETED_ROWS = {
  filters: [whereDeleted],
  orderBy: 'deleted_at',
  orderDir: 'DESC',
  offset: 0,
  limit: NEWEST_PER_TYPE,
} as const;

/** A questionnaire knows only its client's contract. */
async function clientsOf(rows: readonly object[]): Promise<ReadonlyMap<unknown, unknown>> {
  // Rows without a contract id add nothing here, and without ids the contracts aren't read at all.
  const ids = rows.flatMap((row) => textOrNull(asRecord(row).client_contract_id) ?? []);
  if (ids.length === 0) return new Map();
  const contracts = await fetchAllEntityRows('clientContracts', { filters: [whereIn('id', ids)] });
  return new Map(contracts.map(({ id, client_id }) => [id, client_id]));
}

async function readDeleted(type: Recyclable) {
  const { items: rows, total } = unwrap(
    await ipc.entity(type.entity).getPageAdvanced(DELETED_ROWS),
  );
  const clients = await clientsOf(rows);
  // Read by getState because this runs in a query and not in a component; the names are those
  // known at the time of the fetch.
  const { getDisplayName } = useLookupStore.getState();
  const items = rows.flatMap((row): DeletedItem[] => {
    const { name, title, company_id, user_id, client_id, client_contract_id } = asRecord(row);
    // Rows that the signed-in user may not restore are left out of the list.
    if (!mayRestore({ company_id, user_id }, useAuthStore.getState())) return [];
    return [
      {
        id: row.id,
        name: withClient(
          textOrNull(name) ?? textOrNull(title) ?? '',
          getDisplayName(textOrNull(client_id ?? clients.get(client_contract_id)) ?? ''),
        ),
        deleted_at: row.deleted_at ?? '',
        type,
      },
    ];
  });
  // Compares with rows and not items, so hidden rows don't count as cut off: 100 rows read of 130
  // gives true, 40 read of 40 gives false even if five were hidden.
  return { items, isCut: total > rows.length };
}

/**
 * One query for each type, so that a failure costs one type only and each follows its own table.
 */
export const useRecycleBin = () =>
  useQueries({
    queries: RECYCLABLE_TYPES.map((type) => ({
      queryKey: queryKeys.entity.list(type.entity, 'recycleBin'),
      queryFn: () => readDeleted(type),
      meta: { background: true },
    })),
    combine: (reads) => ({
      items: reads.flatMap(({ data }) => data?.items ?? []),
      isCut: reads.some(({ data }) => data?.isCut),
      isLoading: reads.some(({ isPending }) => isPending),
      failures: RECYCLABLE_TYPES.flatMap(({ key }, index) => {
        // The reads come in the order of RECYCLABLE_TYPES, so the index pairs a failure with its
        // type.
        const read = reads[index];
        return read?.error ? [{ key, retry: read.refetch }] : [];
      }),
    }),
  });

const refreshTypeOf = (cache: QueryClient, { type }: DeletedItem) =>
  invalidateEntityQueries(cache, type.entity);

export const restoreItem = async ({ id, type }: DeletedItem) =>
  unwrap(await ipc.entity(type.entity).update(id, { deleted_at: null }));

export function useRestoreItem() {
  const { t } = useTranslation();
  return useMutation({
    mutationFn: restoreItem,
    onSuccess: () => toast.success(t('admin.recycleBin.restored', { count: 1 })),
    // Runs after a failure too, as the row may have changed elsewhere and the list be out of date.
    onSettled: (_result, _error, item, _prepared, { client }) => refreshTypeOf(client, item),
  });
}

export function useEraseItem() {
  const { t } = useTranslation();
  return useMutation({
    async mutationFn({ id, type }: DeletedItem) {
      // Deleting a row that somebody has restored meanwhile would only put it back in the bin.
      const isLive = unwrap(await ipc.entity(type.entity).get(id)) !== null;
      // The delete is sent only if the row isn't live. Both refusals throw, so the success message
      // is skipped while onSettled still refreshes the list.
      if (isLive || !unwrap(await ipc.entity(type.entity).delete(id)))
        throw new IpcError('Item not found');
    },
    onSuccess: () => toast.success(t('admin.recycleBin.erased')),
    onSettled: (_result, _error, item, _prepared, { client }) => refreshTypeOf(client, item),
  });
}
