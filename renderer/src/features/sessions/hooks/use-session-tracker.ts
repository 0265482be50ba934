import { finiteOrNull } from '@shared/core/numbers';
import type { TableRow } from '@shared/sdk/table-row';
import { useQueryClient } from '@tanstack/react-query';
import { useEffect, useEffectEvent, useRef } from 'react';
import { useIpcQuery } from '@/hooks/use-ipc-query';
import { useWindowCloseSave } from '@/hooks/use-window-close-save';
import { showErrorToast } from '@/lib/feedback';
import { queryKeys } from '@/lib/query/keys';
import { refreshReads } from '@/lib/query/refresh-reads';
import { readBestEstimate } from '../lib/best-estimate';
import {
  readSessionEntries,
  type SessionEntry,
  type SetRow,
  volumeOf,
  writeTotals,
} from '../lib/session-writes';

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

/** For the total that the client's app writes after the sets it belongs to. */
const TOTAL_DELAY_MS = 1000;

/** Runs a session's writes in order: leaving a field and logging its set are one click. */
export function useSessionWriter(
  session: TableRow<'workout_sessions'>,
  entries: readonly SessionEntry[],
): SessionWriter {
  const sessionId = session.id;
  const cache = useQueryClient();
  const queue = useRef({ last: Promise.resolve(true), waiting: 0, hasWritten: false }).current;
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
      await refreshReads(cache, [entriesKey(sessionId)]);
    }
  }
  function write(how: SessionWrite): Promise<boolean> {
    queue.hasWritten = true;
    queue.waiting += 1;
    queue.last = queue.last.then(() => run(how));
    return queue.last;
  }

  // A set that the client logged at the same time may arrive after a total without it was written.
  const volume = volumeOf(entries.flatMap(({ sets }) => sets));
  const unwritten = volume === (finiteOrNull(session.total_volume_kg) ?? 0) ? null : volume;
  const correct = useEffectEvent(() => queue.hasWritten && write(() => writeTotals(sessionId)));
  useEffect(() => {
    if (unwritten === null) return;
    const delay = setTimeout(() => correct(), TOTAL_DELAY_MS);
    return () => clearTimeout(delay);
  }, [unwritten]);
  return write;
}

/** The estimated one-rep maximum that a set of this entry must beat; none before the first one. */
export function usePrBaseline(
  session: TableRow<'workout_sessions'>,
  entry: TableRow<'workout_session_exercises'>,
): number | undefined {
  const { exercise_id, equipment_variant_id } = entry;
  // Not read again with each set that is logged here: those are compared in the entry itself.
  const records = queryKeys.entity.detail('clientPersonalRecords', session.user_id ?? '');
  const { data } = useIpcQuery(
    [...records, entry.id, exercise_id, equipment_variant_id],
    async () => ({ success: true as const, data: await readBestEstimate(session, entry) }),
    { enabled: Boolean(session.user_id && exercise_id) },
  );
  return data || undefined;
}
