/*
 * Starts the real browser behind the app's windows and works it with native keys and clicks, to
 * check that none of its own menus, shortcuts, tools or stored traces come through. One desktop
 * serves the tests, launched by a wrapper script that adds an extension and a network log, and a
 * test opens its own windows on it. Order counts towards the end: the network check needs the
 * local page loaded before it, and the storage test comes last because it restarts the browser.
 */
import { execFile } from 'node:child_process';
import { cpSync, mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { createServer } from 'node:http';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { promisify } from 'node:util';
import { afterAll, beforeAll, describe, expect, it, vi } from 'vitest';
import { BrowserProcess } from '../src/main/platform/chromium/browser/browser-process';
import { findBrowsers } from '../src/main/platform/chromium/find-browser';
import type { DesktopWindow, WindowOptions, WindowPage } from '../src/main/platform/desktop';
import { connectToWindows } from './support/connect-to-windows';
import { type DesktopFixture, openDesktop } from './support/desktop/fixture';
import { filesContaining } from './support/files-containing';
import { freePort } from './support/free-port';

/**
 * One empty page of 600 by 800 points, without a cross-reference table, so the viewer has to find
 * the objects by itself.
 */
const PDF =
  '%PDF-1.1\n1 0 obj<</Type/Catalog/Pages 2 0 R>>endobj\n2 0 obj<</Type/Pages/Kids[3 0 R]/Count 1>>endobj\n3 0 obj<</Type/Page/Parent 2 0 R/MediaBox[0 0 600 800]>>endobj\ntrailer<</Root 1 0 R>>';

/** The protocol's synthetic input never reaches the browser's own commands; this does. */
const xdotool = async (command: string) =>
  (await promisify(execFile)('xdotool', command.split(' '))).stdout.trim();
/**
 * One line per visible window. Empty output would still count as one, so use the number to compare
 * before and after, not as an exact total.
 */
const countNativeWindows = async () =>
  (await xdotool('search --onlyvisible --name .*')).split('\n').length;

// The input comes from xdotool, which needs an X display.
describe.skipIf(process.platform !== 'linux')('the browser behind the windows', () => {
  let fixture: DesktopFixture;
  let scratch: string;
  let browserProgram: string;

  beforeAll(async () => {
    scratch = mkdtempSync(join(tmpdir(), 'confinement-'));
    // Kept apart from the wrapper, because the last test starts the browser without it.
    browserProgram = String(findBrowsers()[0]);
    const extension = installedExtension();
    // With exec the browser takes over the shell's process, so whoever started the script is
    // dealing with the browser itself. "$@" hands on the switches given by the app.
    const start = `#!/bin/sh
exec '${browserProgram}' --log-net-log=${scratch}/net.json --load-extension=${extension} \\
  --disable-extensions-except=${extension} "$@"
`;
    writeFileSync(join(scratch, 'browser'), start, { mode: 0o755 });
    // Has to be set before the desktop opens, since that is when the browser is started.
    vi.stubEnv('QUORVANDEL_BROWSER', join(scratch, 'browser'));
    fixture = await openDesktop();
  });
  afterAll(async () => {
    await fixture?.release();
    // After the release, as a running browser still writes its network log here.
    rmSync(scratch, { recursive: true, force: true });
  });

  /** One that marks every page it gets into, as a distribution's browser starts with its packages. */
  function installedExtension(): string {
    const folder = join(scratch, 'extension');
    mkdirSync(folder);
    // Runs on any address before the page's own scripts and leaves data-read="yes" on the root
    // element, which a test can look for.
    const script = { matches: ['<all_urls>'], js: ['mark.js'], run_at: 'document_start' };
    const manifest = {
      manifest_version: 3,
      name: 'Marker',
      version: '1',
      content_scripts: [script],
    };
    writeFileSync(join(folder, 'manifest.json'), JSON.stringify(manifest));
    writeFileSync(join(folder, 'mark.js'), `document.documentElement.dataset.read = 'yes'`);
    return folder;
  }

  // The window sits at the screen's origin, so a point in the page is the same point for xdotool:
  // 450, 400 is close to the middle of 900 by 700. Options come last and override these defaults.
  async function open(
    page: WindowPage = { kind: 'app', page: 'window' },
    options: Partial<WindowOptions> = {},
  ): Promise<DesktopWindow> {
    const place = { size: { width: 900, height: 700 }, position: { x: 0, y: 0 } };
    const window = await fixture.desktop.windows.create({
      title: 'Test',
      bridge: true,
      ...place,
      ...options,
    });
    await window.load(page);
    return window;
  }

  /** Without a window manager a click gives no focus. */
  async function click(x: number, y: number, button = 1): Promise<void> {
    // The pointer moves first, because the window to focus is the one reported beneath it.
    const place = await xdotool(`mousemove ${x} ${y} getmouselocation`);
    await xdotool(`windowfocus ${/window:(\d+)/.exec(place)?.[1]} click ${button}`);
    await wait(300);
  }

  async function expectKeysRefused(window: DesktopWindow): Promise<void> {
    const before = await countNativeWindows();
    // In this order, or Ctrl+W would close what the others have opened.
    await xdotool('key --delay 150 ctrl+w F12 ctrl+shift+j shift+Escape');
    // A window that doesn't open gives no signal, so a late one gets time to appear.
    await wait(1000);
    expect(window.destroyed).toBe(false);
    // Fewer, when the window of the test before was still about to go.
    expect(await countNativeWindows()).toBeLessThanOrEqual(before);
  }

  it("keeps the system's extensions out, and its own warnings", async () => {
    const window = await open();
    // A bar would take its height from the page, and only the first window ever carries one.
    expect(await window.page.evaluate('outerHeight - innerHeight')).toBe(0);
    // Copied into a plain object, which can cross over to the test. An extension at work would
    // make it { read: 'yes' }.
    const marks = await window.page.evaluate('({ ...document.documentElement.dataset })');
    // Closed ahead of the assertion, so that a failure leaves no window to disturb later counts.
    window.destroy();
    expect(marks).toEqual({});
  });

  it('takes no shortcut from a field that keeps its keys to itself', async () => {
    const window = await open();
    // The field covers the window, so the click lands in it, and it stops its key events from
    // travelling further. For W it notes whether the event was already cancelled, then cancels it
    // and notes that again; preventDefault returns undefined, so ?? goes on to the second reading.
    await window.page.evaluate(`text.style = 'position: fixed; inset: 0; width: 100%; height: 100%';
      text.onkeydown = (event) => {
        event.stopImmediatePropagation();
        if (event.key === 'w') received.push(event.defaultPrevented, event.preventDefault() ?? event.defaultPrevented);
      }`);
    await click(450, 400);
    await expectKeysRefused(window);
    // One press of W: not cancelled by anyone before the field, and still open to being cancelled
    // by it.
    await expect.poll(() => window.page.evaluate('received')).toEqual([false, true]);
    window.destroy();
  });

  it("keeps its page when the mouse's back button or the keyboard's reload key is pressed", async () => {
    const window = await open();
    // Going back or reloading would both fire beforeunload, so one listener covers the two.
    await window.page.evaluate(`onbeforeunload = () => received.push('leaves')`);
    // Button 8 is the mouse's back button under X.
    await click(450, 400, 8);
    await xdotool('key XF86Reload');
    await wait(1000);
    expect(await window.page.evaluate('received')).toEqual([]);
    window.destroy();
  });

  it("takes none from the edit menu, which has the page's theme", async () => {
    const window = await open();
    await window.page.evaluate(`document.documentElement.style.colorScheme = 'dark'`);
    await click(450, 400);
    // Not awaited here, as it stays pending while the menu is open.
    const choice = window.page.popupMenu([{ label: 'Copy', enabled: true }], { x: 10, y: 10 });
    // The menu is drawn in the page, as a div directly after the body.
    const menuScheme = `getComputedStyle(document.querySelector('body + div')).colorScheme`;
    await expect.poll(() => window.page.evaluate(menuScheme)).toBe('dark');
    await expectKeysRefused(window);
    window.destroy();
    // Nothing was chosen, so this returns only if destroying the window settles the open menu;
    // otherwise the test would hang.
    await choice;
  });

  it('offers to copy what is selected in a number field, and lets the mouse choose', async () => {
    const window = await open();
    const selected: string[] = [];
    window.page.on('context-menu', ({ selectedText }) => selected.push(selectedText));
    // A number field reports no selection range to scripts, so its selected text can't be read as
    // in a text field. The large type puts the digits under the click.
    await window.page.evaluate(`text.outerHTML = '<input id="number" type="number" value="82.5">';
      number.style = 'position: fixed; inset: 0; font-size: 100px'; number.select()`);
    await click(50, 350, 3);
    await expect.poll(() => selected).toEqual(['82.5']);
    const choice = window.page.popupMenu([{ label: 'Copy', enabled: true }], { x: 10, y: 10 });
    // Focus on a div shows that the menu is up; an earlier click would land on the field.
    await expect.poll(() => window.page.evaluate('document.activeElement.tagName')).toBe('DIV');
    await click(50, 30);
    // The index of the chosen entry, here the only one.
    expect(await choice).toBe(0);
    window.destroy();
  });

  it('takes no shortcut from a PDF', async () => {
    const window = await open();
    // Built as a blob inside the page, so neither a file nor a server is needed. JSON.stringify
    // turns the PDF's line breaks into escapes that fit a script literal.
    await window.page.evaluate(`new Promise((onload) => document.body.append(Object.assign(
      document.createElement('iframe'), {
        onload: () => onload(),
        style: 'position: fixed; inset: 0; width: 100%; height: 100%',
        src: URL.createObjectURL(new Blob([${JSON.stringify(PDF)}], { type: 'application/pdf' })),
      })))`);
    await wait(3000);
    // The viewer takes a click only once it has drawn, and no event signals when that is.
    const focusedByClick = async () => {
      // Each try clicks again. Once the viewer takes the click, the outer page names the iframe as
      // its active element.
      await click(600, 400);
      return window.page.evaluate('document.activeElement.tagName');
    };
    await expect.poll(focusedByClick).toBe('IFRAME');
    await expectKeysRefused(window);
    window.destroy();
  });

  it("offers a foreign page and its frames no menu or shortcut, and doesn't pose as a robot", async () => {
    const port = await freePort();
    const frame = `<iframe src="http://localhost:${port}/frame" width="400" height="600"></iframe>`;
    const server = createServer(({ url }, response) =>
      response.setHeader('Content-Type', 'text/html').end(url === '/' ? frame : 'check'),
    ).listen(port, '127.0.0.1');
    const window = await open(
      { kind: 'remote', url: `http://127.0.0.1:${port}/` },
      { bridge: false, storage: 'isolated' },
    );
    expect(await window.page.evaluate('navigator.webdriver')).toBe(false);
    const before = await countNativeWindows();
    // The frame is 400 pixels wide, so 200 falls inside it and 700 on the page beside it.
    for (const x of [200, 700]) {
      await click(x, 400);
      await click(x, 400, 3);
      // A native context menu would be a window of its own and raise the count.
      expect(await countNativeWindows()).toBeLessThanOrEqual(before);
      await expectKeysRefused(window);
    }
    window.destroy();
    server.close();
  });

  it('admits no developer tools in a packaged build', async () => {
    const window = await open();
    const user = await connectToWindows(fixture.userData);
    const session = await user.browser.newBrowserCDPSession();
    const url = 'devtools://devtools/bundled/inspector.html';
    // The request itself may be refused, which is fine; the list of targets decides.
    await session.send('Target.createTarget', { url, newWindow: true }).catch(() => undefined);
    const addresses = async () =>
      (await session.send('Target.getTargets')).targetInfos.map((target) => target.url);
    await expect.poll(addresses).not.toContain(url);
    await user.browser.close();
    window.destroy();
  });

  it.each(['works', 'has crashed'])(
    'keeps a question in front of a window that %s, in its theme',
    async (state) => {
      const parent = await open();
      await parent.page.evaluate(`document.documentElement.style.colorScheme = 'dark';
      document.documentElement.className = 'dark'`);
      const user = await connectToWindows(fixture.userData);
      // With exactly one page open, the first in the list must be the parent.
      await expect.poll(() => user.context.pages().length).toBe(1);
      const [page] = user.context.pages();
      if (page && state === 'has crashed') {
        // Listens before the crash is triggered, or the event could pass unheard.
        const gone = new Promise((resolve) => parent.page.on('process-gone', resolve));
        // A crashed page may never answer, so the command isn't awaited and its error is dropped.
        void (await user.context.newCDPSession(page)).send('Page.crash').catch(() => undefined);
        await gone;
      }
      // Set up before the dialog opens, so that its page can't appear unnoticed.
      const shown = user.context.waitForEvent('page');
      // Pending until a button is chosen, which happens at the end of the test.
      const answer = fixture.desktop.dialogs.message({
        language: 'de',
        type: 'warning',
        title: 'Question',
        message: 'Switch?',
        buttons: ['No', 'Yes'],
        defaultIndex: 1,
        cancelIndex: 0,
        parent,
      });
      const question = await shown;
      await question.getByRole('alertdialog').waitFor();
      const background = 'getComputedStyle(document.documentElement).backgroundColor';
      // The dark background. A crashed parent can no longer be asked for its theme, so it must
      // have been known before.
      expect(await question.evaluate(background)).toBe('rgb(27, 31, 35)');
      // Its emulated focus would hide the real one.
      await user.browser.close();
      await wait(500);

      // Clicks the parent, which must not take the focus away from the question.
      await click(50, 600);
      await expect.poll(() => xdotool('getwindowfocus getwindowname')).toBe('Question');
      await xdotool('key Return');
      // Return presses the default button, 'Yes' at index 1; cancelling would have given 0.
      expect(await answer).toBe(1);
      parent.destroy();
    },
  );

  it('has made no network request meanwhile', () => {
    const log = readFileSync(join(scratch, 'net.json'), 'utf8');
    const hosts = [...log.matchAll(/"url":"https?:\/\/([^/:"]+)/g)].map(([, host]) => host);
    // Shows that the log does record requests; this host comes from the foreign page opened
    // earlier.
    expect(hosts).toContain('127.0.0.1');
    // Compared as sets, so a failure names each outside host once.
    expect(new Set(hosts.filter((host) => !/localhost$|^127\./.test(host ?? '')))).toEqual(
      new Set(),
    );
  });

  it('never saves what is typed, and forgets cleared storage for good', async () => {
    const first = await open();
    await first.setTitle('Titled-secret');
    await first.page.evaluate(`localStorage.setItem('tab', 'Stored-secret'); text.focus()`);
    await click(450, 400);
    await first.page.evaluate('text.focus()');
    await xdotool('type Typed-secret');
    await expect.poll(() => first.page.evaluate('text.value')).toContain('Typed-secret');
    // Leaves the browser time to write out whatever it saves in the background.
    await wait(4000);
    await fixture.restart();
    expect(filesContaining(fixture.userData, 'Typed-secret', 'Titled-secret')).toEqual([]);
    // Proves that the search can find stored text, without which the empty results would say
    // little.
    expect(filesContaining(fixture.userData, 'Stored-secret')).not.toEqual([]);

    await fixture.desktop.pageStorage.clear();
    const next = await open();
    await next.page.evaluate(`localStorage.setItem('theme', 'of the next user')`);
    // The browser reports a write only once its storage process has taken it.
    await wait(500);
    // What a kill would leave behind.
    const killed = join(scratch, 'killed');
    // Copied while the browser runs, so the files are as they stand without an orderly shutdown.
    cpSync(fixture.userData, killed, {
      recursive: true,
      // These entries mark the profile as in use by the running browser and would get in the way
      // of starting another on the copy.
      filter: (path) => !/Singleton/.test(path),
    });
    await fixture.restart();
    expect(filesContaining(fixture.userData, 'Stored-secret')).toEqual([]);
    const later = await open();
    // Compares the whole storage: the cleared 'tab' must be gone and the later 'theme' must have
    // survived.
    expect(await later.page.evaluate('({ ...localStorage })')).toEqual({
      theme: 'of the next user',
    });

    const folder = join(killed, 'browser');
    // Started on the copy to see what it does with a profile that was cut off. It uses the browser
    // directly, so the wrapper's log and extension stay out of it.
    const browser = await BrowserProcess.start({
      programs: [browserProgram],
      folder,
      automation: false,
    });
    // Searched while the browser is up, then checked after it has ended, so a failure leaves no
    // process behind.
    const left = filesContaining(killed, 'Stored-secret');
    await browser.end();
    expect(left).toEqual([]);
  });
});
