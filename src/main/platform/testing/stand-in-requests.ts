import type {
  MessageListener,
  PageRequests,
  Release,
  RequestHandler,
  RequestSender,
} from '../desktop';
import { appPageAddress } from '../page-address';
import { StandInPage, StandInWindow, type StandInWindows } from './stand-in-windows';
import { travel } from './travel';

/** Who asks: a window (its page as a window page shows it), or single facts to differ in. */
export type StandInSender = StandInWindow | Partial<RequestSender>;

/** Lets a test ask as a page would. Values are copied on both ways, as between processes. */
export class StandInRequests implements PageRequests {
  readonly #handlers = new Map<string, RequestHandler>();
  readonly #listeners = new Map<string, Set<MessageListener>>();

  constructor(private readonly windows: StandInWindows) {}

  /** Channels that would answer now. */
  get channels(): readonly string[] {
    return [...this.#handlers.keys()];
  }

  handle(channel: string, handler: RequestHandler): void {
    if (this.#handlers.has(channel)) throw new Error(`Channel "${channel}" has a handler`);
    this.#handlers.set(channel, handler);
  }

  removeHandler(channel: string): void {
    this.#handlers.delete(channel);
  }

  onMessage(channel: string, listener: MessageListener): Release {
    const listeners = this.#listeners.get(channel) ?? new Set();
    listeners.add(listener);
    this.#listeners.set(channel, listeners);
    return () => void listeners.delete(listener);
  }

  /** Asks as the first live window's own page. */
  invoke(channel: string, ...args: unknown[]): Promise<unknown> {
    return this.invokeFrom({}, channel, ...args);
  }

  async invokeFrom(from: StandInSender, channel: string, ...args: unknown[]): Promise<unknown> {
    const handler = this.#handlers.get(channel);
    if (!handler) throw new Error(`No handler for "${channel}"`);
    return travel(await handler(this.#sender(from), ...args.map(travel)));
  }

  /** Sends a one-way message as the first live window's own page. */
  tell(channel: string, ...args: unknown[]): void {
    this.tellFrom({}, channel, ...args);
  }

  tellFrom(from: StandInSender, channel: string, ...args: unknown[]): void {
    for (const listener of this.#listeners.get(channel) ?? []) {
      listener(this.#sender(from), ...args.map(travel));
    }
  }

  #sender(from: StandInSender): RequestSender {
    const facts = from instanceof StandInWindow ? { window: from } : from;
    const window = facts.window === undefined ? (this.windows.all()[0] ?? null) : facts.window;
    const page = facts.page ?? window?.page ?? new StandInPage(0);
    const shown = page.url === 'about:blank' ? appPageAddress('window') : page.url;
    return { window, page, mainFrame: true, frameUrl: shown, ...facts };
  }
}
