/*
 * Wires the chat services into the rest of the main process. Hooks let the chat outbox reach the
 * sync engine, two registrations report unsent and refused messages as open work, and a listener
 * on announced table changes refreshes the badge and the views. What has to be undone is gathered
 * into one release that runs when the app quits.
 */
import { releaseAll } from '@shared/core/release';
import { desktop } from '../platform/current';
import { onChangesAnnounced } from '../services/broadcast';
import { failedMessages, patchMessage } from '../services/chat/chat-mirror';
import {
  closeChatQueue,
  drainChatQueue,
  keepQueuedChangesInView,
  peekOfflineMessageCount,
} from '../services/chat/outbox/current-queue';
import { chatSyncHooks } from '../services/chat/outbox/sync-hooks';
import { chatPresenceService } from '../services/chat/presence-service';
import { messageSchema } from '../services/chat/rest/responses';
import { isChatBadgeRelevantTable, scheduleChatBadgeUpdate } from '../services/chat/unread-badge';
import { turnsEnded } from '../services/conversations/in-turn';
import { keepReadsInView } from '../services/conversations/read-marks';
import { keepUnreadCounts } from '../services/conversations/unread-counts';
import { removeRecordings } from '../services/files/temporary-media';
import { mainSdkService } from '../services/sdk/main-sdk-service';
import { syncBackoff } from '../services/sdk/offline/server/backoff';
import { sdkSyncService } from '../services/sync/sdk-sync-service';
import { registerSideQueue } from '../services/sync/side-queues';
import { showChatNotifications } from '../windows/chat-notifications';
import { registerPendingWorkSource } from './pending-work';

/**
 * Connects the chat's services to the desktop, the sync engine and the sign-out. Call once per
 * process.
 */
export function installChat(): void {
  chatSyncHooks.pull = (table) => sdkSyncService.syncSingleTable(table);
  chatSyncHooks.resync = (table) => sdkSyncService.rewindAndResyncTable(table);
  registerPendingWorkSource({
    name: 'chat',
    // Zero stands both for nobody signed in and for a count that `peekOfflineMessageCount` does
    // not give.
    count: () => (mainSdkService.isAuthenticated() ? (peekOfflineMessageCount() ?? 0) : 0),
    flush: async () => {
      // The drain starts only once this has resolved; if it rejects, the flush rejects and nothing
      // is drained.
      await turnsEnded();
      await drainChatQueue();
    },
  });
  // Some entries register something now and hand over its undo; others, such as `closeChatQueue`,
  // are passed uncalled and run only at release.
  const release = releaseAll([
    // What the server has refused waits for its author, who may send it again.
    registerSideQueue({
      name: 'chat_failed',
      // The empty drain below leaves this count as it is, so draining does not bring it to zero.
      count: () => failedMessages(mainSdkService.getUserId() ?? '').length,
      drain: async () => {},
      restore: { chat_messages: (row) => patchMessage(messageSchema.parse(row), {}) },
    }),
    chatPresenceService.followPower(desktop().power),
    onChangesAnnounced((table) => {
      // The three conditions are independent, so one table can set off more than one refresh.
      if (isChatBadgeRelevantTable(table)) scheduleChatBadgeUpdate();
      if (table === 'chat_messages') keepQueuedChangesInView();
      // The user is read at each announcement, because the listener outlives a change of account.
      if (table === 'chat_conversation_participants') keepReadsInView(mainSdkService.getUserId());
    }),
    // Messages that a passing failure has held back leave with everything else.
    syncBackoff.onProgress(() => void drainChatQueue()),
    () => chatPresenceService.stop(),
    closeChatQueue,
    showChatNotifications(),
    keepUnreadCounts(),
    removeRecordings,
  ]);
  // Only quitting runs the release, so everything registered here has to serve one account after
  // another.
  desktop().app.onQuit(release);
}
