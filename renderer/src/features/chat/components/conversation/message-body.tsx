/*
 * Renders what a message contains: its attachment, the quote it replies to, a set video reference
 * and its text. The attachment stands outside the box that holds the other three, and that box is
 * left out when none of them is present. A quote comes from the loaded messages if possible and
 * otherwise from a lookup by id. Clicks on a quote or an image go to the commands of the message
 * scope.
 */
import { chatMediaKindOf, isChatLegacyMediaCaption } from '@shared/chat/media';
import { memo } from 'react';
import { useTranslation } from 'react-i18next';
import type { MessageItem } from '@/lib/chat/view-models';
import { cn } from '@/lib/cn';
import { useSenderName } from '../../hooks/use-chat-names';
import { useStoredMessage } from '../../hooks/use-chat-queries';
import { useMessageScope } from '../../hooks/use-message-commands';
import { chatMediaPreviewLabel } from '../../lib/media-labels';
import { renderWithMentions } from '../../lib/mentions';
import { mediaAddressOf } from '../../lib/message-payload';
import { ChatMediaAudio } from '../media/chat-media-audio';
import { ChatMediaDocument } from '../media/chat-media-document';
import { ChatMediaImage } from '../media/chat-media-image';
import { ChatMediaVideo } from '../media/chat-media-video';
import { MessageSetVideo } from '../set-video/message-set-video';

interface MessageBodyProps {
  message: MessageItem;
  quoted: MessageItem | undefined;
  isOwn: boolean;
}

/**
 * The memo compares props by identity, so a message that did not change must keep its object for
 * the row to skip this work.
 */
export const MessageBody = memo(function MessageBody({ message, quoted, isOwn }: MessageBodyProps) {
  const { t } = useTranslation();
  const { mentionNames, commands } = useMessageScope();
  const { content, replyToId, setVideoReference } = message;
  const src = mediaAddressOf(message);
  // Without media the text is shown whatever it is. With media it is left out when the content is
  // only a legacy caption, so a plain picture gets no text box below it.
  const hasText = !src || !isChatLegacyMediaCaption(content);

  return (
    <div className={cn('flex flex-col gap-1', isOwn && 'items-end')}>
      {src && <Attachment src={src} message={message} isOwn={isOwn} />}
      {(hasText || replyToId || setVideoReference) && (
        <div
          className={cn(
            'flex max-w-full flex-col gap-1 py-1',
            isOwn && 'rounded-card bg-surface-2 px-3',
          )}
        >
          {replyToId && (
            <button
              type="button"
              onClick={() => commands.jumpTo(replyToId)}
              className="mt-1 truncate border-edge border-l-2 pl-2 text-left text-2xs text-foreground-muted"
            >
              {quoted ? (
                <Quote message={quoted} />
              ) : (
                <EarlierQuote conversationId={message.conversationId} id={replyToId} />
              )}
            </button>
          )}
          {setVideoReference && <MessageSetVideo message={message} reference={setVideoReference} />}
          {hasText && (
            <p className="wrap-anywhere select-text whitespace-break-spaces text-sm">
              {renderWithMentions(content, mentionNames).map(({ text, isMention }, index) =>
                isMention ? (
                  <mark
                    // biome-ignore lint/suspicious/noArrayIndexKey: a segment is its position
                    key={index}
                    className="rounded-inner bg-accent-surface-strong px-0.5 font-medium text-foreground"
                  >
                    {text}
                  </mark>
                ) : (
                  text
                ),
              )}
              {message.isEdited && (
                <span className="ml-2 text-2xs text-foreground-subtle">{t('chat.edited')}</span>
              )}
            </p>
          )}
        </div>
      )}
    </div>
  );
});

/**
 * Expects a message that is at hand; the label is made from both content and media type, so a
 * quoted attachment can be named too.
 */
const Quote = ({ message }: { message: MessageItem }) => (
  <>
    <span className="mr-2 font-medium text-foreground">{useSenderName(message)}</span>
    {chatMediaPreviewLabel(message.content, message.mediaType)}
  </>
);

/**
 * A component of its own, so that the lookup runs only for quotes that the loaded messages can't
 * supply. While there is no result, or when the message isn't found, a general label stands in and
 * the quote can still be clicked.
 */
function EarlierQuote({ conversationId, id }: { conversationId: string; id: string }) {
  const { t } = useTranslation();
  const { data: message } = useStoredMessage(conversationId, id);
  return message ? <Quote message={message} /> : t('chat.earlierMessage');
}

/**
 * Picks the player or preview by the kind derived from the media type. Only the image opens an
 * overlay from here, by way of the scope's commands; a document gets the whole message, the others
 * just the fields they use.
 */
function Attachment({
  src,
  message,
  isOwn,
}: {
  src: string;
  message: MessageItem;
  isOwn: boolean;
}) {
  const { commands } = useMessageScope();
  switch (chatMediaKindOf(message.mediaType)) {
    case 'image':
      return (
        <ChatMediaImage
          src={src}
          mediaId={message.mediaId}
          onClick={() => commands.open('image', message)}
        />
      );
    case 'video':
      return <ChatMediaVideo src={src} mediaId={message.mediaId} />;
    case 'audio':
      return <ChatMediaAudio src={src} waveform={message.waveform} />;
    case 'document':
      return <ChatMediaDocument src={src} message={message} isOwn={isOwn} />;
  }
}
