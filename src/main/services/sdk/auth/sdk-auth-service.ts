import { broadcast } from '../../broadcast';
import { logger } from '../../logger';
import { reportingUser, usageAuthLogout, usageAuthScope } from '../../performance/telemetry';
import { mainSdkService } from '../main-sdk-service';
import type { AuthResult, AuthUser } from './auth-failure';
import {
  authRequest,
  jsonBody,
  refusal,
  revokeOnServer,
  type SessionAnswer,
  sessionAnswer,
} from './auth-requests';
import {
  type CaptchaSolution,
  type CodeRequestAttempt,
  sendMagicLinkWithCaptcha,
} from './captcha-challenge';
import { isRouteNamespace, namespaceForRoles, type RouteNamespace } from './route-namespace';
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

export interface IncomingAccount {
  readonly userId: string;
  readonly email: string;
}

/** What the shell gives: it knows the windows, this service only the session. */
export interface AuthShellHooks {
  solveCaptcha(captchaPath: string): Promise<CaptchaSolution>;
  handleAuthenticationFailure(reason?: string): Promise<void>;
}

/** The one holder of the signed-in session. */
export class SdkAuthService {
  private currentUserId: string | null = null;
  private currentEmail: string | null = null;
  private currentUserRoles: readonly string[] = [];
  private currentNamespace: RouteNamespace = 'personal';
  private shell: AuthShellHooks | null = null;
  private readonly tokens = new SessionTokens({
    refreshed: (access) => mainSdkService.setAuthToken(access),
    rejected: (errorCode) => this.handleAuthFailure(errorCode),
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

  getNamespace(): RouteNamespace {
    return this.currentNamespace;
  }

  isAuthenticated(): boolean {
    return this.currentUserId !== null;
  }

  getSignedInUserId(): string | null {
    return this.currentUserId;
  }

  getSignedInEmail(): string | null {
    return this.currentEmail;
  }

  // --- restore and current token -------------------------------------------

  async initializeFromStoredCredentials(): Promise<boolean> {
    try {
      const userId = await readSessionSecret(USER_ID_KEY);
      const { access } = await this.tokens.read();
      const storedRoles = await readSessionSecret(USER_ROLES_KEY);
      // An adoption that broke off half-way must not pair one account with another's tokens.
      const owner = access ? tokenClaims(access)?.userId : undefined;
      if (!userId || !access || (owner !== undefined && owner !== userId)) {
        logger.info('[SdkAuth] No stored credentials found');
        return false;
      }
      this.currentUserId = userId;
      this.currentUserRoles = parseRoles(storedRoles);
      const namespace = await readSessionSecret(NAMESPACE_KEY).catch(() => null);
      if (isRouteNamespace(namespace)) this.currentNamespace = namespace;
      else await this.updateNamespace();

      if (isTokenExpired(access, RESTORE_MARGIN_SECONDS)) {
        logger.info('[SdkAuth] Stored access token expired or near-expiry — attempting refresh');
        const outcome = await this.refreshTokenOutcome();
        if (outcome.kind === 'rejected') return this.forgetRestored();
        if (outcome.kind === 'unavailable') return this.restoreOffline(access);
      } else {
        mainSdkService.setAuthToken(access);
      }
      mainSdkService.setUserRoles([...this.currentUserRoles]);
      const current = (await this.tokens.read()).access;
      if (current) this.applyTenantFromToken(current);
      else mainSdkService.setUserId(userId);
      reportingUser(userId);
      logger.info('[SdkAuth] Restored session for user:', userId);
      return true;
    } catch (error) {
      logger.error('[SdkAuth] Failed to restore credentials:', error);
      return this.forgetRestored();
    }
  }

  private restoreOffline(access: string): boolean {
    if (this.currentUserRoles.length === 0) {
      logger.warn('[SdkAuth] Token refresh failed and no cached data — session invalid');
      return this.forgetRestored();
    }
    logger.warn(
      '[SdkAuth] Token refresh failed but cached user data available — entering offline mode',
    );
    mainSdkService.setAuthToken(access);
    mainSdkService.setUserRoles([...this.currentUserRoles]);
    this.applyTenantFromToken(access);
    reportingUser(this.currentUserId);
    return true;
  }

  private forgetRestored(): false {
    this.currentUserId = null;
    this.currentUserRoles = [];
    this.currentNamespace = 'personal';
    return false;
  }

  async getAccessToken(): Promise<string | null> {
    try {
      const { access } = await this.tokens.read();
      if (!access) return null;
      if (!isTokenExpired(access)) return access;
      logger.info('[SdkAuth] Access token expired during read, attempting refresh');
      if (!(await this.refreshToken())) return null;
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

  // --- sign-in ---------------------------------------------------------------

  async login(email: string, password: string): Promise<AuthResult> {
    try {
      const answer = await authRequest({
        method: 'POST',
        path: '/api/v2/auth/login',
        body: { email, password },
      });
      if (!answer.ok) return await refusal(answer, 'Login failed');
      const session = sessionAnswer(await jsonBody(answer));
      if (!session.token || !session.user)
        return { success: false, error: 'Invalid login response from server' };
      const user = completeUser(session, email, ['client']);
      await this.adopt(user, session.token, session.refreshToken);
      logger.info('[SdkAuth] Login successful — namespace:', this.currentNamespace);
      return { success: true, user };
    } catch (error) {
      logger.error('[SdkAuth] Login error:', error);
      return { success: false, error: messageOf(error, 'Network error during login') };
    }
  }

  async sendMagicLink(email: string): Promise<AuthResult> {
    return sendMagicLinkWithCaptcha(
      {
        send: (to, token) => this.postMagicLink(to, token),
        solve: async (path) =>
          (await this.shell?.solveCaptcha(path)) ?? {
            status: 'unavailable',
            reason: 'no window to show the captcha in',
          },
        onState: (state) => broadcast('auth:captcha-state', state),
      },
      email,
    );
  }

  private async postMagicLink(email: string, captchaToken?: string): Promise<CodeRequestAttempt> {
    try {
      const answer = await authRequest({
        method: 'POST',
        path: '/api/v2/auth/magic-link',
        body: { email, ...(captchaToken && { cf_turnstile_token: captchaToken }) },
      });
      if (answer.ok) return { outcome: 'ok' };
      const captchaPath = answer.status === 403 ? answer.headers.get('X-Captcha-Page') : null;
      if (captchaPath) return { outcome: 'captcha-required', captchaPath };
      const { success: _, ...failure } = await refusal(answer, 'Magic link request failed');
      return { outcome: 'error', ...failure };
    } catch (error) {
      logger.warn('[SdkAuth] sendMagicLink error:', error);
      return { outcome: 'error', error: messageOf(error, 'Network error sending magic link') };
    }
  }

  /** `beforeAdopt` may keep the signed-in account: the new session is then given back. */
  async verifyMagicLink(
    email: string,
    code: string,
    options: { beforeAdopt?: (incoming: IncomingAccount) => Promise<boolean> } = {},
  ): Promise<AuthResult> {
    try {
      const answer = await authRequest({
        method: 'POST',
        path: '/api/v2/auth/magic-link/verify',
        body: { email, code },
      });
      if (!answer.ok) return await refusal(answer, 'Magic link verification failed');
      const session = sessionAnswer(await jsonBody(answer));
      if (!session.user) return { success: true };
      const user = completeUser(session, email, []);
      if (!session.token) return { success: true, user };
      const incoming = { userId: user.id, email: user.email };
      if (options.beforeAdopt && !(await options.beforeAdopt(incoming))) {
        await this.revokeUnadoptedSession(session.token, session.refreshToken);
        return {
          success: false,
          error: 'Account switch cancelled',
          errorCode: 'ACCOUNT_SWITCH_CANCELLED',
        };
      }
      await this.adopt(user, session.token, session.refreshToken);
      return { success: true, user };
    } catch (error) {
      logger.error('[SdkAuth] verifyMagicLink error:', error);
      return { success: false, error: messageOf(error, 'Network error verifying magic link') };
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

  async changePassword(current: string, next: string): Promise<AuthResult> {
    const token = await this.getAccessToken();
    if (!token) return { success: false, error: 'Not signed in' };
    const account = this.tokens.session;
    try {
      const answer = await authRequest({
        method: 'PUT',
        path: '/api/v2/me/password',
        token,
        body: { new_password: next, ...(current && { current_password: current }) },
      });
      if (!answer.ok) return await refusal(answer, 'Password change failed');
      const session = sessionAnswer(await jsonBody(answer));
      if (!session.token)
        return {
          success: false,
          error: 'Password changed, but the server returned no session — please sign in again.',
        };
      if (account !== this.tokens.session) {
        await this.revokeUnadoptedSession(session.token, session.refreshToken);
        return { success: false, error: 'Account session changed during this operation' };
      }
      await this.tokens.keep(session.token, session.refreshToken);
      mainSdkService.setAuthToken(session.token);
      this.applyTenantFromToken(session.token);
      logger.info('[SdkAuth] Password set/changed — session re-issued');
      return {
        success: true,
        ...(session.user && {
          user: completeUser(session, this.currentEmail ?? '', this.currentUserRoles),
        }),
      };
    } catch (error) {
      logger.error('[SdkAuth] changePassword error:', error);
      return { success: false, error: messageOf(error, 'Network error during password change') };
    }
  }

  async register(
    email: string,
    password: string,
    metadata: Readonly<Record<string, unknown>>,
  ): Promise<AuthResult> {
    return this.plainRequest(
      '/api/v2/auth/register',
      { ...metadata, email, password },
      'Registration failed',
    );
  }

  async requestPasswordReset(email: string): Promise<AuthResult> {
    return this.plainRequest('/api/v2/auth/password-reset', { email }, 'Password reset failed');
  }

  private async plainRequest(
    path: string,
    body: Readonly<Record<string, unknown>>,
    label: string,
  ): Promise<AuthResult> {
    try {
      const answer = await authRequest({ method: 'POST', path, body });
      if (!answer.ok) return await refusal(answer, label);
      const session = sessionAnswer(await jsonBody(answer));
      return { success: true, ...(session.user && { user: completeUser(session, '', []) }) };
    } catch (error) {
      return { success: false, error: messageOf(error, label) };
    }
  }

  /** Stored before anything uses it; broken off half-way, nothing of it stays. */
  private async adopt(user: AuthUser, access: string, refresh: string | null): Promise<void> {
    this.tokens.reset();
    try {
      await this.tokens.store(access, refresh);
      await writeSecret(USER_ID_KEY, user.id);
      await writeSecret(USER_ROLES_KEY, JSON.stringify(user.roles));
    } catch (error) {
      await removeSessionSecrets();
      this.forgetRestored();
      throw error;
    }
    this.currentUserId = user.id;
    this.currentEmail = user.email;
    this.currentUserRoles = user.roles;
    await this.updateNamespace();
    mainSdkService.setAuthToken(access);
    mainSdkService.setUserRoles([...user.roles]);
    this.applyTenantFromToken(access);
    reportingUser(user.id);
  }

  private async updateNamespace(): Promise<void> {
    this.currentNamespace = namespaceForRoles(this.currentUserRoles);
    await writeSecret(NAMESPACE_KEY, this.currentNamespace).catch((error) =>
      logger.warn('[SdkAuth] Could not store the route namespace:', error),
    );
  }

  private applyTenantFromToken(token: string): void {
    const claims = tokenClaims(token);
    const userId = claims?.userId ?? this.currentUserId;
    const companyId = claims?.companyId ?? null;
    mainSdkService.setUserId(userId);
    mainSdkService.setCompanyId(companyId);
    if (userId) usageAuthScope(userId, companyId);
  }

  // --- sign-out --------------------------------------------------------------

  async logout(): Promise<void> {
    try {
      usageAuthLogout();
      const { access, refresh } = await this.tokens.read();
      if (access || refresh)
        await revokeOnServer(access, refresh).catch((error) =>
          logger.warn('[SdkAuth] Failed to revoke server token (continuing logout):', error),
        );
      await removeSessionSecrets();
      this.forgetRestored();
      this.currentEmail = null;
      this.tokens.reset();
      mainSdkService.clear();
      reportingUser(null);
      logger.info('[SdkAuth] Logout successful');
    } catch (error) {
      logger.error('[SdkAuth] Logout error:', error);
      throw error;
    }
  }
}

function completeUser(session: SessionAnswer, email: string, roles: readonly string[]): AuthUser {
  return {
    id: session.user?.id ?? '',
    email: session.user?.email ?? email,
    roles: session.user?.roles ?? roles,
  };
}

function parseRoles(raw: string | null): readonly string[] {
  if (!raw) return [];
  const roles: unknown = JSON.parse(raw);
  return Array.isArray(roles) ? roles.filter((role) => typeof role === 'string') : [];
}

const messageOf = (error: unknown, fallback: string): string =>
  error instanceof Error && error.message ? error.message : fallback;

export const sdkAuthService = new SdkAuthService();
