/** The queries that several views share. */
import { ERHOLUNG_SERIES_DAYS } from '@shared/insights/recovery';
import { useCompanyId } from '@/hooks/use-company-id';
import { ipc } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';
import { usePackDomain } from './use-pack-domain';

export const useErholung = (clientId: string) =>
  usePackDomain(
    queryKeys.clients.insightsErholung(clientId, ERHOLUNG_SERIES_DAYS),
    () => ipc.analytics.getStaffErholungInsights(clientId, ERHOLUNG_SERIES_DAYS),
    Boolean(clientId),
  );

/** Load and consistency are computed from the mirror, so they are there offline too. */
export function usePillars(clientId: string) {
  const companyId = useCompanyId();
  return usePackDomain(
    queryKeys.clients.insightsPillars(clientId),
    () => ipc.analytics.getClientPillars(clientId, companyId),
    Boolean(clientId),
  );
}
