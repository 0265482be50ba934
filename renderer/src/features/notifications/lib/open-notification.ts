import {
  type RoutableNotification,
  resolveNotificationRoute,
} from '@shared/notifications/notification-route';
import type { NotificationRoute } from '@shared/notifications/tab-url';
import { currentActorScope } from '@/hooks/use-actor-scope';
import { ipc, unwrap } from '@/lib/ipc';
import { adoptTab } from '@/lib/tabs/tab';
import { openTab } from '@/stores/layout-store';
import type { FeedItem } from './notification-feed';

const LOOKUPS = {
  contractClientId: async (id: string) =>
    unwrap(await ipc.entity('clientContracts').get(id))?.client_id,
  workoutClientId: async (id: string) => unwrap(await ipc.entity('workouts').get(id))?.user_id,
};

export const routeOfRow = (row: RoutableNotification) => resolveNotificationRoute(row, LOOKUPS);

export const openServerRoute = (id: string, title: string, route: NotificationRoute): void =>
  openTab(adoptTab({ id: `notif-${id}`, type: route.tabType, params: route.params, title }));

/** Opens the screen that an item points at, if it has one. */
export async function openNotification({ id, title, route, serverRow }: FeedItem): Promise<void> {
  if (route) return openTab({ id: route.tabId, type: route.tabType, params: route.params, title });
  if (!serverRow) return;
  const scope = currentActorScope();
  const resolved = await routeOfRow(serverRow);
  if (resolved && scope === currentActorScope()) openServerRoute(id, title, resolved);
}
