/*
 * Shows the user's total of unread chat messages as the application's badge. Calls to
 * `scheduleChatBadgeUpdate` are gathered into one delayed recount, which sums the counts in the
 * local mirror and passes the total to `applyBadge`. The last applied count is shared by all
 * paths, so an unchanged total doesn't touch the desktop.
 */
import { z } from 'zod';
import { logger } from '../../logger';
import { desktop } from '../../platform/current';
import { mirrorReader } from '../persistence/reader/mirror-reader';
import { mainSdkService } from '../sdk/main-sdk-service';
import { renderBadgeOverlay } from './badge-overlay';

const RECOUNT_DELAY_MS = 250;

/**
 * Undefined until the first call, so that even a first total of 0 is applied and clears a badge
 * left behind.
 */
let lastAppliedCount: number | undefined;
let recount: NodeJS.Timeout | undefined;

export const isChatBadgeRelevantTable = (table: string): boolean =>
  table === 'chat_conversations' || table === 'chat_conversation_participants';

function unreadTotal(userId: string): number {
  // total() yields 0 when no row matches, where sum() would yield NULL and fail the number check.
  const [sum] = mirrorReader.aggregate({
    from: {
      chat_conversation_participants: { user_id: userId, is_active: true },
      chat_conversations: { is_archived: { not: true } },
    },
    sql: `SELECT total(member.unread_count) AS unread FROM chat_conversation_participants AS member
      JOIN chat_conversations AS conversation ON conversation.id = member.conversation_id`,
    row: z.object({ unread: z.number() }),
  });
  return sum?.unread ?? 0;
}

export function applyBadge(total: number): void {
  if (total === lastAppliedCount) return;
  lastAppliedCount = total;
  const { app, notifications } = desktop();
  const overlay = total > 0 && app.platform === 'win32' ? renderBadgeOverlay(total) : undefined;
  notifications.setBadge(total, total > 0 ? `${total} unread` : '', overlay);
}

export function updateChatUnreadBadge(): void {
  try {
    const userId = mainSdkService.getUserId();
    // Without a signed-in user the badge is cleared.
    applyBadge(userId ? unreadTotal(userId) : 0);
  } catch (error) {
    logger.warn('[ChatBadge] Failed to update unread badge:', error);
  }
}

/** A burst of calls makes one recount. */
export function scheduleChatBadgeUpdate(): void {
  // Each call restarts the wait: calls at 0, 100 and 200 ms lead to one recount at 450 ms.
  clearTimeout(recount);
  recount = setTimeout(updateChatUnreadBadge, RECOUNT_DELAY_MS).unref();
}
