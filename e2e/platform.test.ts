/*
 * Runs the application's own desktop layer against a real browser process and checks what pages,
 * windows and message boxes can and can't do. `fixture` owns the running desktop and `desktop` is
 * its current instance, shared by the tests; after `fixture.restart()` it has to be read again. A
 * window is seen from two sides: through `window.page`, as the application acts on it, and through
 * the Playwright page from `connectToWindows`, as its user does. The tests that restart the shared
 * browser come last, after those that need it running.
 */
import { existsSync, readdirSync } from 'node:fs';
import { mkdtemp, rm, symlink, writeFile } from 'node:fs/promises';
import { createServer, type Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, describe, expect, it, vi } from 'vitest';
import { BrowserProcess } from '../src/main/platform/chromium/browser/browser-process';
import { findBrowsers } from '../src/main/platform/chromium/find-browser';
import type {
  Desktop,
  DesktopWindow,
  MessageBox,
  NavigationRequest,
  RequestSender,
  WindowOptions,
} from '../src/main/platform/desktop';
import { connectToWindows, type WindowUser } from './support/connect-to-windows';
import { button, pressToClose } from './support/controls';
import { type DesktopFixture, openDesktop } from './support/desktop/fixture';

let fixture: DesktopFixture;
let desktop: Desktop;

beforeAll(async () => {
  fixture = await openDesktop();
  desktop = fixture.desktop;
  desktop.requests.handle('echo', (_, ...args) => args);
});
afterAll(() => fixture?.release());

/**
 * The options come last and thus win over these values. Size and position are asserted in a later
 * test, so a change here has to be made there too.
 */
const createWindow = (options: Partial<WindowOptions> = {}): Promise<DesktopWindow> =>
  desktop.windows.create({
    title: 'Test',
    size: { width: 700, height: 500 },
    position: { x: 50, y: 40 },
    bridge: true,
    ...options,
  });

async function openPage(fragment?: string): Promise<DesktopWindow> {
  const window = await createWindow({ startArguments: ['--flag=1'] });
  await window.load({ kind: 'app', page: 'window', fragment });
  return window;
}

/**
 * `waitFor` tries again when the callback throws, so a `read` that fails counts as not yet, just
 * like a wrong value. It gives up after 30 seconds.
 */
const eventually = <T>(read: () => T | Promise<T>, expected: unknown) =>
  vi.waitFor(async () => expect(await read()).toEqual(expected), { timeout: 30_000, interval: 50 });

