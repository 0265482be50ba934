import type { MagicLinkErrorPayload } from '@shared/bridge/members/session';
import type { IpcFailure } from '@shared/core/ipc-response';
import { logger } from '../logger';
import { loggedAddress } from '../platform/external-address';
import { sendEvent } from '../services/broadcast';
import { reportSignIn } from '../services/performance/telemetry';
import { sdkStorage } from '../services/persistence/sdk-storage';
import { authErrorEnvelope } from '../services/sdk/auth/auth-failure';
import { sdkAuthService } from '../services/sdk/auth/sdk-auth-service';
import { loginErrorDelivery } from '../windows/login-error-delivery';
import { shellWindows } from '../windows/shell-windows';
import { confirmAccountSwitch, createAccountSwitchGuard } from './account-switch';
import { startNewSession } from './post-login';
import { teardownForAccountSwitch } from './sign-out';
import { teardownFinished } from './teardown';

/** No page awaits a link's outcome: a refusal reaches them as an event. */
function sendMagicLinkError({ error, code, status }: IpcFailure): void {
  const payload: MagicLinkErrorPayload = {
    error: error || 'Verification failed',
    ...(code && { code }),
    ...(status !== undefined && { status }),
  };
  for (const { page } of shellWindows()) sendEvent(page, 'onAuthMagicLinkError', payload);
  loginErrorDelivery.report(payload);
}

/** Known from the sign-in itself, and after a restart from the user's own profile. */
function signedInEmail(): string | null {
  const userId = sdkAuthService.getSignedInUserId();
  const email = userId ? sdkStorage.getRowById('profiles', userId)?.email : null;
  return sdkAuthService.getSignedInEmail() ?? (typeof email === 'string' ? email : null);
}

const guard = createAccountSwitchGuard(
  {
    signedInUserId: () => sdkAuthService.getSignedInUserId(),
    signedInEmail,
    mirrorOwnerId: () => sdkStorage.getMirrorOwner(),
    confirm: confirmAccountSwitch,
    teardown: teardownForAccountSwitch,
  },
  (decision) => logger.info('[Auth] Magic-link account check:', decision),
);

/** Where no window shows at first, people open a link again; its code is accepted only once. */
const underWay = new Set<string>();

/** Signs in by an emailed link, which the operating system hands over. */
export async function handleAuthCallback(callbackUrl: string): Promise<void> {
  if (underWay.has(callbackUrl)) return;
  underWay.add(callbackUrl);
  logger.info('[Auth] handleAuthCallback:', loggedAddress(callbackUrl));
  try {
    const query = URL.canParse(callbackUrl) ? new URL(callbackUrl).searchParams : null;
    const email = query?.get('email');
    const code = query?.get('code');
    if (!email || !code) {
      logger.warn('[Auth] Deep-link missing email or code params');
      return;
    }
    const result = await sdkAuthService.verifyMagicLink(email, code, {
      // A sign-out that is still running would take the new session with it.
      beforeAdopt: (incoming) => teardownFinished().then(() => guard(incoming)),
    });
    if (!result.success) {
      if (result.errorCode === 'ACCOUNT_SWITCH_CANCELLED') {
        logger.info('[Auth] Account switch declined, staying signed in');
        return;
      }
      logger.warn('[Auth] Magic-link verification failed:', result.error);
      sendMagicLinkError(authErrorEnvelope(result, 'Verification failed'));
      return;
    }
    logger.info('[Auth] Magic-link verified — user authenticated');
    const started = await startNewSession();
    if (started.success) reportSignIn('magic_link');
    else sendMagicLinkError(started);
  } catch (error) {
    logger.error('[Auth] handleAuthCallback error:', error);
  } finally {
    underWay.delete(callbackUrl);
  }
}
