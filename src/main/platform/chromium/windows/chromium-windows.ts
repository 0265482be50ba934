/*
 * Keeps the open windows, the one that has the focus and the known displays, all on top of a
 * single running browser. `start` has to run first, because opening a window and wiring its page
 * both go through the browser it stores. Each window gets this object as its host, through which
 * targets are opened, pages receive their surroundings and closed windows leave the list. Notices
 * from the pages arrive in `#hear`, which updates the focus and the colour scheme or passes them
 * on. Questions are kept apart in `#aside`, so they appear neither in `all` nor as the focused
 * window.
 */
import type { Release } from '@shared/core/release';
import type { DesktopWindow, DesktopWindows, Display, WindowOptions } from '../../desktop';
import { Emitter } from '../../emitter';
import { APP_ORIGIN } from '../../page-address';
import type { RequestRouter } from '../../request-router';
import { WorkTurns } from '../../work-turns';
import type { BrowserProcess } from '../browser/browser-process';
import type { DevToolsSession } from '../browser/devtools-connection';
import type { PageNotice } from '../page-scripts/page-observer';
import type { CarriedStorage } from '../pages/carried-storage';
import type { OwnPage } from '../pages/chromium-page';
import type { LocalResponses } from '../pages/local-responses';
import { serveBridge } from '../pages/page-requests';
import { ChromiumWindow, type WindowHost } from './chromium-window';
import { type OpenedTarget, WindowOpener } from './window-opener';

export interface WindowSurroundings {
  readonly localResponses: LocalResponses;
  readonly requests: RequestRouter;
  readonly storage: CarriedStorage;
  readonly platform: string;
  readonly allowsDeveloperKeys: boolean;
  /** Called for each Ctrl or Command chord with Shift. */
  readonly onKeys: (chord: string) => void;
  readonly onPresence: (user: { readonly idle: boolean; readonly locked: boolean }) => void;
}

interface RunningBrowser {
  readonly session: DevToolsSession;
  readonly opener: WindowOpener;
  readonly bridgeScript: string;
}

const pageRights = [
  'clipboardReadWrite',
  'clipboardSanitizedWrite',
  'audioCapture',
  'videoCapture',
  // These two serve the desktop itself: its notifications, and whether the user is there.
  'notifications',
  'idleDetection',
] as const;

/** Until the browser reports the real one: a display on which the application's windows fit. */
const unknownDisplay: Display = { workArea: { x: 0, y: 0, width: 1280, height: 800 } };

/** A window may have closed to make room for the next one. */
const SUCCESSOR_MS = 1500;

/** All windows of the application, and what their pages are given. */
export class ChromiumWindows implements DesktopWindows, WindowHost {
  /** The CSS `color-scheme` that the application's pages show. */
  colorScheme = 'light dark';

  readonly #events = new Emitter<{ focus: DesktopWindow | null; 'last-closed': undefined }>();
  #running: RunningBrowser | null = null;
  #displays: readonly Display[] = [unknownDisplay];
  #live: readonly ChromiumWindow[] = [];
  /** Questions and the like. */
  readonly #aside = new Set<ChromiumWindow>();
  readonly #requestTurns = new WorkTurns();
  #focused: ChromiumWindow | null = null;
  #created = 0;

  constructor(private readonly surroundings: WindowSurroundings) {}

  async start(browser: BrowserProcess, bridgeScript: string): Promise<void> {
    const session = browser.connection.browser;
    const opener = await WindowOpener.start(browser, this.surroundings.allowsDeveloperKeys);
    // Set before the display query below, which reaches the session through this field and would
    // reject while it is null.
    this.#running = { session, bridgeScript, opener };
    session.on('Target.targetCrashed', ({ targetId, status, errorCode }) => {
      const window = this.#live.find((live) => live.targetId === targetId);
      window?.page.reportCrash(status, errorCode);
    });
    // One failed command fails the whole start, except for the display query: it swallows the
    // error and leaves the assumed display in place.
    await Promise.all([
      this.#readDisplays(),
      session.send('Target.setDiscoverTargets', { discover: true, filter: [{ type: 'page' }] }),
      session.send('Browser.setDownloadBehavior', { behavior: 'default', eventsEnabled: true }),
      session.send('Browser.grantPermissions', {
        origin: APP_ORIGIN,
        permissions: [...pageRights],
      }),
    ]);
  }

