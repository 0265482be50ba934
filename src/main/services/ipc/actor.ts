import { isUuid } from '@shared/core/guards';
import { sdkAuthService } from '../sdk/auth/sdk-auth-service';

/** Is the account that a page believes to act for the signed-in one? */
export function actorMatches(id: unknown): boolean {
  return isUuid(id) && id === sdkAuthService.getUserId();
}
