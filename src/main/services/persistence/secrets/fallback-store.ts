import { existsSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { desktop } from '@main/platform/current';
import { failureText } from '@shared/core/failure-text';
import { isRecord, parseJson } from '@shared/core/guards';
import { logger } from '../../../logger';
import { writeFileAtomically } from '../../atomic-file';

export const STORE_FILE = 'credentials.bin';

/**
 * The file's entry for one secret. Null marks a removal that the operating system's store refused
 * to carry out, so that the older secret in there doesn't come back to life.
 */
export type FallbackEntry = string | null;

type FallbackSecrets = Record<string, Record<string, FallbackEntry>>;
export type FallbackRead = { readonly secrets: FallbackSecrets } | { readonly refusal: string };

/** Called at every access: it follows the folder chosen at start-up. */
const storePath = () => join(desktop().app.userData, STORE_FILE);

const fallbackFileExists = () => existsSync(storePath());

/** Some systems encrypt with a key that everybody knows when no keyring is there. */
function isFallbackEncryptionSafe(): boolean {
  try {
    return desktop().userEncryption.backend() === 'system';
  } catch {
    return false;
  }
}

/**
 * Distinguishes "nothing in there" from "could not be read", which must never lead to an overwrite.
 */
function readFallbackStoreChecked(): FallbackRead {
  if (!isFallbackEncryptionSafe()) {
    return { refusal: 'no OS-backed encryption (no keyring, or only the plain-text backend)' };
  }
  if (!fallbackFileExists()) return { secrets: {} };
  let bytes: Uint8Array;
  try {
    bytes = readFileSync(storePath());
  } catch (error) {
    return { refusal: `fallback store unreadable: ${failureText(error)}` };
  }
  try {
    return { secrets: parseSecrets(desktop().userEncryption.decrypt(bytes)) };
  } catch (error) {
    return { refusal: `fallback store could not be decrypted: ${failureText(error)}` };
  }
}

function writeFallbackStore(secrets: FallbackSecrets): void {
  if (!isFallbackEncryptionSafe()) {
    logger.error(
      '[CredentialStore] SECURITY: refusing to persist credentials: neither an OS keychain nor real OS-backed encryption is available. Install/enable gnome-keyring or kwallet. Secrets (auth tokens + DB key) were NOT written in the clear.',
    );
    throw new Error(
      'Secure credential storage unavailable: refusing to write secrets without OS-backed encryption',
    );
  }
  writeFileAtomically(storePath(), desktop().userEncryption.encrypt(JSON.stringify(secrets)));
}

/**
 * The encrypted file that takes over while the operating system's store refuses. Each change
 * reads, changes and writes it without a wait in between, so that none loses another's entry.
 */
export class FallbackStore {
  /** Entries that the system store has replaced while the file could not be changed. */
  #outdated: (readonly [service: string, account: string])[] = [];

  read(): FallbackRead {
    const read = readFallbackStoreChecked();
    if ('secrets' in read) {
      for (const [service, account] of this.#outdated) delete read.secrets[service]?.[account];
    }
    return read;
  }

  /** Sets the entry, or removes it when none is given; returns what was there. */
  change(service: string, account: string, entry?: FallbackEntry): FallbackEntry | undefined {
    const read = this.read();
    if ('refusal' in read) throw new Error(read.refusal);
    const accounts = { ...read.secrets[service] };
    const previous = accounts[account];
    // Outdated entries are only hidden so far: after a restart they would count again.
    if (entry === previous && this.#outdated.length === 0) return previous;
    if (entry === undefined) delete accounts[account];
    else accounts[account] = entry;
    writeFallbackStore({ ...read.secrets, [service]: accounts });
    this.#outdated = [];
    return previous;
  }

  /** The system store is now authoritative for this secret; returns whether one was in the file. */
  supersede(service: string, account: string): boolean {
    if (!fallbackFileExists()) return false;
    try {
      return typeof this.change(service, account) === 'string';
    } catch (error) {
      this.#outdated.push([service, account]);
      logger.warn(
        `[CredentialStore] Could not clear "${service}/${account}" from the fallback store: ${failureText(error)}`,
      );
      return false;
    }
  }
}

function parseSecrets(text: string): FallbackSecrets {
  const parsed = parseJson(text);
  if (!isSecrets(parsed)) throw new Error('unexpected content');
  return parsed;
}

const isEntry = (value: unknown): value is FallbackEntry =>
  value === null || typeof value === 'string';

const isSecrets = (value: unknown): value is FallbackSecrets =>
  isRecord(value) &&
  Object.values(value).every(
    (accounts) => isRecord(accounts) && Object.values(accounts).every(isEntry),
  );