describe('the bridge of a page', () => {
  let window: DesktopWindow;
  const run = (script: string) => window.page.evaluate(script);

  beforeAll(async () => {
    window = await openPage('#/detached?tabId=client-1');
  });
  afterAll(() => window.destroy());

  // The empty frame supplies the names that a window has anyway. What remains of the names noted
  // in `atStart` after leaving those out is what was added to the page.
  it('is there before the first script, and nothing else is', async () => {
    const added = (await run(`(() => {
      const frame = document.createElement('iframe');
      document.body.append(frame);
      const usual = new Set(Object.getOwnPropertyNames(frame.contentWindow));
      frame.remove();
      return atStart.names.filter((name) => !usual.has(name));
    })()`)) as string[];
    expect(added).toEqual(['api']);
    expect(await run('api.start')).toEqual({ startArguments: ['--flag=1'], platform: 'linux' });
  });

  it('cannot be changed by the page', async () => {
    const changes = [
      'window.api = {}',
      'delete window.api',
      'api.ask = () => 1',
      'api.start.platform = "other"',
      'api.start.startArguments.push("--flag=2")',
    ];
    // Strict mode matters here: without it, assigning to a read-only property fails silently
    // instead of throwing a TypeError.
    for (const change of changes) {
      await expect(run(`(() => { 'use strict'; ${change} })()`), change).rejects.toThrow(
        'TypeError',
      );
    }
  });

  it('carries requests, bytes and refusals', async () => {
    // Contains what would break a message pasted into a script: quotes, a backslash, line ends,
    // U+2028, a template placeholder and a closing script tag.
    const text = `ü, it's "so" \\n \n \r \u2028 \${1} </script>`;
    const asked = `api.ask('echo', ${JSON.stringify(text)}, { rows: [1, null] }, new Uint8Array([0, 255]))`;
    expect(await run(`${asked}.then(([text, data, bytes]) => [text, data, [...bytes]])`)).toEqual([
      text,
      { rows: [1, null] },
      [0, 255],
    ]);
    expect(await run(`api.entity('clients').get('7').catch(({ message }) => message)`)).toBe(
      'No handler for "get"',
    );
    // A function can't be copied from one process to another, so the call has to fail instead of
    // quietly losing the member.
    await expect(run(`api.ask('echo', { act() {} })`)).rejects.toThrow('TypeError');
    await expect(run('api.refuse()')).rejects.toThrow('Refused at the bridge');
  });

  it('passes on what is written to its console and thrown, each with an address', async () => {
    const lines: string[] = [];
    const release = window.page.on(
      'console',
      ({ text, source }) => void lines.push(`${text} ${source}`),
    );
    // Thrown from a timer, the error belongs to no caller and is reported as uncaught; thrown
    // directly, it would reject `evaluate` instead.
    await run(`console.warn('Careful'); setTimeout(() => { throw 'No plan' })`);
    const address = await run('location.href');
    await eventually(() => lines, [`Careful ${address}`, `Uncaught No plan ${address}`]);
    release();
  });

  it("identifies the sender and its page's address", async () => {
    const senders: RequestSender[] = [];
    const release = desktop.requests.onMessage('hello', (sender) => void senders.push(sender));
    // The hash changes right before the message, so the sender's address must be the current one
    // and not that of loading.
    await run(`location.hash = '#/elsewhere'; api.tell('hello')`);
    await eventually(() => senders.length, 1);
    release();
    expect(senders[0]).toMatchObject({
      mainFrame: true,
      frameUrl: 'https://app.localhost/renderer/index.html#/elsewhere',
    });
    expect(senders[0]?.window).toBe(window);
  });

  it('delivers events until the page unsubscribes', async () => {
    await run(`window.release = api.on('sync:changes:tasks', (payload) => received.push(payload))`);
    window.page.send('sync:changes:tasks', { inserts: ['a'] });
    window.page.send('sync:changes:notes', { inserts: ['b'] });
    await eventually(() => run('received'), [{ inserts: ['a'] }]);
    await run('release()');
    window.page.send('sync:changes:tasks', { inserts: ['c'] });
    // Serves as a marker: the answer travels behind the event sent just before, so if that were
    // still delivered, it would have arrived by now.
    await run(`api.ask('echo')`);
    expect(await run('received')).toEqual([{ inserts: ['a'] }]);
  });

  it('notifies the main process of failures in the bridge script', async () => {
    const failures: unknown[] = [];
    const release = desktop.requests.onMessage('failure', (_, ...args) => void failures.push(args));
    await run(`api.failLater()`);
    await eventually(() => failures.length, 2);
    release();
    expect(failures).toEqual([
      ['thrown later', 'uncaughtException'],
      ['rejected later', 'unhandledRejection'],
    ]);
  });

  it('stays closed to frames inside the page', async () => {
    const inFrames = `(() => {
      const frames = ['about:blank', 'https://app.localhost/renderer/index.html', 'data:text/html,'];
      return frames.map((address) => {
        const frame = document.createElement('iframe');
        frame.src = address;
        document.body.append(frame);
        return typeof frame.contentWindow.api;
      });
    })()`;
    expect(await run(inFrames)).toEqual(['undefined', 'undefined', 'undefined']);
  });

  it('works again after a reload', async () => {
    await window.page.reload();
    // The bridge may not answer while the page is loading; null stands for that, and the question
    // is repeated.
    await eventually(() => run(`api.ask('echo', 1)`).catch(() => null), [1]);
  });
});

