import type { IpcResponse } from '@shared/ipc-response';
import { failureText } from '../services/ipc/failure';
import { serveRequests } from '../services/ipc/serve-requests';
import { logger } from '../services/logger';
import { reportSignIn } from '../services/performance/telemetry';
import { type AuthResult, authErrorEnvelope } from '../services/sdk/auth/auth-failure';
import { sdkAuthService } from '../services/sdk/auth/sdk-auth-service';
import { completePostLogin } from './post-login';

const text = (value: unknown): string => (typeof value === 'string' ? value : '');

function envelope(result: AuthResult, fallback: string): IpcResponse {
  if (!result.success) return authErrorEnvelope(result, fallback);
  return result.user
    ? { success: true, data: { userId: result.user.id, roles: result.user.roles } }
    : { success: true };
}

async function login(email: string, password: string): Promise<IpcResponse> {
  logger.info('[Login] Attempting login');
  const signedIn = envelope(await sdkAuthService.login(email, password), 'Login failed');
  if (!signedIn.success) return signedIn;
  logger.info('[Login] Login successful');
  const started = await completePostLogin();
  if (!started.success) return started;
  reportSignIn('password');
  return signedIn;
}

const guarded =
  (label: string, fallback: string, work: (...args: string[]) => Promise<IpcResponse>) =>
  async (_sender: unknown, ...args: unknown[]): Promise<IpcResponse> => {
    try {
      return await work(...args.map(text));
    } catch (error) {
      logger.error(label, error);
      return { success: false, error: failureText(error) || fallback };
    }
  };

export function registerSignInRequests(): void {
  serveRequests({
    login: guarded('[Login] Login error:', 'Login failed', login),
    'auth:completeLogin': () => completePostLogin(),
    changePassword: guarded(
      '[Login] Change password error:',
      'Password change failed',
      async (current = '', next = '') => {
        const result = await sdkAuthService.changePassword(current, next);
        return result.success ? { success: true } : envelope(result, 'Password change failed');
      },
    ),
    resetPassword: guarded(
      '[Login] Reset password error:',
      'Failed to send reset email',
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
