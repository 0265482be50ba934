import { logger } from '@main/logger';
import type { Release } from '@shared/core/release';
import type {
  DesktopPage,
  EditAction,
  MenuItem,
  NavigationRequest,
  PageEvents,
} from '../../desktop';
import { Emitter } from '../../emitter';
import type { DevToolsSession } from '../browser/devtools-connection';
import { showMenu } from '../page-scripts/edit-menu';
import type { PageNotice } from '../page-scripts/page-observer';
import { stayOnTheWeb } from '../page-scripts/window-guards';
import { BridgeLine, type BridgeListener, type BridgeOptions, evaluate } from './bridge-line';
import type { CarriedStorage } from './carried-storage';
import { guardFrames } from './frame-guards';
import type { LocalResponses } from './local-responses';
import { netError } from './net-errors';
import { relayConsole } from './page-console';
import { watchResponsiveness } from './page-heartbeat';
import { controlNetwork } from './page-network';

/** A page as the browser knows it; its name is also that of its main frame. */
export interface PageTarget {
  readonly session: DevToolsSession;
  readonly targetId: string;
}

/** What a page of our own gets and a foreign one never does. */
export interface OwnPage extends BridgeListener {
  readonly localResponses: LocalResponses;
  readonly bridge: BridgeOptions;
  readonly storage: CarriedStorage;
  readonly allowsDeveloperKeys: boolean;
}

/** The browser's names of the edit actions. */
const editCommands: Readonly<Record<EditAction, string>> = {
  undo: 'Undo',
  redo: 'Redo',
  cut: 'Cut',
  copy: 'Copy',
  paste: 'Paste',
  selectAll: 'SelectAll',
};

type NavigationGuard = Parameters<DesktopPage['guardNavigation']>[0];

/** A guard that throws blocks the navigation. */
function allows(guard: NavigationGuard, request: NavigationRequest): boolean {
  try {
    return guard(request);
  } catch (error) {
    logger.error('[Desktop] A navigation guard failed:', error);
    return false;
  }
}

/** A foreign page navigates only to other pages, and downloads nothing to disk. */
async function confine(session: DevToolsSession): Promise<void> {
  session.on('Page.frameNavigated', () =>
    session.attempt('Page.setDownloadBehavior', { behavior: 'deny' }),
  );
  // In a world of its own, where the page cannot undo it.
  await session.send('Page.addScriptToEvaluateOnNewDocument', {
    source: `(${stayOnTheWeb})()`,
    worldName: 'confinement',
  });
}

const withoutFragment = (url: string) => url.split('#', 1)[0];

export class ChromiumPage implements DesktopPage {
  url = 'about:blank';
  destroyed = false;

  readonly #events = new Emitter<PageEvents & { painted: undefined }>();
  readonly #guards = new Set<NavigationGuard>();
  #session: DevToolsSession | null = null;
  #bridge: BridgeLine | null = null;
  #stopWatching: Release = () => {};
  #status = 0;
  #failure: 'hanging' | 'crashed' | null = null;
  /** Set while the application itself ends the page's process. */
  #onReplaced: (() => void) | null = null;
  /** A navigation by the application itself, which bypasses the guards. */
  #sentTo: string | null = null;

  constructor(readonly id: number) {}

  get crashed(): boolean {
    return this.#failure === 'crashed';
  }

  /** No script runs in it, so it reports nothing, not even its focus. */
  get silent(): boolean {
    return this.#failure !== null;
  }