describe('what a page may reach', () => {
  let window: DesktopWindow;
  let server: Server;
  let outside: string;
  // Paths that the server below was asked for. The list has to stay empty up to the test that
  // loads a page from that server: what is blocked must be stopped before a request goes out.
  const reached: string[] = [];

  beforeAll(async () => {
    server = createServer(({ url = '' }, response) => {
      reached.push(url);
      if (url === '/away') response.writeHead(302, { Location: 'https://elsewhere.example/' });
      else response.writeHead(url === '/broken' ? 503 : 200, { 'Content-Type': 'text/html' });
      response.end('<title>Outside</title>');
    });
    await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
    outside = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
    window = await openPage();
  });
  afterAll(() => {
    window.destroy();
    server.close();
  });

  it('are its own files alone', async () => {
    // A refused fetch rejects, which becomes 'blocked', so a refusal can be told from a status
    // such as 404.
    const status = (address: string) =>
      window.page.evaluate(`fetch('${address}').then((r) => r.status, () => 'blocked')`);
    expect(await status('/renderer/first.js')).toBe(200);
    // Slashes and backslashes are encoded because the browser would resolve a plain `../` itself,
    // before the request is made.
    for (const address of [
      '/secret.txt',
      '/renderer/..%2f..%2fsecret.txt',
      '/renderer/..%5c..%5csecret.txt',
      '/renderer//etc/passwd',
    ]) {
      expect(await status(address), address).toBe(404);
    }
    expect(await status(`${outside}/data`)).toBe('blocked');
    expect(reached).toEqual([]);
  });

  it('is no host that it or a frame of it calls', async () => {
    // Counts bare connections, since a call over TURN speaks no HTTP and would leave no trace in
    // `reached`.
    const connected = vi.fn();
    server.on('connection', connected);
    // Tries the page's window and that of a fresh frame, which has constructors of its own. A
    // missing constructor throws before `push`, so `calls` counts the connections that could be
    // created. The pause of 1.5 seconds leaves time for one to reach the server.
    const calls = await window.page.evaluate(`(async () => {
      const server = { urls: '${outside.replace('http://', 'turn:')}?transport=tcp' };
      const iceServers = [{ ...server, username: 'name', credential: 'word' }];
      const frame = document.body.appendChild(document.createElement('iframe'));
      const calls = [];
      for (const scope of [window, frame.contentWindow]) {
        try {
          const call = new (scope.RTCPeerConnection ?? scope.webkitRTCPeerConnection)({ iceServers });
          calls.push(call);
          call.createDataChannel('data');
          await call.setLocalDescription(await call.createOffer());
        } catch {}
      }
      await new Promise((resolve) => setTimeout(resolve, 1500));
      frame.remove();
      return calls.length;
    })()`);
    expect([calls, connected.mock.calls.length]).toEqual([0, 0]);
  });

  it('is cached media, a video piece by piece', async () => {
    const size = 5 * 1024 * 1024;
    const ranges: (string | undefined)[] = [];
    const release = desktop.registerScheme('media-cache', async ({ url, headers }) => {
      expect(url).toBe('media-cache://abc123');
      ranges.push(headers.Range);
      // "bytes=0-2097151" gives start 0 and end 2097151; without a range, the defaults stand for
      // the whole file.
      const [, start = 0, end = size - 1] = (headers.Range ?? '').match(/(\d+)-(\d+)/) ?? [];
      // Keeps a range that reaches past the file within it. HTTP includes the last byte of a range
      // and `subarray` doesn't, hence the `last + 1` below.
      const last = Math.min(Number(end), size - 1);
      return {
        status: 206,
        headers: {
          'Content-Type': 'audio/wav',
          'Accept-Ranges': 'bytes',
          'Content-Range': `bytes ${start}-${last}/${size}`,
        },
        body: silence(size).subarray(Number(start), last + 1),
      };
    });
    // Jumps to one second before the end, far beyond the first piece. The handler removes itself
    // first, because a seek makes the player ready again and would start the next one.
    const seeked = await window.page.evaluate(`new Promise((resolve) => {
      const player = new Audio('media-cache://abc123');
      player.oncanplay = () => { player.oncanplay = null; player.currentTime = player.duration - 1 };
      player.onseeked = () => resolve(Math.round(player.duration - player.currentTime));
      player.onerror = () => resolve(player.error.message);
    })`);
    release();
    expect(seeked).toBe(1);
    // The first request is cut to 2 MiB, 2 × 1024 × 1024 = 2097152 bytes from 0. The file has 5
    // MiB, so the jump towards its end needs a further one.
    expect(ranges[0]).toBe('bytes=0-2097151');
    expect(ranges.length).toBeGreaterThan(1);
  });

  it('is never another page: links go to the guard, and no window opens', async () => {
    const asked: NavigationRequest[] = [];
    // Returning false refuses, so the page stays where it is while the attempts are written down.
    const release = window.page.guardNavigation((request) => {
      asked.push(request);
      return false;
    });
    await window.page.evaluate(`(() => {
      open('${outside}/opened');
      const link = document.createElement('a');
      link.textContent = 'link';
      document.body.append(link);
      link.href = '${outside}/linked';
      link.target = '_blank';
      link.click();
      link.target = '';
      for (const address of ['mailto:trainer@example.org', 'tel:110', 'about:blank']) {
        link.href = address;
        link.click();
      }
      location.href = '${outside}/gone#part';
    })()`);
    await eventually(() => asked.length, 6);
    release();
    expect(asked).toEqual([
      { url: `${outside}/opened`, kind: 'new-window' },
      { url: `${outside}/linked`, kind: 'new-window' },
      { url: 'mailto:trainer@example.org', kind: 'navigation' },
      { url: 'tel:110', kind: 'navigation' },
      { url: 'about:blank', kind: 'navigation' },
      { url: `${outside}/gone#part`, kind: 'navigation' },
    ]);
    expect(window.page.url).toBe('https://app.localhost/renderer/index.html');
    expect(reached).toEqual([]);
  });

  it('is told apart for a page of the server', async () => {
    const foreign = await createWindow({ bridge: false, storage: 'isolated' });
    const statuses: number[] = [];
    const asked: NavigationRequest[] = [];
    foreign.page.on('loaded', ({ status }) => void statuses.push(status));
    foreign.page.guardNavigation((request) => {
      asked.push(request);
      // Lets the first step go and refuses the redirect that follows it, which is asked about
      // separately with a kind of its own.
      return request.url === `${outside}/away`;
    });
    await foreign.load({ kind: 'remote', url: `${outside}/broken` });
    // An error status still counts as loaded: it is reported, not thrown.
    expect(statuses).toEqual([503]);
    expect(await foreign.page.evaluate('[typeof api, localStorage.length]')).toEqual([
      'undefined',
      0,
    ]);
    await foreign.page.evaluate(`location.href = '/away'`);
    await eventually(
      () => asked,
      [
        { url: `${outside}/away`, kind: 'navigation' },
        { url: 'https://elsewhere.example/', kind: 'redirect' },
      ],
    );
    await foreign.page.evaluate(`location.href = 'about:blank'`);
    // That nothing happens can't be waited for, so a refused navigation gets 200 ms in which it
    // would show.
    await foreign.page.evaluate('new Promise((resolve) => setTimeout(resolve, 200))');
    expect(foreign.page.url).toBe(`${outside}/broken`);
    foreign.destroy();
  });

  it("fails with the reason when the server doesn't respond", async () => {
    const foreign = await createWindow({ bridge: false, storage: 'isolated' });
    // Only the form of the reason is checked: a name beginning with ERR_ and a negative number in
    // brackets.
    await expect(foreign.load({ kind: 'remote', url: 'http://127.0.0.1:1/' })).rejects.toThrow(
      /^ERR_\w+ \(-\d+\)$/,
    );
    foreign.destroy();
  });
});

