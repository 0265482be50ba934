import { logger } from '../logger';
import { desktop } from '../platform/current';
import { clearAiForLogout } from '../services/ai/ai-integration';
import { removeAllSecrets } from '../services/ai/endpoint/connection-secrets';
import { clearAllAnalyticsCaches } from '../services/analytics/clear-caches';
import { endChatQueue } from '../services/chat/outbox/kept-rows';
import { peerPresence } from '../services/chat/peer-presence';
import { chatPresenceService } from '../services/chat/presence-service';
import { applyBadge } from '../services/chat/unread-badge';
import { forgetIssuedPaths } from '../services/files/issued-paths';
import { clearFileCacheIndex } from '../services/files/media-cache';
import { removeTemporaryMedia } from '../services/files/temporary-media';
import { metricDailyMirrorService } from '../services/metrics/daily-mirror-service';
import { sdkStorage } from '../services/persistence/sdk-storage';
import { getMqttRealtimeService } from '../services/realtime/mqtt-realtime-service';
import {
  hintRepollScheduler,
  releaseRealtimeSyncHints,
} from '../services/realtime/realtime-sync-hints';
import { markSessionEnded, unmarkSession } from '../services/sdk/auth/ended-session';
import { sdkAuthService } from '../services/sdk/auth/sdk-auth-service';
import { mainSdkService } from '../services/sdk/main-sdk-service';
import { forgetUnanswered } from '../services/sdk/send-once';
import { localPersistence } from '../services/sync/local-persistence';
import { clearRefusedWrites } from '../services/sync/refused-writes';
import { clearRevertLog } from '../services/sync/revert-log';
import { sdkSyncService } from '../services/sync/sdk-sync-service';
import { dayOverridesService } from '../services/training/day-overrides/day-overrides-service';
import { programAdoptions } from '../services/training/programs/program-adoption-service';
import { resetDesktopNotifications } from '../windows/desktop-notifications';

interface TeardownStep {
  readonly name: string;
  /** Skipped when the session already belongs to the next account. */
  readonly endsSession?: true;
  /** `keepFor`: whose unsent work outlives the session, or null when nobody's does. */
  run(keepFor: string | null): unknown;
}

/** Everything that is tied to an account, in the order in which it is released. */
const STEPS: readonly TeardownStep[] = [
  { name: 'chat presence stop', run: () => chatPresenceService.stop() },
  { name: 'peer presence clear', run: () => peerPresence.clear() },
  { name: 'AI contexts clear', run: clearAiForLogout },
  { name: 'sync state reset', run: () => sdkSyncService.reset() },
  { name: 'handleSdkLogout', endsSession: true, run: () => sdkAuthService.logout() },
  { name: 'mainSdkService.clear', endsSession: true, run: () => mainSdkService.clear() },
  // Also under the next account's session, whose token must not carry the old queues.
  { name: 'repository disposal', run: () => mainSdkService.disposeRepositories() },
  { name: 'MQTT cleanup', run: () => getMqttRealtimeService().cleanup() },
  { name: 'sync hint release', run: releaseRealtimeSyncHints },
  { name: 'hint re-poll clear', run: () => hintRepollScheduler.clear() },
  {
    name: 'day-override queue clear',
    run: (keepFor) => dayOverridesService.clearForLogout({ keepPersisted: keepFor !== null }),
  },
  { name: 'program adoptions clear', run: () => programAdoptions.clearForLogout() },
  { name: 'daily metric refresh clear', run: () => metricDailyMirrorService.dispose() },
  {
    name: 'SDK storage clearAll',
    run: (keepFor) => sdkStorage.replaceAll(keepFor ? { keepOutboxFor: keepFor } : {}),
  },
  { name: 'AI secrets removal', run: removeAllSecrets },
  { name: 'media cache clear', run: clearFileCacheIndex },
  { name: 'analytics cache clear', run: clearAllAnalyticsCaches },
  { name: 'chat offline-queue clear', run: endChatQueue },
  { name: 'chat badge clear', run: () => applyBadge(0) },
  { name: 'issued paths clear', run: forgetIssuedPaths },
  { name: 'temporary media removal', run: removeTemporaryMedia },
  { name: 'revert log clear', run: clearRevertLog },
  { name: 'refused writes clear', run: clearRefusedWrites },
  { name: 'unanswered writes clear', run: forgetUnanswered },
  { name: 'local persistence close', run: () => localPersistence.close() },
  { name: 'page storage clear', run: () => desktop().pageStorage.clear() },
  { name: 'notification reset', run: resetDesktopNotifications },
];

let running: Promise<void> | null = null;

export const isTearingDown = (): boolean => running !== null;

export async function teardownFinished(): Promise<void> {
  while (running) await running;
}

/** A credential store whose prompt was cancelled may never answer again. */
const STEP_PATIENCE_MS = 10_000;

/** A step that fails or hangs never keeps the next one from running. False if there was any. */
async function runEach(steps: readonly TeardownStep[], keepFor: string | null): Promise<boolean> {
  let isComplete = true;
  for (const { name, run } of steps) {
    let timer: NodeJS.Timeout | undefined;
    const limit = new Promise((_, giveUp) => {
      timer = setTimeout(giveUp, STEP_PATIENCE_MS, new Error('It takes too long'));
    });
    try {
      await Promise.race([run(keepFor), limit]);
    } catch (error) {
      isComplete = false;
      logger.warn(`[Teardown] ${name} failed:`, error);
    }
    clearTimeout(timer);
  }
  return isComplete;
}

/** One teardown at a time. */
async function runSteps(steps: readonly TeardownStep[], keepFor: string | null): Promise<boolean> {
  while (running) await running;
  const work = runEach(steps, keepFor);
  running = work
    .then(() => {})
    .finally(() => {
      running = null;
    });
  return work;
}

/**
 * Releases the account: its session and everything that it left on this machine, except for words
 * that could not be saved. They wait for its next session, unless it is the `deletedAccount`.
 */
export async function performFullTeardown({
  keepOutbox,
  deletedAccount = null,
}: {
  readonly keepOutbox: boolean;
  readonly deletedAccount?: string | null;
}): Promise<void> {
  const keepFor = keepOutbox ? (sdkAuthService.getUserId() ?? sdkStorage.getMirrorOwner()) : null;
  const run = () => deletedAccount && sdkStorage.pageItems.forget(deletedAccount);
  markSessionEnded();
  const isComplete = await runSteps([{ name: 'page items removal', run }, ...STEPS], keepFor);
  if (isComplete) unmarkSession();
}

/**
 * Removes what an account left that never signed out, and keeps the session that is held now. Its
 * user has agreed to no loss: what is unsent waits for them.
 */
export async function removePreviousAccount(): Promise<void> {
  const steps = STEPS.filter(({ endsSession }) => !endsSession);
  await runSteps(steps, sdkStorage.getMirrorOwner());
}
