/*
 * Brings the stored dashboard of one account in line with the server. A run reads the server's
 * record, uploads a local list if the account has none configured, then saves pending edits until
 * none is left and confirms the result in the store.
 */
import type { TrainerDashboardPreferences } from '@shared/bridge/members/trainer-dashboard';
import { isText } from '@shared/core/guards';
import type { IpcResponse } from '@shared/core/ipc-response';
import type { Ipc } from '@/lib/ipc';
import { useTrainerDashboardStore } from './trainer-dashboard-store';

export type DashboardTransport = Ipc['trainerDashboard'];

const store = useTrainerDashboardStore.getState;

function preferencesOf(response: IpcResponse<TrainerDashboardPreferences>, trainerId: string) {
  const record = response.success ? response.data : undefined;
  // A record of another account or with malformed metrics is treated like a failed request, so it
  // never reaches the store.
  if (
    record?.user_id === trainerId &&
    Array.isArray(record.metrics) &&
    record.metrics.every(isText)
  ) {
    return record;
  }
  throw new Error((!response.success && response.error) || 'Dashboard synchronization failed');
}

/** One writer per account: a call made during a run joins that run. */
export function createDashboardSync(
  transport: DashboardTransport,
  isCurrent: (trainerId: string) => boolean,
) {
  async function reconcile(id: string): Promise<void> {
    /** Null once the account is gone. */
    const ask = async (request: ReturnType<DashboardTransport['get']>) => {
      // The account is checked after the wait, since it may change meanwhile; the reply is then
      // dropped, even a failed one.
      const response = await request;
      return isCurrent(id) ? preferencesOf(response, id) : null;
    };
    const save = (metrics: readonly string[], initialize_only: boolean) =>
      ask(transport.save({ user_id: id, metrics, initialize_only }));

    let server = isCurrent(id) ? await ask(transport.get()) : null;
    const local = store().byTrainer[id];
    // A pending edit is newer than the local list and is saved below instead.
    if (server && !server.configured && local && !store().pending[id]) {
      server = await save(local, true);
    }
    while (server) {
      const edit = store().pending[id];
      if (!edit) return server.configured ? store().confirm(id, server.metrics) : undefined;
      // Compared by identity, so an edit with the same metrics still counts as new.
      server = await save(edit.metrics, false);
      // An edit made during the save gets a save of its own.
      if (server && store().pending[id] === edit) return store().confirm(id, server.metrics);
    }
  }

  const runs = new Map<string, Promise<void>>();
  return (trainerId: string): Promise<void> => {
    // A failed run is removed too, so the next call starts afresh.
    const run = runs.get(trainerId) ?? reconcile(trainerId).finally(() => runs.delete(trainerId));
    runs.set(trainerId, run);
    return run;
  };
}