describe('windows', () => {
  let user: WindowUser;

  beforeAll(async () => {
    user = await connectToWindows(fixture.userData);
  });
  // One that is still closing would be taken for the next test's.
  afterEach(() => eventually(() => user.context.pages().length, 0));
  afterAll(() => user.browser.close());

  /** The page of the one open window, as its user has it. */
  async function shownPage(): Promise<Page> {
    // Waits for exactly one window, so a test that opens two has to do without this helper.
    await eventually(() => user.context.pages().length, 1);
    const [page] = user.context.pages();
    if (!page) throw new Error('No window is open');
    return page;
  }

  it('share their storage, which is cleared for all at once', async () => {
    const windows = [await openPage(), await openPage()] as const;
    await windows[0].page.evaluate(`localStorage.setItem('kept', '1')`);
    const kept = () => Promise.all(windows.map(({ page }) => page.evaluate('localStorage.length')));
    await eventually(kept, [1, 1]);
    await desktop.pageStorage.clear();
    await eventually(kept, [0, 0]);
    for (const window of windows) window.destroy();
  });

  it("show nothing of the browser's own before their page", async () => {
    const shown: string[] = [];
    // Listens before the window opens, and notes the first address as well as later ones: an
    // internal page of the browser would show up with an address starting with `chrome`.
    user.context.once('page', (page) => {
      shown.push(page.url());
      page.on('framenavigated', (frame) => shown.push(frame.url()));
    });
    const window = await openPage();
    await shownPage();
    expect(shown.filter((url) => url.startsWith('chrome'))).toEqual([]);
    window.destroy();
  });

  it('close only when their page agrees, without a native question', async () => {
    const window = await openPage();
    const events: string[] = [];
    for (const event of ['close', 'closed'] as const) window.on(event, () => events.push(event));
    await window.page.evaluate(`window.onbeforeunload = (event) => event.preventDefault()`);
    expect(await window.close()).toBe('refused');
    // Quitting has to ask the pages as well. A refusal leaves the desktop running, so neither
    // event has fired and the page still answers.
    await desktop.app.quit();
    expect(events).toEqual([]);
    expect(await window.page.evaluate('1')).toBe(1);
    await window.page.evaluate('window.onbeforeunload = null');
    expect(await window.close()).toBe('closed');
    expect(events).toEqual(['close', 'closed']);
    expect(desktop.windows.all()).not.toContain(window);
  });

  it('stay open when the user closes them over unsaved work', async () => {
    const window = await openPage();
    const closed = vi.fn();
    window.on('closed', closed);
    const page = await shownPage();
    // Without a listener the test driver accepts the question itself, racing the application.
    page.on('dialog', () => {});
    await window.page.evaluate(`window.onbeforeunload = (event) => event.preventDefault()`);
    // Without `runBeforeUnload` Playwright would skip the page's handler and just close. With it,
    // the call returns without waiting for the outcome.
    await page.close({ runBeforeUnload: true });
    await window.page.evaluate('new Promise((resolve) => setTimeout(resolve, 300))');
    expect(closed).not.toHaveBeenCalled();
    await window.page.evaluate('window.onbeforeunload = null');
    await page.close({ runBeforeUnload: true });
    await eventually(() => window.destroyed, true);
    expect(closed).toHaveBeenCalledOnce();
  });

  it('give the application its own keys, and their pages some rights', async () => {
    const window = await openPage();
    const page = await shownPage();
    const pressed = vi.fn();
    const release = desktop.registerAccelerator('CommandOrControl+Shift+L', pressed);
    // On a busy machine, a window that has just opened loses its first keys.
    await vi.waitFor(async () => {
      await page.keyboard.press('Control+Shift+L');
      expect(pressed).toHaveBeenCalled();
    });
    release();
    // The timer looks after the other listeners have run, so `defaultPrevented` is final. Modifier
    // keys have names longer than one character and are left out; an empty string marks a key that
    // was held back.
    await window.page.evaluate(`addEventListener('keydown', (event) => setTimeout(() =>
      event.key.length === 1 && received.push(event.defaultPrevented ? '' : event.key)))`);
    for (const keys of ['Control+c', 'Control+Shift+C', 'Control+Shift+V', 'Control+t', 'Meta+q']) {
      await page.keyboard.press(keys);
    }
    await eventually(() => window.page.evaluate('received'), ['c', '', 'V', '', 'q']);
    const state = (name: string) => `navigator.permissions.query({ name: '${name}' })`;
    const names = ['clipboard-read', 'microphone', 'camera', 'geolocation'];
    const rights = `Promise.all([${names.map(state)}]).then((all) => all.map((one) => one.state))`;
    expect(await window.page.evaluate(rights)).toEqual(['granted', 'granted', 'granted', 'denied']);
    window.destroy();
  });

  it('stay where they were put, and report when they are moved', async () => {
    const window = await openPage();
    expect(window.bounds).toEqual({ x: 50, y: 40, width: 700, height: 500 });
    const resized = vi.fn();
    window.on('resize', resized);
    await window.setSize({ width: 640, height: 480 });
    await eventually(() => window.bounds, { x: 50, y: 40, width: 640, height: 480 });
    expect(resized).toHaveBeenCalled();
    window.destroy();
  });

  it('report a crashed page, which can be loaded again', async () => {
    const window = await openPage();
    const reasons: string[] = [];
    window.page.on('process-gone', ({ reason }) => void reasons.push(reason));
    const page = await shownPage();
    const devTools = await user.context.newCDPSession(page);
    // A page that has crashed may not answer the command, so it isn't awaited, and its failure is
    // swallowed.
    void devTools.send('Page.crash').catch(() => undefined);
    await eventually(() => reasons.length, 1);
    // Nothing waits for it: the menu that nobody can draw is not chosen from.
    const menu = window.page.popupMenu([], { x: 0, y: 0 });
    expect([window.page.crashed, await menu]).toEqual([true, null]);
    // Its memory is written where a sign-out erases it.
    const dumps = join(fixture.userData, 'browser/Crashes/pending');
    await expect.poll(() => existsSync(dumps) && readdirSync(dumps).length).toBeGreaterThan(0);
    await window.page.reload();
    await eventually(() => window.page.evaluate(`api.ask('echo', 1)`).catch(() => null), [1]);
    window.destroy();
  });
});