  /** Takes over a page that waits before its first script. Foreign pages have no `own`. */
  async attach({ session, targetId }: PageTarget, own: OwnPage | null): Promise<void> {
    this.#session = session;
    this.#followDocument(session, targetId, own !== null);
    relayConsole(session, (line) =>
      // While a page starts, the browser notes no place for what is written to its console.
      this.#events.emit('console', { ...line, source: line.source || this.url }),
    );
    this.#stopWatching = watchResponsiveness(session, (state) => {
      // Nothing answers in a crashed page, either.
      if (this.crashed) return;
      this.#failure = state === 'unresponsive' ? 'hanging' : null;
      this.#events.emit(state, undefined);
    });
    if (own) {
      const onNotice = (notice: PageNotice) => {
        this.#hear(notice);
        own.onNotice(notice);
      };
      this.#bridge = new BridgeLine(session, targetId, { ...own, onNotice });
      this.on('destroyed', own.storage.attach(session));
    }
    await Promise.all([
      // First, so that its listeners run before those that hide the refusal from the page.
      guardFrames(session, {
        allowsDeveloperKeys: own?.allowsDeveloperKeys ?? false,
        hasOwnMenu: own !== null,
      }),
      controlNetwork(session, targetId, {
        localResponses: own?.localResponses ?? null,
        mayNavigate: (request) => this.#mayNavigate(request),
        onDocumentStatus: (status) => {
          this.#status = status;
        },
      }),
      own ? this.#bridge?.install(own.bridge) : confine(session),
      session.send('Page.setLifecycleEventsEnabled', { enabled: true }),
    ]);
  }

  /** The first load of a page begins while it still waits; `run` resumes it. */
  async load(url: string, run?: () => void): Promise<void> {
    const session = this.#live();
    this.#sentTo = url;
    // Or a mouse's back button would leave it for the address that the window was opened with.
    const ended = this.#nextOf('loaded', 'destroyed').then(() =>
      session.attempt('Page.resetNavigationHistory'),
    );
    const navigated = session.send('Page.navigate', { url });
    run?.();
    const { errorText, loaderId } = await navigated;
    // Another fragment of the same page loads nothing.
    if (!errorText) return loaderId ? ended : undefined;
    const { code, description } = netError(errorText);
    this.#events.emit('load-failed', { code, description, mainFrame: true });
    throw new Error(`${description} (${code})`);
  }

  send(event: string, payload?: unknown): void {
    this.#bridge?.post({ kind: 'event', event, payload });
  }

  async reload(): Promise<void> {
    const session = this.#live();
    this.#sentTo = this.url;
    // A page that hangs would never get to its own reload: its process has to be killed first.
    if (this.#failure === 'hanging') {
      await new Promise<void>((resolve) => {
        this.#onReplaced = resolve;
        session.attempt('Page.crash');
      });
    }
    await session.send('Page.reload');
  }

  evaluate(script: string): Promise<unknown> {
    return evaluate(this.#live(), script);
  }

  /** Runs one of the desktop's own scripts beside the page. */
  async run<A extends readonly unknown[]>(
    script: (...args: A) => unknown,
    ...args: A
  ): Promise<unknown> {
    if (!this.#bridge || this.crashed) throw new Error('This page runs no script of ours');
    return this.#bridge.run(script, ...args);
  }

  /** Removes all that pages of this origin have stored, in every window. */
  async clearStorage(origin: string): Promise<void> {
    await this.#live().send('Storage.clearDataForOrigin', { origin, storageTypes: 'all' });
  }

  /** Paths of the files that a script beside the page lets the user choose. */
  async files<A extends readonly unknown[]>(
    script: (...args: A) => Promise<File[]>,
    ...args: A
  ): Promise<string[]> {
    if (!this.#bridge) throw new Error('This page is not ours');
    return this.#bridge.files(script, ...args);
  }

  async popupMenu(
    entries: readonly (MenuItem | 'separator')[],
    at: { readonly x: number; readonly y: number },
  ): Promise<number | null> {
    const choice = await this.run(showMenu, entries, at).catch(() => null);
    return typeof choice === 'number' ? choice : null;
  }

  async editAction(action: EditAction): Promise<void> {
    const session = this.#live();
    await session.send('Input.dispatchKeyEvent', {
      type: 'rawKeyDown',
      commands: [editCommands[action]],
    });
  }

  /** The browser reads the stack only of a page that was being debugged before it hung. */
  async callStack(): Promise<null> {
    return null;
  }

  async bringToFront(): Promise<void> {
    await this.#live().send('Page.bringToFront');
  }

  guardNavigation(guard: NavigationGuard): Release {
    this.#guards.add(guard);
    return () => void this.#guards.delete(guard);
  }

  on<E extends keyof PageEvents>(event: E, listener: (payload: PageEvents[E]) => void): Release {
    return this.#events.on(event, listener);
  }

  onFirstPaint(listener: () => void): Release {
    return this.#events.on('painted', listener);
  }

  reportCrash(reason: string, exitCode: number): void {
    if (this.#onReplaced) {
      this.#onReplaced();
      this.#onReplaced = null;
      return;
    }
    this.#failure = 'crashed';
    this.#events.emit('process-gone', { reason, exitCode });
  }

  detach(): void {
    if (this.destroyed) return;
    this.destroyed = true;
    this.#stopWatching();
    this.#session = null;
    this.#bridge = null;
    this.#events.emit('destroyed', undefined);
  }

  #nextOf(...events: readonly (keyof PageEvents)[]): Promise<void> {
    return new Promise((resolve) => {
      const releases = events.map((event) =>
        this.on(event, () => {
          for (const release of releases) release();
          resolve();
        }),
      );
    });
  }

  #live(): DevToolsSession {
    if (!this.#session) throw new Error('The page is not open');
    return this.#session;
  }

  #followDocument(session: DevToolsSession, mainFrame: string, own: boolean): void {
    // What the window was opened with is not a page, and neither is the browser's error page.
    let showsPage = false;
    session.on('Page.frameNavigated', ({ frame }) => {
      if (frame.id !== mainFrame) return;
      this.#failure = null;
      showsPage = frame.unreachableUrl === undefined && !frame.url.startsWith('data:');
      this.url = frame.url + (frame.urlFragment ?? '');
      this.#events.emit('replaced', undefined);
    });
    session.on('Page.navigatedWithinDocument', ({ frameId, url }) => {
      if (frameId === mainFrame) this.url = url;
    });
    session.on('Page.loadEventFired', () => {
      if (!showsPage) return;
      // The browser honours a page's request to stay open only once the user has interacted with
      // it.
      if (own) session.attempt('Runtime.evaluate', { expression: '0', userGesture: true });
      this.#events.emit('loaded', { status: this.#status });
    });
    session.on('Page.lifecycleEvent', ({ frameId, name }) => {
      if (frameId === mainFrame && name === 'firstPaint') this.#events.emit('painted', undefined);
    });
    // A new window that no script of ours noticed; it is closed before it shows anything.
    session.on('Page.windowOpen', ({ url }) => this.#mayNavigate({ url, kind: 'new-window' }));
    session.on('Page.javascriptDialogOpening', async ({ type }) => {
      if (type !== 'beforeunload') return;
      // Dismissed while the window is minimised, the prompt would leave its shade on the page.
      if (own) await session.send('Page.bringToFront').catch(() => undefined);
      // A page of ours that refuses to unload keeps its window, without a native prompt.
      session.attempt('Page.handleJavaScriptDialog', { accept: !own });
    });
  }

  #mayNavigate(request: NavigationRequest): boolean {
    const sentTo = this.#sentTo;
    if (sentTo && request.kind === 'navigation') {
      this.#sentTo = null;
      if (withoutFragment(sentTo) === withoutFragment(request.url)) return true;
    }
    return this.#guards.size > 0 && [...this.#guards].every((guard) => allows(guard, request));
  }

  #hear(notice: PageNotice): void {
    switch (notice.kind) {
      case 'new-window':
      case 'navigation':
        this.#mayNavigate(notice);
        break;
      case 'context-menu': {
        const { x, y, selectedText, editable, canUndo, canRedo } = notice;
        const selected = selectedText !== '';
        this.#events.emit('context-menu', {
          x,
          y,
          selectedText,
          can: {
            undo: canUndo,
            redo: canRedo,
            cut: editable && selected,
            copy: selected,
            paste: editable,
            selectAll: true,
          },
        });
      }
    }
  }
}
