/*
 * Reads the company's client roster, page by page or whole, under a cache key that holds the user,
 * company, role and request. A plain function describes the opening read from snapshots of the
 * stores, so it works outside a component, while the hook subscribes to the session and leaves the
 * paging to a shared hook.
 */
import type { ClientRosterItem, ClientRosterTrainer } from '@shared/clients/roster';
import { useMemo } from 'react';
import { ipc } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';
import { useAuthStore } from '@/stores/auth-store';
import { useSettingsStore } from '@/stores/settings-store';
import { ipcQueryFn } from './use-ipc-query';
import { usePagedRead } from './use-paged-read';

export type ClientListItem = ClientRosterItem;
export type ClientTrainer = ClientRosterTrainer;
export type ClientRosterView = ReturnType<typeof useClients>;

export interface ClientsOptions {
  /** Without one, the whole roster is read. */
  readonly pageSize?: number;
  readonly onlyMine?: boolean;
  /**
   * True is not enough by itself: the read also waits for a user and a company.
   */
  readonly enabled?: boolean;
}

/** How many rows the list of clients shows at a time. */
export const CLIENTS_PER_PAGE = 50;

/** What the list of clients reads when it opens. */
export function firstClientsQuery() {
  const { userId, companyId, role } = useAuthStore.getState();
  const onlyMine = useSettingsStore.getState().clientListShowOnlyMine;
  // The request is part of the key, so the list finds this result only if it asks with the same
  // search, filter, offset and limit.
  const request = { search: '', onlyMine, offset: 0, limit: CLIENTS_PER_PAGE };
  return {
    queryKey: queryKeys.clients.roster(userId, companyId, role, request),
    queryFn: ipcQueryFn(() => ipc.clients.getRoster(request)),
  };
}

/**
 * One shared array keeps the reference stable between renders that have no data.
 */
const NO_CLIENTS: readonly ClientListItem[] = [];

/** The company's clients, the user's own first. */
export function useClients(
  search = '',
  { pageSize, onlyMine = false, enabled = true }: ClientsOptions = {},
) {
  const { userId, companyId, role } = useAuthStore();
  const { data, isLoading, isFetching, error, refetch, paging } = usePagedRead({
    params: { search, onlyMine },
    pageSize,
    enabled: enabled && Boolean(userId && companyId),
    keyOf: (request) => queryKeys.clients.roster(userId, companyId, role, request),
    read: (request) => ipc.clients.getRoster(request),
  });
  const absent = data?.absentTrainerNames;
  const absentTrainerNames: ReadonlyMap<string, string> = useMemo(
    () => new Map(absent?.map(({ id, name }) => [id, name])),
    [absent],
  );
  // Paging is handed out only when a page size was given, but the total is there either way. The
  // other counts are 0 until data arrives.
  return {
    clients: data?.items ?? NO_CLIENTS,
    isLoading,
    isFetching,
    error,
    refetch,
    role,
    absentTrainerNames,
    paging: pageSize === undefined ? undefined : paging,
    total: paging.total,
    companyTotal: data?.companyTotal ?? 0,
    matchingTotal: data?.matchingTotal ?? 0,
    myTotal: data?.myTotal ?? 0,
    otherTotal: data?.otherTotal ?? 0,
  };
}
