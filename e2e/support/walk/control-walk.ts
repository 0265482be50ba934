import { isTransportNoiseMessage } from '@shared/sdk/transport-noise';
import { LANGUAGES, type Language } from '@shared/text/language';
import { afterAll, beforeAll, describe, expect, it, vi } from 'vitest';
import type { StaffRole, Workstation } from '../workstation';
import { type Control, controlsIn, pick, placeIn, textsIn } from './controls';
import { followErrors } from './follow-errors';
import { OutsideWorld } from './outside-world';
import { comeToRest } from './rest';
import { PANEL_IDS, recordsOf, TAB_SCREENS, tabScreensOf } from './screens';
import { Trial } from './trial';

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

const everything = (role: StaffRole): readonly Sample[] => {
  const screens = [...tabScreensOf(role).map(({ name }) => name), ...PANEL_IDS];
  return LANGUAGES.flatMap((language) => SERVERS.map((server) => ({ language, server, screens })));
};

/** `npm run walk` */
const isWhole = process.env.QUORVANDEL_WALK === 'whole';

/** How many of the same control are tried on a screen, such as the one in each row of a list. */
const OF_EACH_SHAPE = isWhole ? 3 : 1;
const TIMEOUT_MS = isWhole ? 1_800_000 : 180_000;

/** They would end the walk, lead it through the application, or switch a panel off. */
const LEADS_ASTRAY =
  /^(sign out|abmelden|delete account|konto löschen|(off|aus)$)|\b(tour|rundgang)\b/i;

/** There is nothing to save, or no row above it: a disabled button need not say so. */
const SPEAKS_FOR_ITSELF =
  /\b(send|save|create|comment|compare|undo|discard|reset|previous|move|today|senden|speichern|erstellen|kommentieren|vergleichen|rückgängig|verwerfen|zurück\w*|nach|heute)\b/i;

/** What is typed there goes to the mail program, tries a form out, or stays here until it is saved. */
const NOT_FOR_THE_SERVER = new Set(['help', 'survey-builder', 'program-studio']);

/** Stays open, so that there is a page to go away to. */
const HOME = { id: 'home', type: 'settings', params: { section: 'about' } } as const;

/** The logs may tell of what the walk itself brings about. */
const isExpected = (line: string) =>
  isTransportNoiseMessage(line) || /\b422\b|still syncing/.test(line);

const isChange = (method: string, path: string) =>
  method !== 'GET' && !/^\/health|\/auth\//.test(path);

/** Uses every control of each screen, and fails with one line for each broken rule. */
export class ControlWalk {
  readonly #errors: string[];
  /** What was typed since the page was opened, with the name of its field. */
  readonly #typed = new Map<string, string>();
  #isServed = true;
  #outside: OutsideWorld | undefined;

  constructor(
    private readonly user: Workstation,
    private readonly role: StaffRole,
    /** Whose records are shown. */
    private readonly client: string,
  ) {
    this.#errors = followErrors(user, isExpected);
    beforeAll(() => {
      this.#outside = new OutsideWorld(user);
    });
  }

  /** Declares a test for each screen of the samples; the whole walk has all. */
  declare(samples: readonly Sample[]): void {
    for (const { screens, ...conditions } of isWhole ? everything(this.role) : samples) {
      const { language, server } = conditions;
      const name = `${this.role}, ${language}, server ${server}`;
      describe(name, () => {
        beforeAll(() => this.#bringAbout(conditions));
        afterAll(async () => {
          if (server === 'is gone') await this.user.server.goOnline();
        });
        it.each(screens)('%s', { timeout: TIMEOUT_MS }, async (screen) => {
          // An earlier screen may have changed it.
          await this.user.setLanguage(language);
          const flaws = await this.#explore(screen, server === 'is slow');
          expect([...new Set(flaws)]).toEqual([]);
        });
      });
    }
  }

  async #bringAbout({ server }: Conditions): Promise<void> {
    const { faults, goOffline } = this.user.server;
    faults.clear();
    this.#isServed = server === 'answers' || server === 'is slow';
    if (server === 'is slow') faults.everywhere({ before: 3000 }, isChange);
    if (server === 'refuses') faults.everywhere({ answer: { status: 422 } }, isChange);
    if (server === 'is gone') await goOffline();
  }

