import { mainSdkService } from './main-sdk-service';

/** Who was signed in when an operation began, and the test that it is still the same account. */
export interface CapturedIdentity {
  readonly userId: string | null;
  readonly companyId: string | null;
  isSame(): boolean;
  /**
   * Throws once the account is another one. To be called after every wait, except for a call of the
   * server, which fails by itself.
   */
  assertSame(message?: string): void;
}

export function captureIdentity(): CapturedIdentity {
  const userId = mainSdkService.getUserId();
  const companyId = mainSdkService.getEffectiveTenantId();
  const isSame = () =>
    mainSdkService.getUserId() === userId && mainSdkService.getEffectiveTenantId() === companyId;
  return {
    userId,
    companyId,
    isSame,
    assertSame(message = 'Identity changed') {
      if (!isSame()) throw new Error(message);
    },
  };
}
