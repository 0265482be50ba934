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
