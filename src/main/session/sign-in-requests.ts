/*
 * Answers the pages' requests to sign in, to finish a sign-in, and to change or reset a password.
 * Each is passed on to a service, and a refusal by `sdkAuthService` comes back as a failed
 * response, not as an exception. A password sign-in has two parts in a fixed order: the
 * credentials are checked first, and only then does `completePostLogin` run.
 */
import type { IpcResponse } from '@shared/bridge/ipc-response';
import { logger } from '../logger';
import { guarded, logged } from '../services/ipc/guarded';
import { serveMembers } from '../services/ipc/serve-members';
import { reportSignIn } from '../services/performance/telemetry';
import { authErrorEnvelope } from '../services/sdk/auth/auth-failure';
import { sdkAuthService } from '../services/sdk/auth/sdk-auth-service';
import { completePostLogin } from './post-login';

interface SignedIn {
  readonly userId: string;
  readonly roles: readonly string[];
}

async function login(email = '', password = ''): Promise<IpcResponse<SignedIn>> {
  logger.info('[Login] Attempting login');
  const result = await sdkAuthService.login(email, password);
  if (!result.success) return authErrorEnvelope(result, 'Login failed');
  logger.info('[Login] Login successful');
  const started = await completePostLogin();
  // The credentials were accepted, yet this failure becomes the answer, and telemetry hears of no
  // sign-in.
  if (!started.success) return started;
  reportSignIn('password');
  // Without a user in the result it is still a success; `data` is then left out.
  return {
    success: true,
    ...(result.user && { data: { userId: result.user.id, roles: result.user.roles } }),
  };
}

export function registerSignInRequests(): void {
  serveMembers({
    login: guarded(logged('[Login] Login error:', 'Login failed'), login),
    // Runs the second part of `login` alone: it takes no credentials and reports no sign-in.
    completeLogin: () => completePostLogin(),
    changePassword: guarded(
      logged('[Login] Change password error:', 'Password change failed'),
      async (current = '', next = '') => {
        const result = await sdkAuthService.changePassword(current, next);
        return result.success
          ? { success: true }
          : authErrorEnvelope(result, 'Password change failed');
      },
    ),
    resetPassword: guarded(
      logged('[Login] Reset password error:', 'Failed to send reset email'),
      async (email = '') => {
        logger.info('[Login] Password reset requested');
        const result = await sdkAuthService.requestPasswordReset(email);
        return result.success
          ? { success: true }
          : { success: false, error: result.error || 'Password reset failed' };
      },
    ),
  });
}
