import { extractMetricKeys } from '@shared/training/metric-schema';
import { useIpcQuery } from '@/hooks/use-ipc-query';
import { ipc } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';
import type { Id } from '@/lib/query/keys/key';

/** Long enough to go through a plan's exercises without asking the server for each. */
const STALE_MS = 5 * 60_000;

/**
 * The metrics of one client's own for an exercise. All of the client's come with one query, which
 * pages through a feed of the server.
 */
export const useClientMetricOverride = (
  clientUserId: Id,
  exerciseId: Id,
  { enabled = true, staleTime = STALE_MS } = {},
) =>
  useIpcQuery(
    queryKeys.exerciseMetricOverride.ofClient(clientUserId),
    () => ipc.exerciseMetricOverrides.listForClient(clientUserId ?? ''),
    {
      enabled: enabled && Boolean(clientUserId && exerciseId),
      staleTime,
      select: (overrides): readonly string[] =>
        extractMetricKeys(
          overrides.find(({ exercise_id }) => exercise_id === exerciseId)?.j_metrics_schema,
        ),
      meta: { background: true },
    },
  );
