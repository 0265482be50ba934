import { installDesktop } from '@main/platform/current';
import type { DesktopWindow } from '@main/platform/desktop';
import { appPageAddress } from '@main/platform/page-address';
import { createStandInDesktop, type StandInDesktop } from '@main/platform/testing/stand-in-desktop';
import { captureLog } from '@main/testing/captured-log';
import { temporaryFolder } from '@main/testing/temporary-folder';
import { afterAll, afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { AppearanceIpcHandler } from '../services/ipc/shell/appearance.handler';
import { createWindow } from './main-window';

let desktop: StandInDesktop;
let folder: string;
const log = captureLog();

// A new folder for each test keeps one window's stored state out of the next test.
beforeEach(() => {
  folder = temporaryFolder();
  restart();
});
afterEach(() => {
  for (const window of desktop.windows.all()) window.destroy();
  vi.unstubAllEnvs();
});
afterAll(() => log.release());

/**
 * Replaces the desktop but not the folder: open windows and recorded calls are gone, stored state
 * remains.
 */
function restart() {
  desktop = createStandInDesktop();
  desktop.app.userData = folder;
  installDesktop(desktop);
}

async function open() {
  await createWindow();
  const [window] = desktop.windows.all();
  if (!window) throw new Error('No window');
  // Focus comes after creation, so a test that went on at once could act on a window that is still
  // being shown.
  await vi.waitFor(() => expect(window.focused).toBe(true));
  return window;
}

/**
 * Closes the window properly instead of destroying it, then reads the stored state back in a new
 * start.
 */
async function reopen(window: DesktopWindow) {
  await window.close();
  restart();
  return open();
}

describe('the main window', () => {
  it('opens once, however many callers request it', async () => {
    // Two overlapping calls and a later one cover both cases: a window still being created and one
    // that exists.
    await Promise.all([createWindow(), createWindow()]);
    await createWindow();
    expect(desktop.windows.all()).toHaveLength(1);
  });

  it('opens maximised at first, unless told not to', async () => {
    expect((await open()).maximized).toBe(true);
    // Leaves no first window behind when the second start begins.
    desktop.windows.all()[0]?.destroy();
    vi.stubEnv('DISABLE_AUTO_MAXIMIZE', '1');
    restart();
    expect((await open()).maximized).toBe(false);
  });

  it('opens as it was closed, also when that was in its own size', async () => {
    const first = await open();
    // The window opens maximised, so it must leave that state before its own bounds can be set.
    await first.restore();
    first.moveTo({ x: 40, y: 60, width: 900, height: 700 });
    const second = await reopen(first);
    expect(second.bounds).toMatchObject({ x: 40, y: 60, width: 900, height: 700 });
    expect(second.maximized).toBe(false);
  });

  it('keeps its own size for when it is no longer maximised', async () => {
    const first = await open();
    const { size } = first.options;
    // Stands for the bounds of a maximised window. They must not replace the size to which the
    // window returns afterwards.
    first.moveTo({ x: 0, y: 0, width: 1920, height: 1080 });
    const second = await reopen(first);
    expect(second.maximized).toBe(true);
    expect(second.options.size).toMatchObject(size);
  });

  it('is still maximised when it leaves the full screen in which it was closed', async () => {
    // This first round trip makes the window one that was restored from stored state, before the
    // full screen is added.
    const first = await reopen(await open());
    await first.setFullscreen(true);
    const second = await reopen(first);
    expect(second.fullscreen).toBe(true);
    // Two states are stored at once: the window opens in full screen, and the maximised state
    // shows only after leaving it.
    await second.setFullscreen(false);
    expect(second.maximized).toBe(true);
  });

  it('returns to its place and size after a start on a smaller screen', async () => {
    const first = await open();
    await first.restore();
    const place = { x: 1500, y: 60, width: 1700, height: 1000 };
    first.moveTo(place);
    await first.close();
    restart();
    // Imitates a smaller screen, on which the system and not the user moves the window once its
    // page has loaded.
    desktop.windows.onCreate = (window) => {
      window.page.on('loaded', () => window.moveTo({ x: 0, y: 0, width: 1366, height: 768 }));
    };
    const away = await open();
    // `reopen` installs a desktop without that hook, so the large screen is back. The window must
    // return to x 1500 and width 1700, not to the 1366 it was forced into.
    expect((await reopen(away)).bounds).toMatchObject(place);
  });

  it('opens maximised again when the computer was shut down while it was minimised', async () => {
    const first = await open();
    await first.minimize();
    // Bounds reported while the window is minimised must count neither as its own size nor as a
    // sign that it is no longer maximised.
    first.moveTo({ x: 158, y: 321, width: 1920, height: 1040 });
    const second = await reopen(first);
    expect(second.maximized).toBe(true);
    expect(second.options.size).toMatchObject(first.options.size);
  });
});

describe('a failing page', () => {
  it('that crashed is loaded again, or the application quits, in the user’s language', async () => {
    // Registers on the desktop that `beforeEach` installed, so the texts sent below reach the
    // application.
    new AppearanceIpcHandler().registerHandlers();
    const { page } = await open();
    const text = {
      rendererCrashedTitle: 'Abgestürzt',
      rendererCrashedMessage: 'Du kannst neu laden.',
      rendererCrashedReload: 'Neu laden',
      rendererCrashedQuit: 'Beenden',
      unresponsiveTitle: 'Hängt',
      unresponsiveMessage: 'Willst du warten?',
      unresponsiveWait: 'Warten',
      unresponsiveReload: 'Neu laden',
    };
    desktop.requests.tell('set-crash-dialog-text', text);
    // The blank button label makes this second set unusable. The dialog below still has to say
    // 'Beenden', from the first one.
    desktop.requests.tell('set-crash-dialog-text', { ...text, rendererCrashedQuit: ' ' });
    // The answers are used in order: button 0 reloads after the first crash, and button 1 quits
    // after the second.
    desktop.dialogs.answers.push(0, 1);
    page.emit('process-gone', { reason: 'oom', exitCode: 9 });
    await vi.waitFor(() => expect(page.reloads).toBe(1));
    expect(desktop.dialogs.messages[0]).toMatchObject({
      title: 'Abgestürzt',
      detail: 'oom',
      buttons: ['Neu laden', 'Beenden'],
    });
    page.emit('process-gone', { reason: 'oom', exitCode: 9 });
    await vi.waitFor(() => expect(desktop.app.quitted).toBe(true));
  });

  it('that hangs is left alone until the user says otherwise', async () => {
    const { page } = await open();
    // The first answer means to wait, so the single reload can only come from the second question.
    desktop.dialogs.answers.push(0, 1);
    page.emit('unresponsive', undefined);
    page.emit('unresponsive', undefined);
    await vi.waitFor(() => expect(page.reloads).toBe(1));
  });

  it('that works again, or is another, takes back its question', async () => {
    const { page } = await open();
    const crash = { reason: 'oom', exitCode: 9 };
    // A question counts as open while its `settled` signal isn't aborted.
    const isAsked = () => desktop.dialogs.messages.map(({ settled }) => !settled?.aborted);
    page.emit('unresponsive', undefined);
    page.emit('responsive', undefined);
    page.emit('unresponsive', undefined);
    page.emit('process-gone', crash);
    // The first question was withdrawn when the page responded, the second when it crashed. Only
    // the one about the crash is open.
    expect(isAsked()).toEqual([false, false, true]);
    // By the button on the browser's own page about the crash.
    page.emit('replaced', undefined);
    expect(isAsked()).toEqual([false, false, false]);
  });

  it('that stays blank is loaded again, twice at most', async () => {
    // Only the timeouts are faked, so the delay before the blank check can be skipped while
    // everything else runs as usual.
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    const { page } = await open();
    // Whatever the application evaluates in the page yields true, which it takes here for a blank
    // page.
    page.onEvaluate = () => true;
    for (let load = 0; load < 5; load += 1) {
      page.emit('loaded', { status: 200 });
      await vi.advanceTimersByTimeAsync(1_000);
    }
    vi.useRealTimers();
    // Five blank loads lead to two reloads, so a page that never fills can't be reloaded for ever.
    expect(page.reloads).toBe(2);
  });
});

it('offers the edit actions that make sense', async () => {
  const { page } = await open();
  const can = { undo: false, redo: false, cut: true, copy: true, paste: true, selectAll: true };
  // Counted with the separators, position 5 is 'paste'.
  page.menuAnswers.push(5);
  page.emit('context-menu', { x: 1, y: 2, selectedText: '  ', can });
  await vi.waitFor(() => expect(page.editActions).toEqual(['paste']));
  const usable = page.menus[0]?.map((entry) => entry === 'separator' || entry.enabled);
  // Undo and redo are off because the page can't do them. Cut and copy are off although it can,
  // because two spaces are no selection. The separators are mapped to true.
  expect(usable).toEqual([false, false, true, false, false, true, true, true]);
});

it("relays a page's warnings, and nothing less severe", async () => {
  const { page } = await open();
  const line = { source: 'app.js', line: 7 };
  page.emit('console', { ...line, level: 'info', text: 'chatter' });
  page.emit('console', { ...line, level: 'warning', text: 'careful' });
  // 'chatter' is missing as it is only informative, and the level 'warning' is logged as 'warn'.
  expect(log.lines().filter((text) => text.includes('RendererConsole'))).toEqual([
    '[RendererConsole:warn] careful app.js:7',
  ]);
});

// Each row gives a description, an address, whether the page may go there itself, and what a
// single request opens outside.
it.each([
  ['its own page', `${appPageAddress('window')}#/detached`, true, []],
  ['another file of ours', 'https://app.localhost/bridge/bridge.js', false, []],
  ['a site', 'https://example.com/', false, ['https://example.com/']],
  ['a mail address', 'mailto:a@example.com', false, ['mailto:a@example.com']],
  ['a file', 'file:///etc/passwd', false, []],
  ['a script', 'javascript:alert(1)', false, []],
])('lets a page go to %s: %s', async (_what, url, allowed, opened) => {
  const { page } = await open();
  expect(page.navigate(url)).toBe(allowed);
  // No address may open a new window, not even the page's own.
  expect(page.navigate(url, 'new-window')).toBe(false);
  // Each address was requested twice, in place and as a new window, and both requests hand it to
  // the system, hence the doubled list.
  expect(desktop.outside.addresses).toEqual([...opened, ...opened]);
});

it('logs a link that no program opens', async () => {
  const { page } = await open();
  desktop.outside.failure = 'xdg-open ended with status 4';
  page.navigate('https://example.com/');
  const line = '[WindowOpenHandler] No program opened a link:';
  // The failure arrives after `navigate` has returned, so the log has to be polled.
  await vi.waitFor(() => expect(log.lines('warn')).toContain(line));
});
