/*
 * Renders the text field with its buttons for files, recordings and sending. Text, reply or edit
 * target and sending belong to `composer`, uploads and recorders to `media`; both come from the
 * parent, and this code decides when they may be used. The mention list watches the text and the
 * caret and sees each key before the field acts on it. Focus is handled apart, in `useFieldFocus`,
 * because it depends on the tab, the target and the media state together.
 */
import { type KeyboardEvent, type RefObject, useEffect, useId, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { Button } from '@/components/ui/button';
import { GlyphButton } from '@/components/ui/glyph-button';
import type { MessageItem } from '@/lib/chat/view-models';
import { isFocusFree } from '@/lib/input/focus-place';
import type { ComposerState } from '../../hooks/use-composer';
import type { MediaSend } from '../../hooks/use-media-send';
import { useMentionList } from '../../hooks/use-mention-list';
import type { MentionCandidate } from '../../lib/mentions';
import { MentionList } from './mention-list';

interface ComposerFieldProps {
  composer: ComposerState;
  media: MediaSend;
  candidates: readonly MentionCandidate[];
  isActive: boolean;
  isGone: boolean;
}

/**
 * The field takes the focus when its tab opens and for a reply or an edit. When one of these, a
 * recording or an upload ends, it does so only if nobody has the focus: the user may be writing elsewhere.
 */
function useFieldFocus(
  field: RefObject<HTMLElement | null>,
  isActive: boolean,
  target: MessageItem | null,
  isMediaOpen: boolean,
): void {
  useEffect(() => {
    if (isActive) field.current?.focus();
  }, [field, isActive]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: these are the reasons to look again
  useEffect(() => {
    // A target claims the focus in any case, the lack of one only if the focus is free. Comparing
    // the id rather than the object keeps a reloaded copy of the same message from pulling the
    // user back here. A change of `isActive` alone is left to the effect above.
    if (isActive && (target || isFocusFree())) field.current?.focus();
  }, [target?.id, isMediaOpen]);
}

export function ComposerField({
  composer,
  media,
  candidates,
  isActive,
  isGone,
}: ComposerFieldProps) {
  const { t } = useTranslation();
  const field = useRef<HTMLTextAreaElement>(null);
  // Ties the field to its list for screen readers: the active option is named by this id, a hyphen
  // and its index, so the options in `MentionList` have to use the same pattern.
  const listId = useId();
  const mentions = useMentionList(field, composer, candidates);
  const isListOpen = mentions.matches.length > 0;
  const { editing, replyingTo } = composer;
  // An upload or a deleted conversation blocks sending, but the text can still be typed and
  // copied.
  const isBlocked = media.isUploading || isGone;
  // An edit can be saved but takes no file or recording, so it blocks these alone.
  const noMedia = isBlocked || editing !== null;
  const isRecording = media.recorder !== undefined;
  // Recording and upload share one flag. When a recording passes straight into its upload the flag
  // stays true, and the focus is looked at only after both have ended.
  useFieldFocus(field, isActive, editing ?? replyingTo, media.isUploading || isRecording);

  // The pressed button is disabled now, and would leave the keyboard without a place.
  const thenWrite = (act: () => unknown) => () => {
    act();
    field.current?.focus();
  };

  function onKeyDown(event: KeyboardEvent): void {
    // While an input method is composing, Enter confirms its suggestion and must not send. After
    // that the mention list comes first: if it has used the key, Escape doesn't also cancel the
    // reply and Enter doesn't also send.
    if (event.nativeEvent.isComposing || mentions.onKeyDown(event)) return;
    if (event.key === 'Escape') composer.cancel();
    // Shift+Enter goes on to the browser, which inserts the line break. Escape ends here too, once
    // it has cancelled.
    if (event.key !== 'Enter' || event.shiftKey) return;
    // Stands before the check for a block, so Enter during an upload neither sends nor adds a
    // stray line break.
    event.preventDefault();
    if (!isBlocked) composer.submit();
  }

  return (
    <div
      // Not unmounted under a recorder: it comes back as it was left.
      hidden={isRecording}
      className="flex items-end gap-1.5 rounded-control border border-edge bg-field pr-[5px] pl-2 has-[textarea:focus]:border-foreground-muted"
    >
      <span className="flex h-[38px] items-center">
        <GlyphButton
          icon="attach"
          label={t('chat.composer.sendFile')}
          disabled={noMedia}
          loading={media.isUploading}
          onClick={thenWrite(media.attach)}
        />
      </span>
      <textarea
        ref={field}
        rows={1}
        enterKeyHint="send"
        value={composer.text}
        placeholder={t('chat.composer.placeholder')}
        aria-label={t('chat.composer.placeholder')}
        aria-controls={isListOpen ? listId : undefined}
        aria-activedescendant={isListOpen ? `${listId}-${mentions.activeIndex}` : undefined}
        onChange={({ target }) => {
          composer.setText(target.value);
          // Gets the caret from the same event as the text, so that the two belong together.
          mentions.follow(target.selectionStart);
        }}
        onKeyDown={onKeyDown}
        onBlur={mentions.close}
        className="field-sizing-content my-[7px] max-h-36 min-w-0 flex-1 resize-none text-sm outline-none placeholder:text-foreground-subtle"
      />
      <span className="flex h-[38px] items-center gap-2">
        <GlyphButton
          icon="microphone"
          label={t('chat.voice.record')}
          disabled={noMedia}
          onClick={() => media.showRecorder('voice')}
        />
        <GlyphButton
          icon="video-camera"
          label={t('chat.video.record')}
          disabled={noMedia}
          onClick={() => media.showRecorder('video')}
        />
        <Button
          type="button"
          size="sm"
          disabled={isBlocked || !composer.canSubmit}
          onClick={thenWrite(composer.submit)}
        >
          {t(editing ? 'common.save' : 'chat.send')}
        </Button>
      </span>
      {isListOpen && <MentionList id={listId} anchorRef={field} mentions={mentions} />}
    </div>
  );
}
