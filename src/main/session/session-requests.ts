import { desktop } from '../platform/current';
import { serveRequests } from '../services/ipc/serve-requests';
import { sdkAuthService } from '../services/sdk/auth/sdk-auth-service';
import { mainSdkService } from '../services/sdk/main-sdk-service';
import { countPendingWork } from './pending-work';

/** Who is signed in, and what still waits to be sent. */
export function registerSessionRequests(): void {
  serveRequests({
    'app:getVersion': () => desktop().app.version,
    'auth:getUserId': () => ({ success: true, data: sdkAuthService.getUserId() }),
    'auth:getSession': () => ({
      success: true,
      data: {
        userId: sdkAuthService.getUserId(),
        companyId: mainSdkService.getEffectiveTenantId(),
        roles: sdkAuthService.getUserRoles(),
      },
    }),
    'auth:refreshToken': () => sdkAuthService.refreshToken(),
    'mutations:getQueueCount': () => ({ success: true, data: countPendingWork() }),
  });
}
