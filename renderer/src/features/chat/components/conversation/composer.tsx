/*
 * Puts together the lower end of a conversation: typing notice, strips for what goes with the next
 * message, recorder, text field and a line of hints. `useComposer` holds the text and the target,
 * `useMediaSend` the uploads and the open recorder, and `sender` comes from the parent with the
 * staged reference and the upload error. Each strip shows one piece of that state, and its button
 * clears or cancels it. The field stays mounted through all of this, so the typed text is still
 * there when a recorder closes.
 */
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { GlyphButton } from '@/components/ui/glyph-button';
import { type IconName, UIcon } from '@/components/ui/uicon';
import type { MessageItem } from '@/lib/chat/view-models';
import { useSenderName } from '../../hooks/use-chat-names';
import { useComposer } from '../../hooks/use-composer';
import type { ContextSend } from '../../hooks/use-context-send';
import { useMediaSend } from '../../hooks/use-media-send';
import { useUndeliveredGuard } from '../../hooks/use-undelivered-guard';
import { chatMediaPreviewLabel } from '../../lib/media-labels';
import type { MentionCandidate } from '../../lib/mentions';
import { VideoRecorder } from '../recorders/video-recorder';
import { VoiceRecorder } from '../recorders/voice-recorder';
import { SetVideoContextCard } from '../set-video/set-video-context-card';
import { ComposerField } from './composer-field';
import { TypingIndicator } from './typing-indicator';

interface ComposerProps {
  conversationId: string;
  candidates: readonly MentionCandidate[];
  /**
   * Shown here but changed only through its own functions, such as `unstageReference`.
   */
  sender: ContextSend;
  isActive: boolean;
  /** The conversation no longer exists: nothing can be sent, only copied. */
  isGone: boolean;
}

/** Holds the typed text itself, so that a keystroke renders nothing above it. */
export function Composer({ conversationId, candidates, sender, isActive, isGone }: ComposerProps) {
  const { t } = useTranslation();
  const composer = useComposer(conversationId, candidates, sender);
  // Has to follow the composer, whose `sendAnswer` it takes. Upload errors go to the sender and
  // come back as the first strip below.
  const media = useMediaSend(conversationId, composer.sendAnswer, sender.sayUploadError);
  const { editing, replyingTo } = composer;
  // An edit goes before a reply, in the same order as in the field, so that strip, icon and focus
  // speak of the same message.
  const target = editing ?? replyingTo;
  // Without a kind, `showRecorder` leaves no recorder open. The cancel button of a file upload
  // calls it as well.
  const closeRecorder = () => media.showRecorder();
  useUndeliveredGuard(conversationId);

  // A running upload is shown in one place. For a file no recorder is open and the strip appears;
  // for a voice message the recorder is still open, so the strip stays away and `isSending` tells
  // the recorder instead. The last line keeps its fixed height even when a recorder leaves it
  // empty, so the layout doesn't jump.
  return (
    <div className="mx-auto w-full max-w-232 shrink-0 px-18 @max-[640px]:px-4">
      <TypingIndicator conversationId={conversationId} />
      {sender.uploadError && (
        <Strip closeLabel={t('common.close')} onClose={() => sender.sayUploadError()}>
          <p role="alert" className="flex items-center gap-2 text-danger-ink">
            <UIcon name="alert-circle" size={14} />
            {sender.uploadError}
          </p>
        </Strip>
      )}
      {media.isUploading && !media.recorder && (
        <Strip closeLabel={t('common.cancel')} onClose={closeRecorder}>
          <p role="status" className="text-foreground-muted">
            {t('chat.composer.sendingFile')}
          </p>
        </Strip>
      )}
      {sender.stagedReference && (
        <Strip closeLabel={t('chat.setVideo.remove')} onClose={sender.unstageReference}>
          <SetVideoContextCard reference={sender.stagedReference} />
        </Strip>
      )}
      {target && (
        <Strip closeLabel={t('common.cancel')} onClose={composer.cancel}>
          <Target message={target} icon={editing ? 'pencil' : 'reply'} />
        </Strip>
      )}
      {media.recorder === 'voice' && (
        <VoiceRecorder
          onSend={media.sendVoice}
          onCancel={closeRecorder}
          isSending={media.isUploading}
        />
      )}
      {media.recorder === 'video' && (
        <VideoRecorder onSend={media.sendVideo} onCancel={closeRecorder} />
      )}
      <ComposerField
        composer={composer}
        media={media}
        candidates={candidates}
        isActive={isActive}
        isGone={isGone}
      />
      <p className="h-7 truncate pt-1 text-2xs text-foreground-subtle">
        {isGone ? t('chat.composer.undeliverable') : !media.recorder && t('chat.composer.hint')}
      </p>
    </div>
  );
}

/**
 * One row above the field with a button at its end. The content may shrink below its natural width
 * (`min-w-0`), so that long text is cut off instead of pushing the button out.
 */
const Strip = ({
  children,
  closeLabel,
  onClose,
}: {
  children: ReactNode;
  /**
   * The button shows only an icon, so this is its name. It differs by case: closing an error,
   * cancelling an upload or a target, removing a reference.
   */
  closeLabel: string;
  onClose: () => void;
}) => (
  <div className="flex min-h-9 items-center gap-2 pr-1 pl-3">
    <div className="min-w-0 flex-1">{children}</div>
    <GlyphButton icon="close" label={closeLabel} onClick={onClose} />
  </div>
);

function Target({
  message,
  icon,
}: {
  message: MessageItem;
  /**
   * Also selects the wording: `pencil` puts the editing label in front of the preview, `reply` the
   * name of the sender. `Extract` ties both to existing icon names.
   */
  icon: Extract<IconName, 'pencil' | 'reply'>;
}) {
  const { t } = useTranslation();
  // Read for an edit too, where it goes unused, because a hook can't be called conditionally.
  const name = useSenderName(message);
  return (
    <p className="flex items-center gap-2">
      <UIcon name={icon} size={14} className="text-foreground-muted" />
      <span className="shrink-0 font-medium">
        {icon === 'pencil' ? t('chat.composer.editing') : name}
      </span>
      <span className="truncate text-foreground-muted">
        {chatMediaPreviewLabel(message.content, message.mediaType)}
      </span>
    </p>
  );
}
