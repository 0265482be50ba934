import { useState } from 'react';
import { ANALYTICS_FRESH_MS } from '@/features/analytics/hooks/analytics-query';
import { useCompanyId } from '@/hooks/use-company-id';
import { useIpcQuery } from '@/hooks/use-ipc-query';
import { ipc } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';

const FIRST_ROWS = 100;

function useReport(limit: number | undefined, enabled: boolean) {
  const companyId = useCompanyId();
  return useIpcQuery(
    queryKeys.analytics.churn(companyId, limit),
    () => ipc.analytics.getChurnPredictions(companyId ?? '', limit),
    {
      enabled: enabled && Boolean(companyId),
      staleTime: ANALYTICS_FRESH_MS,
      meta: { background: true },
    },
  );
}

/**
 * The factors of thousands of clients are megabytes, and few people scroll that far: the report
 * comes with its first rows, and again in full after `loadAll`.
 */
export function useChurnReport() {
  const [wantsAll, setWantsAll] = useState(false);
  const first = useReport(FIRST_ROWS, !wantsAll);
  const all = useReport(undefined, wantsAll);
  return { first, all: wantsAll ? all : undefined, loadAll: () => setWantsAll(true) };
}
