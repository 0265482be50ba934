import { parseTabUrl } from '@shared/notifications/tab-url';
import { useEffect } from 'react';
import { currentActorScope } from '@/hooks/use-actor-scope';
import { i18n } from '@/i18n';
import { showErrorToast } from '@/lib/feedback';
import { ipc, unwrap } from '@/lib/ipc';
import { openExternal } from '@/lib/open-external';
import { openServerRoute, routeOfRow } from '../lib/open-notification';

async function followBanner(url: string, id: string): Promise<void> {
  if (/^https?:\/\//.test(url)) return openExternal(url);
  const scope = currentActorScope();
  const found = await ipc.entity('notifications').get(id);
  const row = found.success ? found.data : null;
  // The path of another application: the row still says what it is about, as in the bell's list.
  const route = parseTabUrl(url) ?? (row && (await routeOfRow(row)));
  if (!route || scope !== currentActorScope()) return;
  openServerRoute(id, row?.title || i18n.t('nav.notifications'), route);
  if (row && !row.is_read) unwrap(await ipc.entity('notifications').update(id, { is_read: true }));
}

/** Follows a click on a desktop banner, which the main window gets. */
export function useBannerNavigation(): void {
  useEffect(
    () =>
      ipc.notifications.onNavigate(
        ({ url, notificationId }) => void followBanner(url, notificationId).catch(showErrorToast),
      ),
    [],
  );
}
