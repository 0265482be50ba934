import { finiteOrNull } from '@shared/core/numbers';
import { epley1RM, prBaselineKey } from '@shared/training/personal-records';
import { useQueryClient } from '@tanstack/react-query';
import { useMemo, useRef } from 'react';
import { useEntityPageAdvanced } from '@/hooks/use-entity';
import { useIpcQuery } from '@/hooks/use-ipc-query';
import { useWindowCloseSave } from '@/hooks/use-window-close-save';
import { showErrorToast } from '@/lib/feedback';
import { whereEquals } from '@/lib/query/filters';
import { queryKeys } from '@/lib/query/keys';
import { invalidateEntityQueries } from '@/lib/query/query-invalidation';
import { refreshReads } from '@/lib/query/refresh-reads';
import { readSessionEntries, type SessionEntry, type SetRow } from '../lib/session-writes';

/** Below the session's own key, which a change to its entries or sets refreshes too. */
const entriesKey = (sessionId: string) => [
  ...queryKeys.entity.detail('workoutSessions', sessionId),
  'entries',
];

export const useSessionEntries = (sessionId: string) =>
  useIpcQuery(entriesKey(sessionId), async () => ({
    success: true as const,
    data: await readSessionEntries(sessionId),
  }));

/** Resolves once the page shows the write; to false when it failed, which has been shown. */
export type SessionWriter = (write: SessionWrite) => Promise<boolean>;

/** `show` puts a stored set on the page ahead of the totals that are still to be written. */
type SessionWrite = (show: (set: SetRow) => void) => Promise<unknown>;

/** Runs a session's writes in order: leaving a field and logging its set are one click. */
export function useSessionWriter(sessionId: string): SessionWriter {
  const cache = useQueryClient();
  const queue = useRef({ last: Promise.resolve(true), waiting: 0 }).current;
  useWindowCloseSave(
    () => queue.waiting > 0,
    () => queue.last,
  );

  function show(set: SetRow): void {
    cache.setQueryData<SessionEntry[]>(entriesKey(sessionId), (entries) =>
      entries?.map((entry) => ({
        ...entry,
        sets: entry.sets.map((each) => (each.id === set.id ? set : each)),
      })),
    );
  }

  async function run(write: SessionWrite): Promise<boolean> {
    try {
      await write(show);
      return true;
    } catch (error) {
      showErrorToast(error);
      return false;
    } finally {
      queue.waiting -= 1;
      void invalidateEntityQueries(cache, 'workoutSessionSets');
      await refreshReads(cache, [entriesKey(sessionId)]);
    }
  }
  return (write) => {
    queue.waiting += 1;
    queue.last = queue.last.then(() => run(write));
    return queue.last;
  };
}

/** The client's best estimated one-rep maximum, by `prBaselineKey`. */
export function usePrBaselines(userId: string | null | undefined): ReadonlyMap<string, number> {
  const { data } = useEntityPageAdvanced(
    'clientPersonalRecords',
    { filters: [whereEquals('user_id', userId)], limit: 500 },
    { enabled: Boolean(userId), allPages: true },
  );
  return useMemo(() => {
    const best = new Map<string, number>();
    for (const row of data?.items ?? []) {
      const key = prBaselineKey(row.exercise_id, row.equipment_variant_id);
      const estimate = epley1RM(
        finiteOrNull(row.max_weight_kg) ?? 0,
        finiteOrNull(row.reps_at_max) ?? 0,
      );
      best.set(key, Math.max(best.get(key) ?? 0, estimate));
    }
    return best;
  }, [data]);
}
