import type { MediaCategory } from '../../media/media-category';
import { event, request } from '../member';
import type { ExpectedIdentity } from './session';

export interface FileSelectOptions {
  readonly filters?: readonly { readonly name: string; readonly extensions: readonly string[] }[];
  readonly multiple?: boolean;
}

/** What the server keeps of an uploaded file. */
export interface UploadedMedia {
  readonly id: string;
  readonly url: string;
  readonly thumbnail_url?: string;
  readonly filename: string;
  readonly size: number;
  readonly mime_type: string;
  readonly media_type: string;
}

/** Names a stored file. Without direct access to the object storage, the media id is enough. */
export interface FileStorageHandle {
  readonly id: string;
  readonly storagePath?: string | undefined;
  readonly storageUrl?: string | undefined;
  readonly bucketName?: string | undefined;
}

export interface FileDownloadProgress {
  readonly fileId: string;
  readonly loaded: number;
  /** Null when the host doesn't say. */
  readonly total: number | null;
}

export interface MediaCacheStats {
  readonly totalFiles: number;
  readonly totalSizeBytes: number;
  readonly oldestFile?: Date | undefined;
  readonly newestFile?: Date | undefined;
}

export const fileMembers = {
  selectFile: request<[options?: FileSelectOptions], readonly string[]>('file-storage:select-file'),
  uploadViaServer: request<
    [filePath: string, thumbnailContextId?: string, expected?: ExpectedIdentity],
    UploadedMedia
  >('file-storage:upload-via-server'),
  /** False when the user cancels the dialog. */
  saveFileAs: request<[fileName: string, content: string | Uint8Array], boolean>(
    'file-storage:save-as',
  ),
  downloadFile: request<[file: FileStorageHandle, savePath?: string], string>(
    'file-storage:download',
  ),
  deleteFile: request<[file: Partial<FileStorageHandle>]>('file-storage:delete'),
  getPresignedUrl: request<
    [storagePath: string, expiresInSeconds?: number, bucketName?: string],
    string
  >('file-storage:get-presigned-url'),
  fetchMedia: request<
    [source: string, category: MediaCategory, playback?: boolean, refresh?: boolean],
    string
  >('file-storage:fetch-media'),
  /** The addresses that the media cache no longer serves, since a consent was withdrawn. */
  onMediaWithdrawn: event<readonly string[]>('file-storage:media-withdrawn'),
  onFileDownloadProgress: event<FileDownloadProgress>('file-storage:download-progress'),
};
