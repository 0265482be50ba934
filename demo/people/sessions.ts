import { randomUUID } from 'node:crypto';
import type { ServerClock } from '../clock';
import { Refusal, unauthorized } from '../http/refusal';
import type { Account, Accounts } from './accounts';
import type { Caller } from './caller';
import { type Claims, derivedSecret, digest, readToken, signToken } from './tokens';

const REFRESH_DAYS = 30;
const DAY_SECONDS = 86_400;

/** Kept without any token in the clear. */
export interface Session {
  readonly id: string;
  readonly userId: string;
  /** Digest of the one refresh token that is valid now. */
  readonly refresh: string;
  readonly refreshedAt: number;
  readonly ended: boolean;
}

/** A refresh token that has been exchanged, and for what. */
interface SpentRefresh {
  readonly sessionId: string;
  readonly requestId: string;
  readonly at: number;
}

export interface TokenPair {
  readonly token: string;
  readonly refresh_token: string;
}

export interface SessionsState {
  readonly generation: number;
  readonly sessions: readonly Session[];
  readonly spent: readonly (readonly [digest: string, spent: SpentRefresh])[];
}

/** Signed-in sessions and their tokens. */
export class Sessions {
  readonly #sessions: Map<string, Session>;
  readonly #spent: Map<string, SpentRefresh>;
  /** Lifetime of the access tokens that are issued from now on. */
  accessSeconds = 15 * 60;
  #generation: number;

  constructor(
    private readonly secret: string,
    private readonly clock: ServerClock,
    private readonly accounts: Accounts,
    state: SessionsState = { generation: 0, sessions: [], spent: [] },
  ) {
    this.#generation = state.generation;
    this.#sessions = new Map(state.sessions.map((session) => [session.id, session]));
    this.#spent = new Map(state.spent);
  }

  /** What a restart needs; sessions that are over need no memory. */
  get state(): SessionsState {
    const sessions = this.live;
    const ids = new Set(sessions.map(({ id }) => id));
    const spent = [...this.#spent].filter(([, { sessionId }]) => ids.has(sessionId));
    return { generation: this.#generation, sessions, spent };
  }

  get live(): readonly Session[] {
    return [...this.#sessions.values()].filter(({ ended }) => !ended);
  }

  start(account: Account): TokenPair {
    if (account.disabled) throw disabled();
    const id = randomUUID();
    return this.#issue(account, id, derivedSecret(this.secret, 'refresh', id), this.#seconds());
  }

  /**
   * Exchanges a refresh token. The same token under the same request id gets the same pair again:
   * the new tokens are derived from the old one, so that none has to be kept.
   */
  refresh(refreshToken: string, requestId: string): TokenPair {
    const key = digest(refreshToken);
    const spent = this.#spent.get(key);
    const session = spent ? this.#sessions.get(spent.sessionId) : this.#holding(key);
    if (!session) throw refused('AUTH_REFRESH_INVALID', 'Unknown refresh token');
    const account = this.accounts.byId(session.userId);
    if (session.ended || !account) {
      throw new Refusal(403, 'AUTH_SESSION_REVOKED', 'The session has ended');
    }
    if (account.disabled) throw disabled();
    if (spent && spent.requestId !== requestId) {
      throw refused('AUTH_REFRESH_REUSED', 'The refresh token has been used');
    }
    const at = spent?.at ?? this.#seconds();
    if (!spent && at > session.refreshedAt + REFRESH_DAYS * DAY_SECONDS) {
      throw refused('AUTH_REFRESH_EXPIRED', 'The refresh token has expired');
    }
    const next = derivedSecret(this.secret, 'refresh', refreshToken, requestId);
    if (spent) return this.#pair(account, session.id, next, at);
    this.#spent.set(key, { sessionId: session.id, requestId, at });
    return this.#issue(account, session.id, next, at);
  }

  /** The owner of an access token; refused with 401 when it is not valid any more. */
  caller(token: string | undefined, use: Claims['use'] = 'api'): Caller {
    const claims = token ? readToken(token, this.secret) : null;
    const account = claims && this.accounts.byId(claims.user_id);
    const now = this.#seconds();
    if (
      !account ||
      account.disabled ||
      claims.use !== use ||
      claims.exp <= now ||
      claims.generation !== this.#generation ||
      this.#sessions.get(claims.session_id)?.ended !== false
    ) {
      throw unauthorized();
    }
    const { userId, companyId, email, roles } = account;
    return { userId, companyId, email, roles, sessionId: claims.session_id };
  }

  /** The password for the realtime broker. */
  realtimeToken(caller: Caller): string {
    const account = this.accounts.byId(caller.userId);
    if (!account) throw unauthorized();
    return this.#token(account, caller.sessionId, 'realtime', randomUUID(), this.#seconds());
  }

  end(sessionId: string): void {
    const session = this.#sessions.get(sessionId);
    if (session) this.#sessions.set(sessionId, { ...session, ended: true });
  }

  /** Ends the session that either token belongs to, even if the token itself is spent or expired. */
  endByTokens(access: string | undefined, refresh: string | undefined): void {
    const claims = access ? readToken(access, this.secret) : null;
    if (claims) this.end(claims.session_id);
    const key = digest(refresh ?? '');
    const session = this.#spent.get(key)?.sessionId ?? this.#holding(key)?.id;
    if (session) this.end(session);
  }

  endAllOf(userId: string): void {
    for (const session of this.live) if (session.userId === userId) this.end(session.id);
  }

  /** Makes every access token issued so far invalid; refresh tokens stay valid. */
  expireAccessTokens(): void {
    this.#generation += 1;
  }

  #holding(refreshDigest: string): Session | undefined {
    return [...this.#sessions.values()].find(({ refresh }) => refresh === refreshDigest);
  }

  #issue(account: Account, id: string, refreshToken: string, at: number): TokenPair {
    const refresh = digest(refreshToken);
    this.#sessions.set(id, {
      id,
      userId: account.userId,
      refresh,
      refreshedAt: at,
      ended: false,
    });
    return this.#pair(account, id, refreshToken, at);
  }

  #pair(account: Account, sessionId: string, refresh_token: string, at: number): TokenPair {
    const token = this.#token(account, sessionId, 'api', digest(refresh_token).slice(0, 16), at);
    return { token, refresh_token };
  }

  #token(
    { userId: user_id, companyId: company_id }: Account,
    session_id: string,
    use: Claims['use'],
    jti: string,
    iat: number,
  ): string {
    const exp = iat + this.accessSeconds;
    const generation = this.#generation;
    return signToken(
      { user_id, company_id, session_id, use, jti, generation, iat, exp },
      this.secret,
    );
  }

  #seconds(): number {
    return Math.floor(this.clock.now() / 1000);
  }
}

const refused = (code: string, message: string) => new Refusal(401, code, message);
const disabled = () => new Refusal(403, 'AUTH_ACCOUNT_DISABLED', 'The account is disabled');
