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

/** Picking, uploading and downloading files and media. */
export const fileMembers = {
  selectFile: request<[options?: FileSelectOptions], readonly string[]>('file-storage:select-file'),
  uploadViaServer: request<
    [filePath: string, thumbnailContextId?: string, expected?: ExpectedIdentity],
    UploadedMedia
  >('file-storage:upload-via-server'),
  downloadFile: request<[file: unknown, savePath?: string], string>('file-storage:download'),
  /** False when the user cancels the dialog. */
  saveFileAs: request<[fileName: string, content: string | Uint8Array], boolean>(
    'file-storage:save-as',
  ),
  deleteFile: request<[file: unknown]>('file-storage:delete'),
  getPresignedUrl: request<[storagePath: string, expiresInSeconds?: number], string>(
    'file-storage:get-presigned-url',
  ),
  fetchMedia: request<
    [source: string, category: MediaCategory, playback?: boolean, refresh?: boolean],
    string
  >('file-storage:fetch-media'),
  onFileDownloadProgress: event<unknown>('file-storage:download-progress'),
};