describe('questions', () => {
  // The markup in `detail` must appear as plain text, which the lookup by description checks.
  // Cancelling gives index 0, switching index 1.
  const question: MessageBox = {
    language: 'de',
    type: 'warning',
    title: 'Quorvandel',
    message: 'Konto wechseln?',
    detail: 'Nicht gesendete Änderungen bleiben <b>hier</b>.',
    buttons: ['Abbrechen', 'Konto wechseln'],
    defaultIndex: 0,
    cancelIndex: 0,
  };

  it('are answered by a button, by closing them, or by what happens meanwhile', async () => {
    const user = await connectToWindows(fixture.userData);
    // Starts listening for the window before the question opens it, or the event could be missed.
    // The answer is returned inside an object as an unsettled promise; returned bare, it would be
    // awaited, and the test could not act on the question meanwhile.
    const ask = async (settled?: AbortSignal) => {
      const shown = user.context.waitForEvent('page');
      return { answer: desktop.dialogs.message({ ...question, settled }), page: await shown };
    };
    const first = await ask();
    const spoken = first.page.getByRole('alertdialog', {
      name: 'Konto wechseln?',
      description: 'Nicht gesendete Änderungen bleiben <b>hier</b>.',
    });
    await button(spoken, 'Konto wechseln').waitFor();
    await pressToClose(first.page, 'Konto wechseln');
    expect(await first.answer).toBe(1);
    const second = await ask();
    await second.page.getByRole('button', { name: 'Abbrechen' }).waitFor();
    await second.page.close();
    expect(await second.answer).toBe(0);
    // An abort has to take the question away by itself and give the same 0 as closing it, the
    // `cancelIndex`.
    const meanwhile = new AbortController();
    const third = await ask(meanwhile.signal);
    meanwhile.abort();
    expect(await third.answer).toBe(0);
    expect(desktop.windows.all()).toEqual([]);
    await user.browser.close();
  });

  it('are whole on the screen over a window at its lower edge', async () => {
    // A y of 9999 lies far below the screen, so the window ends up at its lower edge; the detail
    // repeated five times makes the question tall.
    const parent = await createWindow({
      size: { width: 700, height: 200 },
      position: { x: 0, y: 9999 },
    });
    await parent.load({ kind: 'app', page: 'window' });
    const user = await connectToWindows(fixture.userData);
    const shown = user.context.waitForEvent('page');
    const detail = 'Was noch nicht gesendet ist, bleibt auf diesem Computer. '.repeat(5);
    const answer = desktop.dialogs.message({ ...question, detail, parent });
    const page = await shown;
    await page.getByRole('button', { name: 'Abbrechen' }).waitFor();
    await eventually(() => page.evaluate('screenY + outerHeight <= screen.availHeight'), true);
    await page.close();
    expect(await answer).toBe(0);
    parent.destroy();
    await user.browser.close();
  });
});

