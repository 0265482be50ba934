import { setTimeout as wait } from 'node:timers/promises';
import type { Release } from '@shared/core/release';
import type { Protocol } from 'devtools-protocol';
import type {
  CloseOutcome,
  DesktopWindow,
  Display,
  Rectangle,
  Size,
  WindowEvents,
  WindowOptions,
  WindowPage,
} from '../../desktop';
import { Emitter } from '../../emitter';
import { pageAddress } from '../../page-address';
import type { DevToolsSession } from '../browser/devtools-connection';
import { refusesUnload, setTitle } from '../page-scripts/window-guards';
import { ChromiumPage, type OwnPage } from '../pages/chromium-page';
import { allowedSize, initialBounds, sameSize } from './window-geometry';
import type { OpenedTarget } from './window-opener';

type State = NonNullable<Protocol.Browser.Bounds['windowState']>;

/** What a window needs from the set of all windows. */
export interface WindowHost {
  readonly browser: DevToolsSession;
  open(isolated: boolean): Promise<OpenedTarget>;
  displays(): readonly Display[];
  ownPage(window: ChromiumWindow): OwnPage;
  gone(window: ChromiumWindow): void;
}

/** A window that paints nothing, because others cover it, counts as painted after its load. */
const LATEST_FIRST_PAINT_MS = 500;
/** A page that hangs can't refuse to close. */
const UNLOAD_PATIENCE_MS = 3000;
/** The user is still resizing until then. */
const PULLING_MS = 300;
const STATE_CHANGE_STEPS = 10;
const STATE_CHANGE_STEP_MS = 50;

/**
 * One application window of the browser, with the system's own frame. It opens with its first page.
 */
export class ChromiumWindow implements DesktopWindow {
  readonly page: ChromiumPage;
  destroyed = false;
  focused = false;
  bounds: Rectangle;

  readonly #events = new Emitter<WindowEvents>();
  #opened: { readonly targetId: string; readonly windowId: number } | null = null;
  #state: State = 'normal';
  #reading = Promise.resolve();
  #title: string | null = null;
  #size: Size;
  #resizable: boolean;
  #correction: NodeJS.Timeout | undefined;

