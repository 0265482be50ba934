/*
 * Answers the windows' requests about sync and sign-in with envelopes that carry a success flag
 * and, where there is something to tell, data. The work is done by the auth and sync services;
 * this code translates their results, and tells the windows and telemetry about a verified magic
 * link. Signing out is passed in by the caller of registerSyncHandlers, which has to run before a
 * page can use these members.
 */
import type { SyncStatus } from '@shared/mirror/sync-status';
import { broadcast } from '../broadcast';
import { reportSignIn } from '../performance/telemetry';
import { authErrorEnvelope } from '../sdk/auth/auth-failure';
import { sdkAuthService } from '../sdk/auth/sdk-auth-service';
import { API_BASE_URL } from '../server-address';
import { sdkSyncService } from '../sync/sdk-sync-service';
import { guarded, labelled } from './guarded';
import { serveMembers } from './serve-members';

const PROBE_TIMEOUT_MS = 5_000;

/** Is the server there at all? */
async function isReachable(): Promise<boolean> {
  try {
    const answer = await fetch(`${API_BASE_URL}/health/liveness`, {
      method: 'HEAD',
      signal: AbortSignal.timeout(PROBE_TIMEOUT_MS),
    });
    // True only for a status from 200 to 299, so a server that answers 503 counts as unreachable,
    // too.
    return answer.ok;
  } catch {
    // A failed connection and the abort after five seconds both reject the fetch and end here, so
    // callers get false and need no error handling.
    return false;
  }
}

/**
 * Built from what the two services hold in memory or on disk, without a request: connectivity
 * follows the sign-in, not a probe. The mirror is reported as empty only after the initial sync,
 * so one that is still filling isn't mistaken for an account without data.
 */
function syncStatus(): SyncStatus {
  const isAuthenticated = sdkAuthService.isAuthenticated();
  const initialSyncComplete = sdkSyncService.isInitialSyncComplete();
  return {
    isInitialized: true,
    isAuthenticated,
    connectivity: isAuthenticated ? 'online' : 'idle',
    initialSyncComplete,
    mirrorEmpty: isAuthenticated && initialSyncComplete && sdkSyncService.isMirrorEmpty(),
  };
}

/** The full sign-out belongs to the shell; it hands it in. */
export interface SyncHandlerHooks {
  signOut(): Promise<void>;
}

export function registerSyncHandlers({ signOut }: SyncHandlerHooks): void {
  serveMembers({
    getSyncStatus: guarded(labelled('Failed to get sync status'), () => ({
      success: true,
      data: syncStatus(),
    })),
    isAuthenticated: guarded(labelled('Failed to check authentication'), () => ({
      success: true,
      data: sdkAuthService.isAuthenticated(),
    })),
    // Does without the guard because isReachable turns its failures into false.
    checkConnectivity: async () => ({ success: true, data: await isReachable() }),
    startInitialSync: guarded(labelled('Initial sync failed'), async () => {
      await sdkSyncService.awaitMirror();
      return { success: true };
    }),
    forceReinitSync: guarded(labelled('Initial sync failed'), async () => {
      sdkSyncService.reset({ clearData: true });
      await sdkSyncService.performInitialSync(true);
      return { success: true };
    }),
    rehydrateLocal: guarded(labelled('Failed to re-read local data'), () => ({
      success: true,
      data: { counts: sdkSyncService.rehydrateLocal() },
    })),
    signInWithMagicLink: guarded(labelled('Magic link failed'), async (email = '') => {
      const result = await sdkAuthService.sendMagicLink(email);
      return result.success
        ? { success: true, data: { sent: true } }
        : authErrorEnvelope(result, 'Failed to send magic link');
    }),
    verifyMagicLink: guarded(
      labelled('Magic link verify failed'),
      async (email = '', code = '') => {
        const result = await sdkAuthService.verifyMagicLink(email, code);
        // Returns before the broadcast, so no window hears of a completed sign-in when the code
        // was refused.
        if (!result.success) return authErrorEnvelope(result, 'Magic link verification failed');
        broadcast('auth:completed', { success: true });
        reportSignIn('otp');
        // Spreading undefined adds nothing: without a user the answer is just the success flag,
        // with no data key.
        return { success: true, ...(result.user && { data: { userId: result.user.id } }) };
      },
    ),
    signOut: guarded(labelled('Sign out failed'), async () => {
      await signOut();
      return { success: true };
    }),
  });
}