  async create(options: WindowOptions): Promise<ChromiumWindow> {
    this.#created += 1;
    const window = new ChromiumWindow(this.#created, options, this);
    // Replaced, not changed in place, so a caller still going through an earlier result of `all`
    // keeps a stable list.
    this.#live = [...this.#live, window];
    return window;
  }

  /** A window of the desktop's own, such as a question; the application doesn't see it. */
  createAside(options: WindowOptions): ChromiumWindow {
    this.#created += 1;
    const window = new ChromiumWindow(this.#created, options, this);
    // Not in `#live`, so a question is neither asked to agree to a close nor used as a page for
    // notifications and storage.
    this.#aside.add(window);
    return window;
  }

  all(): readonly ChromiumWindow[] {
    return this.#live;
  }

  /** Open windows with a page of ours. */
  ownWindows(): readonly ChromiumWindow[] {
    // The target is null while the browser has no window for it, and without a bridge the page
    // isn't ours.
    return this.#live.filter(({ targetId, options }) => targetId !== null && options.bridge);
  }

  /** Asks all pages before any window closes: one refusal keeps them all. */
  async agreeToClose(): Promise<boolean> {
    // With no window open there are no answers, and `every` then gives true.
    const agreements = await Promise.all(this.#live.map((window) => window.agreesToClose()));
    return agreements.every(Boolean);
  }

  focused(): ChromiumWindow | null {
    return this.#focused;
  }

  displays(): readonly Display[] {
    return this.#displays;
  }

  onFocusChange(listener: (window: DesktopWindow | null) => void): Release {
    return this.#events.on('focus', listener);
  }

  /** No window is left, no question is open, and no other window has come in its place. */
  onLastClosed(listener: () => void): Release {
    return this.#events.on('last-closed', listener);
  }

  get browser(): DevToolsSession {
    return this.#browser.session;
  }

  async open(isolated: boolean): Promise<OpenedTarget> {
    // The displays are read again with each opening, since a screen may have come or gone. That
    // query swallows a failure, so it can't spoil the opening.
    const [target] = await Promise.all([this.#browser.opener.open(isolated), this.#readDisplays()]);
    return target;
  }

  ownPage(window: ChromiumWindow): OwnPage {
    const { localResponses, requests, storage, platform, allowsDeveloperKeys } = this.surroundings;
    const { page, options } = window;
    return {
      localResponses,
      storage,
      allowsDeveloperKeys,
      bridge: {
        script: this.#browser.bridgeScript,
        platform,
        startArguments: options.startArguments ?? [],
      },
      onMessage: (message, reply) => {
        // Taken when the message arrives: by the time its turn comes, the page may show another
        // address.
        const sender = { window, page, mainFrame: true, frameUrl: page.url };
        // The callback returns without waiting for the reply, so a handler that takes long doesn't
        // make its turn last as long.
        this.#requestTurns.add(() => void serveBridge(requests, message, sender, reply));
      },
      onNotice: (notice) => this.#hear(window, notice),
    };
  }

  gone(window: ChromiumWindow): void {
    // `delete` tells whether it was a question; closing one changes neither the focus nor starts
    // the wait for a successor.
    if (this.#aside.delete(window)) return;
    // Off the list before the focus changes, so a focus listener who calls `all` no longer finds
    // it.
    this.#live = this.#live.filter((live) => live !== window);
    this.#setFocus(window, false);
    this.#awaitSuccessor();
  }

  get #browser(): RunningBrowser {
    if (!this.#running) throw new Error('No window can be opened yet');
    return this.#running;
  }

  #hear(window: ChromiumWindow, notice: PageNotice): void {
    const { onKeys, onPresence } = this.surroundings;
    if (notice.kind === 'keys') onKeys(notice.chord);
    if (notice.kind === 'presence') onPresence(notice);
    if (notice.kind === 'color-scheme' && !this.#aside.has(window))
      this.colorScheme = notice.scheme;
    if (notice.kind !== 'window') return;
    // A question records the focus on itself only; listeners to focus changes don't hear of it.
    if (this.#aside.has(window)) window.setFocused(notice.focused);
    else this.#setFocus(window, notice.focused);
    void window.readBounds();
  }

  /** A window may report its blur after another has gained the focus. */
  #setFocus(window: ChromiumWindow, focused: boolean): void {
    // A late report from a window already off the list would otherwise make it the focused one for
    // good.
    if (focused && !this.#live.includes(window)) return;
    // If A has the focus and B reports gaining it, B is next; the blur of A that follows finds B
    // here and changes nothing. Had the blur come first, listeners would hear null and then B.
    const next = focused ? window : this.#focused === window ? null : this.#focused;
    if (next === this.#focused) return;
    this.#focused?.setFocused(false);
    this.#focused = next;
    next?.setFocused(true);
    this.#events.emit('focus', next);
  }

  #awaitSuccessor(): void {
    const timer = setTimeout(() => {
      if (this.#live.length > 0) return;
      // An open question puts the event off by another 1500 ms, as often as needed.
      if (this.#aside.size > 0) this.#awaitSuccessor();
      else this.#events.emit('last-closed', undefined);
    }, SUCCESSOR_MS);
    // The pending check alone doesn't keep the process running.
    timer.unref();
  }

  async #readDisplays(): Promise<void> {
    const result = await this.#browser.session.send('Emulation.getScreenInfos').catch(() => null);
    // A failed query counts as no screens, which keeps the last known displays. The copy is needed
    // because `sort` works in place.
    const screens = [...(result?.screenInfos ?? [])];
    if (screens.length === 0) return;
    // The primary screen goes first, as placement falls back to the first display. With a
    // secondary as `a` and the primary as `b`, the comparison gives 1 - 0 = 1, which puts `b`
    // ahead.
    this.#displays = screens
      .sort((a, b) => Number(b.isPrimary) - Number(a.isPrimary))
      .map(({ availLeft: x, availTop: y, availWidth: width, availHeight: height }) => ({
        workArea: { x, y, width, height },
      }));
  }
}