it('starts despite what a crash has left, and although the first browser here cannot', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'browser-'));
  // The browser marks its folder with such a link, which names the machine and process using it.
  // This one names another machine, so whether its process still lives can't be found out here.
  await symlink('another-machine-4711', join(folder, 'SingletonLock'));
  // `/bin/false` ends at once with an error, so starting has to go on to the next program in the
  // list.
  const programs = ['/bin/false', ...findBrowsers()];
  const start = () => BrowserProcess.start({ programs, folder, automation: false });
  const first = await start();
  // The next one comes while the first is still going.
  const [second] = await Promise.all([start(), first.end()]);
  await second.end();
  await rm(folder, { recursive: true, force: true });
});

it('ends with the last of its processes, since they write to its folder until then', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'browser-'));
  const program = join(folder, 'program');
  // `$$` is the number of the shell that starts the program, also in the background part. `kill
  // -0` merely asks whether that process exists; one second after it is found gone, the file is
  // written.
  const outliving = `while kill -0 $$; do sleep 0.1; done; sleep 1; touch '${folder}/late'`;
  // `exec` turns the shell into the browser and keeps its process number, which the loop watches.
  // Descriptors 3 and 4 are closed in the background part, so that it doesn't hold them open after
  // the browser.
  const script = `(${outliving}) 2>/dev/null 3>&- 4>&- &\nexec '${findBrowsers()[0]}' "$@"`;
  await writeFile(program, `#!/bin/sh\n${script}`, { mode: 0o755 });
  const browser = await BrowserProcess.start({ programs: [program], folder, automation: false });
  await browser.end();
  // The file appears about a second after the main process has ended; if `end` resolved at that
  // point already, it would be missing here.
  expect(existsSync(join(folder, 'late'))).toBe(true);
  await rm(folder, { recursive: true });
});

