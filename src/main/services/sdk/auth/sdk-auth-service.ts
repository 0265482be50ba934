/*
 * Signs people in by password or mailed code, changes passwords, and sends registration and reset
 * requests. A sign-in goes from `authRequest` through `sessionResponse` to `adoptSession`, and the
 * account becomes current only there. A session that the server opened but that is not taken up is
 * revoked, so that it does not live on unused. Failures come back as an `AuthResult` and not as
 * exceptions. A password change runs through the token holder, because it replaces the pair that a
 * refresh would use.
 */
import { messageOr } from '@shared/core/failure-text';
import { hasStaffRole } from '@shared/sdk/staff-roles';
import { logger } from '../../../logger';
import { broadcast } from '../../broadcast';
import { mainSdkService } from '../main-sdk-service';
import { logFailure } from '../offline/server/failures';
import type { AuthResult, AuthUser } from './auth-failure';
import {
  authRequest,
  jsonBody,
  refusal,
  type SessionResponse,
  type SessionUser,
  sessionResponse,
} from './auth-requests';
import { AuthSession } from './auth-session';
import { type CodeRequestAttempt, sendMagicLinkWithCaptcha } from './captcha-challenge';

/**
 * What `beforeAdopt` gets to decide on, at a time when nothing of the new session has been stored.
 */
export interface IncomingAccount {
  readonly userId: string;
  readonly email: string;
}

/** The one holder of the signed-in session, and the requests that create or renew it. */
export class SdkAuthService extends AuthSession {
  /**
   * Reports success only after `adoptSession` has finished; if that throws, for instance because
   * the tokens could not be stored, the caller gets a failure.
   */
  async login(email: string, password: string): Promise<AuthResult> {
    try {
      const response = await authRequest({
        method: 'POST',
        path: '/api/v2/auth/login',
        body: { email, password },
      });
      if (!response.ok) return await refusal(response, 'Login failed');
      const session = sessionResponse(await jsonBody(response));
      if (!session.token || !session.user) return await this.rejectIncomplete(session);
      // An account for which the server names no roles counts as a client here.
      const user = completeUser(session.user, email, ['client']);
      await this.adoptSession(user, session.token, session.refreshToken);
      logger.info('[SdkAuth] Login successful — namespace:', this.currentNamespace);
      return { success: true, user };
    } catch (error) {
      logFailure('[SdkAuth] Login error:', error);
      return { success: false, error: messageOr(error, 'Network error during login') };
    }
  }

  async sendMagicLink(email: string): Promise<AuthResult> {
    // The helper decides when to send, solve and send again; this class supplies the request, the
    // captcha window and the broadcast of each state.
    return sendMagicLinkWithCaptcha(
      {
        send: (to, token) => this.postMagicLink(to, token),
        // Before `connectShell` has been called there is no shell, and the challenge is answered
        // as unavailable instead of being left open.
        solve: async (path) =>
          (await this.shell?.solveCaptcha(path)) ?? {
            status: 'unavailable',
            reason: 'no window to show the captcha in',
          },
        onState: (state) => broadcast('onCaptchaState', state),
      },
      email,
    );
  }

  /**
   * Sorts the answer into the outcomes that `sendMagicLinkWithCaptcha` works with, and turns
   * exceptions into 'error' as well.
   */
  private async postMagicLink(email: string, captchaToken?: string): Promise<CodeRequestAttempt> {
    try {
      const response = await authRequest({
        method: 'POST',
        path: '/api/v2/auth/magic-link',
        body: { email, ...(captchaToken && { cf_turnstile_token: captchaToken }) },
      });
      if (response.ok) return { outcome: 'ok' };
      // Both signs are needed: a 403 without the header is an ordinary refusal, and the header on
      // another status is ignored.
      const captchaPath = response.status === 403 ? response.headers.get('X-Captcha-Page') : null;
      if (captchaPath) return { outcome: 'captcha-required', captchaPath };
      // `success` is taken out because an attempt is told apart by its `outcome`.
      const { success: _, ...failure } = await refusal(response, 'Magic link request failed');
      return { outcome: 'error', ...failure };
    } catch (error) {
      logger.warn('[SdkAuth] sendMagicLink error:', error);
      return { outcome: 'error', error: messageOr(error, 'Network error sending magic link') };
    }
  }

