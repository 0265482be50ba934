import { act, renderHook } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { ok, stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { useNotificationFeed } from './use-notification-feed';

signedIn();

it('shows everything as read at once, and as unread again what could not be saved', async () => {
  stubBridge();
  const rows = ['a', 'b'].map((id) => ({ id, is_read: false }));
  let fail = () => {};
  const update = vi.fn((id: string) => {
    if (id === 'b') return new Promise((_, reject) => (fail = () => reject(new Error('No'))));
    rows[0] = { id, is_read: true };
    return Promise.resolve(ok(rows[0]));
  });
  const getPageAdvanced = async () => ok({ items: [...rows], total: 2 });
  vi.stubGlobal('api', { entity: () => ({ getPageAdvanced, update }) });
  const { result } = renderHook(useNotificationFeed, withCache());
  await vi.waitFor(() => expect(result.current.unreadCount).toBe(2));
  await act(async () => result.current.markAllAsRead());
  expect(result.current.unreadCount).toBe(0);
  await act(async () => fail());
  await vi.waitFor(() => expect(result.current.unreadCount).toBe(1));
  expect(update).toHaveBeenCalledTimes(2);
});
