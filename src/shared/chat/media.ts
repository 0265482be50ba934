/** The only kinds of attachment that a chat message tells apart. */
export const CHAT_MEDIA_KINDS = ['image', 'video', 'audio', 'document'] as const;
export type ChatMediaKind = (typeof CHAT_MEDIA_KINDS)[number];

/** The glyph of each kind. */
export const CHAT_MEDIA_ICON = {
  image: 'file-image',
  video: 'file-video',
  audio: 'file-audio',
  document: 'file',
} as const satisfies Record<ChatMediaKind, string>;

/** The kind of a MIME type or of a stored token; what is neither counts as a document. */
export function chatMediaKindOf(mediaType: string | null | undefined): ChatMediaKind {
  const [family] = (mediaType ?? '').trim().toLowerCase().split('/');
  return CHAT_MEDIA_KINDS.find((kind) => kind === family) ?? 'document';
}

export const CHAT_VIDEO_MEDIA_TYPE: ChatMediaKind = 'video';

/** The translation key that replaces the text of a message that is only an attachment. */
export const CHAT_MEDIA_PREVIEW_KEY = {
  image: 'chat.mediaPreview.image',
  video: 'chat.mediaPreview.video',
  audio: 'chat.mediaPreview.audio',
  document: 'chat.mediaPreview.document',
} as const satisfies Record<ChatMediaKind, string>;

/** Leaves room for the multipart envelope under the server's body limit of 50 MB. */
export const CHAT_MAX_ATTACHMENT_BYTES = 45 * 1024 * 1024;

const OFFICE = 'application/vnd.openxmlformats-officedocument';

/** No `avi`, which the server refuses, and no `svg`, which can carry script. */
const PICKABLE = {
  jpg: 'image/jpeg',
  jpeg: 'image/jpeg',
  png: 'image/png',
  gif: 'image/gif',
  webp: 'image/webp',
  mp4: 'video/mp4',
  mov: 'video/quicktime',
  webm: 'video/webm',
  mp3: 'audio/mpeg',
  m4a: 'audio/mp4',
  wav: 'audio/wav',
  ogg: 'audio/ogg',
  pdf: 'application/pdf',
  doc: 'application/msword',
  docx: `${OFFICE}.wordprocessingml.document`,
  xls: 'application/vnd.ms-excel',
  xlsx: `${OFFICE}.spreadsheetml.sheet`,
  ppt: 'application/vnd.ms-powerpoint',
  pptx: `${OFFICE}.presentationml.presentation`,
  txt: 'text/plain',
  csv: 'text/csv',
  zip: 'application/zip',
};

/** What the file picker offers. */
export const CHAT_UPLOAD_EXTENSIONS: readonly string[] = Object.keys(PICKABLE);

/**
 * The content type of an upload by lower-case extension. Voice recordings have extensions of their
 * own: as `webm` they would be typed as video and lose their waveform.
 */
export const CHAT_UPLOAD_MIME_BY_EXTENSION: ReadonlyMap<string, string> = new Map(
  Object.entries({ ...PICKABLE, weba: 'audio/webm', oga: 'audio/ogg' }),
);

export const chatUploadExtensionsForKind = (kind: ChatMediaKind): string[] =>
  CHAT_UPLOAD_EXTENSIONS.filter(
    (extension) => chatMediaKindOf(CHAT_UPLOAD_MIME_BY_EXTENSION.get(extension)) === kind,
  );

/** Narrow on purpose: a real message may begin with a paperclip or a microphone, too. */
const LEGACY_CAPTIONS = [
  /^\[media\]$/,
  /^\[img:[^\]]*\]$/,
  /^📎\s*((image|video|audio|application|text)(\/[\w.+-]+)?|document|file|other)?$/u,
  /^🎤\s*(voice message|sprachnachricht)?$/iu,
];

/** Whether a body is blank, or a placeholder that older apps wrote for an attachment. */
export function isChatLegacyMediaCaption(body: string | null | undefined): boolean {
  const text = body?.trim() ?? '';
  return text === '' || LEGACY_CAPTIONS.some((pattern) => pattern.test(text));
}

/** The kind of a message that is only an attachment; null for one that says something. */
export const loneAttachmentKind = (
  body: string | null | undefined,
  mediaType: string | null | undefined,
): ChatMediaKind | null =>
  mediaType && isChatLegacyMediaCaption(body) ? chatMediaKindOf(mediaType) : null;
