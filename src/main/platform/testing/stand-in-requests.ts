import { isRecord } from '@shared/core/guards';
import type { RequestSender } from '../desktop';
import { appPageAddress } from '../page-address';
import { RequestRouter } from '../request-router';
import { StandInPage, StandInWindow, type StandInWindows } from './stand-in-windows';
import { travel } from './travel';

/** The sender: a window (showing the window page), or individual fields to override. */
export type StandInSender = StandInWindow | Partial<RequestSender>;

/** What an unpackaged build adds for developers is no part of a response. */
function withoutTables(response: unknown): unknown {
  if (!isRecord(response)) return response;
  const { tablesRead: _, ...rest } = response;
  return rest;
}

/**
 * Lets a test send requests as a page would. Values are copied in both directions, as between
 * processes.
 */
export class StandInRequests extends RequestRouter {
  constructor(private readonly windows: StandInWindows) {
    super();
  }

  /** Sends a request as the first live window's own page. */
  invoke(channel: string, ...args: unknown[]): Promise<unknown> {
    return this.invokeFrom({}, channel, ...args);
  }

  async invokeFrom(from: StandInSender, channel: string, ...args: unknown[]): Promise<unknown> {
    const response = await this.dispatch(this.#sender(from), channel, args.map(travel));
    return travel(withoutTables(response));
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
