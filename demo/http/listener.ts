/*
 * Serves HTTP or HTTPS on loopback and turns each request into one reply, one refusal or a dropped
 * connection. A request is entered in the journal, read whole, matched with an injected fault and
 * handed to its route; the reply is then written, possibly damaged by the same fault. Refusals
 * become ordinary responses, while other failures outside a route destroy the socket. The port
 * survives closing, so a server can go offline and come back under the same URL.
 */
import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http';
import { createServer as createSecureServer, type Server as SecureServer } from 'node:https';
import { setTimeout as sleep } from 'node:timers/promises';
import type { ServerClock } from '../clock';
import type { Caller } from '../people/caller';
import { assertSilo } from '../people/silos';
import { localCertificate, SECURE_HOST } from './certificate';
import type { Fault, Faults, Trouble } from './faults';
import type { Journal } from './journal';
import { HOST, listen } from './listen';
import { notFound, Refusal } from './refusal';
import { json, type Reply } from './reply';
import { readBody, ServerRequest } from './request';
import type { RouteFinder } from './routes';

export interface ListenerParts {
  readonly clock: ServerClock;
  readonly routes: RouteFinder;
  readonly faults: Faults;
  readonly journal: Journal;
  /** Who the access token belongs to; refuses the request when it is not valid. */
  readonly callerOf: (request: ServerRequest) => Caller;
}

/** Thrown inside a request to end its connection without a response. */
class ConnectionCut extends Error {}

/** The web server: reads requests, finds their route and writes its response. */
export class Listener {
  readonly #parts: ListenerParts;
  #server: Server | SecureServer | null = null;
  #port = 0;

  /** A secure one speaks TLS and has another host name. */
  constructor(
    parts: ListenerParts,
    private readonly secure = false,
  ) {
    this.#parts = parts;
  }

  /**
   * Ends in port 0 until the first `open` has succeeded.
   */
  get url(): string {
    return this.secure ? `https://${SECURE_HOST}:${this.#port}` : `http://${HOST}:${this.#port}`;
  }

  /** Listens on loopback; a later call takes the same port again. */
  async open(port = this.#port): Promise<void> {
    const serve = (incoming: IncomingMessage, outgoing: ServerResponse) =>
      void this.#serve(incoming, outgoing);
    const server = this.secure
      ? createSecureServer(localCertificate(), serve)
      : createServer(serve);
    // The client ends idle connections. Would both, a request could be lost in between.
    server.keepAliveTimeout = 0;
    // The port is kept for later calls, and `#server` is set only once listening has succeeded.
    this.#port = await listen(server, port);
    this.#server = server;
  }

  /** Ends every connection and refuses new ones. */
  async close(): Promise<void> {
    const server = this.#server;
    this.#server = null;
    if (!server) return;
    // New connections are refused first, then the existing ones are destroyed; the callback fires
    // only when none is left.
    const closed = new Promise<void>((resolve) => server.close(() => resolve()));
    server.closeAllConnections();
    await closed;
  }

  async #serve(incoming: IncomingMessage, outgoing: ServerResponse): Promise<void> {
    const { method = 'GET', url: target = '/', headers } = incoming;
    outgoing.setHeader('Date', new Date(this.#parts.clock.now()).toUTCString());
    const record = this.#parts.journal.begin(method, target, headers);
    // Registered before the body is read, so that a client that leaves early still ends its
    // journal entry, as `cut`.
    outgoing.once('close', () =>
      record.end(outgoing.writableFinished ? outgoing.statusCode : 'cut'),
    );
    try {
      const body = await readBody(incoming);
      record.read(body);
      const request = new ServerRequest(method, target, headers, body);
      // Taken only after the body was read: an oversized one is refused without using up a fault.
      const fault = this.#parts.faults.take(method, request.path) ?? {};
      await meet(fault.before);
      const reply = fault.answer ? answerOf(fault.answer) : await this.#answer(request);
      await meet(fault.after);
      await write(outgoing, method, reply, fault.body);
    } catch (failure) {
      // Refusals of a route were answered in `#answer`; one from `readBody` arrives here, as do
      // cuts.
      if (failure instanceof Refusal) await write(outgoing, method, failure.reply(), undefined);
      else incoming.socket.destroy();
    }
  }

  async #answer(request: ServerRequest): Promise<Reply> {
    try {
      const found = this.#parts.routes.find(request.method, request.path);
      if (!found) throw notFound(`Route ${request.method} ${request.path}`);
      const { route, params } = found;
      const { callerOf } = this.#parts;
      const call = {
        request,
        params,
        // A getter, so an open route that never reads the caller needs no token.
        get caller() {
          return callerOf(request);
        },
      };
      // Reading `call.caller` here checks the token before the handler runs.
      if (!route.open) assertSilo(route.name, request.path, call.caller);
      // Without `await`, a rejected handler would escape this `catch`.
      return await route.handle(call);
    } catch (failure) {
      if (failure instanceof Refusal) return failure.reply();
      console.error(`[Demo] ${request.method} ${request.path} failed:`, failure);
      return new Refusal(500, 'INTERNAL_ERROR', 'Internal server error').reply();
    }
  }
}

/**
 * A missing body becomes an empty one, whereas null is sent as JSON.
 */
const answerOf = ({ status, headers, body }: NonNullable<Fault['answer']>): Reply => {
  if (body === undefined) return { status, headers: headers ?? {}, body: '' };
  return typeof body === 'string'
    ? { status, headers: headers ?? {}, body }
    : json(body, status, headers);
};

async function meet(trouble: Trouble | undefined): Promise<void> {
  if (trouble === undefined) return;
  if (trouble === 'cut') throw new ConnectionCut();
  // Never settles: the request stays in flight until the client leaves or `close` destroys its
  // connection.
  if (trouble === 'silence') return new Promise(() => {});
  await (typeof trouble === 'number' ? sleep(trouble) : trouble);
}

async function write(
  outgoing: ServerResponse,
  method: string,
  { status, headers, body }: Reply,
  trouble: Fault['body'],
): Promise<void> {
  const bytes = Buffer.from(body);
  // The length is that of the whole body even when a cut follows, so the client can tell that
  // bytes are missing.
  outgoing.writeHead(status, { ...headers, 'Content-Length': String(bytes.length) });
  if (method === 'HEAD' || trouble === undefined) return void outgoing.end(bytes);
  const half = Math.ceil(bytes.length / 2);
  if (trouble === 'cut') {
    // Waits until the half is handed over before cutting; of 5 bytes, 3 are sent.
    await new Promise((resolve) => outgoing.write(bytes.subarray(0, half), resolve));
    throw new ConnectionCut();
  }
  // At most eight pieces: 100 bytes go as seven of 13 and one of 9, with a wait after each.
  const piece = Math.max(1, Math.ceil(bytes.length / 8));
  for (let at = 0; at < bytes.length; at += piece) {
    outgoing.write(bytes.subarray(at, at + piece));
    await sleep(trouble);
  }
  outgoing.end();
}