  async #open(screen: string): Promise<void> {
    const tab = TAB_SCREENS.find(({ name }) => name === screen);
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
    // Without the server, a notice on the page says so for all of them.
    for (const { kind, name, isExplained } of this.#isServed ? await this.#controls(screen) : [])
      if (kind === 'disabled' && !isExplained && !SPEAKS_FOR_ITSELF.test(name))
        flaws.push(`button "${name}" is disabled and does not say why`);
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
      if (control && tab === home.tab && layers === 0) continue;
      flaws.push(...(await this.#closeAll(screen)));
      await this.#open(screen);
    }
    flaws.push(...(await this.#closeAll(screen)));
    return flaws;
  }

  #controls(screen: string): Promise<readonly Control[]> {
    const isPanel = PANEL_IDS.some((id) => id === screen);
    const part = isPanel ? `[data-client-panel="${screen}"]` : `[aria-labelledby="tab:${screen}"]`;
    return controlsIn(this.user.page, part);
  }

  async #pickNext(screen: string, tried: readonly Control[]): Promise<Control | undefined> {
    const controls = await this.#controls(screen);
    const isNew = ({ name, shape, kind }: Control) => {
      if (kind === 'disabled') return false;
      const alike = tried.filter((each) => each.shape === shape);
      return alike.length < OF_EACH_SHAPE && !alike.some((each) => each.name === name);
    };
    const found = controls.filter((each) => isNew(each) && !LEADS_ASTRAY.test(each.name));
    // What a tab within the page shows is tried before the next tab.
    const next = found.find(({ kind }) => kind !== 'tab') ?? found[0];
    if (next) await pick(this.user.page, controls.indexOf(next));
    return next;
  }

  async #try(control: Control, isImpatient: boolean): Promise<readonly string[]> {
    if (!this.#outside) return [];
    this.#errors.length = 0;
    const trial = new Trial(this.user, this.#outside, control, isImpatient);
    this.#typed.set(trial.word, control.name);
    const flaws = await trial.run();
    return [...flaws, ...this.#errors.map((line) => `logs: ${line.slice(0, 120)}`)];
  }

  /** Leaves only the page that the walk returns to. Returns which texts of the others got lost. */
  async #closeAll(screen: string): Promise<string[]> {
    const { page, server } = this.user;
    const texts = (await textsIn(page)).join();
    let isKept = this.#isServed && !NOT_FOR_THE_SERVER.has(screen);
    const discard = page.getByRole('button', { name: /^(Discard and close|Verwerfen und schl)/ });
    const tabs = page.locator('[data-tab-id]');
    await this.user.openTab(HOME);
    while ((await tabs.count()) > 1) {
      const { tab, layers } = await placeIn(page);
      if (await discard.isVisible()) {
        isKept = false;
        await discard.click();
      } else if (layers > 0) await page.keyboard.press('Escape');
      else if (tab === `tab:${HOME.id}`) await page.keyboard.press('Control+Tab');
      else await page.keyboard.press('Control+w');
      await comeToRest(page);
    }
    const left = [...this.#typed].filter(([word]) => isKept && texts.includes(word));
    const isMissing = ([word]: [string, string]) =>
      !server.journal.requests.some(({ body, outcome }) => outcome === 200 && body.includes(word));
    await vi.waitUntil(() => !left.some(isMissing), 5000).catch(() => {});
    const flaws = left
      .filter(isMissing)
      .map(([, name]) => `text "${name}" never reaches the server`);
    this.#typed.clear();
    server.journal.clear();
    return flaws;
  }
}
