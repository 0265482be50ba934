import { adoptSharedUserData } from './adopt-shared-user-data';
import { collectAtRest } from './collect-at-rest';
import { offerNewMirrorWhenDamaged } from './damaged-mirror';
import { ensureDatabaseKeyAccessible } from './database-key-access';
import { installDiagnostics } from './diagnostics';
import { limitHeapGrowth } from './limit-heap-growth';
import { logger } from './logger';
import type { Desktop } from './platform/desktop';
import { installMediaCache } from './services/files/media-cache';
import { startAiIntegration } from './services/ipc/ai/start-ai-integration';
import { registerSdkEntityHandlers } from './services/ipc/entity-handlers';
import { registerIpcHandlers } from './services/ipc/register-handlers';
import { metricDailyMirrorService } from './services/metrics/daily-mirror-service';
import { setMetricDailyRawListener } from './services/persistence/daily-metrics/raw-changes';
import { installHealthProtection } from './services/persistence/health/install';
import { sdkStorage } from './services/persistence/sdk-storage';
import { beginCredentialShutdown } from './services/persistence/secrets/credential-store';
import { followNetwork } from './services/realtime/connection-recovery';
import { getMqttRealtimeService } from './services/realtime/mqtt-realtime-service';
import { isSessionMarked } from './services/sdk/auth/ended-session';
import { sdkAuthService } from './services/sdk/auth/sdk-auth-service';
import { mainSdkService } from './services/sdk/main-sdk-service';
import { syncHooks } from './services/sdk/offline/sync-hooks';
import { API_BASE_URL } from './services/server-address';
import { shownLanguage } from './services/shown-language';
import { startSyncDiagnostics } from './services/sync/diagnosis/sync-diagnosis';
import { sdkSyncService } from './services/sync/sdk-sync-service';
import { startScreenTimeService } from './services/telemetry/screen-time';
import { startTelemetryOutbox } from './services/telemetry/telemetry-outbox';
import { recomputeSessionTotals } from './services/training/sessions/session-totals';
import { installTrainingQueues } from './services/training/training-queues';
import { autoUpdater } from './services/updates/auto-updater';
import { installChat } from './session/install-chat';
import { flushPendingWork } from './session/pending-work';
import { completePostLogin } from './session/post-login';
import { handleAuthCallback } from './session/sign-in-link';
import { handleAuthenticationFailure, keepWhatIsTyped } from './session/sign-out';
import { isTearingDown, performFullTeardown } from './session/teardown';
import { bringForward } from './windows/bring-forward';
import { loginErrorDelivery } from './windows/login-error-delivery';
import { loginWindowRef, showLoginWindow } from './windows/login-window';
import { reportLostWindows } from './windows/lost-windows';
import { createWindow, mainWindowRef } from './windows/main-window';

const QUIT_FLUSH_TIMEOUT_MS = 2000;

/** Until the next start, a client would see what was deleted last. */
async function leave(): Promise<void> {
  await keepWhatIsTyped();
  await flushPendingWork(QUIT_FLUSH_TIMEOUT_MS);
}

/** Opens the mirror, serves the pages' requests and resolves when the first window is open. */
export async function openApplication(
  desktop: Desktop,
  closeLogs: () => Promise<void>,
): Promise<void> {
  adoptSharedUserData();
  installDiagnostics();
  desktop.onWindowsLost(() => void reportLostWindows(desktop));
  desktop.app.onQuitRequest(() => leave().finally(beginCredentialShutdown).finally(closeLogs));
  desktop.app.onQuit(() => getMqttRealtimeService().cleanup());
  desktop.app.onQuit(followNetwork(desktop));
  installHealthProtection();

  // Open before anybody has signed in: the entity channels read through the store.
  if (!(await ensureDatabaseKeyAccessible(() => mainSdkService.initialize({})))) return;

  // Only an open mirror leaves a log, which the next start would have to read through.
  process.once('exit', () => sdkStorage.close());
  desktop.app.onQuit(offerNewMirrorWhenDamaged());
  syncHooks.reconcileTable = (table) => sdkSyncService.requestCanonicalResync(table);
  syncHooks.afterPull = (table) => sdkSyncService.purges.followPull(table);
  syncHooks.recompute = recomputeSessionTotals;
  // Exercises and sets arrive inside their session: this notifies open windows of them.
  sdkStorage.onEmbeddedRowsChanged((table, rows) => sdkSyncService.announceRows(table, rows));
  setMetricDailyRawListener((changes) => metricDailyMirrorService.queueRawChanges(changes));
  sdkAuthService.connectShell({ solveCaptcha, handleAuthenticationFailure });
  installMediaCache();
  installChat();
  startSyncDiagnostics();
  void startTelemetryOutbox();
  desktop.app.onQuit(startScreenTimeService());
  registerSdkEntityHandlers();
  registerIpcHandlers();
  desktop.app.onQuit(await startAiIntegration());
  desktop.app.onQuit(installTrainingQueues());
  // Before the first window: a release that can't open it has to be replaced all the same.
  autoUpdater().start();
  desktop.app.onQuit(() => autoUpdater().stop());
  await openFirstWindow();
  limitHeapGrowth();
  desktop.app.onQuit(collectAtRest(desktop.requests));
  desktop.app.onSecondLaunch(showAgain);
  desktop.app.onOpenAddress((address) => void handleAuthCallback(address));
}

/** A tab's own window can outlive the main one, and the application its last window for a moment. */
function showAgain(): void {
  const window = mainWindowRef() ?? loginWindowRef();
  if (window) return void bringForward(window);
  if (isTearingDown()) return;
  const opening = sdkAuthService.isAuthenticated() ? createWindow() : showLoginWindow();
  opening.catch((error) => logger.warn('[Windows] No window for another launch:', error));
}

async function openFirstWindow(): Promise<void> {
  // The last run ended, or its disk was full, before all of the account's data were gone.
  const isSignedOut = isSessionMarked();
  if (isSignedOut) await performFullTeardown({ keepOutbox: true });
  if (!isSignedOut && (await sdkAuthService.initializeFromStoredCredentials())) {
    const resumed = await completePostLogin();
    if (resumed.success) return;
    logger.warn('[Startup] The stored session could not be resumed:', resumed.error);
  }
  await showLoginWindow();
  const reason = sdkAuthService.refusedAtStart;
  if (reason) loginErrorDelivery.report({ error: reason, code: reason });
}

/** The captcha window is loaded only when the server asks for a check. */
async function solveCaptcha(captchaPath: string) {
  const { solveCaptchaInWindow } = await import('./windows/captcha-window');
  return solveCaptchaInWindow({
    apiBaseUrl: API_BASE_URL,
    captchaPath,
    lang: shownLanguage(),
    parent: loginWindowRef() ?? mainWindowRef(),
  });
}
