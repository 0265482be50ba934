import { desktop } from '@main/platform/current';
import { BRAND_CONFIG } from '@shared/brand/brand-config';
import { failureText } from '@shared/core/failure-text';
import { logger } from '../../../logger';
import { type FallbackEntry, FallbackStore } from './fallback-store';

/** Installed systems read what an earlier release wrote: none of these texts ever changes. */
export const KEYCHAIN_SERVICE_NAME = `${BRAND_CONFIG.flavorId}-desktop`;
export const LEGACY_KEYCHAIN_SERVICE_NAME = 'coaching-desktop';
export const DATABASE_KEY_ACCOUNT = 'database-key';
export const QUEUE_KEY_ACCOUNT = 'chat-queue-key';

const hasLegacyKeychainNamespace = KEYCHAIN_SERVICE_NAME !== LEGACY_KEYCHAIN_SERVICE_NAME;

/** The store could not be read or written. Never to be mistaken for "nothing is stored". */
export class CredentialStoreUnavailableError extends Error {
  override readonly name = 'CredentialStoreUnavailableError';

  constructor(
    readonly service: string,
    readonly account: string,
    reason: string,
    cause?: unknown,
  ) {
    super(`Credential store unavailable for "${service}/${account}": ${reason}`, { cause });
  }
}

export class CredentialStoreShuttingDownError extends Error {
  override readonly name = 'CredentialStoreShuttingDownError';

  constructor(
    readonly service: string,
    readonly account: string,
  ) {
    super(`Credential store is shutting down, "${service}/${account}" was not looked at`);
  }
}

/**
 * Keeps secrets in the operating system's credential store and, while that refuses, in one
 * encrypted file. What the file holds is always newer: an entry goes as soon as the system store
 * has taken a write or a removal of the same secret.
 */
export class CredentialStore {
  readonly #fallback = new FallbackStore();
  /** The last operation of each secret that still runs; a later one waits for it. */
  readonly #running = new Map<string, Promise<void>>();
  #shuttingDown = false;

  /** Null means that nothing is stored anywhere. */
  getPassword(service: string, account: string): Promise<string | null> {
    return this.#runCredentialOperation(service, account, () =>
      this.#readPassword(service, account),
    );
  }

  setPassword(service: string, account: string, secret: string): Promise<void> {
    return this.#runCredentialOperation(service, account, () =>
      this.#writePassword(service, account, secret),
    );
  }

  /** Returns whether there was something to remove. */
  deletePassword(service: string, account: string): Promise<boolean> {
    return this.#runCredentialOperation(service, account, () =>
      this.#removePassword(service, account),
    );
  }

  /** Refuses everything new from now on; resolves when all that was started has settled. */
  async beginCredentialShutdown(): Promise<void> {
    this.#shuttingDown = true;
    await Promise.all(this.#running.values());
  }

  #runCredentialOperation<T>(
    service: string,
    account: string,
    operation: () => Promise<T>,
  ): Promise<T> {
    if (this.#shuttingDown) {
      return Promise.reject(new CredentialStoreShuttingDownError(service, account));
    }
    const address = JSON.stringify([service, account]);
    const outcome = (this.#running.get(address) ?? Promise.resolve()).then(operation);
    const settle = () => {
      if (this.#running.get(address) === settled) this.#running.delete(address);
    };
    const settled = outcome.then(settle, settle);
    this.#running.set(address, settled);
    return outcome;
  }

  async #readPassword(service: string, account: string): Promise<string | null> {
    const fallback = this.#fallback.read();
    if ('secrets' in fallback) {
      const newer = fallback.secrets[service]?.[account];
      if (newer !== undefined) return newer;
    }
    const system = desktop().credentials;
    if (system) {
      try {
        return await system.read(service, account);
      } catch (error) {
        logger.warn('[CredentialStore] Keychain read failed, consulting fallback:', error);
        const reason = 'refusal' in fallback ? fallback.refusal : 'OS keychain refused the lookup';
        throw new CredentialStoreUnavailableError(service, account, reason, error);
      }
    }
    if ('secrets' in fallback) return null;
    throw new CredentialStoreUnavailableError(service, account, fallback.refusal);
  }

  async #writePassword(service: string, account: string, secret: string): Promise<void> {
    const system = desktop().credentials;
    let failure: unknown;
    if (system) {
      try {
        await system.write(service, account, secret);
        this.#fallback.supersede(service, account);
        return;
      } catch (error) {
        logger.warn('[CredentialStore] Keychain write failed, using fallback:', error);
        failure = error;
      }
    }
    this.#changeFallback(service, account, secret, failure);
  }

  async #removePassword(service: string, account: string): Promise<boolean> {
    const system = desktop().credentials;
    if (!system) return typeof this.#changeFallback(service, account) === 'string';
    try {
      const removed = await system.delete(service, account);
      return this.#fallback.supersede(service, account) || removed;
    } catch (error) {
      logger.warn('[CredentialStore] Keychain removal failed, using fallback:', error);
      return typeof this.#changeFallback(service, account, null, error) === 'string';
    }
  }

  #changeFallback(service: string, account: string, entry?: FallbackEntry, cause?: unknown) {
    try {
      return this.#fallback.change(service, account, entry);
    } catch (error) {
      const reason = failureText(error);
      if (typeof entry === 'string') {
        logger.error(
          `[CredentialStore] Refusing to write "${service}/${account}": ${reason}. Overwriting the store would discard every credential already in it.`,
        );
      }
      throw new CredentialStoreUnavailableError(service, account, reason, cause ?? error);
    }
  }
}

const store = new CredentialStore();

export const getPassword = store.getPassword.bind(store);
export const setPassword = store.setPassword.bind(store);
export const deletePassword = store.deletePassword.bind(store);
export const beginCredentialShutdown = store.beginCredentialShutdown.bind(store);

/** The secret, taken over from the name under which earlier releases kept it when need be. */
export async function getSecretWithLegacyAdoption(account: string): Promise<string | null> {
  const current = await getPassword(KEYCHAIN_SERVICE_NAME, account);
  if (current !== null || !hasLegacyKeychainNamespace) return current;
  const legacy = await getPassword(LEGACY_KEYCHAIN_SERVICE_NAME, account);
  if (legacy !== null) await adopt(account, legacy);
  return legacy;
}

async function adopt(account: string, secret: string): Promise<void> {
  try {
    await setPassword(KEYCHAIN_SERVICE_NAME, account, secret);
  } catch (error) {
    logger.error(
      `[KeychainMigration] Could not write adopted secret for "${account}" under "${KEYCHAIN_SERVICE_NAME}". Continuing with the legacy value; adoption will be retried on the next launch.`,
      error,
    );
  }
}
