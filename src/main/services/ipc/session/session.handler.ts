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
    getSession: {
      label: 'Failed to get session',
      open: true,
      run: () => ({
        userId: sdkAuthService.getUserId(),
        companyId: mainSdkService.getEffectiveTenantId(),
        roles: sdkAuthService.getUserRoles(),
      }),
    },
  };
}
