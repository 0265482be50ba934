import { join } from 'node:path';
import { logger } from '../../logger';
import { desktop } from '../../platform/current';
import { broadcast } from '../broadcast';
import { onHealthMediaPurge, withdrawnCacheKeys } from '../persistence/health/media-guard';
import { FileCacheService } from './file-cache-service';
import { cacheAddressOf, MEDIA_SCHEME, mediaSchemeHandler } from './media-scheme';
import { isS3Configured, objectStorageConfig } from './object-storage';

let activeCacheService: FileCacheService | null = null;

/** Opens the process's one media cache and serves it to the pages. Called once at start-up. */
export function installMediaCache(): void {
  const cache = new FileCacheService({ cacheDir: join(desktop().app.userData, 'file-cache') });
  activeCacheService = cache;
  // The windows first: a file that can't be deleted must not stay on screen.
  onHealthMediaPurge((allows) =>
    broadcast('onMediaWithdrawn', withdrawnCacheKeys(allows).map(cacheAddressOf)),
  );
  onHealthMediaPurge((allows) => cache.purgeWithdrawnHealthMedia(allows));
  desktop().app.onQuit(() => cache.flushCacheIndex());
  desktop().registerScheme(MEDIA_SCHEME, mediaSchemeHandler(cache));
  const access = isS3Configured(objectStorageConfig) ? 'configured' : 'not configured';
  logger.info(`[Media] Direct object-storage access is ${access}`);
}

export function mediaCache(): FileCacheService {
  if (!activeCacheService) throw new Error('The media cache is not open');
  return activeCacheService;
}

export const clearFileCacheIndex = (): void => activeCacheService?.forgetAccount();
