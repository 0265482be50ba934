/*
 * Serves file picking, uploads, downloads, deletion and the media cache to the pages. Schemas
 * check the arguments, and the run functions pass them to the file modules together with the
 * account, window or page of the request. Errors mostly end in failure, which logs them and sends
 * only a message; uploads and media fetches add cases in which a code is kept, so that a page can
 * react to it.
 */
import { failureText } from '@shared/core/failure-text';
import { failedResponse, type IpcFailure } from '@shared/core/ipc-response';
import { MEDIA_CATEGORIES } from '@shared/media/media-category';
import { z } from 'zod';
import { logger } from '../../../logger';
import { sendEvent } from '../../broadcast';
import {
  captureThumbnailUploadContext,
  THUMBNAIL_CONTEXT_CHANGED,
} from '../../exercises/thumbnail-context';
import { chooseFiles } from '../../files/choose-files';
import { downloadFile, permittedDownloadPath } from '../../files/download-file';
import { fetchMedia } from '../../files/fetch-media';
import { mediaCache } from '../../files/media-cache';
import { MediaError } from '../../files/media-error';
import { UploadRefused, uploadMedia } from '../../files/multipart-upload';
import { ObjectStorageService } from '../../files/object-storage';
import { captureUploadContext, UploadContextChangedError } from '../../files/upload-context';
import { isAccountContextChange } from '../../sdk/contracts-api-error';
import { mainSdkService } from '../../sdk/main-sdk-service';
import { expectedIdentity } from '../arguments';
import { BaseIpcHandler } from '../base-ipc-handler';
import { refuse } from '../failure';
import type { RequestTable } from '../request-table';

const storageHandle = z.object({
  id: z.string('Invalid media ID'),
  storagePath: z.string().optional(),
  storageUrl: z.string().optional(),
  bucketName: z.string().optional(),
});

/**
 * Unknown keys are refused here, whereas storageHandle, a plain object schema, drops them and
 * passes.
 */
const selectOptions = z.strictObject({
  filters: z.array(z.object({ name: z.string(), extensions: z.array(z.string()) })).optional(),
  multiple: z.boolean().optional(),
});

/** The message alone: the code of a file-system error would mean nothing to a page. */
function failure(error: unknown, label: string): IpcFailure {
  logger.error(`[FileStorageIpcHandler] ${label} error:`, error);
  // An account change gets one fixed text, whatever the error itself says.
  const message = isAccountContextChange(error) ? 'Identity changed' : failureText(error);
  return { success: false, error: message };
}

/**
 * The only codes that an upload failure passes on to the page.
 */
const CONTEXT_CHANGES = ['UPLOAD_CONTEXT_CHANGED', THUMBNAIL_CONTEXT_CHANGED];

/**
 * A refused upload returns its own message without a log line. Anything else is logged, after
 * errors caused by a change of account have been replaced by a single kind.
 */
function uploadFailure(thrown: unknown, label: string): IpcFailure {
  if (thrown instanceof UploadRefused) return { success: false, error: thrown.message };
  // Being signed out counts as a change of account too. A network error that arrives after
  // sign-out is therefore reported as a changed context and not as a network error.
  const isOtherAccount = isAccountContextChange(thrown) || !mainSdkService.getUserId();
  const error = isOtherAccount ? new UploadContextChangedError() : thrown;
  // This response is built only to read the code from it. A code outside the list is left out of
  // the result, and an error without one falls back to '', which is not in the list either.
  const { code = '' } = failedResponse(error);
  return { ...failure(error, label), ...(CONTEXT_CHANGES.includes(code) && { code }) };
}

/** Files and media: picking, uploading, downloading and the media cache. */
export class FileStorageIpcHandler extends BaseIpcHandler {
  readonly #storage = new ObjectStorageService();

  readonly requests: RequestTable = {
    fetchMedia: {
      label: 'Fetch media',
      args: z.tuple([
        z.string().min(1),
        z.enum(MEDIA_CATEGORIES),
        z.boolean().optional(),
        z.boolean().optional(),
      ]),
      run: ([source, category, playback, forceRefresh], { account }) =>
        fetchMedia(account, { source, category, playback, forceRefresh }),
      // A MediaError keeps what failedResponse takes from it and is not logged here; other errors
      // are logged and reduced to their message.
      failure: (error, label) =>
        error instanceof MediaError ? failedResponse(error) : failure(error, label),
    },

    selectFile: {
      label: 'File selection',
      args: z.tuple([selectOptions.optional()]),
      run: ([options], { window }) => chooseFiles(window, options),
      failure,
    },

    uploadViaServer: {
      label: 'Server upload',
      args: z.tuple([
        z.string('File path is required'),
        z.string().optional(),
        expectedIdentity.optional(),
      ]),
      run([filePath, thumbnailContextId, expected], { page }) {
        // The contexts are captured before the upload begins, so that later checks compare with
        // the state at the time of the request. The callback lets uploadMedia repeat them at
        // moments of its own choosing.
        const checks = [captureUploadContext(expected)];
        // Only undefined means that no thumbnail is involved. An empty id is still captured, and
        // so has to pass the check.
        if (thumbnailContextId !== undefined) {
          checks.push(captureThumbnailUploadContext(page.id, thumbnailContextId));
        }
        return uploadMedia(filePath, () => {
          for (const check of checks) check();
        });
      },
      failure: uploadFailure,
    },

    downloadFile: {
      label: 'Download',
      args: z.tuple([storageHandle, z.string().optional()]),
      run([handle, savePath], { account, page }) {
        // Undefined and null differ here: undefined means that no path was given and the download
        // goes on, while null means that the path was not permitted.
        const target = savePath ? permittedDownloadPath(savePath) : undefined;
        if (target === null) {
          refuse({ success: false, error: 'Save path is outside permitted directories' });
        }
        return downloadFile(account, {
          handle,
          target,
          onProgress: (progress) => sendEvent(page, 'onFileDownloadProgress', progress),
        });
      },
      failure,
    },

    deleteFile: {
      label: 'Delete',
      args: z.tuple([storageHandle.partial()]),
      run: async ([{ id, storagePath, bucketName }]) => {
        // The stored object goes first. If its deletion throws, the cached copy stays, since the
        // line that removes it is not reached. Without a path or a configured storage, only the
        // cache entry is removed.
        if (storagePath && this.#storage.isConfigured)
          await this.#storage.deleteFile(storagePath, bucketName);
        if (id) mediaCache().removeFromCache(id);
      },
      failure,
    },

    getPresignedUrl: {
      label: 'Presigned URL',
      args: z.tuple([z.string(), z.int().positive().optional(), z.string().optional()]),
      // The checked tuple is spread as it stands, so the order in the schema has to match the
      // parameters of getPresignedUrl.
      run: (args) => this.#storage.getPresignedUrl(...args),
      failure,
    },

    isFileCached: {
      label: 'Check cached',
      args: z.tuple([z.string()]),
      run: ([key]) => mediaCache().isCached(key),
      failure,
    },
    getFileCacheStats: {
      label: 'Get cache stats',
      run: () => mediaCache().getCacheStats(),
      failure,
    },
    clearFileCache: { label: 'Clear cache', run: () => mediaCache().clearCache(), failure },
  };
}
