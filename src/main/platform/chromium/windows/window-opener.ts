/*
 * Matches the windows that the browser opens with the requests that `open` has made. `open` files
 * a request under a unique launch address and asks the browser for a window; `#receive` finds the
 * request again by the address of the attached target and settles it. Targets stay paused until
 * somebody resumes them, which gives the receiver time to prepare the page.
 */
import { randomUUID } from 'node:crypto';
import type { Protocol } from 'devtools-protocol';
import type { BrowserProcess } from '../browser/browser-process';
import { launchAddress } from '../browser/browser-switches';
import type { PageTarget } from '../pages/chromium-page';

interface Expected {
  readonly isolated: boolean;
  resolve(target: OpenedTarget): void;
  reject(error: Error): void;
}

/**
 * `closed` resolves when the target's session detaches or the whole browser ends; it never
 * rejects.
 */
export interface OpenedTarget extends PageTarget {
  readonly closed: Promise<void>;
}

/** Only a browser that hangs reaches it: on a busy machine a window takes half a minute to open. */
const OPEN_TIMEOUT_MS = 120_000;

/**
 * Opens the browser's application windows and hands each over before its page runs. Windows that we
 * didn't request are closed again: the browser isn't for general browsing.
 */
export class WindowOpener {
  /**
   * Keyed by launch address, while `#closed` is keyed by session.
   */
  readonly #expected = new Map<string, Expected>();
  readonly #closed = new Map<string, () => void>();

  private constructor(
    private readonly browser: BrowserProcess,
    private readonly sharedStorage: string | undefined,
    private readonly allowsDeveloperTools: boolean,
  ) {}

  static async start(
    browser: BrowserProcess,
    allowsDeveloperTools: boolean,
  ): Promise<WindowOpener> {
    const session = browser.connection.browser;
    // The default context holds the shared storage; `#receive` compares against it to tell whether
    // a window is really isolated.
    const { defaultBrowserContextId } = await session.send('Target.getBrowserContexts');
    const opener = new WindowOpener(browser, defaultBrowserContextId, allowsDeveloperTools);
    // The listeners are in place before auto-attach is turned on, so no target can attach unheard.
    session.on('Target.attachedToTarget', (attached) => opener.#receive(attached));
    session.on('Target.detachedFromTarget', ({ sessionId }) => {
      opener.#closed.get(sessionId)?.();
      opener.#closed.delete(sessionId);
    });
    browser.ended.then(() => {
      for (const close of opener.#closed.values()) close();
      const ended = new Error('The browser has ended');
      for (const { reject } of opener.#expected.values()) reject(ended);
    });
    await session.send('Target.setAutoAttach', {
      autoAttach: true,
      waitForDebuggerOnStart: true,
      flatten: true,
      filter: [{ type: 'page' }],
    });
    return opener;
  }

  async open(isolated: boolean): Promise<OpenedTarget> {
    // No page can guess it and slip in a window of its own.
    const label = randomUUID();
    let timer: NodeJS.Timeout | undefined;
    try {
      return await new Promise<OpenedTarget>((resolve, reject) => {
        // Filed before the window is requested, as the target may attach before that request
        // returns.
        this.#expected.set(launchAddress(label), { isolated, resolve, reject });
        timer = setTimeout(
          () => reject(new Error('The browser opened no window')),
          OPEN_TIMEOUT_MS,
        );
        this.browser.requestWindow(label, isolated).catch(reject);
      });
    } finally {
      // Runs on every outcome. After a timeout the address is no longer expected, so a window that
      // turns up late is closed.
      clearTimeout(timer);
      this.#expected.delete(launchAddress(label));
    }
  }

  #receive({ sessionId, targetInfo }: Protocol.Target.AttachedToTargetEvent): void {
    const { targetId, url, browserContextId } = targetInfo;
    const { connection } = this.browser;
    const session = connection.session(sessionId);
    const expected = this.#expected.get(url);
    if (this.allowsDeveloperTools && url.startsWith('devtools://')) {
      // It was paused like every other page target, and nobody else here would let it run.
      session.attempt('Runtime.runIfWaitingForDebugger');
    } else if (!expected) {
      connection.browser.attempt('Target.closeTarget', { targetId });
    } else if (expected.isolated && browserContextId === this.sharedStorage) {
      // In the default context it would share the stored data of the other windows, so the request
      // fails instead.
      connection.browser.attempt('Target.closeTarget', { targetId });
      expected.reject(new Error('The browser offers no private window'));
    } else {
      // The promise's function runs at once, so the entry exists before the target is handed over.
      const closed = new Promise<void>((resolve) => this.#closed.set(sessionId, resolve));
      expected.resolve({ session, targetId, closed });
    }
  }
}
