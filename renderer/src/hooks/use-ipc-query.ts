import type { IpcResponse } from '@shared/core/ipc-response';
import { readAnalyticsIpcQuery } from '@/lib/query/analytics-read-query';
import type { QueryKey } from '@/lib/query/keys';
import { type QueryFunctionContext, type UseQueryOptions, useQuery } from '@/lib/query/view-query';

export type IpcQueryOptions<Data, Selected = Data> = Omit<
  UseQueryOptions<Data, Error, Selected>,
  'queryKey' | 'queryFn'
>;

/** The query function of one request to the main process, for queries that are built by hand. */
export const ipcQueryFn =
  <Data>(call: () => Promise<IpcResponse<Data>>) =>
  ({ client, queryKey, signal }: QueryFunctionContext): Promise<Data> =>
    readAnalyticsIpcQuery(client, queryKey, call, signal);

/** Queries through one method of `ipc`: `useIpcQuery(queryKeys.…, () => ipc.….list())`. */
export const useIpcQuery = <Data, Selected = Data>(
  key: QueryKey,
  call: () => Promise<IpcResponse<Data>>,
  options?: IpcQueryOptions<Data, Selected>,
) => useQuery({ ...options, queryKey: key, queryFn: ipcQueryFn(call) });
