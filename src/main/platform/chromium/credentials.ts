import { createRequire } from 'node:module';
import { logger } from '@main/logger';
import type { CredentialBackend } from '../desktop';

/**
 * Loaded eagerly and guarded: the package has one binary per platform, and may have none for this
 * one.
 */
const load = createRequire(import.meta.url);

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
      read: async (service, account) => entry(service, account).getPassword(),
      write: async (service, account, secret) => entry(service, account).setPassword(secret),
      delete: async (service, account) => entry(service, account).deleteCredential(),
    };
  } catch (error) {
    logger.warn('[Credentials] The binding to the credential store could not be loaded:', error);
    return null;
  }
}
