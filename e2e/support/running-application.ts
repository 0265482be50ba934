import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join, resolve } from 'node:path';
import type { Browser, Page } from 'playwright-core';
import { type DemoServer, type DemoServerOptions, startDemoServer } from '../../demo/server';
import type { Desktop } from '../../src/main/platform/desktop';
import { type AppPage, isAppPageAddress } from '../../src/main/platform/page-address';
import { connectToWindows } from './connect-to-windows';
import { provideDisplay } from './display';
import { evidence, followLog, withState } from './evidence';
import { startKeyring } from './keyring';
import { MachineClock, setDateAhead } from './machine-clock';

/** The real application in real windows, beside a coaching server of its own. */
export interface RunningApplication {
  readonly server: DemoServer;
  readonly desktop: Desktop;
  readonly clock: MachineClock;
  /** The window that shows this page, to be used as a person would: click, type, look. */
  window(page: AppPage): Promise<Page>;
  /** Sends an event to every window, as the main process does. */
  tellWindows(event: string, payload: unknown): void;
  /** Leaves a picture in `screenshots/`. */
  picture(page: Page, name: string): Promise<void>;
  release(): Promise<void>;
}

/** The size of the design's pictures, so that ours can be laid beside them. */
export const WINDOW_SIZE = { width: 1440, height: 900 };

const PICTURES = resolve('screenshots');
const WINDOW_WAIT_MS = 180_000;
const START_WAIT_MS = 180_000;

/**
 * One per process: the application reads its server's address when it loads. `root` is its folder,
 * when it isn't this one.
 */
export async function runApplication(
  options: DemoServerOptions = {},
  root?: string,
): Promise<RunningApplication> {
  const releases: (() => unknown)[] = [];
  const release = async () => {
    for (const each of releases.reverse()) await each();
  };
  try {
    // That of the demo company: in any other, the main window would first ask which one applies.
    process.env.TZ = 'Europe/Berlin';
    // Before the application loads, parts of which keep `Date.now`.
    setDateAhead(0);
    releases.push(await provideDisplay());
    if (process.platform === 'linux' && !process.env.DBUS_SESSION_BUS_ADDRESS) {
      const keyring = await startKeyring();
      releases.push(keyring.release);
      Object.assign(process.env, keyring.env);
    }
    const server = await startDemoServer(options);
    evidence.journals.add(server.journal);
    releases.push(() => server.close());
    process.env.QUORVANDEL_API_URL = server.url;
    const app = await openApplication(server, { root });
    releases.push(app.release);
    return { ...app, release };
  } catch (error) {
    await release();
    throw error;
  }
}

/** Opens the application on a computer of its own, as far as its modules are fresh. */
export async function openApplication(
  server: DemoServer,
  {
    root,
    credentials,
    prepare,
  }: {
    readonly root?: string | undefined;
    /** Puts files there before the application starts. */
    readonly prepare?: (appData: string) => void;
  } & Partial<Pick<Desktop, 'credentials'>>,
): Promise<RunningApplication> {
  const releases: (() => unknown)[] = [];
  const release = async () => {
    for (const each of releases.reverse()) await each();
  };
  try {
    const home = mkdtempSync(join(tmpdir(), 'application-'));
    // On a busy machine the browser still writes there for seconds.
    releases.push(() => rmSync(home, { recursive: true, force: true, maxRetries: 20 }));
    prepare?.(home);
    // For good: what still runs after the end would fill the output.
    (await import('../../src/main/logger')).setLogSink(followLog);
    const { createChromiumDesktop } = await import(
      '../../src/main/platform/chromium/chromium-desktop'
    );
    const own = { root, embedded: true, args: [], appData: home };
    const desktop = Object.assign(await createChromiumDesktop(own), credentials && { credentials });
    // Signing out empties a folder there, perhaps while another test opens a file from it.
    Object.assign(desktop.app.paths, { temporary: home });
    releases.push(() => {
      // A page that still holds a draft would refuse, and everything go on running.
      for (const window of desktop.windows.all()) window.destroy();
      return desktop.app.quit();
    });
    await start(desktop);

    const { browser, context } = await connectToWindows(desktop.app.userData);
    releases.push(() => browser.close());
    return {
      server,
      desktop,
      clock: new MachineClock(context),
      window: (page) => shownWindow(browser, page),
      tellWindows(event, payload) {
        for (const { page } of desktop.windows.all()) page.send(event, payload);
      },
      async picture(page, name) {
        await page.evaluate('document.fonts.ready');
        await page.screenshot({ path: join(PICTURES, `${name}.png`), animations: 'disabled' });
      },
      release,
    };
  } catch (error) {
    const told = await withState(error);
    await release();
    throw told;
  }
}

/** A question at the start, such as one about the keychain, would otherwise wait here for good. */
async function start(desktop: Desktop): Promise<void> {
  const { startApplication } = await import('../../src/main/application');
  let timer: NodeJS.Timeout | undefined;
  const isLate = new Promise<boolean>((resolve) => {
    timer = setTimeout(resolve, START_WAIT_MS, true);
  });
  const isStarted = startApplication(desktop).then(() => false);
  if (await Promise.race([isStarted, isLate])) {
    await connectToWindows(desktop.app.userData);
    throw new Error(`The application has not started after ${START_WAIT_MS / 1000} s`);
  }
  clearTimeout(timer);
}

export async function shownWindow(browser: Browser, wanted: AppPage): Promise<Page> {
  const until = Date.now() + WINDOW_WAIT_MS;
  while (Date.now() < until) {
    const pages = browser.contexts().flatMap((context) => context.pages());
    const found = pages.find((page) => isAppPageAddress(page.url(), wanted));
    if (found) {
      await found.waitForLoadState();
      return found;
    }
    await new Promise((resolve) => setTimeout(resolve, 50));
  }
  throw new Error(`No window shows the ${wanted} page`);
}
