import { logger } from '../logger';
import { desktop } from '../platform/current';
import { clearAllAnalyticsCaches } from '../services/analytics/clear-caches';
import { clearChatOfflineQueueForLogout } from '../services/chat/outbox/current-queue';
import { keepChatQueue } from '../services/chat/outbox/kept-rows';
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
import { sdkAuthService } from '../services/sdk/auth/sdk-auth-service';
import { mainSdkService } from '../services/sdk/main-sdk-service';
import { sdkSyncService } from '../services/sync/sdk-sync-service';
import { dayOverridesService } from '../services/training/day-overrides/day-overrides-service';
import { programAdoptions } from '../services/training/programs/program-adoption-service';

interface TeardownStep {
  readonly name: string;
  /** `keepFor`: whose unsent work outlives the session, or null when nobody's does. */
  run(keepFor: string | null): unknown;
}

/** Everything that is tied to an account, in the order in which it lets go. */
const STEPS: readonly TeardownStep[] = [
  { name: 'chat presence stop', run: () => chatPresenceService.stop() },
  { name: 'sync state reset', run: () => sdkSyncService.reset() },
  { name: 'handleSdkLogout', run: () => sdkAuthService.logout() },
  { name: 'mainSdkService.clear', run: () => mainSdkService.clear() },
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
    run: (keepFor) => sdkStorage.clearAll(keepFor ? { keepOutboxFor: keepFor } : {}),
  },
  { name: 'media cache clear', run: clearFileCacheIndex },
  { name: 'analytics cache clear', run: clearAllAnalyticsCaches },
  { name: 'keeping the chat offline queue', run: (keepFor) => keepFor && keepChatQueue(keepFor) },
  { name: 'chat offline-queue clear', run: clearChatOfflineQueueForLogout },
  { name: 'chat badge clear', run: () => applyBadge(0) },
  { name: 'issued paths clear', run: forgetIssuedPaths },
  { name: 'temporary media removal', run: removeTemporaryMedia },
  { name: 'page storage clear', run: () => desktop().pageStorage.clear() },
];

/** Releases the account. A step that fails never keeps the next one from running. */
export async function performFullTeardown({ keepOutbox = false } = {}): Promise<void> {
  const keepFor = keepOutbox ? (sdkAuthService.getUserId() ?? sdkStorage.getMirrorOwner()) : null;
  for (const { name, run } of STEPS) {
    try {
      await run(keepFor);
    } catch (error) {
      logger.warn(`[Teardown] ${name} failed:`, error);
    }
  }
}
