import { isOneOf, isText } from '@shared/core/guards';
import { SILOS, type Silo, siloOf } from '@shared/sdk/silo';
import { logger } from '../../../logger';
import { reportingUser, usageAuthLogout, usageAuthScope } from '../../performance/telemetry';
import { mainSdkService } from '../main-sdk-service';
import type { AuthUser } from './auth-failure';
import { revokeOnServer } from './auth-requests';
import type { CaptchaSolution } from './captcha-challenge';
import { unmarkSession } from './ended-session';
import {
  NAMESPACE_KEY,
  readSessionSecret,
  removeSessionSecrets,
  USER_ID_KEY,
  USER_ROLES_KEY,
  writeSecret,
} from './session-secrets';
import { SessionTokens } from './session-tokens';
import { isTokenExpired, tokenClaims } from './token-claims';
import type { RefreshOutcome } from './token-refresh';

const RESTORE_MARGIN_SECONDS = 60;
/** A start waits this long for a new token; then the windows open with what is stored here. */
const RESTORE_PATIENCE_MS = 3_000;

/** Provided by the shell: it knows the windows, this service only the session. */
export interface AuthShellHooks {
  solveCaptcha(captchaPath: string): Promise<CaptchaSolution>;
  handleAuthenticationFailure(reason?: string): Promise<void>;
}

/** Who is signed in, and by which tokens: kept in the credential store and restored from it. */
export class AuthSession {
  protected currentUserId: string | null = null;
  protected currentEmail: string | null = null;
  protected currentUserRoles: readonly string[] = [];
  protected currentNamespace: Silo = 'personal';
  protected shell: AuthShellHooks | null = null;
  /** While the start waits for a refresh, it opens the sign-in window itself if that fails. */
  private isRestoring = false;
  /** A sign-out that had to wait must not remove what a later sign-in has stored. */
  private signIns = 0;
  /** Why the server refused the session of the last run, for the sign-in window to say. */
  refusedAtStart: string | null = null;
  protected readonly tokens = new SessionTokens({
    refreshed: (access) => mainSdkService.setAuthToken(access),
    rejected: (errorCode) => {
      if (this.isRestoring) this.refusedAtStart = errorCode;
      else this.handleAuthFailure(errorCode);
    },
  });

  connectShell(hooks: AuthShellHooks): void {
    this.shell = hooks;
  }

  getUserId(): string | null {
    return this.currentUserId;
  }

  getUserRoles(): readonly string[] {
    return this.currentUserRoles;
  }

  getNamespace(): Silo {
    return this.currentNamespace;
  }

  isAuthenticated(): boolean {
    return this.currentUserId !== null;
  }

  getSignedInUserId(): string | null {
    return this.currentUserId;
  }

  /** Known only for as long as the process that signed in runs. */
  getSignedInEmail(): string | null {
    return this.currentEmail;
  }

  // --- restore ---------------------------------------------------------------

  /** False: no usable session, the sign-in window is to be shown. */
  async initializeFromStoredCredentials(): Promise<boolean> {
    try {
      const userId = await readSessionSecret(USER_ID_KEY);
      const { access } = await this.tokens.read();
      const roles = await readSessionSecret(USER_ROLES_KEY);
      // An adoption that broke off half-way must not pair one account with another's tokens.
      const owner = access ? (tokenClaims(access)?.userId ?? userId) : null;
      if (!userId || !access || owner !== userId) {
        logger.info('[SdkAuth] No stored credentials found');
        return false;
      }
      this.currentUserId = userId;
      this.currentUserRoles = parseRoles(roles);
      const namespace = await readSessionSecret(NAMESPACE_KEY).catch(() => null);
      if (isOneOf(SILOS, namespace)) this.currentNamespace = namespace;
      else await this.updateNamespace();

      const current = isTokenExpired(access, RESTORE_MARGIN_SECONDS)
        ? await this.renewedOrOffline(access)
        : access;
      if (!current) {
        this.forget();
        return false;
      }
      mainSdkService.setAuthToken(current);
      mainSdkService.setUserRoles([...this.currentUserRoles]);
      this.applyTenantFromToken(current);
      reportingUser(userId);
      logger.info('[SdkAuth] Restored session for user:', userId);
      return true;
    } catch (error) {
      logger.error('[SdkAuth] Failed to restore credentials:', error);
      this.forget();
      return false;
    }
  }

  /** The new token, the expired one to work offline with, or null when the session is over. */
  private async renewedOrOffline(expired: string): Promise<string | null> {
    logger.info('[SdkAuth] Stored access token expired or near-expiry — attempting refresh');
    this.isRestoring = true;
    const outcome = await withinPatience(this.refreshTokenOutcome());
    this.isRestoring = false;
    if (outcome.kind === 'rejected') return null;
    if (outcome.kind === 'refreshed') return (await this.tokens.read()).access;
    if (this.currentUserRoles.length === 0) {
      logger.warn('[SdkAuth] Token refresh failed and no cached data — session invalid');
      return null;
    }
    logger.warn(
      '[SdkAuth] Token refresh failed but cached user data available — entering offline mode',
    );
    return expired;
  }

  // --- tokens ------------------------------------------------------------------

