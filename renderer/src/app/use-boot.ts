import { useCallback, useLayoutEffect, useRef, useState } from 'react';
import { toast } from 'sonner';
import { i18n } from '@/i18n';
import { friendlyError } from '@/lib/friendly-error';
import { ipc } from '@/lib/ipc';
import { event } from '@/lib/ipc/bridge-calls';
import { clearMediaCache } from '@/lib/media/media-fetch';
import { setupSyncInvalidation } from '@/lib/query/query-invalidation';
import { useQueryClient } from '@/lib/query/view-query';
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

interface BootState {
  readonly phase: BootPhase;
  /** A message for the user, in the phase `error`. */
  readonly error?: string;
}

/** The session goes on, but the user should know what may come. */
const warnOfDegradedRefresh = ({ reason }: { readonly reason: string }) =>
  toast.warning(
    i18n.t(reason === 'keychain' ? 'auth.refreshDegradedKeychain' : 'auth.refreshDegradedServer'),
    { id: `auth-refresh:${reason}` },
  );

/** The sign-in page gives the reason itself. For whoever is signed in, nothing has changed. */
function reportRefusedLink(): void {
  if (useAuthStore.getState().isAuthenticated && !getWindowMode().isDetached)
    toast.error(i18n.t('auth.linkRefused'));
}

/** Wires the page to the application, once, and brings it to a signed-in account. */
export function useBoot() {
  const cache = useQueryClient();
  const [boot, setBoot] = useState<BootState>({ phase: 'checking' });
  /** The latest run. A sign-out increments it too: what began before changes nothing any more. */
  const latest = useRef(0);

  const start = useCallback(async () => {
    latest.current += 1;
    const run = latest.current;
    const isLatest = () => run === latest.current;
    const after = async <T>(step: Promise<T>): Promise<T> => {
      const result = await step;
      if (!isLatest()) throw new Error('A sign-out has overtaken the start');
      return result;
    };
    setBoot({ phase: 'checking' });
    try {
      const phase = await bootstrap(cache, after, () => setBoot({ phase: 'syncing' }));
      setBoot({ phase });
    } catch (error) {
      if (isLatest()) setBoot({ phase: 'error', error: friendlyError(error) });
    }
  }, [cache]);

  // Before the first paint, so that the page never shows the wrong theme.
  useLayoutEffect(() => {
    const leaveAccount = () => {
      latest.current += 1;
      cache.clear();
      clearMediaCache();
      resetAccount();
      useAuthStore.getState().clearAuth();
      setBoot({ phase: 'unauthenticated' });
    };
    const releases = [
      useThemeStore.getState().initTheme(),
      setupSyncInvalidation(cache),
      followTimezone(cache),
      followSyncStatus(),
      ipc.auth.onSessionExpired(leaveAccount),
      onAuthLogout(leaveAccount),
      onAuthRefreshDegraded(warnOfDegradedRefresh),
      ipc.auth.onMagicLinkError(reportRefusedLink),
    ];
    void start();
    return () => {
      latest.current += 1;
      for (const release of releases) release();
    };
  }, [cache, start]);

  // The main process repeats a failed first synchronisation by itself.
  const hasFailed = boot.phase === 'error';
  useLayoutEffect(() => {
    if (!hasFailed) return;
    return useSyncStore.subscribe((now, before) => {
      if (now.initialSyncComplete && !before.initialSyncComplete) void start();
    });
  }, [hasFailed, start]);

  return { ...boot, start };
}
