import { createRequire } from 'node:module';
import { setImmediate as letOthersRun } from 'node:timers/promises';
import { logger } from '@main/logger';
import { failureText } from '@shared/core/failure-text';
import type { CredentialBackend } from '../desktop';
import { messageBusHangs } from './system/message-bus';

type Keyring = typeof import('@napi-rs/keyring');
type Entry = import('@napi-rs/keyring').AsyncEntry;

const load = createRequire(import.meta.url);

const ATTEMPTS = 4;
/** On Linux the binding would otherwise fall back to a store that loses everything on a restart. */
const OPTIONS = { linux: { store: 'secret-service' } } as const;

/**
 * The operating system's credential store. Null where its binding can't be loaded: the package has
 * one binary per platform, and may have none for this one.
 */
export function loadCredentials(): CredentialBackend | null {
  try {
    return new SystemCredentials(load('@napi-rs/keyring'));
  } catch (error) {
    logger.warn('[Credentials] The binding to the credential store could not be loaded:', error);
    return null;
  }
}

/** A store that is locked, missing or refuses makes each call throw. */
class SystemCredentials implements CredentialBackend {
  /** Creating one blocks the event loop while it connects to the store, so each is kept. */
  readonly #entries = new Map<string, Entry>();
  /** A store that has been silent for so long is asked only once, until it answers again. */
  #attempts = ATTEMPTS;

  constructor(private readonly keyring: Keyring) {}

  read(service: string, account: string): Promise<string | null> {
    return this.#request(service, account, (entry) => entry.getPassword());
  }

  write(service: string, account: string, secret: string): Promise<void> {
    return this.#request(service, account, (entry) => entry.setPassword(secret));
  }

  delete(service: string, account: string): Promise<boolean> {
    return this.#request(service, account, (entry) => entry.deleteCredential());
  }

  async #request<T>(
    service: string,
    account: string,
    run: (entry: Entry) => Promise<T>,
  ): Promise<T> {
    const address = JSON.stringify([service, account]);
    for (let attempt = 1; ; attempt += 1) {
      const kept = this.#entries.get(address);
      try {
        if (!kept && (await messageBusHangs())) throw new Error('The message bus hangs');
        const entry = kept ?? new this.keyring.AsyncEntry(service, account, OPTIONS);
        this.#entries.set(address, entry);
        const answer = await run(entry);
        this.#attempts = ATTEMPTS;
        return answer;
      } catch (error) {
        const isSilent = isTimeout(error);
        // A store that has restarted knows only the connections made since.
        if (!isSilent) this.#entries.delete(address);
        const mayPass = isSilent || hasEnded(error) || kept !== undefined;
        if (!mayPass || attempt >= this.#attempts) {
          if (isSilent) this.#attempts = 1;
          throw error;
        }
        await letOthersRun();
      }
    }
  }
}

/**
 * The binding gives the store only two seconds, which a machine that is busy, as at a login, easily
 * exceeds.
 */
const isTimeout = (error: unknown) => failureText(error).includes('Did not receive a reply');

/** The store is started again by the next request. */
const hasEnded = (error: unknown) => failureText(error).includes('disconnected from message bus');
