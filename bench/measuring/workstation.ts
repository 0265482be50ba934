import type { TabDescriptor } from '@shared/bridge/members/tabs';
import type { Browser, Locator, Page } from 'playwright-core';
import { connectToWindows } from '../../e2e/support/connect-to-windows';
import { shownWindow, WINDOW_SIZE } from '../../e2e/support/running-application';
import { enterPassword } from '../../e2e/support/sign-in';
import type { Application } from '../processes/application';
import { type OwnProcess, startProcess } from './own-process';
import { type OpeningTimes, watchOpening } from './watch-opening';

/** How long a quick hand rests on a row before it clicks, and how long it keeps the button down. */
const POINTING_MS = 100;
const PRESSING_MS = 60;

/** Where the server is, and who signs in. */
export type Access = Readonly<Record<'url' | 'email' | 'password', string>>;

/** A signed-in application whose main process is apart from the bench, and its main window. */
export class Workstation {
  private constructor(
    readonly main: OwnProcess<Application>,
    readonly page: Page,
    private readonly browser: Browser,
  ) {}

  /** A new home needs the `access`. */
  static async start(home: string, access?: Access): Promise<Workstation> {
    const main = await startProcess<Application>('application', home);
    const { browser } = await connectToWindows(await main.call('userData'));
    if (access) await enterPassword(await shownWindow(browser, 'sign-in'), access);
    const page = await shownWindow(browser, 'window');
    await page.setViewportSize(WINDOW_SIZE);
    await page.getByRole('main').waitFor({ timeout: 120_000 });
    return new Workstation(main, page, browser);
  }

  /** Returns the milliseconds until the tab shows all its content. */
  openTab(tab: TabDescriptor): Promise<OpeningTimes> {
    return this.#time(`[aria-labelledby="tab:${tab.id}"]`, () => this.main.call('openTab', tab));
  }

  /** Like `openTab`, but as a trainer does it: from the list, where one points at a row first. */
  async openClient(tab: TabDescriptor): Promise<OpeningTimes> {
    await this.openTab({ id: 'client-list', type: 'client-list', title: 'Clients', params: {} });
    const list = this.page.locator('main [role="tabpanel"]:visible');
    await list.getByRole('textbox').first().fill(tab.title);
    const row = list.locator(`[data-row="${tab.params.clientId}"]`);
    await row.hover();
    await this.page.waitForTimeout(POINTING_MS);
    const screen = `[aria-labelledby="tab:client-${tab.params.clientId}"]`;
    const times = await this.#time(screen, () => row.click({ delay: PRESSING_MS }));
    await this.page.locator('[data-tab-id="client-list"]').click({ button: 'middle' });
    return times;
  }

  /** Each closed panel of the client's workspace on screen, in its section. */
  async *closedPanels(): AsyncGenerator<string> {
    for await (const panel of this.#panels())
      if (!(await this.#isOpen(panel))) yield String(await panel.getAttribute('data-client-panel'));
  }

  /** Leaves the workspace as the next start shall find it: these panels closed, at the first section. */
  async closePanels(ids: readonly string[]): Promise<void> {
    for await (const panel of this.#panels()) {
      const isOwn = ids.includes(String(await panel.getAttribute('data-client-panel')));
      if (isOwn && (await this.#isOpen(panel))) await panel.getByRole('button').first().click();
    }
    await this.#sections().first().click();
  }

  /** Like `openTab`. */
  async openPanel(id: string): Promise<OpeningTimes> {
    const panel = `[data-client-panel="${id}"]`;
    const heading = this.page.locator(panel).getByRole('button').first();
    await heading.hover();
    await this.page.waitForTimeout(POINTING_MS);
    return this.#time(panel, () => heading.click({ delay: PRESSING_MS }));
  }

  /** Closes the tab on screen, and then others until only so many are left. */
  async closeTabs(kept = 0): Promise<void> {
    const tabs = this.page.locator('[data-tab-id]');
    for (let open = await tabs.count(); open > kept; open -= 1) {
      await this.page.keyboard.press('Control+w');
      await tabs.nth(open - 1).waitFor({ state: 'detached' });
    }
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

  #sections(): Locator {
    return this.page.locator('[role="tabpanel"] header').first().getByRole('tab');
  }

  /** Goes through the sections, so a panel that belongs to several comes again. */
  async *#panels(): AsyncGenerator<Locator> {
    for (const section of await this.#sections().all()) {
      await this.#time('[role="tabpanel"]', () => section.click());
      yield* await this.page.locator('[data-client-panel]:visible').all();
    }
  }

  async #isOpen(panel: Locator): Promise<boolean> {
    return (await panel.getByRole('button').first().getAttribute('aria-expanded')) === 'true';
  }

  async #time(screen: string, open: () => Promise<unknown>): Promise<OpeningTimes> {
    const opening = await this.page.evaluateHandle(watchOpening, screen);
    await open();
    do await opening.evaluate(({ rest }) => rest());
    while (await this.main.call('finishRequests'));
    const { failure, ...times } = await opening.evaluate(({ end }) => end());
    await opening.dispose();
    if (failure) console.warn(`${screen} shows: ${failure}`);
    return times;
  }
}
