/*
 * Checks the optimistic path of marking everything as read: the count drops before the write is
 * done and comes back when the write fails.
 */
import { act, renderHook } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { ok, stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { useNotificationFeed } from './use-notification-feed';

signedIn();

it('shows everything as read at once, and as unread again if that could not be saved', async () => {
  // Replaced once the write starts, so the test decides when it fails.
  let fail = () => {};
  const writeTogether = () =>
    new Promise((_, reject) => {
      fail = () => reject(new Error('No'));
    });
  stubBridge({ writeTogether });
  const items = ['a', 'b'].map((id) => ({ id, is_read: false }));
  vi.stubGlobal('api', {
    entity: () => ({ getPageAdvanced: async () => ok({ items, total: 2 }) }),
  });
  const { result } = renderHook(useNotificationFeed, withCache());
  await vi.waitFor(() => expect(result.current.unreadCount).toBe(2));
  await act(async () => result.current.markAllAsRead());
  // The write is still open here, so the zero can't come from the server.
  expect(result.current.unreadCount).toBe(0);
  await act(async () => fail());
  // The stubbed server still lists both rows as unread, so the fetch after the failure brings the
  // count back to 2.
  await vi.waitFor(() => expect(result.current.unreadCount).toBe(2));
});
