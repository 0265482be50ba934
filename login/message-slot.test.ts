/*
 * Runs MessageSlot on fake timers to tell a kept message, which typing clears, from an ordinary
 * one, which a timer clears.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { MessageSlot } from './message-slot';

afterEach(() => vi.useRealTimers());

it('keeps the reason why a session ended until somebody types, and other messages for seconds', () => {
  vi.useFakeTimers();
  const [error, success] = [document.createElement('p'), document.createElement('p')];
  const messages = new MessageSlot(error, success);
  messages.keepError('Expired');
  vi.advanceTimersByTime(60_000);
  expect(error.textContent).toBe('Expired');
  document.dispatchEvent(new Event('input'));
  expect(error.textContent).toBe('');
  messages.showError('Wrong password');
  document.dispatchEvent(new Event('input'));
  expect(error.textContent).toBe('Wrong password');
  // 6,000 ms on show plus 400 ms of fading make 6,400 ms, so the text is gone by 7,000.
  vi.advanceTimersByTime(7_000);
  expect(error.textContent).toBe('');
});
