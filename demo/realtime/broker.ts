import { createServer, type Server, type Socket } from 'node:net';
import { Aedes, type AuthenticateError, type Client } from 'aedes';
import { HOST, listen } from '../http/listen';
import { Refusal } from '../http/refusal';
import type { Caller } from '../people/caller';

const NOT_AUTHORIZED = 5;

const topicOf = (userId: string, event: string) => `quorvandel/users/${userId}/${event}`;

export interface ConnectedClient {
  readonly clientId: string;
  readonly userId: string;
  readonly topics: readonly string[];
}

interface Link {
  readonly userId: string;
  readonly topics: Set<string>;
}

/**
 * The realtime broker. People subscribe only below their own prefix and publish nothing; their
 * subscriptions and messages outlive a lost link.
 */
export class Broker {
  /** Refuses the next so many connects as if their tokens were stale. */
  refusals = 0;
  /**
   * By link, not by client id: a client that reconnects is admitted before the lost link is given
   * up.
   */
  readonly #links = new Map<Client, Link>();
  readonly #sockets = new Set<Socket>();
  #aedes: Aedes | null = null;
  #server: Server | null = null;
  #port = 0;

  /** `callerOf` returns whom a password belongs to, or refuses it. */
  constructor(private readonly callerOf: (password: string) => Caller) {}

  get url(): string {
    return `mqtt://${HOST}:${this.#port}`;
  }

  get clients(): readonly ConnectedClient[] {
    return [...this.#links].map(([{ id: clientId }, { userId, topics }]) => ({
      clientId,
      userId,
      topics: [...topics],
    }));
  }

  /** Until this is true, a hint for someone who connects for the first time is dropped. */
  deliversHintsTo(userId: string): boolean {
    return this.clients.some(({ topics }) => topics.includes(topicOf(userId, 'sync-hints')));
  }

  async open(): Promise<void> {
    this.#aedes ??= await this.#createBroker();
    const aedes = this.#aedes;
    const server = createServer((socket) => {
      this.#sockets.add(socket);
      socket.once('close', () => this.#sockets.delete(socket));
      aedes.handle(socket);
    });
    this.#port = await listen(server, this.#port);
    this.#server = server;
  }

  /** Cuts every link; the clients may come back at once. */
  cutLinks(): void {
    for (const socket of this.#sockets) socket.destroy();
  }

  /** Leaves every link open, but nothing gets through, as after a sleep in another network. */
  muteLinks(): void {
    for (const socket of this.#sockets) socket.cork();
  }

  /** Cuts every link and refuses new ones, until it is opened again. */
  async pause(): Promise<void> {
    const server = this.#server;
    this.#server = null;
    if (!server) return;
    const closed = new Promise<void>((resolve) => server.close(() => resolve()));
    this.cutLinks();
    await closed;
  }

  /** Forgets every subscription and every message that waits for a client. */
  async forgetSessions(): Promise<void> {
    await this.close();
    await this.open();
  }

  async close(): Promise<void> {
    await this.pause();
    const aedes = this.#aedes;
    this.#aedes = null;
    if (aedes) await new Promise<void>((resolve) => aedes.close(resolve));
  }

  /** Sends a message to one person. A string is sent verbatim, even if it isn't JSON. */
  publish(userId: string, event: string, body: unknown): void {
    const payload = Buffer.from(typeof body === 'string' ? body : JSON.stringify(body));
    const packet = {
      cmd: 'publish',
      topic: topicOf(userId, event),
      payload,
      qos: 1,
      dup: false,
      retain: false,
    } as const;
    this.#aedes?.publish(packet, (failure) => {
      if (failure) console.error('[Demo] Realtime message lost:', failure);
    });
  }

  async #createBroker(): Promise<Aedes> {
    const aedes = await Aedes.createBroker({
      authenticate: (client, username, password, done) => {
        const caller = this.#admit(password?.toString() ?? '');
        if (!caller || caller.userId !== username) return done(notAuthorized(), false);
        this.#links.set(client, { userId: caller.userId, topics: new Set() });
        done(null, true);
      },
      authorizePublish: (_client, _packet, done) => done(new Error('Clients publish nothing')),
      authorizeSubscribe: (client, subscription, done) => {
        const own = this.#isOwn(client, subscription.topic);
        if (own) this.#links.get(client)?.topics.add(subscription.topic);
        done(null, own ? subscription : null);
      },
      // A client id that changed hands still has the subscriptions of its former user.
      authorizeForward: (client, packet) => (this.#isOwn(client, packet.topic) ? packet : null),
    });
    aedes.on('clientDisconnect', (client: Client) => void this.#links.delete(client));
    return aedes;
  }

  #isOwn(client: Client, topic: string): boolean {
    const link = this.#links.get(client);
    return link !== undefined && topic.startsWith(topicOf(link.userId, ''));
  }

  #admit(password: string): Caller | null {
    if (this.refusals > 0) {
      this.refusals -= 1;
      return null;
    }
    try {
      return this.callerOf(password);
    } catch (failure) {
      if (failure instanceof Refusal) return null;
      throw failure;
    }
  }
}

const notAuthorized = (): AuthenticateError =>
  Object.assign(new Error('Not authorized'), { returnCode: NOT_AUTHORIZED });
