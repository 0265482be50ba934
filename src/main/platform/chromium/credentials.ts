import { once } from 'node:events';
import { createRequire } from 'node:module';
import { MessageChannel, Worker } from 'node:worker_threads';
import { logger } from '@main/logger';
import { failureText } from '@shared/core/failure-text';
import { isRecord, isText } from '@shared/core/guards';
import type { CredentialBackend } from '../desktop';

const load = createRequire(import.meta.url);
const BINDING = '@napi-rs/keyring';

const ATTEMPTS = 4;
const IDLE_MS = 10_000;

/**
 * Passed as source text: a thread takes neither typed code nor a part of our bundle. Each request
 * connects anew, since a store that has restarted knows no earlier connection.
 */
const STORE_THREAD = `
  const { parentPort, workerData } = require('node:worker_threads');
  const { AsyncEntry } = require(workerData);
  // On Linux the binding would otherwise fall back to a store that loses everything on a restart.
  const options = { linux: { store: 'secret-service' } };
  parentPort.on('message', async ({ service, account, method, secrets, port }) => {
    try {
      const value = await new AsyncEntry(service, account, options)[method](...secrets);
      port.postMessage({ value });
    } catch (error) {
      port.postMessage({ error });
    }
  });`;

type Method = 'getPassword' | 'setPassword' | 'deleteCredential';

/**
 * Asks the store from a thread of its own. Connecting to it holds up whoever does so for tens of
 * milliseconds, and for seconds while it is busy, as at a login.
 */
class StoreThread {
  #thread: Worker | null = null;
  #running = 0;
  #idle: NodeJS.Timeout | undefined;

  /** Starts the thread now: the application needs the key of its database before anything else. */
  constructor(private readonly binding: string) {
    this.#start();
    this.#endWhenIdle();
  }

  async request(
    service: string,
    account: string,
    method: Method,
    ...secrets: readonly string[]
  ): Promise<unknown> {
    clearTimeout(this.#idle);
    this.#running += 1;
    try {
      for (let attempt = 1; ; attempt += 1) {
        const reply = await this.#send({ service, account, method, secrets });
        if (!('error' in reply)) return reply.value;
        // The binding gives a store only two seconds, which a busy machine easily exceeds.
        const isSilent = failureText(reply.error).includes('Did not receive a reply');
        if (!isSilent || attempt === ATTEMPTS) throw reply.error;
      }
    } finally {
      this.#running -= 1;
      this.#endWhenIdle();
    }
  }

  async #send(request: object): Promise<Record<string, unknown>> {
    const { port1: own, port2: port } = new MessageChannel();
    const reply = once(own, 'message');
    // A thread that ends closes its port.
    const end = once(own, 'close').then(() => [{ error: new Error('The thread has ended') }]);
    this.#start().postMessage({ ...request, port }, [port]);
    const [message] = await Promise.race([reply, end]);
    own.close();
    return isRecord(message) ? message : {};
  }

  #start(): Worker {
    if (this.#thread) return this.#thread;
    // An inherited `--input-type=module` would take the source for a module, which has no `require`.
    const thread = new Worker(STORE_THREAD, {
      eval: true,
      execArgv: [],
      workerData: this.binding,
    });
    thread.unref();
    thread.on('error', (error) => logger.warn('[Credentials] The thread failed:', error));
    thread.on('exit', () => {
      if (this.#thread === thread) this.#thread = null;
    });
    this.#thread = thread;
    return thread;
  }

  #endWhenIdle(): void {
    if (this.#running > 0) return;
    this.#idle = setTimeout(() => {
      void this.#thread?.terminate();
      this.#thread = null;
    }, IDLE_MS).unref();
  }
}

/**
 * The operating system's credential store. Null where its binding can't be loaded at all: the
 * package has one binary per platform, and may have none for this one. A store that is locked,
 * missing or refuses makes each call throw.
 */
export function loadCredentials(): CredentialBackend | null {
  try {
    load(BINDING);
  } catch (error) {
    logger.warn('[Credentials] The binding to the credential store could not be loaded:', error);
    return null;
  }
  const store = new StoreThread(load.resolve(BINDING));
  return {
    async read(service, account) {
      const secret = await store.request(service, account, 'getPassword');
      return isText(secret) ? secret : null;
    },
    async write(service, account, secret) {
      await store.request(service, account, 'setPassword', secret);
    },
    delete: async (service, account) =>
      (await store.request(service, account, 'deleteCredential')) === true,
  };
}
