import { useEffect } from 'react';
import { ipc } from '@/lib/ipc';
import { useSyncStore } from '@/stores/sync-store';

const PROBE_INTERVAL_MS = 20_000;
/** The main process resumes its work when a probe succeeds again. */
const OFFLINE_PROBE_INTERVAL_MS = 5_000;
const OCCASIONS = ['online', 'offline', 'focus'] as const;

/** Ignores `navigator.onLine`: a server on this machine responds without any network link. */
async function isServerReachable(): Promise<boolean> {
  try {
    const response = await ipc.sync.checkConnectivity();
    return response.success && response.data === true;
  } catch {
    return false;
  }
}

/** Keeps the online indicator honest: online is only what has just been proved. */
export function useConnectivityProbe(): void {
  useEffect(() => {
    let latest: symbol | undefined;
    let timer: number | undefined;
    const probe = async () => {
      const own = Symbol();
      latest = own;
      const reachable = await isServerReachable();
      // One that began before the network changed may end last.
      if (own !== latest) return;
      useSyncStore.getState().setOnline(reachable);
      window.clearTimeout(timer);
      timer = window.setTimeout(probe, reachable ? PROBE_INTERVAL_MS : OFFLINE_PROBE_INTERVAL_MS);
    };
    void probe();
    for (const occasion of OCCASIONS) window.addEventListener(occasion, probe);
    return () => {
      latest = undefined;
      window.clearTimeout(timer);
      for (const occasion of OCCASIONS) window.removeEventListener(occasion, probe);
    };
  }, []);
}
