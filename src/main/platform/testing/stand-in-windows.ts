import type { Release } from '@shared/core/release';
import type {
  CloseOutcome,
  DesktopPage,
  DesktopWindow,
  DesktopWindows,
  EditAction,
  NavigationRequest,
  PageEvents,
  Rectangle,
  Size,
  WindowEvents,
  WindowOptions,
  WindowPage,
} from '../desktop';
import { Emitter } from '../emitter';
import { pageAddress } from '../page-address';
import { travel } from './travel';

export interface SentEvent {
  readonly event: string;
  readonly payload?: unknown;
}

/** A page that records what reaches it and does what a test tells it to. */
export class StandInPage implements DesktopPage {
  readonly sent: SentEvent[] = [];
  readonly editActions: EditAction[] = [];
  readonly menus: Parameters<DesktopPage['popupMenu']>[0][] = [];
  /** Chosen entries, in order; an empty list chooses none. */
  readonly menuAnswers: (number | null)[] = [];
  url = 'about:blank';
  destroyed = false;
  crashed = false;
  reloads = 0;
  /** True: the page keeps its window open, as one with unsaved edits does. */
  refusesUnload = false;
  /** Thrown by every `send`, as a page does whose process just went away. */
  sendFailure: Error | null = null;
  /** What the page does with an event that reaches it. */
  onEvent: (sent: SentEvent) => void = () => {};
  /** What a script run in the page returns. */
  onEvaluate: (script: string) => unknown = () => undefined;
  stack: string | null = null;

  readonly #events = new Emitter<PageEvents>();
  readonly #guards = new Set<(request: NavigationRequest) => boolean>();

  constructor(readonly id: number) {}

  send(event: string, payload?: unknown): void {
    if (this.destroyed) return;
    if (this.sendFailure) throw this.sendFailure;
    const sent = payload === undefined ? { event } : { event, payload: travel(payload) };
    this.sent.push(sent);
    this.onEvent(sent);
  }

  /** Payloads of all events of this name, oldest first. */
  received(event: string): unknown[] {
    return this.sent.filter((sent) => sent.event === event).map((sent) => sent.payload);
  }

  async reload(): Promise<void> {
    this.reloads += 1;
    this.emit('replaced', undefined);
  }

  async evaluate(script: string): Promise<unknown> {
    return this.onEvaluate(script);
  }

  async editAction(action: EditAction): Promise<void> {
    this.editActions.push(action);
  }

  async popupMenu(entries: Parameters<DesktopPage['popupMenu']>[0]): Promise<number | null> {
    this.menus.push(entries);
    return this.menuAnswers.shift() ?? null;
  }

  async callStack(): Promise<string | null> {
    return this.stack;
  }

  guardNavigation(guard: (request: NavigationRequest) => boolean): Release {
    this.#guards.add(guard);
    return () => void this.#guards.delete(guard);
  }

  /** The page tries to navigate; returns whether that was allowed. */
  navigate(url: string, kind: NavigationRequest['kind'] = 'navigation'): boolean {
    const allowed =
      this.#guards.size > 0 && [...this.#guards].every((guard) => guard({ url, kind }));
    if (allowed && kind !== 'new-window') this.url = url;
    return allowed;
  }

  on<E extends keyof PageEvents>(event: E, listener: (payload: PageEvents[E]) => void): Release {
    return this.#events.on(event, listener);
  }

  /** Crash, hang, console line, failed load …: whatever a test wants the page to report. */
  emit<E extends keyof PageEvents>(event: E, payload: PageEvents[E]): void {
    this.#events.emit(event, payload);
  }
}

export class StandInWindow implements DesktopWindow {
  readonly page: StandInPage;
  readonly loads: WindowPage[] = [];
  bounds: Rectangle;
  title: string;
  resizable: boolean;
  minimized = false;
  fullscreen = false;
  destroyed = false;

  readonly #events = new Emitter<WindowEvents>();
  #isMaximized = false;

  constructor(
    readonly id: number,
    readonly options: WindowOptions,
    private readonly owner: StandInWindows,
  ) {
    this.page = new StandInPage(id);
    this.page.onEvent = (sent) => owner.onEvent(this, sent);
    const { position } = options;
    const corner = position && 'x' in position ? position : { x: 0, y: 0 };
    this.bounds = { ...corner, ...options.size };
    this.title = options.title;
    this.resizable = options.resizable ?? true;
  }

