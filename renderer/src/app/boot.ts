import { releaseAll } from '@shared/core/release';
import { toast } from 'sonner';
import { create } from 'zustand';
import { i18n } from '@/i18n';
import { ipc } from '@/lib/ipc';
import { event } from '@/lib/ipc/bridge-calls';
import { clearMediaCache } from '@/lib/media/media-fetch';
import { setupSyncInvalidation } from '@/lib/query/query-invalidation';
import type { QueryClient } from '@/lib/query/view-query';
import { getWindowMode } from '@/lib/tabs/window-mode';
import { resetAccount } from '@/stores/account-reset';
import { useAuthStore } from '@/stores/auth-store';
import { useSyncStore } from '@/stores/sync-store';
import { useThemeStore } from '@/stores/theme-store';
import { type BootPhase, bootstrap } from './bootstrap';
import { followSyncStatus } from './follow-sync-status';
import { followTimezone } from './timezone/follow-timezone';

const onAuthLogout = event('onAuthLogout');
const onAuthRefreshDegraded = event('onAuthRefreshDegraded');

export interface BootState {
  readonly phase: BootPhase;
  /** Why, in the phase `error`. */
  readonly error?: unknown;
}

/** The session goes on, but the user should know what may come. */
const warnOfDegradedRefresh = ({ reason }: { readonly reason: string }) =>
  toast.warning(
    // Worded when it is drawn, as the page may not have its texts yet.
    () =>
      i18n.t(reason === 'keychain' ? 'auth.refreshDegradedKeychain' : 'auth.refreshDegradedServer'),
    { id: `auth-refresh:${reason}` },
  );

/** The sign-in page gives the reason itself. For whoever is signed in, nothing has changed. */
function reportRefusedLink(): void {
  if (useAuthStore.getState().isAuthenticated && !getWindowMode().isDetached)
    toast.error(() => i18n.t('auth.linkRefused'));
}

/**
 * Wires the page to the application and brings it to a signed-in account. Most starts are through
 * before anything has to be drawn, so this needs no component.
 */
export function startBoot(cache: QueryClient) {
  const useBoot = create<BootState>(() => ({ phase: 'checking' }));
  const show = (state: BootState) => useBoot.setState(state, true);
  /** The latest run. A sign-out increments it too: what began before changes nothing any more. */
  let latest = 0;

  async function start(): Promise<void> {
    latest += 1;
    const run = latest;
    const after = async <T>(step: Promise<T>): Promise<T> => {
      const result = await step;
      if (run !== latest) throw new Error('A sign-out has overtaken the start');
      return result;
    };
    show({ phase: 'checking' });
    try {
      const phase = await bootstrap(cache, after, () => show({ phase: 'syncing' }));
      show({ phase });
    } catch (error) {
      if (run === latest) show({ phase: 'error', error });
    }
  }

  const leaveAccount = () => {
    latest += 1;
    cache.clear();
    clearMediaCache();
    resetAccount();
    useAuthStore.getState().clearAuth();
    show({ phase: 'unauthenticated' });
  };
  // First of all, so that the main process replies while the page prepares the rest.
  const started = start();
  const release = releaseAll([
    useThemeStore.getState().initTheme(),
    setupSyncInvalidation(cache),
    followTimezone(cache),
    followSyncStatus(),
    ipc.auth.onSessionExpired(leaveAccount),
    onAuthLogout(leaveAccount),
    onAuthRefreshDegraded(warnOfDegradedRefresh),
    ipc.auth.onMagicLinkError(reportRefusedLink),
    // The main process repeats a failed first synchronisation by itself.
    useSyncStore.subscribe((now, before) => {
      const isFilled = now.initialSyncComplete && !before.initialSyncComplete;
      if (isFilled && useBoot.getState().phase === 'error') void start();
    }),
  ]);
  return { useBoot, start, started, release };
}

export type Boot = ReturnType<typeof startBoot>;
