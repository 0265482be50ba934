/*
 * Finds the stages of one night for the hypnogram, asking the server only if the page's entries
 * don't hold the whole night.
 */
import type { MetricDetailResult } from '@shared/activity/metric-detail';
import { useMemo } from 'react';
import { useIpcQuery } from '@/hooks/use-ipc-query';
import { ipc } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';
import { currentViewer, METRIC_STALE_MS } from '../lib/metric-request';
import { holdsWholeNight, hypnogramSegmentsFor } from '../lib/sleep-page';

/** One night's stages: from the page's own entries where it has them all, else from the server. */
export function useNightSegments(clientId: string, { keys }: MetricDetailResult, night: string) {
  const isHeld = useMemo(() => holdsWholeNight(keys, night), [keys, night]);
  const read = useIpcQuery(
    queryKeys.clientActivity.nightStages(clientId, night),
    () => ipc.clientActivity.nightStages({ clientUserId: clientId, night, ...currentViewer() }),
    { enabled: !isHeld, staleTime: METRIC_STALE_MS, meta: { background: true } },
  );
  const segments = useMemo(() => {
    // Stays undefined until the read has answered, and so do the segments.
    const entries = isHeld ? keys.flatMap(({ entries }) => entries) : read.data;
    return entries && hypnogramSegmentsFor(entries, night);
  }, [isHeld, keys, read.data, night]);
  // A failed read is no error while there are segments to draw. The remaining fields still
  // describe the server read, even for a night that the page held.
  return { ...read, data: segments, error: segments ? null : read.error };
}