  get focused(): boolean {
    return this.owner.focused() === this;
  }

  /** The browser knows one state at a time. */
  get maximized(): boolean {
    return this.#isMaximized && !this.minimized && !this.fullscreen;
  }

  async load(page: WindowPage): Promise<void> {
    this.loads.push(page);
    this.page.url = pageAddress(page);
    this.page.emit('loaded', { status: 200 });
    this.emit('ready-to-show');
  }

  async show(): Promise<void> {
    if (this.minimized) await this.restore();
  }

  async focus(): Promise<void> {
    if (!this.destroyed) this.owner.setFocus(this);
  }

  async minimize(): Promise<void> {
    this.minimized = true;
    this.emit('minimize');
  }

  async maximize(): Promise<void> {
    this.#isMaximized = true;
    this.emit('maximize');
  }

  async restore(): Promise<void> {
    if (this.minimized) {
      this.minimized = false;
      this.emit('restore');
    } else if (this.maximized) {
      this.#isMaximized = false;
      this.emit('unmaximize');
    }
  }

  async setFullscreen(on: boolean): Promise<void> {
    this.fullscreen = on;
    this.emit('resize');
  }

  async setSize(size: Size): Promise<void> {
    this.bounds = { ...this.bounds, ...size };
    this.emit('resize');
  }

  /** As the user drags the window or its edge. */
  moveTo(bounds: Partial<Rectangle>): void {
    this.bounds = { ...this.bounds, ...bounds };
    this.emit('width' in bounds || 'height' in bounds ? 'resize' : 'move');
  }

  async setResizable(on: boolean): Promise<void> {
    this.resizable = on;
  }

  async setTitle(title: string): Promise<void> {
    this.title = title;
  }

  async close(): Promise<CloseOutcome> {
    if (this.destroyed) return 'closed';
    if (this.page.refusesUnload) return 'refused';
    this.emit('close');
    this.destroy();
    return 'closed';
  }

  destroy(): void {
    if (this.destroyed) return;
    this.destroyed = true;
    this.page.destroyed = true;
    this.owner.remove(this);
    this.page.emit('destroyed', undefined);
    this.emit('closed');
  }

  on<E extends keyof WindowEvents>(event: E, listener: () => void): Release {
    return this.#events.on(event, listener);
  }

  emit(event: keyof WindowEvents): void {
    this.#events.emit(event, undefined);
  }
}

export class StandInWindows implements DesktopWindows {
  /** Called with each new window before anybody else sees it. */
  onCreate: (window: StandInWindow) => void = () => {};
  /** What the pages do with an event that reaches them. */
  onEvent: (window: StandInWindow, sent: SentEvent) => void = () => {};

  #live: StandInWindow[] = [];
  #focused: StandInWindow | null = null;
  #created = 0;
  readonly #events = new Emitter<{ focus: DesktopWindow | null }>();

  async create(options: WindowOptions): Promise<StandInWindow> {
    return this.add(options);
  }

  /** Opens a window synchronously, for tests that only need one to be there. */
  add(options: Partial<WindowOptions> = {}): StandInWindow {
    this.#created += 1;
    const defaults = { title: 'Window', size: { width: 800, height: 600 }, bridge: true };
    const window = new StandInWindow(this.#created, { ...defaults, ...options }, this);
    this.onCreate(window);
    this.#live.push(window);
    return window;
  }

  all(): readonly StandInWindow[] {
    return [...this.#live];
  }

  focused(): StandInWindow | null {
    return this.#focused;
  }

  onFocusChange(listener: (window: DesktopWindow | null) => void): Release {
    return this.#events.on('focus', listener);
  }

  /** Null: the user went to another application. */
  setFocus(window: StandInWindow | null): void {
    if (this.#focused === window) return;
    const before = this.#focused;
    this.#focused = window;
    before?.emit('blur');
    window?.emit('focus');
    this.#events.emit('focus', window);
  }

  remove(window: StandInWindow): void {
    this.#live = this.#live.filter((live) => live !== window);
    if (this.#focused === window) this.setFocus(null);
  }
}
