import { extractMetricKeys } from '@shared/training/metric-schema';
import { useIpcQuery } from '@/hooks/use-ipc-query';
import { ipc } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';

/**
 * The metrics of one client's own for an exercise. All of the client's come with one query, which
 * pages through a feed of the server. While not `enabled`, it returns the last result.
 */
export const useClientMetricOverride = (
  clientUserId: string,
  exerciseId: string,
  { enabled, staleTime = 0 }: { readonly enabled: boolean; readonly staleTime?: number },
) =>
  useIpcQuery(
    queryKeys.exerciseMetricOverride.ofClient(clientUserId),
    () => ipc.exerciseMetricOverrides.listForClient(clientUserId),
    {
      enabled,
      staleTime,
      select: (overrides): readonly string[] =>
        extractMetricKeys(
          overrides.find(({ exercise_id }) => exercise_id === exerciseId)?.j_metrics_schema,
        ),
      meta: { background: true },
    },
  );