  constructor(
    readonly id: number,
    readonly options: WindowOptions,
    private readonly host: WindowHost,
  ) {
    this.page = new ChromiumPage(id);
    this.#size = options.size;
    this.#resizable = options.resizable ?? true;
    this.bounds = initialBounds(options, host.displays());
    this.page.on('loaded', () => this.#showTitle());
  }

  get minimized(): boolean {
    return this.#state === 'minimized';
  }

  get maximized(): boolean {
    return this.#state === 'maximized';
  }

  get fullscreen(): boolean {
    return this.#state === 'fullscreen';
  }

  /** The browser's name for the page, once the window has opened. */
  get targetId(): string | null {
    return this.#opened?.targetId ?? null;
  }

  async load(page: WindowPage): Promise<void> {
    const address = pageAddress(page);
    if (this.#opened) return this.page.load(address);
    const { options, host } = this;
    const target = await host.open(options.storage === 'isolated');
    const { session, targetId } = target;
    if (this.destroyed) return host.browser.attempt('Target.closeTarget', { targetId });
    target.closed.then(() => this.#gone());
    const { windowId } = await session.send('Browser.getWindowForTarget');
    this.#opened = { targetId, windowId };
    const { x: left, y: top, width, height } = initialBounds(options, host.displays());
    await Promise.all([
      this.page.attach(target, options.bridge ? host.ownPage(this) : null),
      this.#setBounds({ left, top, width, height }),
    ]).catch((error: unknown) => {
      // An empty window that waits for ever would be all that the user sees.
      this.destroy();
      throw error;
    });
    this.#announceFirstPaint();
    return this.page.load(address, () => session.attempt('Runtime.runIfWaitingForDebugger'));
  }

  /** The window shows from its first page on; this only brings it back, maximised if it was. */
  async show(): Promise<void> {
    if (this.minimized) await this.#setBounds({ windowState: 'normal' });
  }

  async focus(): Promise<void> {
    await this.page.bringToFront();
  }

  minimize(): Promise<void> {
    return this.#changeState('minimized');
  }

  maximize(): Promise<void> {
    return this.#changeState('maximized');
  }

  restore(): Promise<void> {
    return this.#changeState('normal');
  }

  setFullscreen(on: boolean): Promise<void> {
    return this.#changeState(on ? 'fullscreen' : 'normal');
  }

  async setSize(size: Size): Promise<void> {
    this.#size = size;
    await this.#setBounds(size);
    await this.readBounds();
  }

  /** The browser's windows can always be resized; a fixed one springs back to its size. */
  async setResizable(on: boolean): Promise<void> {
    this.#resizable = on;
    this.#size = this.bounds;
  }

  async setTitle(title: string): Promise<void> {
    this.#title = title;
    this.#showTitle();
  }

  async close(): Promise<CloseOutcome> {
    if (this.destroyed) return 'closed';
    if (!(await this.agreesToClose())) return 'refused';
    await this.readBounds();
    this.#gone();
    return 'closed';
  }

  /** Asks the page alone; nothing closes yet. */
  async agreesToClose(): Promise<boolean> {
    if (!this.#opened || !this.options.bridge) return true;
    const refuses = await Promise.race([
      this.page.run(refusesUnload).catch(() => false),
      wait(UNLOAD_PATIENCE_MS, false, { ref: false }),
    ]);
    return refuses !== true;
  }

  destroy(): void {
    this.#gone(false);
  }

  on<E extends keyof WindowEvents>(event: E, listener: () => void): Release {
    return this.#events.on(event, listener);
  }

  setFocused(focused: boolean): void {
    if (this.focused === focused) return;
    this.focused = focused;
    this.#events.emit(focused ? 'focus' : 'blur', undefined);
  }

  /** Reads the window's current state and emits the changes. One read at a time. */
  readBounds(): Promise<void> {
    this.#reading = this.#reading.then(async () => {
      if (!this.#opened || this.destroyed) return;
      const { windowId } = this.#opened;
      const result = await this.host.browser
        .send('Browser.getWindowBounds', { windowId })
        .catch(() => null);
      if (result && !this.destroyed) this.#notice(result.bounds);
    });
    return this.#reading;
  }

  #notice({ left = 0, top = 0, width = 0, height = 0, windowState }: Protocol.Browser.Bounds) {
    const before = this.#state;
    const old = this.bounds;
    this.#state = windowState ?? 'normal';
    this.bounds = { x: left, y: top, width, height };
    if (before !== this.#state) {
      if (before === 'minimized') this.#events.emit('restore', undefined);
      if (before === 'maximized') this.#events.emit('unmaximize', undefined);
      if (this.minimized) this.#events.emit('minimize', undefined);
      if (this.maximized) this.#events.emit('maximize', undefined);
    }
    if (old.x !== left || old.y !== top) this.#events.emit('move', undefined);
    if (!sameSize(old, this.bounds)) {
      this.#events.emit('resize', undefined);
      this.#correctSize();
    }
  }

  #correctSize(): void {
    clearTimeout(this.#correction);
    this.#correction = setTimeout(() => {
      const { minSize } = this.options;
      const rules = { size: this.#size, minSize, resizable: this.#resizable };
      const allowed = allowedSize(this.bounds, rules, this.host.displays());
      if (this.#state === 'normal' && !sameSize(allowed, this.bounds)) {
        void this.#setBounds(allowed).catch(() => undefined);
      }
    }, PULLING_MS);
    this.#correction.unref();
  }

  async #setBounds(bounds: Protocol.Browser.Bounds): Promise<void> {
    if (!this.#opened) return;
    const { windowId } = this.#opened;
    await this.host.browser.send('Browser.setWindowBounds', { windowId, bounds });
  }

  /** From full screen or the taskbar, the browser lets a window go only back to what it was. */
  async #changeState(windowState: State): Promise<void> {
    if (!this.#opened || this.#state === windowState) return;
    if (this.minimized || this.fullscreen || windowState === 'normal')
      await this.#setBounds({ windowState: 'normal' });
    if (windowState !== 'normal') await this.#setBounds({ windowState });
    // The window manager takes its time, and may refuse.
    for (let step = 0; step < STATE_CHANGE_STEPS; step += 1) {
      await this.readBounds();
      if (this.#state === windowState) return;
      await wait(STATE_CHANGE_STEP_MS, undefined, { ref: false });
    }
  }

  #announceFirstPaint(): void {
    let announced = false;
    const announce = () => {
      if (announced || this.destroyed) return;
      announced = true;
      this.#events.emit('ready-to-show', undefined);
    };
    this.page.onFirstPaint(announce);
    this.page.on('loaded', () => setTimeout(announce, LATEST_FIRST_PAINT_MS).unref());
  }

  /** The page's own title holds until the application sets another. */
  #showTitle(): void {
    const title = this.#title ?? this.options.title;
    this.page.run(setTitle, title, this.#title === null).catch(() => undefined);
  }

  #gone(orderly = true): void {
    if (this.destroyed) return;
    if (orderly) this.#events.emit('close', undefined);
    this.destroyed = true;
    clearTimeout(this.#correction);
    if (this.#opened) {
      const { targetId } = this.#opened;
      this.host.browser.attempt('Target.closeTarget', { targetId });
    }
    this.page.detach();
    this.host.gone(this);
    this.#events.emit('closed', undefined);
  }
}
