import type { Readable, Writable } from 'node:stream';
import { isRecord } from '@shared/core/guards';
import type { Release } from '@shared/core/release';
import type { Protocol } from 'devtools-protocol';
import type { ProtocolMapping } from 'devtools-protocol/types/protocol-mapping';
import { Emitter } from '../../emitter';

type Commands = ProtocolMapping.Commands;
type Events = { [E in keyof ProtocolMapping.Events]: ProtocolMapping.Events[E][0] };

export type Command = keyof Commands;
export type CommandResult<C extends Command> = Commands[C]['returnType'];

interface Waiting {
  readonly method: string;
  readonly sessionId: string | undefined;
  resolve(result: unknown): void;
  reject(error: Error): void;
}

/** One session inside the connection: with the browser itself, or with one target. */
export interface DevToolsSession {
  send<C extends Command>(
    method: C,
    ...params: Commands[C]['paramsType']
  ): Promise<CommandResult<C>>;
  /** For commands whose failure changes nothing, such as those to a page that just closed. */
  attempt<C extends Command>(method: C, ...params: Commands[C]['paramsType']): void;
  /** Replies to a request that the page has made. The body is Base64. */
  fulfil(response: Protocol.Fetch.FulfillRequestRequest, body: Buffer): void;
  on<E extends keyof Events>(event: E, listener: (params: Events[E]) => void): Release;
  /** The session of a target that this one has attached; it ends with its target or its parent. */
  child(sessionId: string): DevToolsSession;
}

/**
 * The browser's DevTools protocol over two pipes: JSON messages, each ended by a zero byte.
 * Commands and events are typed by the protocol's own table.
 */
export class DevToolsConnection {
  readonly browser: DevToolsSession;

  readonly #waiting = new Map<number, Waiting>();
  readonly #events = new Map<string | undefined, Emitter<Events>>();
  readonly #parents = new Map<string, string | undefined>();
  #unfinished: Buffer[] = [];
  #lastId = 0;
  #closed = false;

  constructor(
    private readonly commands: Writable,
    responses: Readable,
  ) {
    this.browser = this.session(undefined);
    responses.on('data', (chunk: Buffer) => this.#read(chunk));
    responses.on('close', () => this.#close());
    // A browser that exits closes the pipe under us; `close` handles the rest.
    commands.on('error', () => this.#close());
    responses.on('error', () => this.#close());
  }

  session(sessionId: string | undefined): DevToolsSession {
    const events = new Emitter<Events>();
    this.#events.set(sessionId, events);
    events.on('Target.detachedFromTarget', (detached) => this.endSession(detached.sessionId));
    const send: DevToolsSession['send'] = (method, ...[params]) =>
      this.#send(method, params, sessionId) as Promise<CommandResult<typeof method>>;
    return {
      send,
      attempt: (...command) => void send(...command).catch(() => undefined),
      fulfil: (response, body) =>
        void this.#send('Fetch.fulfillRequest', { ...response, body: '' }, sessionId, body).catch(
          () => undefined,
        ),
      on: (event, listener) => events.on(event, listener),
      child: (childId) => {
        this.#parents.set(childId, sessionId);
        return this.session(childId);
      },
    };
  }

  /** The target is gone: no response will arrive. */
  endSession(sessionId: string): void {
    this.#parents.delete(sessionId);
    for (const [child, parent] of this.#parents) if (parent === sessionId) this.endSession(child);
    this.#events.delete(sessionId);
    this.#rejectWaiting((waiting) => waiting.sessionId === sessionId, 'The page is gone');
  }

  /** `body` fills the last parameter. Inside the JSON text it would be copied again and again. */
  #send(
    method: string,
    params: unknown,
    sessionId: string | undefined,
    body?: Buffer,
  ): Promise<unknown> {
    if (this.#closed) return Promise.reject(new Error(`${method}: the browser has ended`));
    this.#lastId += 1;
    const id = this.#lastId;
    return new Promise((resolve, reject) => {
      this.#waiting.set(id, { method, sessionId, resolve, reject });
      const message = JSON.stringify({ id, method, sessionId, params });
      if (!body) return void this.commands.write(`${message}\0`);
      const end = message.lastIndexOf('"');
      this.commands.write(message.slice(0, end));
      this.commands.write(body);
      this.commands.write(`${message.slice(end)}\0`);
    });
  }

  #read(chunk: Buffer): void {
    let start = 0;
    for (let end = chunk.indexOf(0); end >= 0; end = chunk.indexOf(0, start)) {
      this.#unfinished.push(chunk.subarray(start, end));
      const text = Buffer.concat(this.#unfinished).toString('utf8');
      this.#unfinished = [];
      start = end + 1;
      this.#receive(JSON.parse(text));
    }
    if (start < chunk.length) this.#unfinished.push(chunk.subarray(start));
  }

  #receive(message: unknown): void {
    if (!isRecord(message)) return;
    if (typeof message.id === 'number') {
      this.#settle(message.id, message);
    } else if (typeof message.method === 'string') {
      const sessionId = typeof message.sessionId === 'string' ? message.sessionId : undefined;
      // The protocol's table types the listeners; the browser keeps to it.
      const event = message.method as keyof Events;
      this.#events.get(sessionId)?.emit(event, message.params as Events[typeof event]);
    }
  }

  #settle(id: number, { result, error }: Readonly<Record<string, unknown>>): void {
    const waiting = this.#waiting.get(id);
    this.#waiting.delete(id);
    if (isRecord(error)) waiting?.reject(new Error(`${waiting.method}: ${String(error.message)}`));
    else waiting?.resolve(result);
  }

  #close(): void {
    if (this.#closed) return;
    this.#closed = true;
    this.#rejectWaiting(() => true, 'the browser has ended');
  }

  #rejectWaiting(concerned: (waiting: Waiting) => boolean, reason: string): void {
    for (const [id, waiting] of this.#waiting) {
      if (!concerned(waiting)) continue;
      this.#waiting.delete(id);
      waiting.reject(new Error(`${waiting.method}: ${reason}`));
    }
  }
}
