import { sdkStorage } from '../persistence/sdk-storage';
import { mainSdkService } from './main-sdk-service';

/** False while a session begins or ends: the store may be closed, or still another account's. */
export function isOwnMirror(): boolean {
  const userId = mainSdkService.getUserId();
  return userId !== null && sdkStorage.getMirrorOwner() === userId;
}
