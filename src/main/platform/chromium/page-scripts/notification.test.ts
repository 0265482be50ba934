/*
 * Follows two notifications against stubbed globals: one is dismissed by its `onclose`, the other
 * is still open when the page goes away.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { notify } from './notification';

afterEach(() => void vi.unstubAllGlobals());

it('takes a notification away with its page: the next account would read it', async () => {
  const page = new EventTarget();
  const shown: { onclose?: () => void; close: () => void }[] = [];
  const close = vi.fn();
  vi.stubGlobal('addEventListener', page.addEventListener.bind(page));
  vi.stubGlobal('removeEventListener', page.removeEventListener.bind(page));
  // A regular function, since `new` can't call an arrow function; the object it returns becomes
  // the result of `new`.
  const show = vi.fn(function show() {
    const notification = { close };
    shown.push(notification);
    return notification;
  });
  vi.stubGlobal('Notification', show);
  const message = { title: 'Aylin', body: 'Mein Knie tut weh', silent: false, icon: '/icon.png' };
  const dismissed = notify(message);
  shown[0]?.onclose?.();
  expect(await dismissed).toBe(false);
  void notify(message);
  page.dispatchEvent(new Event('pagehide'));
  // Once, for the second: the dismissed one had already removed its `pagehide` listener.
  expect(close).toHaveBeenCalledOnce();
});
