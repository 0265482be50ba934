import { isTransportNoiseMessage } from '@shared/sdk/transport-noise';
import { LANGUAGES, type Language } from '@shared/text/language';
import { afterAll, beforeAll, describe, expect, it } from 'vitest';
import type { StaffRole, Workstation } from '../workstation';
import { type Control, controlsIn, pick, placeIn } from './controls';
import { followErrors } from './follow-errors';
import { OutsideWorld } from './outside-world';
import { comeToRest } from './rest';
import { PANEL_IDS, recordsOf, TAB_SCREENS } from './screens';
import { Trial } from './trial';
import { UNMENDED } from './unmended';

const SERVERS = ['answers', 'is slow', 'refuses', 'is gone'] as const;

interface Conditions {
  readonly language: Language;
  /** What the server does about a change. */
  readonly server: (typeof SERVERS)[number];
}

interface Sample extends Conditions {
  /** Names of tab screens and ids of panels. */
  readonly screens: readonly string[];
}

const ALL: readonly Sample[] = LANGUAGES.flatMap((language) =>
  SERVERS.map((server) => ({
    language,
    server,
    screens: [...TAB_SCREENS.map(({ name }) => name), ...PANEL_IDS],
  })),
);

/** `npm run walk` */
const isWhole = process.env.QUORVANDEL_WALK === 'whole';

/** How many of the same control are tried on a screen, such as the one in each row of a list. */
const OF_EACH_SHAPE = isWhole ? 3 : 1;
const TIMEOUT_MS = isWhole ? 1_800_000 : 180_000;

/** They would end the walk. */
const ENDS_SESSION = /^(sign out|abmelden|delete account|konto löschen)/i;

/** Stays open, so that there is a page to go away to. */
const HOME = { id: 'home', type: 'settings', params: { section: 'about' } } as const;

/** Times and figures of the demo, which depend on the day. */
const VARYING = /\d[\d.,:]*/g;

const isChange = (method: string, path: string) =>
  method !== 'GET' && !/^\/health|\/auth\//.test(path);

/** Uses every control of each screen, and fails with one line for each broken rule. */
export class ControlWalk {
  readonly #errors: string[];
  #outside: OutsideWorld | undefined;

  constructor(
    private readonly user: Workstation,
    private readonly role: StaffRole,
    /** Whose records are shown. */
    private readonly client: string,
  ) {
    this.#errors = followErrors(user, isTransportNoiseMessage);
    beforeAll(() => {
      this.#outside = new OutsideWorld(user);
    });
  }

  /** Declares a test for each screen of the samples; the whole walk has all. */
  declare(samples: readonly Sample[]): void {
    for (const { screens, ...conditions } of isWhole ? ALL : samples) {
      const { language, server } = conditions;
      const name = `${this.role}, ${language}, server ${server}`;
      describe(name, () => {
        beforeAll(() => this.#bringAbout(conditions));
        afterAll(async () => {
          if (server === 'is gone') await this.user.server.goOnline();
        });
        it.each(screens)('%s', { timeout: TIMEOUT_MS }, async (screen) => {
          const start = `${name}, ${screen}: `;
          const flaws = await this.#explore(screen, server === 'is slow');
          const lines = new Set(flaws.map((flaw) => start + flaw.replace(VARYING, '0')));
          expect(lines).toEqual(new Set(UNMENDED.filter((line) => line.startsWith(start))));
        });
      });
    }
  }

  async #bringAbout({ language, server }: Conditions): Promise<void> {
    const { faults, goOffline } = this.user.server;
    await this.user.setLanguage(language);
    faults.clear();
    if (server === 'is slow') faults.everywhere({ before: 3000 }, isChange);
    if (server === 'refuses') faults.everywhere({ answer: { status: 422 } }, isChange);
    if (server === 'is gone') await goOffline();
  }

  async #open(screen: string): Promise<void> {
    const tab = TAB_SCREENS.find(({ name }) => name === screen);
    await this.#closeAll();
    if (tab) {
      const params = tab.params(recordsOf(this.user, this.role, this.client));
      await this.user.openTab({ id: screen, type: tab.type, title: 'Tab', params });
    } else {
      await this.user.openClientPanel(this.client, screen);
    }
    await comeToRest(this.user.page);
  }

  /** Tries what it finds, also in the tabs within the page, until a fresh page has nothing new. */
  async #explore(screen: string, isImpatient: boolean): Promise<string[]> {
    const { page } = this.user;
    const tried: Control[] = [];
    const flaws: string[] = [];
    await this.#open(screen);
    const home = await placeIn(page);
    let isFresh = true;
    while (true) {
      const control = await this.#pickNext(screen, tried);
      if (!control && isFresh) break;
      isFresh = !control;
      if (control) {
        tried.push(control);
        const found = await this.#try(control, isImpatient);
        flaws.push(...found.map((flaw) => `${control.kind} "${control.name}" ${flaw}`));
      }
      const { tab, layers } = await placeIn(page);
      if (!control || tab !== home.tab || layers > 0) await this.#open(screen);
    }
    await this.#closeAll();
    return flaws;
  }

  async #pickNext(screen: string, tried: readonly Control[]): Promise<Control | undefined> {
    const isPanel = PANEL_IDS.some((id) => id === screen);
    const part = isPanel ? `[data-client-panel="${screen}"]` : `[aria-labelledby="tab:${screen}"]`;
    const controls = await controlsIn(this.user.page, part);
    const isNew = ({ name, shape }: Control) => {
      const alike = tried.filter((each) => each.shape === shape);
      return alike.length < OF_EACH_SHAPE && !alike.some((each) => each.name === name);
    };
    const found = controls.filter((each) => isNew(each) && !ENDS_SESSION.test(each.name));
    // What a tab within the page shows is tried before the next tab.
    const next = found.find(({ kind }) => kind !== 'tab') ?? found[0];
    if (next) await pick(this.user.page, controls.indexOf(next));
    return next;
  }

  async #try(control: Control, isImpatient: boolean): Promise<readonly string[]> {
    if (!this.#outside) return [];
    this.#errors.length = 0;
    const flaws = await new Trial(this.user, this.#outside, control, isImpatient).run();
    return [...flaws, ...this.#errors.map((line) => `logs: ${line.slice(0, 120)}`)];
  }

  /** Leaves only the page that the walk returns to. */
  async #closeAll(): Promise<void> {
    const { page } = this.user;
    const discard = page.getByRole('button', { name: /^(Discard and|Verwerfen und) / });
    const tabs = page.locator('[data-tab-id]');
    await this.user.openTab(HOME);
    while ((await tabs.count()) > 1) {
      const { tab, layers } = await placeIn(page);
      if (await discard.isVisible()) await discard.click();
      else if (layers > 0) await page.keyboard.press('Escape');
      else if (tab === `tab:${HOME.id}`) await page.keyboard.press('Control+Tab');
      else await page.keyboard.press('Control+w');
      await comeToRest(page);
    }
  }
}
