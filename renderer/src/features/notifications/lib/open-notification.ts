/*
 * Brings the user from a notification to the tab that it points at. An item with a route of its
 * own opens at once, while one that carries a server row has its route resolved first, which may
 * ask over IPC for the client behind a contract or a workout. A resolved route to one of the list
 * screens opens that screen's own tab, and other routes open a tab that is titled after the
 * notification.
 */
import {
  type RoutableNotification,
  resolveNotificationRoute,
} from '@shared/notifications/notification-route';
import type { NotificationRoute } from '@shared/notifications/tab-url';
import type { ParseKeys } from 'i18next';
import { currentActorScope } from '@/hooks/use-actor-scope';
import { ipc, unwrap } from '@/lib/ipc';
import { adoptTab } from '@/lib/tabs/tab';
import { screenTab } from '@/lib/tabs/tab-requests';
import type { TabType } from '@/lib/tabs/tab-types';
import { openTab } from '@/stores/layout-store';
import type { FeedItem } from './notification-feed';

const LOOKUPS = {
  // A record that isn't found gives undefined instead of an exception.
  contractClientId: async (id: string) =>
    unwrap(await ipc.entity('clientContracts').get(id))?.client_id,
  workoutClientId: async (id: string) => unwrap(await ipc.entity('workouts').get(id))?.user_id,
};

export const routeOfRow = (row: RoutableNotification) => resolveNotificationRoute(row, LOOKUPS);

/** Screens that show no single record keep their own tab and name. */
const LISTS = new Map<string, readonly [TabType, ParseKeys]>([
  ['client-list', ['client-list', 'nav.clients']],
  ['dashboard', ['dashboard', 'desktopNav.overview']],
  ['intake-inbox', ['intake-inbox', 'surveys.intake.title']],
  ['survey-list', ['survey-list', 'nav.surveys']],
  ['task-board', ['task-board', 'nav.tasks']],
]);

export function openServerRoute(id: string, title: string, route: NotificationRoute): void {
  const { tabType: type, params } = route;
  const list = LISTS.get(type);
  // The tab's id is built from the notification's id, so opening the same item twice asks for the
  // same tab.
  openTab(list ? screenTab(...list, params) : adoptTab({ id: `notif-${id}`, type, params, title }));
}

/** Opens the screen that an item points at, if it has one. */
export async function openNotification(item: FeedItem): Promise<void> {
  const { id, title, route, messageId, serverRow } = item;
  if (route) {
    const { tabId, tabType: type, params } = route;
    return openTab({ id: tabId, type, params, title }, { messageId });
  }
  if (!serverRow) return;
  // The scope is taken before the wait and compared after it. If the actor changes while the
  // lookup runs, the route belongs to the previous one and nothing is opened.
  const scope = currentActorScope();
  const resolved = await routeOfRow(serverRow);
  if (resolved && scope === currentActorScope()) openServerRoute(id, title, resolved);
}
