/** What the application reads from an access token. The server checks the signature. */
export interface TokenClaims {
  readonly exp?: number;
  readonly userId?: string;
  readonly companyId?: string;
}

/** Null when the token has no readable claims. */
export function tokenClaims(token: string): TokenClaims | null {
  const payload = token.split('.')[1];
  if (!payload) return null;
  try {
    const claims: unknown = JSON.parse(Buffer.from(payload, 'base64url').toString('utf8'));
    if (typeof claims !== 'object' || claims === null) return null;
    const read = (name: string) => (name in claims ? Reflect.get(claims, name) : undefined);
    const exp = read('exp');
    const userId = read('user_id');
    const companyId = read('company_id');
    return {
      ...(typeof exp === 'number' && { exp }),
      ...(typeof userId === 'string' && { userId }),
      ...(typeof companyId === 'string' && { companyId }),
    };
  } catch {
    return null;
  }
}

/** A token without an end never expires; one that cannot be read at all always has. */
export function isTokenExpired(token: string, bufferSeconds = 0, now = Date.now()): boolean {
  const claims = tokenClaims(token);
  if (!claims) return true;
  if (claims.exp === undefined) return false;
  return claims.exp - bufferSeconds <= Math.floor(now / 1000);
}
