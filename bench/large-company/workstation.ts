/*
 * Drives one running application from outside, the main process through commands and its window
 * through a Playwright page. `start` connects both, and `end` must follow, or the forked process
 * stays. Both kinds of opening go through `#time`, which puts `watchOpening` into the page before
 * it triggers anything.
 */
import type { TabDescriptor } from '@shared/bridge/members/tabs';
import type { Browser, Page } from 'playwright-core';
import { connectToWindows } from '../../e2e/support/connect-to-windows';
import { shownWindow } from '../../e2e/support/running-application';
import { type OwnProcess, startProcess } from '../measuring/own-process';
import type { Application } from '../processes/application';
import { watchOpening } from './watch-opening';

const TAB_PAGE = '[role="tabpanel"][aria-labelledby^="tab:"]';

/** A signed-in application whose main process is apart from the bench, and its main window. */
export class Workstation {
  private constructor(
    readonly main: OwnProcess<Application>,
    readonly page: Page,
    private readonly browser: Browser,
  ) {}

  static async start(home: string, program = 'application'): Promise<Workstation> {
    // Returns once the program has sent its first message, so the calls below find it listening.
    const main = await startProcess<Application>(program, home);
    const { browser } = await connectToWindows(await main.call('userData'));
    const page = await shownWindow(browser, 'window');
    // The height decides what `watchOpening` waits for: a loading sign whose top is at 900 pixels
    // or lower doesn't count.
    await page.setViewportSize({ width: 1440, height: 900 });
    await page.getByRole('main').waitFor();
    return new Workstation(main, page, browser);
  }

  /** Returns the milliseconds until the tab shows all its content. */
  openTab(tab: TabDescriptor): Promise<number> {
    return this.#time(`[aria-labelledby="tab:${tab.id}"]`, () => this.main.call('openTab', tab));
  }

  /** The same for a panel of the client's workspace that is on screen. */
  openPanel(id: string): Promise<number> {
    const panel = `[data-client-panel="${id}"]`;
    // The clock starts at the click event in the page, so Playwright's wait for the button isn't
    // counted.
    return this.#time(panel, () => this.page.locator(`${panel} button`).first().click());
  }

  async closeTab(): Promise<void> {
    await this.page.keyboard.press('Control+w');
    // The wait ends when no tab's page is left, so this is for the only open tab.
    await this.page.locator(TAB_PAGE).waitFor({ state: 'detached' });
  }

  /** What the page still holds after a full collection. */
  async heapMegabytes(): Promise<number> {
    const session = await this.page.context().newCDPSession(this.page);
    await session.send('HeapProfiler.collectGarbage');
    const { usedSize } = await session.send('Runtime.getHeapUsage');
    await session.detach();
    return usedSize / 2 ** 20;
  }

  async end(): Promise<void> {
    await this.browser.close();
    await this.main.end();
  }

  /**
   * The watcher must be in place before `open` runs: it hears only the next click or request for a
   * tab, and its `end` throws if there was none.
   */
  async #time(screen: string, open: () => Promise<unknown>): Promise<number> {
    const opening = await this.page.evaluateHandle(watchOpening, screen);
    await open();
    // A screen at rest may still change with a late reply, so a truthy `finishRequests` leads to
    // another wait for rest.
    do await opening.evaluate(({ rest }) => rest());
    while (await this.main.call('finishRequests'));
    const time = await opening.evaluate(({ end }) => end());
    await opening.dispose();
    return time;
  }
}
