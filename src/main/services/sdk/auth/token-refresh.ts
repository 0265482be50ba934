/*
 * Decides what a failed token refresh means and gives each refresh token a lasting request id.
 * Only certain codes together with the right status end the session; other refusals and store
 * errors leave it in place as 'unavailable'. The request id is stored next to a hash of its token,
 * so a retry can recognise its own earlier attempt.
 */
import { randomUUID } from 'node:crypto';
import { asRecord, isRecord, isText, parseJson } from '@shared/core/guards';
import { logger } from '../../../logger';
import {
  CredentialStoreShuttingDownError,
  CredentialStoreUnavailableError,
} from '../../persistence/secrets/credential-store';
import { sha256 } from '../../sha256';
import { REFRESH_ATTEMPT_KEY, readSecret, writeSecret } from './session-secrets';

export type RefreshUnavailableReason =
  'shutdown' | 'keychain' | 'server' | 'rate_limited' | 'network' | 'no_session';

export type RefreshOutcome =
  | { readonly kind: 'refreshed' }
  | { readonly kind: 'rejected'; readonly status: number; readonly errorCode: string }
  | { readonly kind: 'unavailable'; readonly reason: RefreshUnavailableReason };

/** Codes by which the server refuses the refresh token itself: the session is over. */
const REFRESH_401_REJECTED_CODES: ReadonlySet<string> = new Set([
  'AUTH_REFRESH_INVALID',
  'AUTH_REFRESH_EXPIRED',
  'AUTH_REFRESH_REUSED',
]);
/**
 * These count only with a 403; the same code with a 401 does not end the session.
 */
const REFRESH_TOKEN_REJECTED_CODES: ReadonlySet<string> = new Set([
  'AUTH_SESSION_REVOKED',
  'AUTH_ACCOUNT_DISABLED',
]);

/**
 * Takes the first code that is a non-empty string, the nested one before the flat ones: { error: {
 * code: '' }, code: 'X' } gives 'X'.
 */
export function refreshErrorCode(body: unknown): string | undefined {
  if (!isRecord(body)) return undefined;
  const candidates = [
    isRecord(body.error) ? body.error.code : undefined,
    body.code,
    body.error_code,
  ];
  return candidates.find((code): code is string => typeof code === 'string' && code !== '');
}

/**
 * 401 with AUTH_REFRESH_EXPIRED is a rejection, but 403 with that code, or a 401 without a code,
 * is only 'server'. A 429 becomes 'rate_limited' whatever its code.
 */
export function classifyRefreshFailure(status: number, errorCode?: string): RefreshOutcome {
  const rejecting =
    status === 401
      ? REFRESH_401_REJECTED_CODES
      : status === 403
        ? REFRESH_TOKEN_REJECTED_CODES
        : null;
  if (errorCode !== undefined && rejecting?.has(errorCode))
    return { kind: 'rejected', status, errorCode };
  return { kind: 'unavailable', reason: status === 429 ? 'rate_limited' : 'server' };
}

/** Nothing that the credential store refuses ever ends a session. */
export function refreshUnavailableFromStore(error: unknown): RefreshOutcome {
  if (error instanceof CredentialStoreShuttingDownError)
    return { kind: 'unavailable', reason: 'shutdown' };
  if (error instanceof CredentialStoreUnavailableError) {
    logger.error('[SdkAuth] Keychain refused during refresh, session kept, will retry:', error);
    return { kind: 'unavailable', reason: 'keychain' };
  }
  // Errors of other kinds land here too and are reported as 'server', even if the server was never
  // asked.
  logger.error('[SdkAuth] Token refresh error, session kept:', error);
  return { kind: 'unavailable', reason: 'server' };
}

/**
 * A repeated attempt with one refresh token carries the same id, also after a restart: the server
 * then returns the pair whose first response was lost instead of calling it a reuse.
 */
export async function refreshRequestId(refreshToken: string): Promise<string> {
  // The hash is enough to recognise the token, so the attempt item need not contain the token
  // itself.
  const tokenHash = sha256(refreshToken);
  const known = parseAttempt(await readSecret(REFRESH_ATTEMPT_KEY));
  if (known?.tokenHash === tokenHash) return known.requestId;
  const requestId = randomUUID();
  // Stored before the id is handed out: if the write fails, the caller gets no id to send, and no
  // request can go out under one that a restart would forget.
  await writeSecret(
    REFRESH_ATTEMPT_KEY,
    JSON.stringify({ token_hash: tokenHash, request_id: requestId }),
  );
  return requestId;
}

/**
 * A missing or damaged item gives null, and the caller then starts a new attempt with a new id.
 */
function parseAttempt(raw: string | null): { tokenHash: string; requestId: string } | null {
  const { token_hash: tokenHash, request_id: requestId } = asRecord(parseJson(raw ?? ''));
  return isText(tokenHash) && isText(requestId) && requestId !== ''
    ? { tokenHash, requestId }
    : null;
}
