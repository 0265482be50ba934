/*
 * Checks what the theme store puts on the root element, into localStorage and onto the bridge,
 * with a system preference that the tests control. Each test keeps the function returned by
 * `initTheme` in `end`, which runs afterwards so that its listeners don't react in the next test.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { stubBridge } from '@/test/page-bridge';
import { useThemeStore } from './theme-store';

/** What the operating system prefers, which can change while a page is open. */
let system: EventTarget & { matches: boolean };
const setTheme = vi.fn(async () => ({ success: true }));
const shown = () => document.documentElement.className;
const stored = () => localStorage.getItem('quorvandel-theme-preference');
let bridge: ReturnType<typeof stubBridge>;
let end = () => {};

beforeEach(() => {
  // A real `EventTarget` lets the store add and remove listeners as usual. `matchMedia` returns
  // this same object at every call, so a changed `matches` is seen the next time the theme is
  // resolved.
  system = Object.assign(new EventTarget(), { matches: false });
  vi.stubGlobal('matchMedia', () => system);
  bridge = stubBridge({ setTheme });
  setTheme.mockClear();
});
afterEach(() => {
  end();
  localStorage.clear();
});

// An unknown value such as 'purple' counts as nothing stored and is overwritten with 'dark'.
it.each([null, 'purple'])('begins dark when %s is stored, and tells the other windows', (value) => {
  if (value) localStorage.setItem('quorvandel-theme-preference', value);
  end = useThemeStore.getState().initTheme();
  expect([shown(), stored()]).toEqual(['dark', 'dark']);
  expect(setTheme).toHaveBeenCalledWith('dark');
});

it('follows the operating system while asked to, and tells others what that means', () => {
  end = useThemeStore.getState().initTheme();
  useThemeStore.getState().setTheme('system');
  expect(setTheme).toHaveBeenLastCalledWith('dark');
  system.matches = true;
  system.dispatchEvent(new Event('change'));
  expect([shown(), stored()]).toEqual(['light', 'system']);

  useThemeStore.getState().toggleTheme();
  expect(useThemeStore.getState()).toMatchObject({ preference: 'dark', resolved: 'dark' });
  // The system still prefers light here, so a listener that ignored the explicit choice would turn
  // the page light.
  system.dispatchEvent(new Event('change'));
  expect(shown()).toBe('dark');
});

it('takes over the theme of another window without storing or sending it', () => {
  end = useThemeStore.getState().initTheme();
  // `initTheme` has already sent 'dark' because nothing was stored; that call must not count
  // below.
  setTheme.mockClear();
  bridge.send('onThemeChanged', 'light');
  expect([shown(), stored()]).toEqual(['light', 'dark']);
  expect(setTheme).not.toHaveBeenCalled();
});
