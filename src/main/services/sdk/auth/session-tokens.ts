import type { RefreshDegradedReason } from '@shared/bridge/members/session';
import { logger } from '../../../logger';
import { broadcast } from '../../broadcast';
import { throughCuts } from '../through-cuts';
import { authRequest, jsonBody, sessionResponse } from './auth-requests';
import {
  readStoredTokens,
  readStoredTokensStrict,
  type TokenPair,
  writeStoredTokens,
} from './session-secrets';
import {
  classifyRefreshFailure,
  type RefreshOutcome,
  refreshErrorCode,
  refreshRequestId,
  refreshUnavailableFromStore,
} from './token-refresh';

const DEGRADED_NOTICE_MS = 300_000;
const ANNOUNCED_REASONS: readonly RefreshDegradedReason[] = ['keychain', 'server', 'rate_limited'];

const REFRESHED: RefreshOutcome = { kind: 'refreshed' };
const NO_SESSION: RefreshOutcome = { kind: 'unavailable', reason: 'no_session' };
/** The access token was refused and nothing is there to renew it with. */
const UNRENEWABLE: RefreshOutcome = {
  kind: 'rejected',
  status: 401,
  errorCode: 'AUTH_REFRESH_MISSING',
};

interface RefreshListeners {
  refreshed(access: string): void;
  rejected(errorCode: string): void;
}

/** The token pair of the signed-in session and its renewal. */
export class SessionTokens {
  /** A new pair that the credential store has not taken yet: lost only with the process. */
  private inMemoryTokens: TokenPair | null = null;
  private underWay: Promise<RefreshOutcome> | null = null;
  private readonly lastDegradedNotice = new Map<string, number>();
  /** Another one for every session; null while one ends or begins, when nothing is renewed. */
  private session: symbol | null = Symbol('session');
  /** Grows with every new pair, so that a response to an older one changes nothing. */
  private pairs = 0;
  /** A request that ends the stored pair on the server and brings another. */
  private replacement: Promise<unknown> = Promise.resolve();

  constructor(private readonly listeners: RefreshListeners) {}

  read(): Promise<TokenPair> {
    return this.inMemoryTokens ? Promise.resolve(this.inMemoryTokens) : readStoredTokens();
  }

  /** Begins another session. When the store refuses its tokens, the earlier one goes on. */
  async begin(access: string, refresh: string | null): Promise<void> {
    this.resetRefreshState();
    try {
      await writeStoredTokens(access, refresh);
      this.inMemoryTokens = null;
    } finally {
      this.session = Symbol('session');
    }
  }

  end(): void {
    this.resetRefreshState();
    this.inMemoryTokens = null;
  }

  private resetRefreshState(): void {
    this.session = null;
    this.underWay = null;
    this.pairs += 1;
  }

  /** The old pair is spent: a new one that cannot be stored still serves this process. */
  async renew(access: string, refresh: string | null): Promise<void> {
    this.pairs += 1;
    this.inMemoryTokens = { access, refresh };
    await this.saveInMemoryTokens().catch((error) => {
      const outcome = refreshUnavailableFromStore(error);
      if (outcome.kind === 'unavailable') this.notifyRefreshDegraded(outcome.reason);
    });
  }

  /** The old pair is refused before the new one is here: a refresh waits, or it ends the session. */
  replaceBy<T>(request: () => Promise<T>): Promise<T> {
    const running = request();
    this.replacement = running.catch(() => undefined);
    return running;
  }

  private async saveInMemoryTokens(): Promise<void> {
    const held = this.inMemoryTokens;
    if (!held?.access) return;
    await writeStoredTokens(held.access, held.refresh);
    if (this.inMemoryTokens === held) this.inMemoryTokens = null;
  }

  /** Concurrent callers share one refresh request. */
  refresh(): Promise<RefreshOutcome> {
    if (!this.session) return Promise.resolve(NO_SESSION);
    if (this.underWay) return this.underWay;
    const running = this.run(this.session).finally(() => {
      if (this.underWay === running) this.underWay = null;
    });
    this.underWay = running;
    return running;
  }

  private async run(session: symbol): Promise<RefreshOutcome> {
    const outcome = await this.exchange().catch(refreshUnavailableFromStore);
    if (session !== this.session) return NO_SESSION;
    if (outcome.kind === 'unavailable') this.notifyRefreshDegraded(outcome.reason);
    if (outcome.kind === 'rejected') this.listeners.rejected(outcome.errorCode);
    return outcome;
  }

  private async exchange(): Promise<RefreshOutcome> {
    const { pairs } = this;
    await this.replacement;
    if (pairs !== this.pairs) return REFRESHED;
    // Spent before it was stored, a pair would leave nothing after a crash that the server accepts.
    await this.saveInMemoryTokens();
    const { access, refresh } = await readStoredTokensStrict();
    if (!refresh) return access ? UNRENEWABLE : NO_SESSION;
    const requestId = await refreshRequestId(refresh);
    if (pairs !== this.pairs) return REFRESHED;
    const request = () =>
      authRequest({
        method: 'POST',
        path: '/api/v2/auth/refresh',
        body: { refresh_token: refresh },
        headers: { 'X-Refresh-Request-ID': requestId },
        isRepeatable: true,
      });
    // Whoever waits for the new pair would otherwise be told that they lack a right.
    const response = await throughCuts(request).catch((error) => {
      logger.warn('[SdkAuth] Token refresh could not reach the server, session kept:', error);
      return null;
    });
    if (!response) return { kind: 'unavailable', reason: 'network' };
    const body = await jsonBody(response);
    // A password change has brought newer tokens, and ended those that this response is about.
    if (pairs !== this.pairs) return REFRESHED;
    if (!response.ok) return classifyRefreshFailure(response.status, refreshErrorCode(body));
    const next = sessionResponse(body);
    if (!next.token) return { kind: 'unavailable', reason: 'server' };
    this.listeners.refreshed(next.token);
    await this.renew(next.token, next.refreshToken ?? refresh);
    return REFRESHED;
  }

  /** At most one notice per reason in five minutes; an unreachable network has its own signs. */
  private notifyRefreshDegraded(cause: string): void {
    const reason = ANNOUNCED_REASONS.find((announced) => announced === cause);
    if (!reason) return;
    const last = this.lastDegradedNotice.get(reason);
    if (last !== undefined && Date.now() - last < DEGRADED_NOTICE_MS) return;
    this.lastDegradedNotice.set(reason, Date.now());
    broadcast('onAuthRefreshDegraded', { reason });
  }
}
