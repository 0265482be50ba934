/*
 * Lets the user record a video or choose a file, look at it and send it. The phase from
 * useVideoRecorder decides which buttons are there: start in the preview, stop while recording,
 * then send once there is a clip. A chosen file goes to the same hook as a recording, so both come
 * back as a clip and take the same way out through onSend. Only the sending itself is tracked
 * here, and it blocks the steps that could replace the clip.
 */
import { useCallback, useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Button } from '@/components/ui/button';
import { Spinner } from '@/components/ui/spinner';
import { UIcon } from '@/components/ui/uicon';
import { isFocusFree } from '@/lib/input/focus-place';
import { useObjectUrl } from '../../hooks/use-object-url';
import { useVideoRecorder } from '../../hooks/use-video-recorder';
import {
  captureErrorMessageKey,
  formatClipDuration,
  isIosIncompatibleVideo,
  MAX_CHAT_VIDEO_MIB,
  type PreparedVideoClip,
  VIDEO_FILE_EXTENSIONS,
} from '../../lib/video-recording';
import { RecordingClock } from './recording-clock';

export interface VideoRecorderProps {
  /** The recorder is busy until a returned promise settles, and keeps its clip. */
  onSend: (clip: PreparedVideoClip) => unknown;
  /**
   * Stays available while a clip is being sent, unlike the other quiet buttons.
   */
  onCancel: () => void;
}

/** Records a clip or takes a video file, and lets the user review it before sending. */
export function VideoRecorder({ onSend, onCancel }: VideoRecorderProps) {
  const { t } = useTranslation();
  const recorder = useVideoRecorder();
  const { phase, clip, errorKind } = recorder;
  // The file input is hidden, and the visible button clicks it through this ref.
  const chooser = useRef<HTMLInputElement>(null);
  const [isSending, setSending] = useState(false);
  // Points to the button that leads on in the current phase. In an error without a clip that is
  // the retry button, and with a clip it is the send button.
  const mainButton = useRef<HTMLButtonElement>(null);
  // Each phase has another button to go on with, and the one that had the focus may be gone.
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new phase brings the button
  useEffect(() => {
    // Takes the focus only if it isn't in use elsewhere, so a change of phase doesn't pull the
    // user out of another field.
    if (isFocusFree()) mainButton.current?.focus();
  }, [phase]);

  async function send(prepared: PreparedVideoClip) {
    setSending(true);
    try {
      // Waits for a promise if there is one. An onSend that returns nothing ends the busy state
      // almost at once.
      await onSend(prepared);
    } finally {
      // Runs after a failure too, so the clip, which nothing here discards, can be sent again.
      setSending(false);
    }
  }

  // Spread into the buttons first, so that a prop written after it wins. The cancel button uses
  // this to stay enabled, and the file button to be disabled while recording as well.
  const quiet = { type: 'button', variant: 'ghost', size: 'sm', disabled: isSending } as const;
  // Goes to one button at a time: start, stop and send belong to different phases, so they don't
  // compete for the ref.
  const main = { ref: mainButton, type: 'button', size: 'sm' } as const;
  return (
    <section
      aria-label={t('chat.video.title')}
      className="flex flex-col gap-2 rounded-control border border-edge p-2"
    >
      {phase !== 'error' && <Picture stream={recorder.stream} clip={clip} />}
      {errorKind && (
        <p role="alert" className="px-2 text-danger-ink">
          {t(captureErrorMessageKey(errorKind))}
        </p>
      )}
      {recorder.isTooLarge && (
        <p role="alert" className="px-2 text-danger-ink">
          {t('chat.video.tooLarge', { limit: MAX_CHAT_VIDEO_MIB })}
        </p>
      )}
      {clip && [clip.mimeType, clip.extension].some(isIosIncompatibleVideo) && (
        <p className="px-2 text-warning-ink">{t('chat.video.containerWarning')}</p>
      )}
      <div className="flex flex-wrap items-center gap-2">
        <Button
          {...quiet}
          disabled={isSending || phase === 'recording'}
          onClick={() => chooser.current?.click()}
        >
          <UIcon name="attach" size={14} />
          {t('chat.video.attachFile')}
        </Button>
        <div className="figures flex-1 text-foreground-muted">
          {phase === 'recording' && <RecordingClock seconds={recorder.seconds} />}
          {clip && clip.durationSeconds !== null && formatClipDuration(clip.durationSeconds)}
        </div>
        <Button {...quiet} disabled={false} onClick={onCancel}>
          {t('common.cancel')}
        </Button>
        {(phase === 'review' || phase === 'error') && (
          <Button {...quiet} ref={clip ? undefined : mainButton} onClick={recorder.retake}>
            {t(clip ? 'chat.video.retake' : 'common.retry')}
          </Button>
        )}
        {phase === 'preview' && (
          <Button {...main} onClick={recorder.start}>
            {t('chat.recorder.start')}
          </Button>
        )}
        {phase === 'recording' && (
          <Button {...main} onClick={recorder.stop}>
            {t('chat.recorder.stop')}
          </Button>
        )}
        {clip && (
          <Button {...main} loading={isSending} onClick={() => void send(clip)}>
            {t('chat.send')}
          </Button>
        )}
      </div>
      <input
        ref={chooser}
        type="file"
        hidden
        accept={VIDEO_FILE_EXTENSIONS.map((extension) => `.${extension}`).join()}
        onChange={({ target }) => {
          // Read before the input is cleared, since clearing it also empties its list of files.
          // The file itself stays usable.
          const file = target.files?.[0];
          // Otherwise choosing the same file again fires no event.
          target.value = '';
          // Closing the dialog without a choice gives no file. A dialog opened before the sending
          // began could still deliver one, which must not replace the clip on its way.
          if (file && !isSending) recorder.attach(file);
        }}
      />
    </section>
  );
}

/**
 * Shows the clip if there is one, else the live camera, else a spinner while the camera is
 * awaited. The live picture is mirrored, as people expect of themselves, and muted, so that the
 * microphone doesn't pick up its own sound. The clip plays as it was recorded.
 */
function Picture({ stream, clip }: Pick<ReturnType<typeof useVideoRecorder>, 'stream' | 'clip'>) {
  const address = useObjectUrl(clip?.blob);
  // The stream is an object and can't be written as an attribute, so a ref sets it. React calls
  // the ref again when the callback changes, which happens with a new stream but not with each
  // second of the clock.
  const showLive = useCallback(
    (video: HTMLVideoElement | null) => {
      // React also calls this with null when the element goes away.
      if (video) video.srcObject = stream ?? null;
    },
    [stream],
  );
  return (
    <div className="flex h-56 items-center justify-center overflow-hidden rounded-inner bg-background">
      {/* biome-ignore lint/a11y/useMediaCaption: the user's own recording has no captions */}
      {clip && <video src={address} controls className="size-full" />}
      {!clip && stream && (
        <video ref={showLive} autoPlay muted className="size-full -scale-x-100" />
      )}
      {!clip && !stream && <Spinner />}
    </div>
  );
}
