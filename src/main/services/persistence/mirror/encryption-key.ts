/*
 * Fetches the secret that encrypts the mirror from the system's credential store, or mints one and
 * stores it there. A stored key wins; otherwise a check against existing databases comes first,
 * then the draw, then the saving, and the caller gets the key only when all of these have
 * succeeded. Failures are logged and thrown on.
 */
import { randomInt } from 'node:crypto';
import { logger } from '@main/logger';
import { failureText } from '@shared/core/failure-text';
import { pendingAdoptedDatabases } from '../secrets/adopted-database';
import {
  CredentialStoreUnavailableError,
  DATABASE_KEY_ACCOUNT,
  getSecretWithLegacyAdoption,
  KEYCHAIN_SERVICE_NAME,
  setPassword,
} from '../secrets/credential-store';
import { assertMayMintDatabaseKey, DatabaseKeyMissingError } from '../secrets/database-key';

const KEY_LENGTH = 64;
/**
 * Letters and digits only, since `assertDatabaseKey` refuses anything else apart from a leading
 * `raw:`.
 */
const KEY_ALPHABET = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789';

const generateEncryptionKey = (): string =>
  Array.from({ length: KEY_LENGTH }, () => KEY_ALPHABET[randomInt(KEY_ALPHABET.length)]).join('');

/**
 * These two errors already say what is wrong, so they reach the caller unchanged instead of being
 * wrapped as a keychain failure.
 */
const isTellingError = (error: unknown): boolean =>
  error instanceof CredentialStoreUnavailableError || error instanceof DatabaseKeyMissingError;

/**
 * The key of the mirror. A new one is minted only when no database exists that it would lock
 * out, and is stored before anything is encrypted with it.
 */
export async function getOrCreateEncryptionKey(userDataPath: string): Promise<string> {
  try {
    const stored = await getSecretWithLegacyAdoption(DATABASE_KEY_ACCOUNT);
    if (stored) return stored;
    assertMayMintDatabaseKey(userDataPath, { pendingAdopted: pendingAdoptedDatabases });
    const key = generateEncryptionKey();
    await setPassword(KEYCHAIN_SERVICE_NAME, DATABASE_KEY_ACCOUNT, key);
    return key;
  } catch (error) {
    logger.error('[SdkStorage] Failed to manage encryption key:', error);
    if (isTellingError(error)) throw error;
    const reason = failureText(error);
    throw new Error(
      `Cannot access OS keychain for database encryption. Ensure a keyring/credential manager is available. Original error: ${reason}`,
      { cause: error },
    );
  }
}
