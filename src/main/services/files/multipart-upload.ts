import { readFile, stat } from 'node:fs/promises';
import { basename, extname } from 'node:path';
import type { UploadedMedia } from '@shared/bridge/members/files';
import { CHAT_MAX_ATTACHMENT_BYTES, CHAT_UPLOAD_MIME_BY_EXTENSION } from '@shared/chat/media';
import { asArray, asRecord, isText, parseJson } from '@shared/core/guards';
import { sdkAuthService } from '../sdk/auth/sdk-auth-service';
import { mainSdkService } from '../sdk/main-sdk-service';
import { callServer } from '../sdk/server-call';
import { throughCuts } from '../sdk/through-cuts';
import { API_BASE_URL } from '../server-address';
import { uploadPathError } from './issued-paths';
import { isUnauthorized, MediaError } from './media-error';
import { sniffMediaMimeType } from './sniff-media-type';

const RESPONSE_LIMIT_MS = 30_000;
/** What a poor mobile link still manages. Only below it does a server count as hanging. */
const SLOWEST_BYTES_PER_MS = 16;

/** An upload that was turned down for a reason that the user can act on; nothing to log. */
export class UploadRefused extends Error {}

/** What may be uploaded for one purpose. */
export interface UploadKind {
  readonly maxBytes: number;
  /** The refusal of a larger file. */
  readonly tooLarge: string;
  /** The content type for a lower-case extension without its dot. */
  typeOf(extension: string): string;
}

const ATTACHMENT: UploadKind = {
  maxBytes: CHAT_MAX_ATTACHMENT_BYTES,
  tooLarge: `File is too large. Maximum upload size is ${CHAT_MAX_ATTACHMENT_BYTES / 2 ** 20} MiB.`,
  typeOf: (extension) => CHAT_UPLOAD_MIME_BY_EXTENSION.get(extension) ?? 'application/octet-stream',
};

/**
 * Uploads a file that the user chose, or that we wrote, and returns the server's media record.
 * `assertCurrent` runs after every wait and throws once the upload must not go on.
 */
export async function uploadMedia(
  filePath: string,
  assertCurrent: () => void,
  kind = ATTACHMENT,
): Promise<UploadedMedia> {
  const step = <T>(work: Promise<T>) => work.finally(assertCurrent);
  assertCurrent();
  const refusal = uploadPathError(filePath);
  if (refusal) throw new UploadRefused(refusal);

  const send = async () => {
    const token = await step(sdkAuthService.getAccessToken());
    if (!token) throw new UploadRefused('Not authenticated');
    const file = await step(readForUpload(filePath, kind));
    const body = new FormData();
    // Quotes and line breaks in the name are escaped.
    body.append('file', file, basename(filePath));
    const headers = { 'X-Media-Purpose': 'company', Authorization: `Bearer ${token}` };
    const url = `${API_BASE_URL}/api/v2/media/upload`;
    const limitMs = RESPONSE_LIMIT_MS + file.size / SLOWEST_BYTES_PER_MS;
    const response = await step(callServer(url, { method: 'POST', headers, body }, limitMs));
    if (response.status === 413) throw new UploadRefused(kind.tooLarge);
    const text = await step(response.text());
    if (response.ok) return JSON.parse(text);
    const message = extractUploadErrorMessage(response.status, parseJson(text) ?? text);
    throw new MediaError(message, response.status);
  };
  const upload = () => mainSdkService.withAuthRetry('Media upload', send, isUnauthorized);
  // A second copy on the server is one that no record names.
  return throughCuts(upload);
}

async function readForUpload(filePath: string, kind: UploadKind): Promise<Blob> {
  if ((await stat(filePath)).size > kind.maxBytes) throw new UploadRefused(kind.tooLarge);
  const bytes = await readFile(filePath);
  // The file may have grown meanwhile.
  if (bytes.length > kind.maxBytes) throw new UploadRefused(kind.tooLarge);
  if (bytes.length === 0) throw new UploadRefused('File is empty');
  const sniffed = sniffMediaMimeType(bytes);
  // A photo may have any name, or none that tells its kind.
  const type = sniffed?.startsWith('image/')
    ? sniffed
    : kind.typeOf(extname(filePath).slice(1).toLowerCase());
  return new Blob([bytes], { type });
}

/** The server sends its errors in several shapes; the first with a message wins. */
export function extractUploadErrorMessage(status: number, body: unknown): string {
  const { message, error, details } = asRecord(body);
  const [detail] = asArray(details);
  const inner = asRecord(error);
  const candidates = isText(body)
    ? [body.trim()]
    : [message, error, inner.message, inner.code, detail, asRecord(detail).message];
  return candidates.filter(isText).find((text) => text.trim()) ?? `Upload failed: ${status}`;
}
