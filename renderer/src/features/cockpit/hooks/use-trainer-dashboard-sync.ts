/*
 * Keeps one trainer's dashboard in step with the server while the view is active or an edit is
 * pending. A run starts on mount, on focus, on reconnection, on a timer and on each new edit;
 * overlapping calls share one run.
 */
import { useEffect, useState } from 'react';
import { ipc } from '@/lib/ipc';
import { useViewQuerying } from '@/lib/query/view-activity';
import { useAuthStore } from '@/stores/auth-store';
import { createDashboardSync } from '../lib/dashboard-sync';
import { useTrainerDashboardStore } from '../lib/trainer-dashboard-store';

const SYNC_INTERVAL_MS = 30_000;

const sync = createDashboardSync(
  ipc.trainerDashboard,
  (id) => useAuthStore.getState().userId === id,
);

export function useTrainerDashboardSync(trainerId: string | null): { failed: boolean } {
  // Holds the id, not a flag, so that one trainer's failure doesn't show for the next.
  const [failedFor, setFailedFor] = useState<string | null>(null);
  const hasEdit = useTrainerDashboardStore(({ pending }) => Boolean(pending[trainerId ?? '']));
  // A hidden tab is idle, unless an edit still waits for the server.
  const isNeeded = useViewQuerying() || hasEdit;

  useEffect(() => {
    if (!trainerId || !isNeeded) return;
    const stopped = new AbortController();
    const { signal } = stopped;
    const run = () =>
      void sync(trainerId).then(
        () => signal.aborted || setFailedFor(null),
        () => signal.aborted || setFailedFor(trainerId),
      );
    // Confirming an edit changes `pending` too, but only a new edit may start a run.
    const unsubscribe = useTrainerDashboardStore.subscribe(({ pending }, before) => {
      if (pending[trainerId] && pending[trainerId] !== before.pending[trainerId]) run();
    });
    window.addEventListener('focus', run, { signal });
    window.addEventListener('online', run, { signal });
    const timer = setInterval(run, SYNC_INTERVAL_MS);
    run();
    return () => {
      // Removes both window listeners and keeps a run that settles later from setting state.
      stopped.abort();
      unsubscribe();
      clearInterval(timer);
    };
  }, [trainerId, isNeeded]);

  return { failed: trainerId !== null && failedFor === trainerId };
}
