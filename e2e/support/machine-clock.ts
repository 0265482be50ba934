import { syncBuiltinESMExports } from 'node:module';
import os from 'node:os';
import type { BrowserContext, CDPSession, Page } from 'playwright-core';

const { uptime } = os;

/** Makes `Date` run ahead wherever it is called. Runs in pages, too, so it uses nothing else. */
export function setDateAhead(byMs: number): void {
  const realm: typeof globalThis & { dateAheadMs?: number } = globalThis;
  const isInstalled = realm.dateAheadMs !== undefined;
  realm.dateAheadMs = byMs;
  if (isInstalled) return;
  const RealDate = Date;
  const now = () => RealDate.now() + (realm.dateAheadMs ?? 0);
  globalThis.Date = new Proxy(RealDate, {
    construct: (target, args, subclass) =>
      Reflect.construct(target, args.length > 0 ? args : [now()], subclass),
    apply: () => String(new RealDate(now())),
    get: (target, key) => (key === 'now' ? now : Reflect.get(target, key)),
  });
}

/**
 * The clock and the zone of the machine that shows the windows. Timers don't jump with the clock,
 * as after a sleep: what follows the day notices a new one with the next full minute.
 */
export class MachineClock {
  #asleepMs = 0;
  #zone = '';
  readonly #sessions = new Map<Page, Promise<CDPSession>>();

  constructor(private readonly windows: BrowserContext) {
    windows.on('page', (page) => this.#tellZone(page));
  }

  /** Time passes, for the server as well, while the machine sleeps. */
  async sleep(ms: number): Promise<void> {
    this.#asleepMs += ms;
    setDateAhead(this.#asleepMs);
    // Two people's computers share this process: a night counts once.
    os.uptime = () => uptime() + this.#asleepMs / 1000;
    syncBuiltinESMExports();
    await this.windows.addInitScript(setDateAhead, this.#asleepMs);
    const pages = this.windows.pages();
    await Promise.all(pages.map((page) => page.evaluate(setDateAhead, this.#asleepMs)));
  }

  /** The moment may also be a past one. */
  sleepUntil(instant: string): Promise<void> {
    return this.sleep(Date.parse(instant) - Date.now());
  }

  /** The machine's zone changes. As with any running process, nobody tells the main process. */
  async travelTo(zone: string): Promise<void> {
    this.#zone = zone;
    await Promise.all(this.windows.pages().map((page) => this.#tellZone(page)));
  }

  async #tellZone(page: Page): Promise<void> {
    if (!this.#zone) return;
    // The zone lasts as long as the session that set it.
    const session = this.#sessions.get(page) ?? this.windows.newCDPSession(page);
    this.#sessions.set(page, session);
    await (await session).send('Emulation.setTimezoneOverride', { timezoneId: this.#zone });
  }
}
