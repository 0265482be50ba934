/*
 * Gives a media request its token inside the retried attempt, so a second try asks for the token
 * again.
 */
import { sdkAuthService } from '../sdk/auth/sdk-auth-service';
import type { CapturedIdentity } from '../sdk/identity-guard';
import { mainSdkService } from '../sdk/main-sdk-service';
import { isUnauthorized } from './media-error';

/** Runs a media request with the account's access token, and once more after a 401. */
export function withMediaToken<T>(
  account: CapturedIdentity,
  request: (token: string) => Promise<T>,
): Promise<T> {
  const attempt = async () => {
    const token = await sdkAuthService.getAccessToken();
    // The account may have changed during the wait; its successor's token must not be sent with
    // this request.
    account.assertSame();
    if (!token) throw new Error('Not authenticated');
    const result = await request(token);
    account.assertSame();
    return result;
  };
  return mainSdkService.withAuthRetry('Media request', attempt, isUnauthorized);
}
