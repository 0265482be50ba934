import { syncBuiltinESMExports } from 'node:module';
import os from 'node:os';
import type { BrowserContext, CDPSession, Page } from 'playwright-core';
import type { ServerClock } from '../../demo/clock';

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
  #aheadMs = 0;
  #asleepMs = 0;
  #zone = '';
  readonly #sessions = new Map<Page, Promise<CDPSession>>();

  constructor(
    private readonly windows: BrowserContext,
    private readonly serverClock: ServerClock,
  ) {
    windows.on('page', (page) => this.#tellZone(page));
    const { uptime } = os;
    os.uptime = () => uptime() + this.#asleepMs / 1000;
    syncBuiltinESMExports();
  }

  /** Time passes, for the server as well, while the machine sleeps. */
  sleep(ms: number): Promise<void> {
    this.#asleepMs += ms;
    return this.#set(ms);
  }

  /** The moment may also be a past one. */
  sleepUntil(instant: string): Promise<void> {
    return this.sleep(Date.parse(instant) - Date.now());
  }

  /** Somebody sets this machine's clock wrong. The server's stays right. */
  async setWrongBy(ms: number): Promise<void> {
    await this.#set(ms);
    this.serverClock.offsetMs -= ms;
  }

  /** The machine's zone changes. As with any running process, nobody tells the main process. */
  async travelTo(zone: string): Promise<void> {
    this.#zone = zone;
    await Promise.all(this.windows.pages().map((page) => this.#tellZone(page)));
  }

  async #set(ms: number): Promise<void> {
    this.#aheadMs += ms;
    setDateAhead(this.#aheadMs);
    await this.windows.addInitScript(setDateAhead, this.#aheadMs);
    const pages = this.windows.pages();
    await Promise.all(pages.map((page) => page.evaluate(setDateAhead, this.#aheadMs)));
  }

  async #tellZone(page: Page): Promise<void> {
    if (!this.#zone) return;
    // The zone lasts as long as the session that set it.
    const session = this.#sessions.get(page) ?? this.windows.newCDPSession(page);
    this.#sessions.set(page, session);
    await (await session).send('Emulation.setTimezoneOverride', { timezoneId: this.#zone });
  }
}
