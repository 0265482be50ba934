import { asRecord, textOrNull } from '@shared/core/guards';
import { mayRestore } from '@shared/sdk/recyclable';
import { useTranslation } from 'react-i18next';
import { toast } from 'sonner';
import { failuresOfEach } from '@/lib/failures-of-each';
import { IpcError, ipc, unwrap } from '@/lib/ipc';
import { personNameOf } from '@/lib/person-name';
import { fetchAllEntityRows } from '@/lib/query/fetch-all-entity-rows';
import { whereIn } from '@/lib/query/filters';
import { queryKeys } from '@/lib/query/keys';
import { refreshReads } from '@/lib/query/refresh-reads';
import { entityInvalidationKeys } from '@/lib/query/table-reads';
import { type QueryClient, useMutation, useQueries } from '@/lib/query/view-query';
import { useAuthStore } from '@/stores/auth-store';
import { useLookupStore } from '@/stores/lookup-store';
import { type DeletedItem, RECYCLABLE_TYPES, type Recyclable } from '../lib/recyclable-types';

export const NEWEST_PER_TYPE = 100;

const DELETED_ROWS = {
  filters: [{ field: 'deleted_at', type: 'date', op: 'isNotNull' }],
  orderBy: 'deleted_at',
  orderDir: 'DESC',
  offset: 0,
  limit: NEWEST_PER_TYPE,
} as const;

/** A questionnaire of a client is one of many with its name. */
async function clientNamesOf(rows: readonly object[]): Promise<ReadonlyMap<unknown, string>> {
  const ids = rows.flatMap((row) => textOrNull(asRecord(row).client_contract_id) ?? []);
  if (ids.length === 0) return new Map();
  const contracts = await fetchAllEntityRows('clientContracts', { filters: [whereIn('id', ids)] });
  const { profiles } = useLookupStore.getState();
  return new Map(
    contracts.map(({ id, client_id }) => [id, personNameOf(profiles.get(client_id ?? ''))]),
  );
}

async function readDeleted(type: Recyclable) {
  const { items: rows, total } = unwrap(
    await ipc.entity(type.entity).getPageAdvanced(DELETED_ROWS),
  );
  const clientNames = await clientNamesOf(rows);
  const items = rows.flatMap((row): DeletedItem[] => {
    const { name, title, company_id, user_id, client_contract_id } = asRecord(row);
    if (!mayRestore({ company_id, user_id }, useAuthStore.getState())) return [];
    return [
      {
        id: row.id,
        name: [textOrNull(name) ?? textOrNull(title), clientNames.get(client_contract_id)]
          .filter(Boolean)
          .join(' · '),
        deleted_at: row.deleted_at ?? '',
        type,
      },
    ];
  });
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
        const read = reads[index];
        return read?.error ? [{ key, retry: read.refetch }] : [];
      }),
    }),
  });

const refreshTypesOf = (cache: QueryClient, items: readonly DeletedItem[]) =>
  refreshReads(
    cache,
    [...new Set(items.map(({ type }) => type.entity))].flatMap((entity) =>
      entityInvalidationKeys(entity),
    ),
  );

const restore = async ({ id, type }: DeletedItem) =>
  unwrap(await ipc.entity(type.entity).update(id, { deleted_at: null }));

/** Restores one item after another, and says how many came back and how many didn't. */
export function useRestoreItems() {
  const { t } = useTranslation();
  return useMutation({
    mutationFn: (items: readonly DeletedItem[]) => failuresOfEach(items, restore),
    async onSuccess({ length: failed }, items, _prepared, { client }) {
      await refreshTypesOf(client, items);
      const count = items.length - failed;
      if (failed === 0) toast.success(t('admin.recycleBin.restored', { count }));
      else toast.error(t('admin.recycleBin.restoreFailed', { done: count, failed }));
    },
  });
}

export function useEraseItem() {
  const { t } = useTranslation();
  return useMutation({
    async mutationFn({ id, type }: DeletedItem) {
      // Deleting a row that somebody has restored meanwhile would only put it back in the bin.
      const isLive = unwrap(await ipc.entity(type.entity).get(id)) !== null;
      if (isLive || !unwrap(await ipc.entity(type.entity).delete(id)))
        throw new IpcError('Item not found');
    },
    onSuccess: () => toast.success(t('admin.recycleBin.erased')),
    onSettled: (_result, _error, item, _prepared, { client }) => refreshTypesOf(client, [item]),
  });
}
