/*
 * Chooses the labels and file names for chat attachments. The table from extension to MIME type
 * serves two ways: a document's type is matched back to a known extension, and the extension in a
 * media address is checked against the expected kind.
 */
import {
  CHAT_MEDIA_PREVIEW_KEY,
  CHAT_UPLOAD_MIME_BY_EXTENSION,
  chatMediaKindOf,
  isChatLegacyMediaCaption,
  loneAttachmentKind,
} from '@shared/chat/media';
import type { ChatMediaMetadata } from '@shared/chat/records';
import { i18n } from '@/i18n';
import { fileExtensionOf } from './video-recording';

/** One line for a message: its text, else the kind of its attachment. */
export function chatMediaPreviewLabel(
  body: string | null | undefined,
  mediaType: string | null | undefined,
): string {
  const kind = loneAttachmentKind(body, mediaType);
  return kind ? i18n.t(CHAT_MEDIA_PREVIEW_KEY[kind]) : (body ?? '').trim();
}

export const textOrAttachmentLabel = (content: string) =>
  isChatLegacyMediaCaption(content) ? i18n.t('chat.docType.attachment') : content;

/**
 * Each extension is paired with the last part of its chat.docType key.
 */
const DOCUMENT_TYPES = [
  ['pdf', 'pdf'],
  ['doc', 'word'],
  ['docx', 'word'],
  ['xls', 'excel'],
  ['xlsx', 'excel'],
  ['ppt', 'powerpoint'],
  ['pptx', 'powerpoint'],
  ['txt', 'text'],
  ['csv', 'csv'],
  ['zip', 'zip'],
] as const;

export function describeDocument(
  metadata: ChatMediaMetadata | undefined,
  mediaType: string | null,
  content: string,
) {
  // mediaType can be a bare kind such as 'image', so it stands in for missing metadata only if it
  // contains a slash.
  const mimeType = metadata?.mime_type || (mediaType?.includes('/') ? mediaType : undefined);
  const [, type = 'attachment'] =
    DOCUMENT_TYPES.find(
      ([extension]) => CHAT_UPLOAD_MIME_BY_EXTENSION.get(extension) === mimeType,
    ) ?? [];
  const typeLabel = i18n.t(`chat.docType.${type}`);
  // The content passes as a file name only with a dot in it: 'report.pdf' does, 'report' doesn't.
  const named = metadata?.original_file_name || (content.includes('.') ? content : undefined);
  const fileName = named ?? (type === 'pdf' ? 'download.pdf' : 'download');
  // Without a known name, the type label is shown while the file is saved under the download name.
  return { mimeType, typeLabel, name: named ?? typeLabel, fileName };
}

/** A name for saving a picture or a clip whose original name is unknown. */
export function chatMediaFileName(src: string, kind: 'image' | 'video'): string {
  // Query and fragment are cut off first, so '/a/clip.mp4?x=1' is read as '/a/clip.mp4'.
  const extension = fileExtensionOf(src.split(/[?#]/, 1)[0] ?? '');
  if (chatMediaKindOf(CHAT_UPLOAD_MIME_BY_EXTENSION.get(extension)) === kind)
    return `${kind}.${extension}`;
  return kind === 'image' ? 'image.jpg' : 'video.mp4';
}
