import type { SyncStatus } from '@shared/mirror/sync-status';
import { clearPromotionPromptDismissed } from '@/features/exercises/lib/promotion';
import { ipc, unwrap } from '@/lib/ipc';
import type { QueryClient } from '@/lib/query/view-query';
import { onAccountReset } from '@/stores/account-reset';
import { openAccountStorage } from '@/stores/account-storage';
import { useAuthStore } from '@/stores/auth-store';
import { useLookupStore } from '@/stores/lookup-store';
import { showSyncStatus } from './follow-sync-status';
import { pageRoleOf } from './page-role';
import { preloadShownScreen } from './tabs/preload-shown-screen';

export type BootPhase = 'checking' | 'syncing' | 'error' | 'unauthenticated' | 'ready';

type InitialSyncStatus = Partial<Pick<SyncStatus, 'initialSyncComplete' | 'mirrorEmpty'>>;

/**
 * Complete but empty means that the mirror was cleared since: the mark of the first full
 * synchronisation can outlive the session it was set in.
 */
export const needsInitialSync = ({
  initialSyncComplete,
  mirrorEmpty,
}: InitialSyncStatus): boolean => initialSyncComplete !== true || mirrorEmpty === true;

/**
 * Brings a page from nothing to a signed-in account with its names loaded; returns the phase it has
 * reached. `after` waits for a step and fails when a sign-out has overtaken the run meanwhile.
 */
export async function bootstrap(
  cache: QueryClient,
  after: <T>(step: Promise<T>) => Promise<T>,
  enterSync: () => void,
): Promise<BootPhase> {
  const readStatus = async () => {
    const status = unwrap(await after(ipc.sync.getStatus()));
    showSyncStatus(status);
    return status;
  };
  let items = after(ipc.pageStorage.get());
  const [status, session] = await Promise.all([readStatus(), after(ipc.auth.getSession()), items]);
  if (!status.isAuthenticated) return 'unauthenticated';
  const { userId, companyId, roles } = unwrap(session);
  if (!userId) return 'unauthenticated';

  const auth = useAuthStore.getState();
  auth.setAuth({ userId, companyId: companyId ?? '', role: pageRoleOf(roles) });
  if (needsInitialSync(status)) {
    enterSync();
    // Returns when the people are there. All the rest may still be arriving.
    unwrap(await after(ipc.sync.startInitialSync()));
    await readStatus();
    // Other windows have had minutes to change them.
    items = after(ipc.pageStorage.get());
  }
  // Tells which tabs are open. The first one then loads beside the names.
  openAccountStorage(userId, unwrap(await items));
  await after(
    Promise.all([preloadShownScreen(cache), useLookupStore.getState().hydrate(companyId ?? '')]),
  );
  auth.setInitialized(true);
  return 'ready';
}

// Here, because it is stored across starts and its feature may never load in this one.
onAccountReset(clearPromotionPromptDismissed);
