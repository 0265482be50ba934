/*
 * Answers requests about the running version, the signed-in account and its unsent work. Values
 * are read anew at each request, so an answer follows a change of account without registering
 * again.
 */
import { desktop } from '../platform/current';
import { serveMembers } from '../services/ipc/serve-members';
import { sdkAuthService } from '../services/sdk/auth/sdk-auth-service';
import { mainSdkService } from '../services/sdk/main-sdk-service';
import { countPendingWork } from './pending-work';

/** Who is signed in, and what still waits to be sent. */
export function registerSessionRequests(): void {
  serveMembers({
    getAppVersion: () => desktop().app.version,
    getUserId: () => ({ success: true, data: sdkAuthService.getUserId() }),
    getSession: () => ({
      success: true,
      data: {
        userId: sdkAuthService.getUserId(),
        companyId: mainSdkService.getEffectiveTenantId(),
        roles: sdkAuthService.getUserRoles(),
      },
    }),
    // Succeeds even when a source can't be counted, because `countPendingWork` enters such a
    // source as 0.
    getMutationQueueCount: () => ({ success: true, data: countPendingWork() }),
  });
}
