import { createRequire } from 'node:module';
import { setImmediate as letOthersRun } from 'node:timers/promises';
import { logger } from '@main/logger';
import { failureText } from '@shared/core/failure-text';
import type { CredentialBackend } from '../desktop';

/**
 * Loaded eagerly and guarded: the package has one binary per platform, and may have none for this
 * one.
 */
const load = createRequire(import.meta.url);

const ATTEMPTS = 4;

/**
 * Repeats a request to which the store hasn't replied. The binding gives it only two seconds, which
 * a machine that is busy, as at a login, easily exceeds.
 */
async function patiently<T>(request: () => Promise<T>): Promise<T> {
  for (let attempt = 1; ; attempt += 1) {
    try {
      return await request();
    } catch (error) {
      const isSilent = failureText(error).includes('Did not receive a reply');
      if (!isSilent || attempt === ATTEMPTS) throw error;
      await letOthersRun();
    }
  }
}

/**
 * The operating system's credential store. Null where its binding can't be loaded at all; a
 * store that is locked, missing or refuses makes each call throw.
 */
export function loadCredentials(): CredentialBackend | null {
  try {
    const { AsyncEntry }: typeof import('@napi-rs/keyring') = load('@napi-rs/keyring');
    // On Linux the binding would otherwise fall back to a store that loses everything on a restart.
    const options = { linux: { store: 'secret-service' } } as const;
    const entries = new Map<string, InstanceType<typeof AsyncEntry>>();
    /** Creating one blocks the event loop while it connects to the store, so each is kept. */
    const entry = (service: string, account: string) => {
      const address = JSON.stringify([service, account]);
      const kept = entries.get(address) ?? new AsyncEntry(service, account, options);
      entries.set(address, kept);
      return kept;
    };
    return {
      read: (service, account) => patiently(async () => entry(service, account).getPassword()),
      write: (service, account, secret) =>
        patiently(async () => entry(service, account).setPassword(secret)),
      delete: (service, account) =>
        patiently(async () => entry(service, account).deleteCredential()),
    };
  } catch (error) {
    logger.warn('[Credentials] The binding to the credential store could not be loaded:', error);
    return null;
  }
}
