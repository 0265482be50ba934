import type { ExpectedIdentity } from '@shared/bridge/members/session';
import { captureIdentity } from '../sdk/identity-guard';
import { mainSdkService } from '../sdk/main-sdk-service';

export class UploadContextChangedError extends Error {
  readonly code = 'UPLOAD_CONTEXT_CHANGED';

  constructor() {
    super('Upload context changed');
  }
}

/**
 * Returns the check that an upload still runs in the session in which it began. Signing out and
 * in again as the same user counts as a change.
 */
export function captureUploadContext(expected?: ExpectedIdentity): () => void {
  const { userId, isSame } = captureIdentity();
  const sdk = mainSdkService.getSDK();
  const isExpected =
    expected === undefined ||
    (expected.userId === userId && expected.companyId === mainSdkService.getCompanyId());
  return () => {
    const isSameSession = mainSdkService.isAuthenticated() && mainSdkService.getSDK() === sdk;
    if (!userId || !isExpected || !isSame() || !isSameSession) {
      throw new UploadContextChangedError();
    }
  };
}
