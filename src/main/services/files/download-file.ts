/*
 * Delivers a media file to a path outside the cache or into the cache itself, and returns where it
 * lies. A copy that is already cached needs no request. Otherwise the bytes go to a temporary
 * file, which is passed on only after the whole transfer and a check of the account. They come
 * from object storage if that is configured and the path there is known, else from the server.
 */
import { resolve } from 'node:path';
import type { FileDownloadProgress, FileStorageHandle } from '@shared/bridge/members/files';
import { WINDOWS_DEVICE } from '@shared/text/file-name';
import { desktop } from '../../platform/current';
import type { CapturedIdentity } from '../sdk/identity-guard';
import { mainSdkService } from '../sdk/main-sdk-service';
import { downloadToFile } from './download-to-file';
import { appDataRoot } from './issued-paths';
import { liesWithin } from './locations';
import { mediaCache } from './media-cache';
import { refuseWithdrawnMedia } from './media-error';
import { serverMediaUrl } from './media-url';
import { ObjectStorageService } from './object-storage';
import { saveCopy } from './save-copy';
import { withMediaToken } from './with-media-token';

/**
 * Neither dots nor separators, so an id can't lead out of a folder. At most 128 characters.
 */
const MEDIA_ID = /^[a-z0-9][\w-]{0,127}$/i;

/** The absolute form of a save path, or null if it's not ours to write. Pages know no folders. */
export function permittedDownloadPath(savePath: string): string | null {
  const { paths } = desktop().app;
  // A relative path is placed in the downloads folder, but an absolute one replaces it and "../"
  // climbs out of it. So the resolved path is checked, not the given one.
  const target = resolve(paths.downloads, savePath);
  const folders = [paths.downloads, paths.temporary, appDataRoot()];
  return folders.some((folder) => liesWithin(folder, target)) ? target : null;
}

interface Download {
  readonly handle: FileStorageHandle;
  /** A permitted path. Without one the file goes into the cache. */
  readonly target: string | undefined;
  readonly onProgress: (progress: FileDownloadProgress) => void;
}

/** Returns where the file now is. */
export async function downloadFile(account: CapturedIdentity, download: Download): Promise<string> {
  const { handle, target } = download;
  // The id becomes a file name.
  if (!MEDIA_ID.test(handle.id) || WINDOWS_DEVICE.test(handle.id)) {
    throw new Error('Invalid media ID');
  }
  // Comes before the look into the cache, which may still hold a file that has been withdrawn.
  refuseWithdrawnMedia(handle.id, handle.storageUrl, handle.storagePath);
  const cache = mediaCache();
  const cached = cache.getCachedFilePath(handle.id);
  if (cached) return target ? saveCopy(cached, target) : cached;
  return cache.withTemporaryFile(async (path) => {
    await transfer(account, download, path);
    // A transfer can outlast the session, and its file must not be stored under the next account.
    account.assertSame();
    if (target) return saveCopy(path, target);
    return cache.cacheFile(handle.id, path, handle.storageUrl || handle.storagePath || handle.id);
  });
}

async function transfer(account: CapturedIdentity, download: Download, path: string) {
  const { handle, target, onProgress } = download;
  const apiBaseUrl = mainSdkService.getApiBaseUrl();
  let reported: number | undefined;
  // Only a file for the cache is limited in size; one with a target may be as large as it is.
  const options = {
    apiBaseUrl,
    maxBytes: target ? undefined : mediaCache().maxSizeBytes,
    // One event for each percent, or each mebibyte of a file whose size is unknown.
    onProgress(loaded: number, total: number | null) {
      // Of 1000 bytes, both 125 and 129 make step 12, so the second isn't reported. The first
      // chunk is, even at step 0.
      const step = Math.floor(total ? (loaded / total) * 100 : loaded / 2 ** 20);
      if (step !== reported) onProgress({ fileId: handle.id, loaded, total });
      reported = step;
    },
  };
  const storage = new ObjectStorageService();
  if (storage.isConfigured && handle.storagePath) {
    // The signed address carries its own permission, so no token goes with it.
    const signed = await storage.getPresignedUrl(handle.storagePath, undefined, handle.bucketName);
    return downloadToFile(signed, path, options);
  }
  return withMediaToken(account, (token) =>
    downloadToFile(serverMediaUrl(handle.id, apiBaseUrl), path, { ...options, token }),
  );
}
