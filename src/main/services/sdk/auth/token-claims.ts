import { isRecord } from '@shared/core/guards';
import { serverNow } from '../../server-clock';

/** What the application reads from an access token. The server checks the signature. */
export interface TokenClaims {
  readonly exp?: number;
  readonly userId?: string;
  readonly companyId?: string;
}

/** Null when the token cannot be read at all; one with an empty payload has no claims. */
export function tokenClaims(token: string): TokenClaims | null {
  const payload = token.split('.')[1];
  if (!payload) return {};
  try {
    const claims: unknown = JSON.parse(Buffer.from(payload, 'base64url').toString('utf8'));
    if (!isRecord(claims)) return {};
    const { exp, user_id: userId, company_id: companyId } = claims;
    return {
      ...(typeof exp === 'number' && { exp }),
      ...(typeof userId === 'string' && { userId }),
      ...(typeof companyId === 'string' && { companyId }),
    };
  } catch {
    return null;
  }
}

/**
 * A token without an expiry never expires; one that cannot be read always has. By a clock that is
 * ahead every new token would have expired too, and be renewed with each request.
 */
export function isTokenExpired(token: string, bufferSeconds = 0): boolean {
  const claims = tokenClaims(token);
  if (!claims) return true;
  if (claims.exp === undefined) return false;
  return claims.exp - bufferSeconds <= Math.floor(serverNow() / 1000);
}
