import { isUuid } from '@shared/core/guards';
import { sdkAuthService } from '../sdk/auth/sdk-auth-service';

/** Whether the account that a page claims to act for is the signed-in one. */
export function actorMatches(id: unknown): boolean {
  return isUuid(id) && id === sdkAuthService.getUserId();
}
