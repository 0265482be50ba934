/*
 * Keeps the session's tokens, user details and refresh attempt in the system's credential store.
 * Both tokens are written as one JSON item, while reading falls back to the separate items of the
 * older layout. Ordinary reads turn an unavailable store into "signed out"; the strict read passes
 * the error on. Writes have a time limit and fail loudly, whereas deletions only log their
 * failures.
 */
import { BRAND_CONFIG } from '@shared/brand/brand-config';
import { isRecord, isText, parseJson } from '@shared/core/guards';
import { logger } from '../../../logger';
import {
  CredentialStoreShuttingDownError,
  CredentialStoreUnavailableError,
  deletePassword,
  getPassword,
  setPassword,
} from '../../persistence/secrets/credential-store';

/** Installed systems read what the previous release wrote: these names never change. */
export const SERVICE_NAME = `${BRAND_CONFIG.flavorId}-desktop-session`;
export const TOKEN_PAIR_KEY = 'token-pair';
/**
 * The separate token items are only read as a fallback and deleted; nothing here writes them any
 * more.
 */
export const ACCESS_TOKEN_KEY = 'access-token';
export const REFRESH_TOKEN_KEY = 'refresh-token';
export const REFRESH_ATTEMPT_KEY = 'refresh-attempt';
export const USER_ID_KEY = 'user-id';
export const USER_ROLES_KEY = 'user-roles';
export const NAMESPACE_KEY = 'namespace';

/**
 * Signing out removes exactly these items, so a new key that belongs to the session has to be
 * added here or it outlives it.
 */
const SESSION_ACCOUNTS = [
  TOKEN_PAIR_KEY,
  REFRESH_ATTEMPT_KEY,
  ACCESS_TOKEN_KEY,
  REFRESH_TOKEN_KEY,
  USER_ID_KEY,
  USER_ROLES_KEY,
  NAMESPACE_KEY,
] as const;

export interface TokenPair {
  readonly access: string | null;
  readonly refresh: string | null;
}

const NO_TOKENS: TokenPair = { access: null, refresh: null };

export const readSecret = (account: string) => getPassword(SERVICE_NAME, account);

/** Somebody may be typing the keyring's password. One that hangs must not hold up a sign-in for good. */
const WRITE_PATIENCE_MS = 30_000;

/**
 * Whichever settles first decides. Giving up does not cancel the write, which may still reach the
 * store later. The timer is not cleared after a success, but `unref` keeps it from holding the
 * process open.
 */
export function writeSecret(account: string, value: string): Promise<void> {
  const limit = new Promise<never>((_, giveUp) => {
    const failure = new CredentialStoreUnavailableError(SERVICE_NAME, account, 'no answer');
    setTimeout(giveUp, WRITE_PATIENCE_MS, failure).unref();
  });
  return Promise.race([setPassword(SERVICE_NAME, account, value), limit]);
}

/**
 * Without an access token the item counts as absent and the older items are tried. A bad refresh
 * half costs only itself: {"access":"a","refresh":5} gives access 'a' and refresh null.
 */
function parsePair(raw: string | null): TokenPair | null {
  const pair = parseJson(raw ?? '');
  if (!isRecord(pair) || !isText(pair.access)) return null;
  return { access: pair.access, refresh: isText(pair.refresh) ? pair.refresh : null };
}

/** Fails with the store's error, so that a refresh can distinguish it from a missing token. */
export async function readStoredTokensStrict(): Promise<TokenPair> {
  const pair = parsePair(await readSecret(TOKEN_PAIR_KEY));
  if (pair) return pair;
  return {
    access: await readSecret(ACCESS_TOKEN_KEY),
    refresh: await readSecret(REFRESH_TOKEN_KEY),
  };
}

/** A store that is unavailable reads as "signed out". */
async function orSignedOut<T>(read: Promise<T>, signedOut: T, asked: string, refused: string) {
  try {
    // The `await` is needed: returning the bare promise would let its rejection bypass the
    // `catch`.
    return await read;
  } catch (error) {
    if (error instanceof CredentialStoreShuttingDownError)
      logger.warn(`[SdkAuth] ${asked} requested after shutdown began; treating as signed out.`);
    else if (error instanceof CredentialStoreUnavailableError)
      logger.error(`[SdkAuth] Could not read ${refused}.`);
    else throw error;
    return signedOut;
  }
}

export const readStoredTokens = (): Promise<TokenPair> =>
  orSignedOut(
    readStoredTokensStrict(),
    NO_TOKENS,
    'Token pair',
    'the token pair from the credential store',
  );

export const readSessionSecret = (account: string): Promise<string | null> =>
  orSignedOut(readSecret(account), null, account, `${account}; treating as signed out`);

/** The whole new pair first, then the halves that an older release left behind. */
export async function writeStoredTokens(access: string, refresh: string | null): Promise<void> {
  // If this write fails, the function stops here and the older items stay readable. Deleting them
  // first could leave no token at all.
  await writeSecret(TOKEN_PAIR_KEY, JSON.stringify({ access, refresh }));
  await Promise.all(
    [ACCESS_TOKEN_KEY, REFRESH_TOKEN_KEY].map((account) =>
      deletePassword(SERVICE_NAME, account).catch((error) =>
        logger.warn('[SdkAuth] Could not drop a superseded token item (harmless):', error),
      ),
    ),
  );
}

/**
 * Each deletion handles its own failure, so one stubborn item does not keep the others from going.
 * The promise therefore resolves even if something was left behind.
 */
export async function removeSessionSecrets(): Promise<void> {
  await Promise.all(
    SESSION_ACCOUNTS.map((account) =>
      deletePassword(SERVICE_NAME, account).catch((error) =>
        logger.error('[SdkAuth] Could not remove a stored session credential:', error),
      ),
    ),
  );
}
