import { extractMetricKeys } from '@shared/training/metric-schema';
import { useIpcQuery } from '@/hooks/use-ipc-query';
import { type ClientExerciseMetricOverride, ipc } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';

const parseOverrideKeys = (row: ClientExerciseMetricOverride | null): readonly string[] =>
  row && !row.deleted_at ? extractMetricKeys(row.j_metrics_schema) : [];

/**
 * Each query pages through a feed of the server. While not `enabled`, it returns the last result.
 */
export const useClientMetricOverride = (
  clientUserId: string,
  exerciseId: string,
  { enabled, staleTime = 0 }: { readonly enabled: boolean; readonly staleTime?: number },
) =>
  useIpcQuery(
    queryKeys.exerciseMetricOverride.detail(clientUserId, exerciseId),
    () => ipc.exerciseMetricOverrides.getForClientExercise({ clientUserId, exerciseId }),
    { enabled, staleTime, select: parseOverrideKeys, meta: { background: true } },
  );
