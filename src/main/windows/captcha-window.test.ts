import { installDesktop } from '@main/platform/current';
import { createStandInDesktop, type StandInDesktop } from '@main/platform/testing/stand-in-desktop';
import type { StandInWindow } from '@main/platform/testing/stand-in-windows';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { solveCaptchaInWindow } from './captcha-window';

const ORIGIN = 'https://api.example';
const DONE = `${ORIGIN}/auth/captcha-page/done`;

let desktop: StandInDesktop;

beforeEach(() => {
  vi.useFakeTimers();
  desktop = createStandInDesktop();
  installDesktop(desktop);
});
afterEach(() => vi.useRealTimers());

/**
 * The base ends in a slash on purpose: the address must come out right with or without it.
 */
const solve = (captchaPath = '/auth/captcha-page') =>
  solveCaptchaInWindow({ apiBaseUrl: `${ORIGIN}/`, captchaPath, lang: 'de', parent: null });

// The token is URL-encoded in the fragment: `a%2Bb` must come back as `a+b`, while a bare plus
// would decode to a space.
it.each<[string, (window: StandInWindow) => unknown, object]>([
  [
    'a token',
    ({ page }) => page.navigate(`${DONE}#cf_turnstile_token=a%2Bb`),
    { status: 'solved', token: 'a+b' },
  ],
  [
    'no token',
    ({ page }) => page.navigate(DONE),
    { status: 'failed', reason: 'no token in the hand-back' },
  ],
  [
    'a cancel',
    ({ page }) => page.navigate(`${ORIGIN}/auth/captcha-page/cancel`),
    { status: 'cancelled' },
  ],
  ['a closed window', (window) => window.close(), { status: 'cancelled' }],
  [
    'a server without keys',
    ({ page }) => page.emit('loaded', { status: 503 }),
    { status: 'unavailable', reason: 'no Turnstile keys configured on this server' },
  ],
  [
    'a failed load',
    ({ page }) =>
      page.emit('load-failed', { code: -105, description: 'NAME_NOT_RESOLVED', mainFrame: true }),
    { status: 'unavailable', reason: 'NAME_NOT_RESOLVED (-105)' },
  ],
  [
    'five minutes of nothing',
    () => vi.advanceTimersByTime(300_000),
    { status: 'failed', reason: 'timed out' },
  ],
])('ends with %s, and for good', async (_what, happen, outcome) => {
  const solved = solve();
  const [window] = await vi.waitFor(() => {
    expect(desktop.windows.all()[0]?.loads).toHaveLength(1);
    return desktop.windows.all();
  });
  if (!window) throw new Error('No window');
  expect(window.options).toMatchObject({ bridge: false, storage: 'isolated' });
  await happen(window);
  // A second hand-back after the end must not replace the first outcome; in the cancel case, for
  // example, the result stays 'cancelled' although a token follows.
  window.page.navigate(`${DONE}#cf_turnstile_token=late`);
  expect(await solved).toEqual(outcome);
  expect(desktop.windows.all()).toEqual([]);
});

it('closes with the sign-in window', async () => {
  const parent = await desktop.windows.create({
    title: '',
    size: { width: 1, height: 1 },
    bridge: true,
  });
  const solved = solveCaptchaInWindow({ apiBaseUrl: ORIGIN, captchaPath: '/', lang: 'de', parent });
  // The parent is the first window in the list, so the captcha is at index 1.
  await vi.waitFor(() => expect(desktop.windows.all()[1]?.loads).toHaveLength(1));
  await parent.close();
  expect(desktop.windows.all()).toEqual([]);
  expect(await solved).toEqual({ status: 'cancelled' });
});

// An absolute address ignores the base it is resolved against, so its origin gives it away; `//[`
// has a broken host and can't be parsed at all. Both are turned down before a window is created.
it('never opens a page of another origin', async () => {
  expect(await solve('https://elsewhere.example/captcha')).toEqual({
    status: 'failed',
    reason: 'captcha page origin mismatch',
  });
  expect(await solve('//[')).toEqual({ status: 'failed', reason: 'invalid captcha page url' });
  expect(desktop.windows.all()).toEqual([]);
});

it('keeps the page on the server that showed it', async () => {
  // Nothing here ends the captcha, so the promise stays pending and isn't awaited.
  void solve();
  const page = await vi.waitFor(() => {
    const [window] = desktop.windows.all();
    if (!window?.loads.length) throw new Error('Not loaded yet');
    return window.page;
  });
  // `navigate` gives back the guard's verdict. Another origin is refused, even by redirect, and so
  // is any new window, even on the same origin.
  expect(page.navigate('https://elsewhere.example/')).toBe(false);
  expect(page.navigate('https://elsewhere.example/', 'redirect')).toBe(false);
  expect(page.navigate(`${ORIGIN}/other`, 'new-window')).toBe(false);
  expect(page.navigate(`${ORIGIN}/other`)).toBe(true);
  // An aborted load is no outcome, so the window must still be there afterwards.
  page.emit('load-failed', { code: -3, description: 'ABORTED', mainFrame: true });
  expect(desktop.windows.all()).toHaveLength(1);
  expect(desktop.outside.addresses).toEqual([]);
});