  async getAccessToken(): Promise<string | null> {
    try {
      const { access } = await this.tokens.read();
      if (!access) return null;
      if (!isTokenExpired(access)) return access;
      logger.info('[SdkAuth] Access token expired during read, attempting refresh');
      // Without a connection the session is still good, and the request fails for the real reason.
      if ((await this.refreshTokenOutcome()).kind === 'rejected') return null;
      return (await this.tokens.read()).access;
    } catch (error) {
      logger.error('[SdkAuth] Failed to get access token:', error);
      return null;
    }
  }

  async refreshToken(): Promise<boolean> {
    return (await this.refreshTokenOutcome()).kind === 'refreshed';
  }

  refreshTokenOutcome(): Promise<RefreshOutcome> {
    return this.tokens.refresh();
  }

  handleAuthFailure(reason?: string): void {
    void this.shell
      ?.handleAuthenticationFailure(reason)
      .catch((error) => logger.error('[SdkAuth] Failed to handle auth failure:', error));
  }

  // --- begin and end -------------------------------------------------------------

  /** Nothing uses the new session before all of it is stored. */
  protected async adoptSession(
    user: AuthUser,
    access: string,
    refresh: string | null,
  ): Promise<void> {
    this.signIns += 1;
    try {
      await this.storeSession(user, access, refresh);
    } catch (error) {
      await this.revokeUnadoptedSession(access, refresh);
      throw error;
    }
    unmarkSession();
    this.currentUserId = user.id;
    this.currentUserRoles = user.roles;
    this.currentNamespace = namespaceOf(user.roles);
    this.currentEmail = user.email;
    mainSdkService.setAuthToken(access);
    mainSdkService.setUserRoles([...user.roles]);
    this.applyTenantFromToken(access);
    reportingUser(user.id);
  }

  /** The user's id goes last: without it, a restore finds nothing. */
  private async storeSession(user: AuthUser, access: string, refresh: string | null) {
    await this.tokens.begin(access, refresh);
    const wasSignedIn = this.isAuthenticated();
    try {
      await writeSecret(USER_ROLES_KEY, JSON.stringify(user.roles));
      await storeNamespace(namespaceOf(user.roles));
      await writeSecret(USER_ID_KEY, user.id);
    } catch (error) {
      await this.discard();
      if (wasSignedIn) this.handleAuthFailure();
      throw error;
    }
  }

  async revokeUnadoptedSession(access: string, refresh: string | null): Promise<void> {
    await revokeOnServer(access, refresh).catch((error) =>
      logger.warn(
        '[SdkAuth] Could not revoke the declined session (it expires on its own):',
        error,
      ),
    );
  }

  async logout(): Promise<void> {
    try {
      usageAuthLogout();
      const { signIns } = this;
      const stored = this.tokens.read();
      // Ended before anybody is waited for: no refresh may bring the session back meanwhile.
      this.tokens.end();
      this.forget();
      const { access, refresh } = await stored;
      if (access || refresh)
        await revokeOnServer(access, refresh).catch((error) =>
          logger.warn('[SdkAuth] Failed to revoke server token (continuing logout):', error),
        );
      if (signIns === this.signIns) await removeSessionSecrets();
      logger.info('[SdkAuth] Logout successful');
    } catch (error) {
      logger.error('[SdkAuth] Logout error:', error);
      throw error;
    }
  }

  private async discard(): Promise<void> {
    this.tokens.end();
    await removeSessionSecrets();
    this.forget();
  }

  private forget(): void {
    this.currentUserId = null;
    this.currentEmail = null;
    this.currentUserRoles = [];
    this.currentNamespace = 'personal';
    mainSdkService.clear();
    reportingUser(null);
  }

  private async updateNamespace(): Promise<void> {
    this.currentNamespace = namespaceOf(this.currentUserRoles);
    await storeNamespace(this.currentNamespace);
  }

  protected applyTenantFromToken(token: string): void {
    const claims = tokenClaims(token);
    const userId = claims?.userId ?? this.currentUserId;
    const companyId = claims?.companyId ?? null;
    mainSdkService.setUserId(userId);
    mainSdkService.setCompanyId(companyId);
    if (userId) usageAuthScope(userId, companyId);
  }
}

const namespaceOf = (roles: readonly string[]): Silo => siloOf(roles) ?? 'personal';

const storeNamespace = (namespace: Silo) =>
  writeSecret(NAMESPACE_KEY, namespace).catch((error) =>
    logger.warn('[SdkAuth] Could not store the route namespace:', error),
  );

/** The refresh continues in the background when the start no longer waits for it. */
function withinPatience(refresh: Promise<RefreshOutcome>): Promise<RefreshOutcome> {
  return new Promise((resolve) => {
    const giveUp = () => resolve({ kind: 'unavailable', reason: 'network' });
    const timer = setTimeout(giveUp, RESTORE_PATIENCE_MS).unref();
    void refresh.then(resolve).finally(() => clearTimeout(timer));
  });
}

function parseRoles(raw: string | null): readonly string[] {
  if (!raw) return [];
  const roles: unknown = JSON.parse(raw);
  return Array.isArray(roles) ? roles.filter(isText) : [];
}
