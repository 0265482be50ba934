import { failureText } from '@shared/core/failure-text';
import { failedResponse, type IpcResponse } from '@shared/core/ipc-response';
import { hasStaffRole } from '@shared/sdk/staff-roles';
import { logger } from '../logger';
import { preparePortfolio } from '../services/analytics/portfolio/prepare-portfolio';
import { getOfflineMessageQueue } from '../services/chat/outbox/current-queue';
import { scheduleChatBadgeUpdate } from '../services/chat/unread-badge';
import { clientRosterService } from '../services/clients/client-roster-service';
import { readPersonalLegalStatus } from '../services/legal/personal-legal-status';
import { readDirectory } from '../services/people/directory';
import { sdkStorage } from '../services/persistence/sdk-storage';
import { getMqttRealtimeService } from '../services/realtime/mqtt-realtime-service';
import { registerRealtimeSyncHints } from '../services/realtime/realtime-sync-hints';
import { sdkAuthService } from '../services/sdk/auth/sdk-auth-service';
import { captureIdentity } from '../services/sdk/identity-guard';
import { mainSdkService } from '../services/sdk/main-sdk-service';
import { shownLanguage } from '../services/shown-language';
import { sdkSyncService } from '../services/sync/sdk-sync-service';
import { noteAppOpened } from '../services/telemetry/telemetry-outbox';
import { initDesktopNotifications } from '../windows/desktop-notifications';
import { loginWindowRef, showLoginWindow } from '../windows/login-window';
import { createWindow, mainWindowRef } from '../windows/main-window';
import { shellWindows } from '../windows/shell-windows';
import { desktopLoginRejection } from './login-rejection';
import { evictPreviousAccount, handleAuthenticationFailure } from './sign-out';

/** Until then a window that shows the mirror as it is has this process to itself. */
const FIRST_SCREEN_MS = 2000;
const REALTIME_DELAY_MS = 100;
const ACCOUNT_CHANGED = 'Account session changed during this operation';

/** Turns an accepted sign-in, or a restored session, into a running one. */
export async function completePostLogin(): Promise<IpcResponse<void>> {
  try {
    const roles = sdkAuthService.getUserRoles();
    if (!hasStaffRole(roles)) {
      logger.warn('[Login] Roles', roles, 'do not include a staff role — rejecting login');
      const rejection = desktopLoginRejection(roles);
      // Open windows belong to an account that has just lost its role.
      if (shellWindows().length > 0) await handleAuthenticationFailure(rejection.code);
      else await sdkAuthService.logout();
      return rejection;
    }
    const identity = captureIdentity();
    const rights = JSON.stringify([identity.companyId, roles.toSorted()]);
    if (identity.userId && !sdkStorage.isMirrorFor(identity.userId, rights))
      await evictPreviousAccount();
    identity.assertSame(ACCOUNT_CHANGED);
    await mainSdkService.initialize({
      authToken: mainSdkService.getAuthToken(),
      userRoles: [...roles],
    });
    sdkStorage.setMirrorRights(rights);
    logger.info('[Login] SDK re-initialized with auth token and roles:', roles);
    // Opening it sends what the last run left in it.
    getOfflineMessageQueue();
    const isMirrorWhole = sdkSyncService.isMirrorWhole();
    if (!isMirrorWhole) void bringUpToDate();
    // Opened first: with the last window gone the application would quit.
    const opening = createWindow();
    const reading = isMirrorWhole ? readFirstScreenAhead() : Promise.resolve();
    // The first request to the server blocks this process for a moment that a window would notice.
    // It comes last, since the browser asks for every step of the opening.
    await Promise.all([opening, reading.then(followConsentsOfOtherDevices)]);
    if (!identity.isSame()) {
      await showLoginWindow();
      mainWindowRef()?.destroy();
      return { success: false, error: ACCOUNT_CHANGED };
    }
    loginWindowRef()?.destroy();
    afterwards(isMirrorWhole ? FIRST_SCREEN_MS : REALTIME_DELAY_MS, () => {
      scheduleChatBadgeUpdate();
      if (isMirrorWhole) void bringUpToDate();
      void startRealtime();
    });
    noteAppOpened();
    return { success: true };
  } catch (error) {
    logger.error('[Login] completePostLogin error:', error);
    return failedResponse(error, failureText(error) || 'Post-login initialization failed');
  }
}

/**
 * The same for an account that has just signed in. Where it fails, as on a full disk, its user reads
 * so and leaves: the next start must not open the account for whoever sits there then.
 */
export async function startNewSession(): Promise<IpcResponse<void>> {
  const identity = captureIdentity();
  const started = await completePostLogin();
  if (!started.success && identity.userId && identity.isSame() && shellWindows().length === 0)
    await sdkAuthService.logout();
  return started;
}

/** The browser takes longer to open the window than this takes: names, and the list of clients. */
async function readFirstScreenAhead(): Promise<void> {
  try {
    await readDirectory();
    await clientRosterService.getRoster();
  } catch (error) {
    logger.info('[Login] Reading ahead for the window ended early:', String(error));
  }
}

async function bringUpToDate(): Promise<void> {
  try {
    await sdkSyncService.performInitialSync();
  } catch (error) {
    logger.warn('[Login] Initial sync failed:', error);
  }
  try {
    await preparePortfolio();
  } catch (error) {
    logger.info('[Login] Preparing the portfolio ended early:', String(error));
  }
}

/** For what can follow the window a moment later. */
function afterwards(delay: number, start: () => void): void {
  const identity = captureIdentity();
  const timer = setTimeout(() => identity.isSame() && start(), delay);
  timer.unref();
}

/** A consent withdrawn on another device reaches this one with the legal status alone. */
function followConsentsOfOtherDevices(): void {
  const identity = captureIdentity();
  readPersonalLegalStatus(shownLanguage()).catch((error) => {
    if (identity.isSame()) logger.warn('[Login] Legal status could not be read:', error);
  });
}

async function startRealtime(): Promise<void> {
  const identity = captureIdentity();
  const window = mainWindowRef();
  if (!window || !identity.userId) return;
  try {
    const realtime = getMqttRealtimeService();
    await realtime.initialize(window);
    if (!identity.isSame()) return;
    logger.info('[Login] SDK realtime service initialized');
    initDesktopNotifications(identity.userId);
    registerRealtimeSyncHints(realtime);
  } catch (error) {
    logger.error('[Login] Failed to initialize realtime service:', error);
  }
}
