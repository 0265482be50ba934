import type { RequestSender } from '../desktop';
import { appPageAddress } from '../page-address';
import { RequestRouter } from '../request-router';
import { StandInPage, StandInWindow, type StandInWindows } from './stand-in-windows';
import { travel } from './travel';

/** Who asks: a window (its page as a window page shows it), or single facts to differ in. */
export type StandInSender = StandInWindow | Partial<RequestSender>;

/** Lets a test ask as a page would. Values are copied on both ways, as between processes. */
export class StandInRequests extends RequestRouter {
  constructor(private readonly windows: StandInWindows) {
    super();
  }

  /** Asks as the first live window's own page. */
  invoke(channel: string, ...args: unknown[]): Promise<unknown> {
    return this.invokeFrom({}, channel, ...args);
  }

  async invokeFrom(from: StandInSender, channel: string, ...args: unknown[]): Promise<unknown> {
    return travel(await this.answer(this.#sender(from), channel, args.map(travel)));
  }

  /** Sends a one-way message as the first live window's own page. */
  tell(channel: string, ...args: unknown[]): void {
    this.tellFrom({}, channel, ...args);
  }

  tellFrom(from: StandInSender, channel: string, ...args: unknown[]): void {
    this.hear(this.#sender(from), channel, args.map(travel));
  }

  #sender(from: StandInSender): RequestSender {
    const facts = from instanceof StandInWindow ? { window: from } : from;
    const window = facts.window === undefined ? (this.windows.all()[0] ?? null) : facts.window;
    const page = facts.page ?? window?.page ?? new StandInPage(0);
    const shown = page.url === 'about:blank' ? appPageAddress('window') : page.url;
    return { window, page, mainFrame: true, frameUrl: shown, ...facts };
  }
}
