/*
 * Shapes messages on their way out. The build functions turn an upload into a payload, a payload
 * becomes a pending bubble, and a failed bubble becomes a payload again. The clientMessageId
 * survives that round trip, which makes a retry count as the same message. Absent values are null
 * in a bubble but undefined or left out in a payload, so the conversions translate between the
 * two.
 */
import type { UploadedMedia } from '@shared/bridge/members/files';
import { CHAT_VIDEO_MEDIA_TYPE } from '@shared/chat/media';
import type { ChatForwardMedia, ChatSendMedia } from '@shared/chat/records';
import type { SetVideoReference } from '@shared/chat/set-video-reference';
import type { MessageItem } from '@/lib/chat/view-models';

export interface MessagePayload {
  readonly conversationId: string;
  readonly content: string;
  /** Sending the same id again never makes a second message. */
  readonly clientMessageId?: string;
  readonly replyToId?: string;
  readonly media?: ChatSendMedia;
  readonly mentionedUserIds?: readonly string[];
  readonly waveform?: readonly number[];
  readonly setVideoReference?: SetVideoReference;
}

// The text of a media message stays empty: every app shows its own label for the kind.

export const buildAttachmentPayload = (
  conversationId: string,
  upload: UploadedMedia,
): MessagePayload => ({
  conversationId,
  content: '',
  media: {
    mediaId: upload.id,
    mediaUrl: upload.url,
    mediaType: upload.media_type,
    ...(upload.thumbnail_url && { mediaThumbnailUrl: upload.thumbnail_url }),
  },
});

/**
 * An upload without a media type is sent as 'audio'; one that has a type keeps it.
 */
export const buildVoiceMessagePayload = (
  conversationId: string,
  upload: UploadedMedia,
  waveform: readonly number[],
): MessagePayload => ({
  ...buildAttachmentPayload(conversationId, {
    ...upload,
    media_type: upload.media_type || 'audio',
  }),
  waveform,
});

/**
 * Sets the media type itself, whatever the upload reports, and carries no thumbnail over.
 */
export const buildVideoMessagePayload = (
  conversationId: string,
  { id, url }: UploadedMedia,
): MessagePayload => ({
  conversationId,
  content: '',
  media: { mediaId: id, mediaUrl: url, mediaType: CHAT_VIDEO_MEDIA_TYPE },
});

export const mediaAddressOf = ({ mediaUrl, mediaId }: MessageItem) => mediaUrl ?? mediaId;

/**
 * Undefined stands for a message without media, that is, with neither address nor id. The
 * thumbnail isn't passed on.
 */
export function forwardMediaOf(message: MessageItem): ChatForwardMedia | undefined {
  if (!mediaAddressOf(message)) return undefined;
  return {
    mediaId: message.mediaId ?? undefined,
    mediaUrl: message.mediaUrl ?? undefined,
    mediaType: message.mediaType ?? undefined,
    waveform: message.waveform ?? undefined,
  };
}

/**
 * A payload without a clientMessageId gets a new one here, and only the bubble holds it. Sending
 * must use that same id, or a retry from the bubble would look like another message.
 */
export function bubbleOf(payload: MessagePayload, senderId: string): MessageItem {
  // The random part keeps apart two bubbles made in the same millisecond.
  const tempId = `temp-${Date.now()}-${Math.random().toString(36).slice(2)}`;
  const { media } = payload;
  return {
    id: tempId,
    tempId,
    clientMessageId: payload.clientMessageId ?? crypto.randomUUID(),
    conversationId: payload.conversationId,
    senderId,
    senderName: null,
    content: payload.content,
    status: 'sending',
    createdAt: new Date().toISOString(),
    isEdited: false,
    isPinned: false,
    replyToId: payload.replyToId ?? null,
    mediaId: media?.mediaId ?? null,
    mediaUrl: media?.mediaUrl ?? null,
    mediaThumbnailUrl: media?.mediaThumbnailUrl ?? null,
    mediaType: media?.mediaType ?? null,
    waveform: payload.waveform ?? null,
    reactions: [],
    mentionedUserIds: payload.mentionedUserIds ?? [],
    setVideoReference: payload.setVideoReference ?? null,
  };
}

/** What a failed bubble sends again. A staged set video is added by the sender, as always. */
export function payloadOf(bubble: MessageItem): MessagePayload {
  // The waveform is taken out because a payload holds it beside the media, not inside. For a text
  // message the rest is an empty object, which the address check below keeps out of the payload.
  const { waveform, ...media } = forwardMediaOf(bubble) ?? {};
  return {
    conversationId: bubble.conversationId,
    content: bubble.content,
    clientMessageId: bubble.clientMessageId,
    replyToId: bubble.replyToId ?? undefined,
    ...(mediaAddressOf(bubble) && { media, waveform }),
    ...(bubble.mentionedUserIds.length > 0 && { mentionedUserIds: bubble.mentionedUserIds }),
  };
}
