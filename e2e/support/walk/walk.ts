import type { Language } from '@shared/text/language';
import type { Locator } from 'playwright-core';
import { beforeAll, expect, it } from 'vitest';
import { hasContextSidebar, sectionForTab } from '@/lib/tabs/sections';
import type { StaffRole, Theme, Workstation } from '../workstation';
import { barriersIn, installAxe } from './accessibility';
import { followErrors } from './follow-errors';
import { overflowIn } from './overflow';
import { comeToRest } from './rest';
import { PANEL_IDS, recordsOf, type TabScreen } from './screens';
import { leaksIn } from './wording';

export interface Variant {
  /** The folder of its pictures in `screenshots/`. */
  readonly name: string;
  readonly role: StaffRole;
  readonly language: Language;
  readonly theme: Theme;
  readonly windowSize?: { readonly width: number; readonly height: number };
  /** For error lines that the variant itself brings about. */
  readonly expectsError?: (line: string) => boolean;
}

interface TabOptions {
  /** Whose records are shown. */
  readonly client?: string;
  readonly check?: Check;
  /** Inspects what each tab within the page shows as well. */
  readonly opensInnerTabs?: boolean;
}

/** Returns further flaws of one screen. */
export type Check = (content: Locator, name: string) => Promise<string[]>;

/** Declares a test for each screen, which opens it, leaves its picture and fails on any flaw. */
export class Walk {
  readonly #loggedErrors: string[];
  readonly #seenSections = new Set<string>();

  constructor(
    private readonly user: Workstation,
    private readonly variant: Variant,
  ) {
    this.#loggedErrors = followErrors(user, variant.expectsError);
    beforeAll(() => this.#prepare());
  }

  tabs(screens: readonly TabScreen[], options: TabOptions = {}): void {
    it.each(screens)('tab $name', async ({ name, type, params }) => {
      const { page } = this.user;
      const tab = {
        id: name,
        type,
        title: 'Tab',
        params: params(recordsOf(this.user, this.variant.role, options.client)),
      };
      const content = await this.user.openTab(tab);
      // The frame and a section's sidebar are inspected with the first of its tabs.
      const section = sectionForTab(tab);
      const isNew = !this.#seenSections.has(section) && hasContextSidebar(tab);
      if (isNew) this.#seenSections.add(section);
      const screen = isNew ? page.locator('body') : content;
      const flaws = await this.#inspect(name, screen, () => options.check?.(content, name));
      if (options.opensInnerTabs)
        flaws.push(...(await this.#inspectInnerTabs(content, name, options)));
      await page.keyboard.press('Control+w');
      await content.waitFor({ state: 'detached' });
      expect(flaws).toEqual([]);
    });
  }

  panels(client: string, check?: Check, ids: readonly string[] = PANEL_IDS): void {
    it.each(ids)('panel %s', async (id) => {
      const panel = await this.user.openClientPanel(client, id);
      const flaws = await this.#inspect(`panel-${id}`, panel, () => check?.(panel, id));
      await panel.getByRole('button').first().click();
      expect(flaws).toEqual([]);
    });
  }

  async #inspectInnerTabs(content: Locator, name: string, { check }: TabOptions) {
    const flaws: string[] = [];
    const tabs = content.getByRole('tablist').first().getByRole('tab');
    // The first one is open already.
    for (const label of (await tabs.allInnerTexts()).slice(1)) {
      await tabs.filter({ hasText: label }).first().click();
      const inner = `${name}-${label}`;
      flaws.push(...(await this.#inspect(inner, content, () => check?.(content, inner))));
    }
    return flaws;
  }

  async #prepare(): Promise<void> {
    const { user, variant } = this;
    const { page } = user;
    await user.setLanguage(variant.language);
    await user.setTheme(variant.theme);
    if (variant.windowSize) await page.setViewportSize(variant.windowSize);
    await installAxe(page);
    await comeToRest(page);
  }

  async #inspect(
    name: string,
    screen: Locator,
    checkMore: () => Promise<string[]> | undefined,
  ): Promise<string[]> {
    const { app, page } = this.user;
    await page.mouse.move(0, 0);
    await comeToRest(page);
    await screen.evaluate((element) => element.scrollIntoView());
    await app.picture(page, `${this.variant.name}/${name}`);
    const look = async () => {
      await comeToRest(page);
      const found = await Promise.all([leaksIn, overflowIn, barriersIn].map((of) => of(screen)));
      return [...found.flat(), ...((await checkMore()) ?? [])];
    };
    // A refresh can change a screen while it is measured; a real flaw is there the second time too.
    const flaws = (await look()).length > 0 ? await look() : [];
    return [...flaws, ...this.#unservedRequests(), ...this.#loggedErrors.splice(0)];
  }

  /** Requests since the last screen for which the demo server has no route. */
  #unservedRequests(): string[] {
    const { journal } = this.user.server;
    const unserved = journal.requests.filter(({ outcome }) => outcome === 501);
    journal.clear();
    return unserved.map(({ method, target }) => `not served: ${method} ${target}`);
  }
}
