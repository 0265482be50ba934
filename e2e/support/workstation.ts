import type { TabDescriptor } from '@shared/bridge/members/tabs';
import type { Language } from '@shared/text/language';
import type { Locator, Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, expect, vi } from 'vitest';
import { CLIENT_WORKSPACE_SECTIONS, panelSections } from '@/lib/client-workspace-sections';
import type { TabType } from '@/lib/tabs/tab-types';
import type { DemoServer, DemoServerOptions } from '../../demo/server';
import { dataOf } from './bridge-calls';
import { expandPanel } from './controls';
import { withState } from './evidence';
import type { MachineClock } from './machine-clock';
import { runBeside } from './run-beside';
import { type RunningApplication, runApplication, WINDOW_SIZE } from './running-application';
import { signInAs } from './sign-in';

const FIRST_SYNC_MS = 120_000;

export type StaffRole = 'owner' | 'manager' | 'trainer';
export type Theme = 'light' | 'dark';
type WantedTab = Partial<TabDescriptor> & { readonly type: TabType };

/**
 * Runs the application for the tests of one file, signed in to the demo company. Call it once, at
 * the top of the file. An uncaught error in a page fails the test during which it was thrown.
 */
export const signedInAs = (
  role: StaffRole,
  options: DemoServerOptions = {},
  root?: string,
): Workstation => signedInTo(() => runApplication({ size: 'company', ...options }, root), role);

/** The same for a colleague at another computer. Call it after `signedInAs`. */
export const signedInBeside = (first: Workstation, role: StaffRole): Workstation =>
  signedInTo(() => runBeside(first.app), role);

function signedInTo(run: () => Promise<RunningApplication>, role: StaffRole): Workstation {
  const workstation = new Workstation();
  let release: RunningApplication['release'] | undefined;
  beforeAll(async () => {
    const app = await run();
    release = app.release;
    await workstation.signIn(app, role);
  });
  afterEach(() => expect(workstation.takePageErrors()).toEqual([]));
  afterAll(() => release?.());
  return workstation;
}

/** The main window of a signed-in user. Only this class knows how the shell opens a screen. */
export class Workstation {
  #session: { readonly app: RunningApplication; readonly page: Page } | undefined;
  readonly #pageErrors: Error[] = [];

  get app(): RunningApplication {
    return this.#started().app;
  }

  get page(): Page {
    return this.#started().page;
  }

  get server(): DemoServer {
    return this.app.server;
  }

  /** Moves the time and the zone: `await trainer.clock.sleep(DAY_MS)`. */
  get clock(): MachineClock {
    return this.app.clock;
  }

  /** Resolves once the mirror is whole: no table arrives while a test looks or clicks. */
  async signIn(app: RunningApplication, role: StaffRole): Promise<void> {
    try {
      const page = await signInAs(app, role);
      this.#session = { app, page };
      page.on('pageerror', (error) => this.#pageErrors.push(error));
      await page.setViewportSize(WINDOW_SIZE);
      await page.getByRole('main').waitFor({ timeout: FIRST_SYNC_MS });
      await this.setLanguage('en');
      const isSynced = async () => (await dataOf(page, 'getSyncStatus')).initialSyncComplete;
      await vi.waitUntil(isSynced, FIRST_SYNC_MS);
      const { userId } = app.server.account(role);
      await vi.waitUntil(() => app.server.broker.deliversHintsTo(userId), 30_000);
    } catch (error) {
      throw await withState(error);
    }
  }

  /** The id of the one person in the demo whose full name starts like this. */
  idOf(name: string): string {
    const people = this.server.database.find('profiles', ({ full_name }) =>
      String(full_name).startsWith(name),
    );
    if (people.length !== 1) throw new Error(`"${name}" matches ${people.length} people`);
    return String(people[0]?.id);
  }

  /** Opens a tab the way a popped-out window does. Its id defaults to its type. */
  async openTab(tab: WantedTab): Promise<Locator> {
    const descriptor: TabDescriptor = { id: tab.type, title: tab.type, params: {}, ...tab };
    const content = this.page.locator(`[role="tabpanel"][aria-labelledby="tab:${descriptor.id}"]`);
    // Repeated, since a shell that is still mounting isn't listening yet.
    const open = () => {
      this.app.tellWindows('tab:open', descriptor);
      return content.isVisible();
    };
    await expect.poll(open, { timeout: 30_000, message: `Tab ${descriptor.id} opens` }).toBe(true);
    return content;
  }

  /** Opens a client's workspace. */
  async openClient(name: string): Promise<Locator> {
    const clientId = this.idOf(name);
    const tab: WantedTab = {
      id: `client-${clientId}`,
      type: 'client-detail',
      title: name,
      params: { clientId },
    };
    const content = await this.openTab(tab);
    await content.getByRole('heading', { name }).waitFor();
    return content;
  }

  /** Opens a client's workspace and one of its panels, and brings that into view. */
  async openClientPanel(name: string, panelId: string): Promise<Locator> {
    const workspace = await this.openClient(name);
    const [section] = panelSections(panelId);
    const position = CLIENT_WORKSPACE_SECTIONS.findIndex(({ id }) => id === section);
    await workspace.locator('header').first().getByRole('tab').nth(position).click();
    return expandPanel(workspace, panelId);
  }

  openContract(id: string): Promise<Locator> {
    return this.openTab({ id: `contract-${id}`, type: 'contract-detail', params: { id } });
  }

  /** Takes an open tab into a window of its own. */
  async popOut(name: string): Promise<Page> {
    const windows = () => this.page.context().pages();
    const before = windows();
    const tab = this.page.locator('[data-tab-id]').filter({ hasText: name });
    await tab.click({ button: 'right' });
    await this.page.getByRole('menuitem', { name: 'Open in a new window' }).click();
    await tab.waitFor({ state: 'detached' });
    return vi.waitUntil(() => windows().find((page) => !before.includes(page)), 30_000);
  }

  /** Closes that window. Its tab comes back at its own time, and would push itself before the next. */
  async takeBack(name: string, window: Page): Promise<void> {
    await window.close();
    await this.page.getByRole('tab', { name, selected: true }).waitFor();
  }

  async setLanguage(language: Language): Promise<void> {
    this.app.tellWindows('language-changed', language);
    await this.page.locator(`html[lang="${language}"]`).waitFor();
  }

  async setTheme(theme: Theme, page = this.page): Promise<void> {
    this.app.tellWindows('theme:changed', theme);
    await page.locator(`html.${theme}`).waitFor();
  }

  /** Saves `<name>-dark.png` and `<name>-light.png` in `screenshots/`; the theme ends up dark. */
  async pictures(name: string, page = this.page): Promise<void> {
    for (const theme of ['light', 'dark'] as const) {
      await this.setTheme(theme, page);
      await this.app.picture(page, `${name}-${theme}`);
    }
  }

  takePageErrors(): readonly Error[] {
    return this.#pageErrors.splice(0);
  }

  #started() {
    if (!this.#session) throw new Error('The application runs only inside tests and their hooks');
    return this.#session;
  }
}
