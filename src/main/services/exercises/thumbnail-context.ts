import { randomUUID } from 'node:crypto';
import { captureIdentity } from '../sdk/identity-guard';
import { mainSdkService } from '../sdk/main-sdk-service';

export const THUMBNAIL_CONTEXT_CHANGED = 'THUMBNAIL_CONTEXT_CHANGED';
const CONTEXT_LIFETIME_MS = 10 * 60_000;

/** The session under which a page began to upload an exercise's thumbnail. */
interface ThumbnailContext {
  readonly senderId: number;
  holds(): boolean;
}

const thumbnailContexts = new Map<string, ThumbnailContext>();

class ThumbnailContextChangedError extends Error {
  readonly code = THUMBNAIL_CONTEXT_CHANGED;

  constructor() {
    super('Thumbnail context changed');
  }
}

/** Returns the id of a new context, which only this page may use. */
export function openThumbnailContext(senderId: number): string {
  for (const [id, context] of thumbnailContexts) {
    if (!context.holds()) thumbnailContexts.delete(id);
  }
  const id = randomUUID();
  const { userId, isSame } = captureIdentity();
  const clientContract = mainSdkService.getCurrentClientContractId();
  const sdk = mainSdkService.getSDK();
  const expiresAt = Date.now() + CONTEXT_LIFETIME_MS;
  const holds = () =>
    userId !== null &&
    mainSdkService.isAuthenticated() &&
    isSame() &&
    clientContract === mainSdkService.getCurrentClientContractId() &&
    sdk === mainSdkService.getSDK() &&
    Date.now() <= expiresAt;
  thumbnailContexts.set(id, { senderId, holds });
  return id;
}

/** Checks the page's context now, and returns the check to repeat after every wait. */
export function captureThumbnailUploadContext(senderId: number, contextId: unknown): () => void {
  const context = typeof contextId === 'string' ? thumbnailContexts.get(contextId) : undefined;
  const assertThumbnailContext = () => {
    if (context?.senderId !== senderId || !context.holds())
      throw new ThumbnailContextChangedError();
  };
  assertThumbnailContext();
  return assertThumbnailContext;
}
