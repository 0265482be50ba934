/*
 * Keeps one handler per channel for requests that expect a reply, and separate listeners for
 * one-way messages. `dispatch` finds the handler, awaits it and passes on its result or error,
 * while `hear` only emits. Around each request `dispatch` also keeps the time of the last one and
 * the number still waiting, and tells the `onAskedOrReplied` listeners at both ends.
 */
import { missingHandler } from '@shared/bridge/missing-handler';
import type { Release } from '@shared/core/release';
import type { MessageListener, PageRequests, RequestHandler, RequestSender } from './desktop';
import { Emitter } from './emitter';

/** Routes the pages' requests to handlers and their messages to listeners. */
export class RequestRouter implements PageRequests {
  lastAskedAt = Number.NEGATIVE_INFINITY;
  readonly #handlers = new Map<string, RequestHandler>();
  readonly #traffic = new Emitter<{ passed: undefined }>();
  #waiting = 0;
  readonly #messages = new Emitter<Record<string, Parameters<MessageListener>>>();

  /** Channels that currently have a handler. */
  get channels(): readonly string[] {
    return [...this.#handlers.keys()];
  }

  get areWaiting(): boolean {
    return this.#waiting > 0;
  }

  onAskedOrReplied(listener: () => void): Release {
    return this.#traffic.on('passed', listener);
  }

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

  async dispatch(
    sender: RequestSender,
    channel: string,
    args: readonly unknown[],
  ): Promise<unknown> {
    this.lastAskedAt = performance.now();
    this.#waiting += 1;
    this.#traffic.emit('passed', undefined);
    try {
      const handler = this.#handlers.get(channel);
      if (!handler) throw missingHandler(channel);
      // Without `await`, `finally` would run before an asynchronous handler has settled, and the
      // request would stop counting as waiting too early.
      return await handler(sender, ...args);
    } finally {
      // Counted down before the event, so that a listener finds `areWaiting` false after the last
      // reply, even if the handler failed or was missing.
      this.#waiting -= 1;
      this.#traffic.emit('passed', undefined);
    }
  }

  hear(sender: RequestSender, channel: string, args: readonly unknown[]): void {
    this.#messages.emit(channel, [sender, ...args]);
  }
}
