import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join, resolve } from 'node:path';
import type { Browser, Page } from 'playwright-core';
import { type DemoServer, type DemoServerOptions, startDemoServer } from '../../demo/server';
import { setLogSink } from '../../src/main/logger';
import { createChromiumDesktop } from '../../src/main/platform/chromium/chromium-desktop';
import type { Desktop } from '../../src/main/platform/desktop';
import { type AppPage, isAppPageAddress } from '../../src/main/platform/page-address';
import { connectToWindows } from './connect-to-windows';
import { provideDisplay } from './display';
import { startKeyring } from './keyring';

/** The real application in real windows, beside a coaching server of its own. */
export interface RunningApplication {
  readonly server: DemoServer;
  readonly desktop: Desktop;
  /** The window that shows this page, to be used as a person would: click, type, look. */
  window(page: AppPage): Promise<Page>;
  /** Leaves a picture in `screenshots/`. */
  picture(page: Page, name: string): Promise<void>;
  release(): Promise<void>;
}

const PICTURES = resolve('screenshots');
const WINDOW_WAIT_MS = 90_000;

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
    releases.push(await provideDisplay());
    if (process.platform === 'linux' && !process.env.DBUS_SESSION_BUS_ADDRESS) {
      const keyring = await startKeyring();
      releases.push(keyring.release);
      Object.assign(process.env, keyring.env);
    }
    const server = await startDemoServer(options);
    releases.push(() => server.close());
    process.env.QUORVANDEL_API_URL = server.url;

    const home = mkdtempSync(join(tmpdir(), 'application-'));
    releases.push(() => rmSync(home, { recursive: true, force: true, maxRetries: 5 }));
    releases.push(
      setLogSink(({ level, message, values }) => {
        if (level === 'error') console.error(message, ...values);
      }),
    );
    const desktop = await createChromiumDesktop({ root, embedded: true, args: [], appData: home });
    const { startApplication } = await import('../../src/main/application');
    await startApplication(desktop);
    releases.push(() => desktop.app.quit());

    const { browser } = await connectToWindows(desktop.app.userData);
    releases.push(() => browser.close());
    return {
      server,
      desktop,
      window: (page) => shownWindow(browser, page),
      async picture(page, name) {
        await page.evaluate('document.fonts.ready');
        await page.screenshot({ path: join(PICTURES, `${name}.png`), animations: 'disabled' });
      },
      release,
    };
  } catch (error) {
    await release();
    throw error;
  }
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
