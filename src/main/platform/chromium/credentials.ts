import { createRequire } from 'node:module';
import { setImmediate as letOthersRun } from 'node:timers/promises';
import { logger } from '@main/logger';
import { failureText } from '@shared/core/failure-text';
import type { CredentialBackend } from '../desktop';
import { messageBusHangs } from './system/message-bus';

/**
 * Loaded eagerly and guarded: the package has one binary per platform, and may have none for this
 * one.
 */
const load = createRequire(import.meta.url);

const ATTEMPTS = 4;

type Entry = import('@napi-rs/keyring').AsyncEntry;

/**
 * The operating system's credential store. Null where its binding can't be loaded at all; a
 * store that is locked, missing or refuses makes each call throw.
 */
export function loadCredentials(): CredentialBackend | null {
  try {
    const { AsyncEntry }: typeof import('@napi-rs/keyring') = load('@napi-rs/keyring');
    // On Linux the binding would otherwise fall back to a store that loses everything on a restart.
    const options = { linux: { store: 'secret-service' } } as const;
    /** Creating one blocks the event loop while it connects to the store, so each is kept. */
    const entries = new Map<string, Entry>();

    async function request<T>(
      service: string,
      account: string,
      run: (entry: Entry) => Promise<T>,
    ): Promise<T> {
      const address = JSON.stringify([service, account]);
      for (let attempt = 1; ; attempt += 1) {
        const kept = entries.get(address);
        try {
          if (!kept && (await messageBusHangs())) throw new Error('The message bus hangs');
          const entry = kept ?? new AsyncEntry(service, account, options);
          entries.set(address, entry);
          return await run(entry);
        } catch (error) {
          // The binding gives the store only two seconds, which a machine that is busy, as at a
          // login, easily exceeds.
          const isSilent = failureText(error).includes('Did not receive a reply');
          // It is started again by the next request.
          const hasEnded = failureText(error).includes('disconnected from message bus');
          // A store that has restarted knows only the connections made since.
          if (!isSilent) entries.delete(address);
          if (!(isSilent || hasEnded || kept) || attempt === ATTEMPTS) throw error;
          await letOthersRun();
        }
      }
    }

    return {
      read: (service, account) => request(service, account, (entry) => entry.getPassword()),
      write: (service, account, secret) =>
        request(service, account, (entry) => entry.setPassword(secret)),
      delete: (service, account) => request(service, account, (entry) => entry.deleteCredential()),
    };
  } catch (error) {
    logger.warn('[Credentials] The binding to the credential store could not be loaded:', error);
    return null;
  }
}
