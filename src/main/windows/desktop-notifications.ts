/** The operating system's banners for the staff notifications that arrive during a session. */
import { uptime } from 'node:os';
import { BRAND_CONFIG } from '@shared/brand/brand-config';
import type { NotificationGateState } from '@shared/bridge/members/notifications';
import type { Release } from '@shared/core/release';
import {
  DEFAULT_NOTIFICATION_GATE,
  decideNotification,
} from '@shared/notifications/notification-gate';
import { resolveNotificationRoute } from '@shared/notifications/notification-route';
import { routeToTabUrl } from '@shared/notifications/tab-url';
import type { TableRow } from '@shared/sdk/table-row';
import { logger } from '../logger';
import { desktop } from '../platform/current';
import { loggedAddress } from '../platform/external-address';
import { sendEvent } from '../services/broadcast';
import { mirrorReader } from '../services/persistence/reader/mirror-reader';
import { onHintPulled } from '../services/realtime/realtime-sync-hints';
import { serverNow } from '../services/server-clock';
import { inMainWindow } from './shell-listeners';

/**
 * Counts per check, not per session. What exceeds it is noted as shown and gets no banner later.
 */
const MAX_BANNERS_PER_CHECK = 10;
const SAFE_ACTION_URL = /^(tab:|\/|https?:\/\/)/;

/**
 * Exists from sign-in to reset. The object's identity also matters: a clicked banner compares the
 * current session with the one in which it was shown.
 */
interface Session {
  readonly userId: string;
  /** In seconds since the machine started: unlike its clock, that is never wrong or set right. */
  readonly startedAt: number;
  /** Includes those that the gate or a flood suppressed: they must not appear later as new. */
  readonly shownNotificationIds: Set<string>;
  readonly release: Release;
}

let session: Session | null = null;
let gate = DEFAULT_NOTIFICATION_GATE;

export const getNotificationGate = (): NotificationGateState => gate;

/**
 * Applies from the next check on. Notifications that were noted under the previous gate are not
 * reconsidered.
 */
export function setNotificationGate(next: NotificationGateState): void {
  gate = next;
}

/**
 * While a session exists, another call changes nothing, even with a different user id, so
 * `resetDesktopNotifications` has to come between two accounts.
 */
export function initDesktopNotifications(userId: string): void {
  session ??= {
    userId,
    startedAt: uptime(),
    shownNotificationIds: new Set(),
    release: onHintPulled((table) => {
      if (table === 'notifications') checkAndShowNewNotifications();
    }),
  };
}

/**
 * Ends the hint subscription before the session is dropped, as its release is held there. Banners
 * still on screen lose their effect, and the next account starts with the default gate.
 */
export function resetDesktopNotifications(): void {
  session?.release();
  session = null;
  gate = DEFAULT_NOTIFICATION_GATE;
}

type NotificationRow = TableRow<'notifications'>;

function checkAndShowNewNotifications(): void {
  if (!session || !desktop().notifications.supported) return;
  const { userId, startedAt, shownNotificationIds } = session;
  try {
    // Puts the session's start on the server's clock, which is what `created_at` is compared with.
    // If the uptime was 5,000 s at the start and is 5,600 s now, a server time of 12:00:00 gives
    // 11:50:00.
    const sessionBegan = new Date(serverNow() - (uptime() - startedAt) * 1000).toISOString();
    const unread = mirrorReader.rows('notifications', {
      where: { recipient_id: userId, is_read: false, created_at: { gte: sessionBegan } },
      orderBy: { created_at: 'desc' },
    });
    const found = unread.filter(({ id }) => !shownNotificationIds.has(id));
    // Must come before the gate and the limit are applied, so that it covers what they hold back.
    for (const { id } of found) shownNotificationIds.add(id);
    const { show, silent } = decideNotification(gate);
    // The rows are ordered newest first, so of twelve found the two oldest are dropped.
    const shown = show ? found.slice(0, MAX_BANNERS_PER_CHECK) : [];
    for (const row of shown) showOsNotification(row, silent);
  } catch (error) {
    logger.error('[DesktopNotifications] Failed to check notifications:', error);
  }
}

function showOsNotification(row: NotificationRow, silent: boolean): void {
  // Held for the click handler, since `session` itself may have changed by then.
  const shownIn = session;
  desktop().notifications.show({
    title: row.title || BRAND_CONFIG.appName,
    body: row.message ?? '',
    silent,
    // A banner can outlive its account in the system's notification centre.
    onClick: () => void openNotification(row, () => session === shownIn),
  });
}

/**
 * The session is checked before any work and again after the route is resolved, because the
 * account may change during that wait.
 */
async function openNotification(row: NotificationRow, isCurrent: () => boolean): Promise<void> {
  if (!isCurrent()) return;
  try {
    const url = await targetOf(row);
    if (!isCurrent()) return;
    // The main window is asked for even when there is no target. The click then only lacks the
    // navigation event.
    await inMainWindow(({ page }) => {
      if (url) sendEvent(page, 'onNotificationNavigate', { url, notificationId: row.id });
    });
  } catch (error) {
    logger.error('[DesktopNotifications] Failed to open a notification:', error);
  }
}

/**
 * An `action_url` takes precedence. If it is refused, the result is null, without falling back to
 * the route that the row's other fields might give.
 */
async function targetOf(row: NotificationRow): Promise<string | null> {
  const { action_url: url } = row;
  if (url) {
    if (SAFE_ACTION_URL.test(url)) return url;
    logger.warn('[DesktopNotifications] Blocked unsafe action_url:', loggedAddress(url));
    return null;
  }
  // The resolver gets its client ids from the local mirror. A row that isn't there yields
  // undefined.
  const route = await resolveNotificationRoute(row, {
    contractClientId: (id) => mirrorReader.get('client_contracts', id)?.client_id,
    workoutClientId: (id) => mirrorReader.get('workouts', id)?.user_id,
  });
  return route && routeToTabUrl(route);
}