  /** `beforeAdopt` may keep the signed-in account: the new session is then given back. */
  async verifyMagicLink(
    email: string,
    code: string,
    options: { beforeAdopt?: (incoming: IncomingAccount) => Promise<boolean> } = {},
  ): Promise<AuthResult> {
    try {
      const response = await authRequest({
        method: 'POST',
        path: '/api/v2/auth/magic-link/verify',
        body: { email, code },
      });
      if (!response.ok) return await refusal(response, 'Magic link verification failed');
      const session = sessionResponse(await jsonBody(response));
      if (!session.token || !session.user) return await this.rejectIncomplete(session);
      // Unlike in `login`, missing roles stay empty, so no role is credited that the server did
      // not name.
      const user = completeUser(session.user, email, []);
      const incoming = { userId: user.id, email: user.email };
      // Nobody is asked to leave their account for one that can't be used here.
      const isOther = this.isAuthenticated() && user.id !== this.currentUserId;
      // This applies only to a switch: with nobody signed in, or with the same account again, a
      // client may come in.
      const isUseless = isOther && !hasStaffRole(user.roles);
      // The order matters: for a useless account `beforeAdopt` is not called at all. Otherwise it
      // is asked even when nobody is signed in.
      if (isUseless || (options.beforeAdopt && !(await options.beforeAdopt(incoming)))) {
        await this.revokeUnadoptedSession(session.token, session.refreshToken);
        return {
          success: false,
          error: 'Account switch cancelled',
          errorCode: isUseless ? 'DESKTOP_STAFF_ONLY' : 'ACCOUNT_SWITCH_CANCELLED',
        };
      }
      await this.adoptSession(user, session.token, session.refreshToken);
      return { success: true, user };
    } catch (error) {
      logFailure('[SdkAuth] verifyMagicLink error:', error);
      return { success: false, error: messageOr(error, 'Network error verifying magic link') };
    }
  }

  /**
   * A token means that the server has opened a session, which is ended first; without one there is
   * nothing to revoke.
   */
  private async rejectIncomplete({ token, refreshToken }: SessionResponse): Promise<AuthResult> {
    if (token) await this.revokeUnadoptedSession(token, refreshToken);
    return { success: false, error: 'Invalid login response from server' };
  }

  /**
   * The account is noted before the wait for the token, so a token that belongs to somebody who
   * signed in meanwhile is not used.
   */
  async changePassword(current: string, next: string): Promise<AuthResult> {
    const userId = this.currentUserId;
    const token = await this.getAccessToken();
    if (!token || userId !== this.currentUserId) return { success: false, error: 'Not signed in' };
    // The token is fetched beforehand because a refresh waits for the replacement: one awaited
    // inside this request could end up waiting for itself.
    return this.tokens.replaceBy(() => this.sendPasswordChange(token, current, next));
  }

  private async sendPasswordChange(
    token: string,
    current: string,
    next: string,
  ): Promise<AuthResult> {
    const userId = this.currentUserId;
    try {
      const response = await authRequest({
        method: 'PUT',
        path: '/api/v2/me/password',
        token,
        body: { new_password: next, ...(current && { current_password: current }) },
      });
      if (!response.ok) return await refusal(response, 'Password change failed');
      const session = sessionResponse(await jsonBody(response));
      // The password has already changed at this point, although the result is a failure; the
      // message tells the person to sign in again.
      if (!session.token)
        return {
          success: false,
          error: 'Password changed, but the server returned no session — please sign in again.',
        };
      // Somebody else may have signed in, or the person out, while the request ran. The new tokens
      // must not overwrite that state, so they are given back.
      if (userId !== this.currentUserId) {
        await this.revokeUnadoptedSession(session.token, session.refreshToken);
        return { success: false, error: 'Account session changed during this operation' };
      }
      // Renewing comes first: it makes the new pair the current one, in memory if the store
      // refuses it, before the SDK and the tenant follow.
      await this.tokens.renew(session.token, session.refreshToken);
      mainSdkService.setAuthToken(session.token);
      this.applyTenantFromToken(session.token);
      logger.info('[SdkAuth] Password set/changed — session re-issued');
      return {
        success: true,
        ...(session.user && {
          user: completeUser(session.user, this.currentEmail ?? '', this.currentUserRoles),
        }),
      };
    } catch (error) {
      logFailure('[SdkAuth] changePassword error:', error);
      return { success: false, error: messageOr(error, 'Network error during password change') };
    }
  }

  /**
   * `metadata` is spread first, so an `email` or `password` key inside it cannot replace the real
   * arguments.
   */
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

  /**
   * For requests that sign nobody in: only the user is taken from the answer, and no session is
   * adopted. `label` serves both as the text for a refusal and as the fallback for an exception.
   */
  private async plainRequest(
    path: string,
    body: Readonly<Record<string, unknown>>,
    label: string,
  ): Promise<AuthResult> {
    try {
      const response = await authRequest({ method: 'POST', path, body });
      if (!response.ok) return await refusal(response, label);
      const { user } = sessionResponse(await jsonBody(response));
      return { success: true, ...(user && { user: completeUser(user, '', []) }) };
    } catch (error) {
      return { success: false, error: messageOr(error, label) };
    }
  }
}

const completeUser = (user: SessionUser, email: string, roles: readonly string[]): AuthUser => ({
  email,
  roles,
  ...user,
});

export const sdkAuthService = new SdkAuthService();
// Registered as the module loads, so importing it is enough for the SDK to be able to ask for a
// refresh.
mainSdkService.setTokenRefresh(() => sdkAuthService.refreshToken());
