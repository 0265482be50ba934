import { IpcError, ipc } from '../ipc';
import { queryKeys } from './keys';
import { queryOptions } from './view-query';

const FRESH_MS = 5 * 60_000;

/**
 * The one query of the company's settings; screens spread it and `select` their part. Null means
 * that the settings are still unknown, never that something is switched off.
 */
export const companySettingsQuery = (companyId: string | null | undefined) =>
  queryOptions({
    queryKey: queryKeys.companySettings.detail(companyId),
    enabled: Boolean(companyId),
    staleTime: FRESH_MS,
    queryFn: async () => {
      if (!companyId) return null;
      const response = await ipc.companySettings.get(companyId);
      if (response.success && response.data) return response.data;
      const refusal = response.success ? undefined : response;
      throw new IpcError(refusal?.error || 'Failed to load company settings', refusal);
    },
  });
