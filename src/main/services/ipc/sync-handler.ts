import type { IpcResponse } from '@shared/ipc-response';
import type { SyncStatus } from '@shared/sync-status';
import { broadcast } from '../broadcast';
import { logger } from '../logger';
import { reportSignIn } from '../performance/telemetry';
import { authErrorEnvelope } from '../sdk/auth/auth-failure';
import { sdkAuthService } from '../sdk/auth/sdk-auth-service';
import { API_BASE_URL } from '../server-address';
import { sdkSyncService } from '../sync/sdk-sync-service';
import { failureText } from './failure';
import { serveRequests } from './serve-requests';

const PROBE_TIMEOUT_MS = 5_000;

/** Is the server there at all? Null: nothing answered. */
async function probe(): Promise<boolean | null> {
  try {
    const answer = await fetch(`${API_BASE_URL}/health/liveness`, {
      method: 'HEAD',
      signal: AbortSignal.timeout(PROBE_TIMEOUT_MS),
    });
    return answer.ok;
  } catch {
    return null;
  }
}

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

const text = (value: unknown): string => (typeof value === 'string' ? value : '');

const labelled =
  (label: string, work: (...args: string[]) => IpcResponse | Promise<IpcResponse>) =>
  async (_sender: unknown, ...args: unknown[]): Promise<IpcResponse> => {
    try {
      return await work(...args.map(text));
    } catch (error) {
      return { success: false, error: `${label}: ${failureText(error)}` };
    }
  };

export function registerSyncHandlers({ signOut }: SyncHandlerHooks): void {
  serveRequests({
    'sync:getStatus': labelled('Failed to get sync status', () => ({
      success: true,
      data: syncStatus(),
    })),
    'sync:isAuthenticated': labelled('Failed to check authentication', () => ({
      success: true,
      data: sdkAuthService.isAuthenticated(),
    })),
    'sync:checkConnectivity': async () => ({ success: true, data: (await probe()) === true }),
    'sync:healthCheck': async () => {
      const alive = await probe();
      return alive === null ? { success: false, error: 'Server unreachable' } : { success: alive };
    },
    'sync:startInitialSync': labelled('Initial sync failed', async () => {
      await sdkSyncService.performInitialSync();
      return { success: true };
    }),
    'sync:forceReinit': labelled('Initial sync failed', async () => {
      sdkSyncService.reset({ clearData: true });
      await sdkSyncService.performInitialSync(true);
      return { success: true };
    }),
    'sync:rehydrateLocal': labelled('Failed to re-read local data', () => ({
      success: true,
      data: { counts: sdkSyncService.rehydrateLocal() },
    })),
    'sync:signInWithMagicLink': labelled('Magic link failed', async (email = '') => {
      const result = await sdkAuthService.sendMagicLink(email);
      return result.success
        ? { success: true, data: { sent: true } }
        : authErrorEnvelope(result, 'Failed to send magic link');
    }),
    'sync:verifyMagicLink': labelled('Magic link verify failed', async (email = '', code = '') => {
      const result = await sdkAuthService.verifyMagicLink(email, code);
      if (!result.success) return authErrorEnvelope(result, 'Magic link verification failed');
      broadcast('auth:completed', { success: true });
      reportSignIn('otp');
      return { success: true, ...(result.user && { data: { userId: result.user.id } }) };
    }),
    'sync:requestPasswordReset': labelled('Password reset failed', async (email = '') => {
      const result = await sdkAuthService.requestPasswordReset(email);
      return result.success
        ? { success: true }
        : { success: false, error: result.error ?? 'Password reset request failed' };
    }),
    'sync:signOut': labelled('Sign out failed', async () => {
      await signOut();
      return { success: true };
    }),
  });
  logger.debug('[Startup] Sync channels registered');
}
