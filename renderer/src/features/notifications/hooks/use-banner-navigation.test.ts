/*
 * Checks that a click on a desktop banner opens the right tab and marks the notification as read,
 * for a tab address and for a path of another application.
 */
import { renderHook } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { activeTabOf } from '@/lib/tabs/tab-layout';
import { useLayoutStore } from '@/stores/layout-store';
import { stubBridge } from '@/test/page-bridge';
import { useBannerNavigation } from './use-banner-navigation';

it.each([
  ['tab:client-list', 'client-list'],
  ['/app/tasks/7', 'task-detail'],
])('opens for a banner with the address %s the tab %s, and marks it as read', async (url, type) => {
  // For an address that gives no tab by itself, the route is worked out from the row, which is why
  // the row names task 7 here.
  const metadata = { push_type: 'task_assigned', data: { task_id: '7' } };
  const row = { id: 'n', title: 'Task', is_read: false, action_url: url, metadata };
  const update = vi.fn(async () => ({ success: true, data: row }));
  vi.stubGlobal('api', {
    entity: () => ({ get: async () => ({ success: true, data: row }), update }),
  });
  const bridge = stubBridge();
  renderHook(useBannerNavigation);
  bridge.send('onNotificationNavigate', { url, notificationId: 'n' });
  // The hook opens the tab before it writes the read mark, so once this call is seen the tab can
  // be checked without further waiting.
  await vi.waitFor(() => expect(update).toHaveBeenCalledWith('n', { is_read: true }));
  expect(activeTabOf(useLayoutStore.getState())).toMatchObject({ type });
});
