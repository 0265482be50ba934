import { createReadStream } from 'node:fs';
import { posix } from 'node:path';
import type { ChatMediaMetadata } from '@shared/chat/records';
import { isUuid } from '@shared/core/guards';
import { writableFileName } from '@shared/text/file-name';
import { z } from 'zod';
import { desktop } from '../../platform/current';
import type { DesktopWindow, FileFilter } from '../../platform/desktop';
import { ChatRestError } from '../chat/rest/chat-rest-error';
import { checked } from '../chat/rest/responses';
import { chooseFiles } from '../files/choose-files';
import { downloadToFile } from '../files/download-to-file';
import { cachedOriginal, cachedTranscoding } from '../files/fetch-media';
import { mediaCache } from '../files/media-cache';
import { MediaError, refuseWithdrawnMedia } from '../files/media-error';
import { saveFile } from '../files/save-file';
import { sdkAuthService } from '../sdk/auth/sdk-auth-service';
import type { CapturedIdentity } from '../sdk/identity-guard';
import { callServer, jsonOf } from '../sdk/server-call';
import { API_BASE_URL } from '../server-address';

const METADATA_LIMIT_MS = 15_000;

const IMAGES = ['jpg', 'jpeg', 'png', 'gif', 'webp'];
const VIDEOS = ['mp4', 'mov', 'avi'];
const DEFAULT_FILTERS: readonly FileFilter[] = [
  { name: 'Media', extensions: [...IMAGES, ...VIDEOS, 'mp3', 'wav', 'ogg', 'pdf', 'doc', 'docx'] },
  { name: 'Images', extensions: IMAGES },
  { name: 'Videos', extensions: VIDEOS },
  { name: 'All Files', extensions: ['*'] },
];

const metadataSchema = z.looseObject({
  mime_type: z.string().nullish(),
  original_file_name: z.string().nullish(),
});

/** The chosen path, which may then be uploaded; undefined when the user cancels. */
export async function chooseAttachment(
  parent: DesktopWindow,
  filters = DEFAULT_FILTERS,
): Promise<string | undefined> {
  const [path] = await chooseFiles(parent, { filters });
  return path;
}

interface Download {
  /** An address, or a media id. */
  readonly source: string;
  readonly fileName?: string;
  readonly title?: string;
  readonly parent: DesktopWindow;
}

/** Unlike our own media, those of a message may lie on a server without HTTPS. */
function webAddress(address: string): URL {
  const url = new URL(address);
  if (!['https:', 'http:'].includes(url.protocol)) throw new Error('Only HTTP(S) URLs are allowed');
  return url;
}

/** A copy of the file itself would be private, as ours are, also in a shared folder. */
const writeCopy = (source: string, target: string): Promise<void> =>
  saveFile(target, createReadStream(source));

/**
 * Saves a medium where the user wants it; false when they cancel. What a page shows is in the cache,
 * so saving that waits for no server.
 */
export async function downloadMedia(
  account: CapturedIdentity,
  { source, fileName = '', title, parent }: Download,
): Promise<boolean> {
  refuseWithdrawnMedia(source);
  const url = webAddress(isUuid(source) ? `${API_BASE_URL}/api/v2/media/${source}` : source);
  // The sender chose the name, so it must not choose the folder too.
  const proposed =
    writableFileName(fileName) || writableFileName(posix.basename(url.pathname)) || 'download';
  const path = await desktop().dialogs.save({ parent, title, proposed });
  if (!path) return false;
  account.assertSame();
  const request = { source, category: 'chat' } as const;
  const cached = cachedOriginal(account, request);
  if (cached) {
    await writeCopy(cached, path);
    return true;
  }
  const token = (await sdkAuthService.getAccessToken()) ?? undefined;
  account.assertSame();
  await mediaCache().withTemporaryFile(async (copy) => {
    const saved = await downloadToFile(url.href, copy, {
      apiBaseUrl: API_BASE_URL,
      token,
      checkAddress: webAddress,
    }).then(
      () => copy,
      (cause) => {
        if (cause instanceof MediaError)
          throw new Error(`Download failed: HTTP ${cause.status}`, { cause });
        const transcoding = account.isSame() && cachedTranscoding(account, request);
        if (!transcoding) throw cause;
        return transcoding;
      },
    );
    account.assertSame();
    await writeCopy(saved, path);
  });
  return true;
}

export async function getMediaMetadata(mediaId: string): Promise<ChatMediaMetadata> {
  if (!isUuid(mediaId)) throw new Error('Invalid media ID');
  const token = await sdkAuthService.getAccessToken();
  if (!token) throw new ChatRestError('User not authenticated', 401);
  const response = await callServer(
    `${API_BASE_URL}/api/v1/media/${mediaId}/meta`,
    { headers: { Authorization: `Bearer ${token}` }, redirect: 'error' },
    METADATA_LIMIT_MS,
  );
  if (!response.ok) throw new ChatRestError('Could not load attachment metadata', response.status);
  return checked(metadataSchema, await jsonOf(response));
}
