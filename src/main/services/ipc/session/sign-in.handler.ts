/*
 * Handles sign-in by password or e-mailed code, and the requests that reset or change a password.
 * Results of the auth service pass through accepted, which hands on the user or ends the request
 * with a refusal, so the steps after it run for a success only. Both ways of signing in first wait
 * for an earlier teardown. The login request also starts the session, while authenticate and
 * verifyMagicLink announce the sign-in to the pages and leave the start to completeLogin.
 */
import { z } from 'zod';
import { logger } from '../../../logger';
import { startNewSession } from '../../../session/post-login';
import { teardownFinished } from '../../../session/teardown';
import { loginErrorDelivery } from '../../../windows/login-error-delivery';
import { broadcast, sendEvent } from '../../broadcast';
import { reportSignIn } from '../../performance/telemetry';
import { type AuthResult, type AuthUser, authErrorEnvelope } from '../../sdk/auth/auth-failure';
import { sdkAuthService } from '../../sdk/auth/sdk-auth-service';
import { BaseIpcHandler } from '../base-ipc-handler';
import { refuse, unlabelled } from '../failure';
import type { RequestTable } from '../request-table';

/** Passes a rejection on with its code, by which the page chooses its text. */
function accepted(result: AuthResult, fallback: string): AuthUser | undefined {
  // A success may come without a user, so callers have to cope with undefined. A refusal doesn't
  // return here, which is why they need no check of their own.
  return result.success ? result.user : refuse(authErrorEnvelope(result, fallback));
}

/** A teardown that is still running would take the new session with it. */
async function signInWithPassword(email: string, password: string, fallback: string) {
  await teardownFinished();
  return accepted(await sdkAuthService.login(email, password), fallback);
}

async function sendCode(email: string): Promise<void> {
  // The user in the result is of no use here; the call is made for its refusal, which would
  // otherwise be lost.
  accepted(await sdkAuthService.sendMagicLink(email), 'Failed to send magic link');
}

async function requestReset(email: string, fallback: string): Promise<void> {
  logger.info('[Login] Password reset requested');
  accepted(await sdkAuthService.requestPasswordReset(email), fallback);
}

function announceSignIn(user: AuthUser | undefined) {
  // Goes to the pages before the requester has its answer. A success without a user is still
  // announced, and then answers an empty object.
  broadcast('onAuthCompleted', { success: true });
  return user ? { userId: user.id } : {};
}

async function startSession(): Promise<void> {
  const started = await startNewSession();
  // Hands the whole failed result on as the refusal, so its fields reach the page unchanged.
  if (!started.success) refuse(started);
}

/** Signing in by password or e-mailed code, and the password itself. */
export class SignInIpcHandler extends BaseIpcHandler {
  readonly requests: RequestTable = {
    login: {
      label: 'Login failed',
      open: true,
      args: z.tuple([z.string(), z.string()]),
      run: async ([email, password]) => {
        logger.info('[Login] Attempting login');
        const user = await signInWithPassword(email, password, 'Login failed');
        logger.info('[Login] Login successful');
        // Comes before the report and the answer: if the session can't start, the page sees a
        // failed login, although the password was accepted, and no sign-in is reported.
        await startSession();
        reportSignIn('password');
        return user && { userId: user.id, roles: user.roles };
      },
      failure: unlabelled('[Login] Login error:'),
    },
    authenticate: {
      label: 'Authentication failed',
      open: true,
      args: z.tuple([z.string(), z.string()]),
      run: async ([email, password]) =>
        announceSignIn(await signInWithPassword(email, password, 'Authentication failed')),
    },
    // Staff are invited, not registered: the address gets a code, and the password goes nowhere.
    signUp: {
      label: 'Sign-up failed',
      open: true,
      args: z.tuple([z.string(), z.string()]),
      run: ([email]) => sendCode(email),
    },
    signInWithMagicLink: {
      label: 'Magic link failed',
      open: true,
      args: z.tuple([z.string(), z.string().optional()]),
      run: async ([email]) => {
        await sendCode(email);
        return { sent: true } as const;
      },
    },
    verifyMagicLink: {
      label: 'Magic link verify failed',
      open: true,
      args: z.tuple([z.string(), z.string()]),
      run: async ([email, code]) => {
        // The same wait as for a password: the code is verified only when no teardown is left to
        // end the session it opens.
        await teardownFinished();
        const result = await sdkAuthService.verifyMagicLink(email, code);
        const user = accepted(result, 'Magic link verification failed');
        // Stands after accepted, so a wrong or expired code isn't counted as a sign-in.
        reportSignIn('otp');
        return announceSignIn(user);
      },
    },
    completeLogin: { label: 'Post-login initialization failed', open: true, run: startSession },
    loginReady: {
      label: 'Deliver sign-in error',
      open: true,
      // Passes the page's id along with a way to reach that page, so a sign-in error goes to the
      // one that asked and isn't broadcast.
      run: (_, { page }) =>
        loginErrorDelivery.ready(page.id, (error) =>
          sendEvent(page, 'onAuthMagicLinkError', error),
        ),
    },
    resetPassword: {
      label: 'Failed to send reset email',
      open: true,
      args: z.tuple([z.string()]),
      run: ([email]) => requestReset(email, 'Password reset failed'),
      failure: unlabelled('[Login] Reset password error:'),
    },
    requestPasswordReset: {
      label: 'Password reset failed',
      open: true,
      args: z.tuple([z.string()]),
      run: ([email]) => requestReset(email, 'Password reset request failed'),
    },
    changePassword: {
      label: 'Password change failed',
      args: z.tuple([z.string().or(z.undefined()), z.string()]),
      // The default applies to undefined only. The schema lets undefined through but refuses null,
      // so the service gets a string in either place.
      run: async ([current = '', next]) => {
        accepted(await sdkAuthService.changePassword(current, next), 'Password change failed');
      },
      failure: unlabelled('[Login] Change password error:'),
    },
  };
}
