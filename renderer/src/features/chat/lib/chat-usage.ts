/*
 * Reduces an outgoing message to its kind, its group or direct context and whether it refers to a
 * set video. Text, ids and addresses are not copied into the result.
 */
import type { ChatSendMedia } from '@shared/chat/records';
import { yesNo } from '@/lib/usage/reporting';
import type { MessagePayload } from './message-payload';

function chatMessageKind(media: ChatSendMedia | undefined) {
  if (!media) return 'text';
  const { mediaType } = media;
  if (mediaType === 'audio') return 'voice';
  // A full MIME type such as 'application/pdf' ends up as 'document'.
  return mediaType === 'image' || mediaType === 'video' ? mediaType : 'document';
}

const chatContext = (isGroup: boolean) => (isGroup ? 'group' : 'direct');

/** Only the shape of a message leaves the device. */
export const chatSendUsage = ({ media, setVideoReference }: MessagePayload, isGroup: boolean) =>
  ({
    kind: chatMessageKind(media),
    context: chatContext(isGroup),
    set_video_reply: yesNo(setVideoReference !== undefined),
  }) as const;
