/*
 * Tells a page who is signed in and renews the token on request. The user and roles come from the
 * auth service, the tenant from the main SDK service. A renewal answers false both when the
 * service reports no success and when it throws, so a page has one value to test.
 */
import { logger } from '../../../logger';
import { sdkAuthService } from '../../sdk/auth/sdk-auth-service';
import { mainSdkService } from '../../sdk/main-sdk-service';
import { BaseIpcHandler } from '../base-ipc-handler';
import type { RequestTable } from '../request-table';

/** Who is signed in, if anybody. */
export class SessionIpcHandler extends BaseIpcHandler {
  readonly requests: RequestTable = {
    isAuthenticated: {
      label: 'Failed to check authentication',
      open: true,
      run: () => sdkAuthService.isAuthenticated(),
    },
    getUserId: { label: 'Failed to get user', open: true, run: () => sdkAuthService.getUserId() },
    refreshToken: {
      label: 'Refresh token',
      run: async () => {
        logger.info('[IPC] Refreshing authentication token');
        const refreshed = await sdkAuthService.refreshToken();
        logger.info(`[IPC] Token refresh ${refreshed ? 'successful' : 'failed'}`);
        return refreshed;
      },
      failure: (error) => {
        logger.warn('[IPC] Token refresh error:', error);
        return false;
      },
    },
    getSession: {
      label: 'Failed to get session',
      open: true,
      // Reads all three values in one synchronous run, so the account can't change between them.
      run: () => ({
        userId: sdkAuthService.getUserId(),
        companyId: mainSdkService.getEffectiveTenantId(),
        roles: sdkAuthService.getUserRoles(),
      }),
    },
  };
}
