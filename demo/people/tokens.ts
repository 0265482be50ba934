import { createHash, createHmac, timingSafeEqual } from 'node:crypto';
import { isRecord } from '@shared/core/guards';

export interface Claims {
  readonly user_id: string;
  readonly company_id: string | null;
  readonly session_id: string;
  /** What the token opens: the REST interface or the realtime broker. */
  readonly use: 'api' | 'realtime';
  /** Makes every token unique, also two of the same second. */
  readonly jti: string;
  /** Rises when all tokens are made invalid at once. */
  readonly generation: number;
  /** Seconds since the epoch. */
  readonly iat: number;
  readonly exp: number;
}

const encode = (value: unknown) => Buffer.from(JSON.stringify(value)).toString('base64url');

const HEADER = encode({ alg: 'HS256', typ: 'JWT' });

const signature = (content: string, secret: string) =>
  createHmac('sha256', secret).update(content).digest('base64url');

export function signToken(claims: Claims, secret: string): string {
  const content = `${HEADER}.${encode(claims)}`;
  return `${content}.${signature(content, secret)}`;
}

/** The claims of a token that was signed with this secret; expiry is the caller's concern. */
export function readToken(token: string, secret: string): Claims | null {
  const [header = '', payload = '', signed = ''] = token.split('.');
  if (header !== HEADER || !sameText(signed, signature(`${header}.${payload}`, secret)))
    return null;
  const claims: unknown = JSON.parse(Buffer.from(payload, 'base64url').toString('utf8'));
  return isClaims(claims) ? claims : null;
}

const isClaims = (value: unknown): value is Claims =>
  isRecord(value) && typeof value.user_id === 'string' && typeof value.exp === 'number';

export function sameText(a: string, b: string): boolean {
  const [left, right] = [Buffer.from(a), Buffer.from(b)];
  return left.length === right.length && timingSafeEqual(left, right);
}

export const digest = (text: string): string => createHash('sha256').update(text).digest('hex');

/** A secret string that only this server can derive, the same for the same inputs. */
export const derivedSecret = (secret: string, ...words: readonly string[]): string =>
  createHmac('sha256', secret).update(words.join('\n')).digest('base64url');
