import { mainSdkService } from './main-sdk-service';

export interface SessionIdentity {
  readonly userId: string | null;
  /** The effective company. */
  readonly companyId: string | null;
  /** Sorted, so that two identities compare as JSON. */
  readonly roles: readonly string[];
}

export const sessionIdentity = (): SessionIdentity => ({
  userId: mainSdkService.getUserId(),
  companyId: mainSdkService.getEffectiveTenantId(),
  roles: mainSdkService.getUserRoles().toSorted(),
});
