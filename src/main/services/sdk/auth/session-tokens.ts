import { broadcast } from '../../broadcast';
import { logger } from '../../logger';
import { authRequest, jsonBody, sessionAnswer } from './auth-requests';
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
const ANNOUNCED_REASONS = ['keychain', 'server', 'rate_limited'];

interface RefreshListeners {
  refreshed(access: string): void;
  rejected(errorCode: string): void;
}

/** The token pair of the signed-in session and its renewal. */
export class SessionTokens {
  /** A new pair that the credential store did not take: lost only with the process. */
  private inMemory: TokenPair | null = null;
  private underWay: Promise<RefreshOutcome> | null = null;
  private readonly lastDegradedNotice = new Map<string, number>();
  /** Moves with every adopted or ended session, so that an older refresh changes nothing. */
  session = Symbol('session');

  constructor(private readonly listeners: RefreshListeners) {}

  read(): Promise<TokenPair> {
    return this.inMemory ? Promise.resolve(this.inMemory) : readStoredTokens();
  }

  async store(access: string, refresh: string | null): Promise<void> {
    await writeStoredTokens(access, refresh);
    this.inMemory = null;
  }

  /** The old pair is spent: one that cannot be stored still serves this process. */
  async keep(access: string, refresh: string | null): Promise<void> {
    this.inMemory = { access, refresh };
    try {
      await this.store(access, refresh);
    } catch (error) {
      refreshUnavailableFromStore(error);
      this.notifyDegraded('keychain');
    }
  }

  reset(): void {
    this.session = Symbol('session');
    this.underWay = null;
    this.inMemory = null;
  }

  /** Everybody who needs a refresh at the same time shares the one request. */
  refresh(): Promise<RefreshOutcome> {
    if (this.underWay) return this.underWay;
    const running = this.run(this.session).finally(() => {
      if (this.underWay === running) this.underWay = null;
    });
    this.underWay = running;
    return running;
  }

  private async run(session: symbol): Promise<RefreshOutcome> {
    const outcome = await this.requestPair(session).catch(refreshUnavailableFromStore);
    if (session !== this.session) return { kind: 'unavailable', reason: 'superseded' };
    if (outcome.kind === 'unavailable') this.notifyDegraded(outcome.reason);
    if (outcome.kind === 'rejected') this.listeners.rejected(outcome.errorCode);
    return outcome;
  }

  private async requestPair(session: symbol): Promise<RefreshOutcome> {
    const { refresh } = this.inMemory ?? (await readStoredTokensStrict());
    if (!refresh) return { kind: 'unavailable', reason: 'server' };
    const requestId = await refreshRequestId(refresh);
    if (session !== this.session) return { kind: 'unavailable', reason: 'superseded' };
    const answer = await authRequest({
      method: 'POST',
      path: '/api/v2/auth/refresh',
      body: { refresh_token: refresh },
      headers: { 'X-Refresh-Request-ID': requestId },
    }).catch((error) => {
      logger.warn('[SdkAuth] Token refresh could not reach the server, session kept:', error);
      return null;
    });
    if (!answer) return { kind: 'unavailable', reason: 'network' };
    const body = await jsonBody(answer);
    if (session !== this.session) return { kind: 'unavailable', reason: 'superseded' };
    if (!answer.ok) return classifyRefreshFailure(answer.status, refreshErrorCode(body));
    const next = sessionAnswer(body);
    if (!next.token) return { kind: 'unavailable', reason: 'server' };
    await this.keep(next.token, next.refreshToken ?? refresh);
    if (session !== this.session) return { kind: 'unavailable', reason: 'superseded' };
    this.listeners.refreshed(next.token);
    return { kind: 'refreshed' };
  }

  /** At most one notice a reason in five minutes; an unreachable network has its own signs. */
  private notifyDegraded(reason: string): void {
    if (!ANNOUNCED_REASONS.includes(reason)) return;
    const last = this.lastDegradedNotice.get(reason);
    if (last !== undefined && Date.now() - last < DEGRADED_NOTICE_MS) return;
    this.lastDegradedNotice.set(reason, Date.now());
    broadcast('auth:refresh-degraded', { reason });
  }
}
