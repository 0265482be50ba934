/*
 * Plays through the life of two sign-in pages to check when an error is held, sent or dropped.
 */
import { expect, it, vi } from 'vitest';
import { LoginErrorDelivery } from './login-error-delivery';

it('holds the latest error until its page can take it, and for no other page', () => {
  const delivery = new LoginErrorDelivery();
  const send = vi.fn();
  delivery.attach(1);
  delivery.report({ error: 'first' });
  delivery.report({ error: 'second' });
  // Page 2 was not attached, so its readiness must neither receive the error nor use it up.
  delivery.ready(2, send);
  expect(send).not.toHaveBeenCalled();
  delivery.ready(1, send);
  delivery.report({ error: 'third' });
  // 'first' was replaced while it waited. 'third' went straight through, because the page was
  // ready by then.
  expect(send.mock.calls).toEqual([[{ error: 'second' }], [{ error: 'third' }]]);

  delivery.detach(1);
  delivery.report({ error: 'nobody is there' });
  delivery.attach(3);
  delivery.ready(3, send);
  expect(send).toHaveBeenCalledTimes(2);
});
