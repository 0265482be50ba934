import { randomUUID } from 'node:crypto';
import { captureIdentity } from '../sdk/identity-guard';
import { mainSdkService } from '../sdk/main-sdk-service';

export const THUMBNAIL_CONTEXT_CHANGED = 'THUMBNAIL_CONTEXT_CHANGED';
const CONTEXT_LIFETIME_MS = 10 * 60_000;

/** The session under which a page began to upload an exercise's thumbnail. */
interface ThumbnailContext {
  readonly senderId: number;
  readonly actor: string | null;
  readonly tenant: string | null;
  readonly clientContract: string | null;
  readonly sdk: unknown;
  readonly expiresAt: number;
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
  const now = Date.now();
  for (const [id, { expiresAt }] of thumbnailContexts) {
    if (now > expiresAt) thumbnailContexts.delete(id);
  }
  const id = randomUUID();
  const { userId, companyId } = captureIdentity();
  thumbnailContexts.set(id, {
    senderId,
    actor: userId,
    tenant: companyId,
    clientContract: mainSdkService.getCurrentClientContractId(),
    sdk: mainSdkService.getSDK(),
    expiresAt: now + CONTEXT_LIFETIME_MS,
  });
  return id;
}

function assertThumbnailContext(context: ThumbnailContext): void {
  const holds =
    context.actor !== null &&
    mainSdkService.isAuthenticated() &&
    context.actor === mainSdkService.getUserId() &&
    context.tenant === mainSdkService.getEffectiveTenantId() &&
    context.clientContract === mainSdkService.getCurrentClientContractId() &&
    context.sdk === mainSdkService.getSDK() &&
    Date.now() <= context.expiresAt;
  if (!holds) throw new ThumbnailContextChangedError();
}

/** Checks the page's context now, and returns the check to repeat after every wait. */
export function captureThumbnailUploadContext(senderId: number, contextId: unknown): () => void {
  const context = typeof contextId === 'string' ? thumbnailContexts.get(contextId) : undefined;
  if (context?.senderId !== senderId) throw new ThumbnailContextChangedError();
  assertThumbnailContext(context);
  return () => assertThumbnailContext(context);
}