it('keeps what pages store over a restart', async () => {
  // An earlier test cleared the storage, which makes the next end erase the browser's folder.
  await fixture.restart();
  desktop = fixture.desktop;
  const before = await openPage();
  await before.page.evaluate(`localStorage.setItem('layout', 'two panes')`);
  await fixture.restart();
  desktop = fixture.desktop;
  const after = await openPage();
  expect(await after.page.evaluate(`localStorage.getItem('layout')`)).toBe('two panes');
});

it('can quit while a window is opening, and start again', async () => {
  const window = await createWindow();
  const opening = window.load({ kind: 'app', page: 'window' });
  // The expectation is attached before quitting makes the load fail; awaited one after the other,
  // the rejection could come unhandled.
  await Promise.all([expect(opening).rejects.toThrow(/has ended|is gone/), desktop.app.quit()]);
  // A browser left behind would hold the folder.
  await fixture.restart();
  desktop = fixture.desktop;
  await openPage();
});

/** A sound file of this size: a header and nothing to hear. */
function silence(size: number): Buffer {
  // In unsigned 8-bit sound 128 is the middle and thus silence.
  const file = Buffer.alloc(size, 128);
  file.write('RIFF');
  file.writeUInt32LE(size - 8, 4);
  file.write('WAVEfmt ', 8);
  file.writeUInt32LE(16, 16);
  // Two 16-bit fields in one write, low half first: format 1, which is PCM, and one channel. The
  // write at 32 likewise holds one byte per sample and 8 bits.
  file.writeUInt32LE(0x00010001, 20);
  file.writeUInt32LE(8000, 24);
  file.writeUInt32LE(8000, 28);
  file.writeUInt32LE(0x00080001, 32);
  file.write('data', 36);
  // The header takes 44 bytes. Of 5 MiB, 5242880 bytes, 5242836 remain as sound, about 655 seconds
  // at 8000 bytes each.
  file.writeUInt32LE(size - 44, 40);
  return file;
}
