import { logger } from '@main/logger';
import type { BridgeToMain, MainToBridge } from '@shared/bridge-wire';
import type {
  MessageListener,
  PageRequests,
  Release,
  RequestHandler,
  RequestSender,
} from '../../desktop';
import { Emitter } from '../../emitter';

type Message = Parameters<MessageListener>;

/** What pages may ask, and who answers. */
export class RequestDesk implements PageRequests {
  readonly #handlers = new Map<string, RequestHandler>();
  readonly #messages = new Emitter<Record<string, Message>>();

  handle(channel: string, handler: RequestHandler): void {
    if (this.#handlers.has(channel)) throw new Error(`Channel "${channel}" has a handler`);
    this.#handlers.set(channel, handler);
  }

  removeHandler(channel: string): void {
    this.#handlers.delete(channel);
  }

  onMessage(channel: string, listener: MessageListener): Release {
    return this.#messages.on(channel, (message) => listener(...message));
  }

  async receive(
    message: BridgeToMain,
    sender: RequestSender,
    answer: (message: MainToBridge) => void,
  ): Promise<void> {
    const { channel, args } = message;
    if (message.kind === 'send') return this.#messages.emit(channel, [sender, ...args]);
    const { id } = message;
    const refuse = (reason: string) => answer({ kind: 'refusal', id, message: reason });
    const handler = this.#handlers.get(channel);
    if (!handler) return refuse(`No handler for "${channel}"`);
    try {
      answer({ kind: 'answer', id, value: await handler(sender, ...args) });
    } catch (error) {
      logger.warn(`[Desktop] The request "${channel}" failed:`, error);
      refuse(error instanceof Error ? error.message : String(error));
    }
  }
}
