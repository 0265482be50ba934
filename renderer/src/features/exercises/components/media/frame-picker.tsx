/*
 * Plays a video and hands the frame at the current position to the caller as an image. The video
 * element's events decide whether a frame can be taken: loaded data and a finished seek check for
 * one, while the start of a seek and an error withdraw it. The capture button follows that
 * readiness and the caller's disabled flag. Errors from playback and from capturing share one
 * message slot.
 */
import type { MediaRef } from '@shared/exercises/exercise-columns';
import type { MediaCategory } from '@shared/media/media-category';
import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Button, Spinner, UIcon } from '@/components/ui';
import type { Sentence } from '@/hooks/use-sentence';
import { friendlyError } from '@/lib/friendly-error';
import { useDrawableClip } from '../../hooks/use-drawable-clip';
import { captureFrame, holdsFrame } from '../../lib/capture-frame';

interface FramePickerProps {
  video: Pick<MediaRef, 'url' | 'mediaId'>;
  category: MediaCategory;
  busy: boolean;
  disabled: boolean;
  onCapture: (image: Blob) => Promise<unknown>;
}

export function FramePicker({ video, category, busy, disabled, onCapture }: FramePickerProps) {
  const { t } = useTranslation();
  const clip = useDrawableClip(video.mediaId ?? video.url, category);
  const videoRef = useRef<HTMLVideoElement>(null);
  // Both belong to one clip, and lapse with it.
  const [state, setState] = useState<{
    /**
     * The clip address that this state was recorded for; it is compared on each render.
     */
    of: string | undefined;
    isReady: boolean;
    error?: Sentence;
  }>();
  // State of another clip is ignored without an effect to reset it. Before the first event both
  // sides are undefined, and spreading an undefined state gives an empty object, so the defaults
  // hold.
  const { isReady = false, error = undefined } = state?.of === clip.address ? { ...state } : {};
  // Replaces the whole state, so a call without a failure also clears the previous message.
  const update = (ready: boolean, failure?: Sentence) =>
    setState({ of: clip.address, isReady: ready, ...(failure && { error: failure }) });
  const checkFrame = () => update(videoRef.current !== null && holdsFrame(videoRef.current));
  // Messages are kept as functions of t and translated while rendering, so they follow a change of
  // language.
  const unavailable: Sentence = (t) => t('workouts.library.thumbnail.videoUnavailable');

  async function capture() {
    const element = videoRef.current;
    // Asks the element again, because a seek may have begun since the button was last rendered as
    // enabled.
    if (!element || !holdsFrame(element) || disabled) return;
    // Clears the message of an earlier attempt and keeps the button ready.
    update(true);
    try {
      // An empty result gets its own message, while a throw from here or from the awaited
      // onCapture goes to the catch. If the clip has changed meanwhile, the message is filed under
      // the old address and stays hidden.
      const image = await captureFrame(element);
      if (image) await onCapture(image);
      else update(true, (t) => t('workouts.library.thumbnail.captureFailed'));
    } catch (thrown) {
      update(true, (t) => friendlyError(thrown, t));
    }
  }

  return (
    <section className="flex flex-col gap-2">
      <h3 className="font-medium">{t('workouts.library.thumbnail.fromVideo')}</h3>
      <div className="grid min-h-40 place-items-center overflow-hidden rounded-control bg-surface-2 text-foreground-muted">
        {clip.address && (
          // biome-ignore lint/a11y/useMediaCaption: a trainer's own recording has no captions
          <video
            ref={videoRef}
            src={clip.address}
            controls
            preload="auto"
            className="max-h-90 w-full"
            onLoadedData={checkFrame}
            onSeeking={() => update(false)}
            onSeeked={checkFrame}
            onError={() => update(false, unavailable)}
          />
        )}
        {!clip.address &&
          (clip.isLoading ? <Spinner /> : <p className="px-3">{clip.error || unavailable(t)}</p>)}
      </div>
      {error && (
        <p role="alert" className="text-danger-ink">
          {error(t)}
        </p>
      )}
      <div className="flex items-center justify-between gap-3">
        <p className="text-2xs text-foreground-subtle">
          {t('workouts.library.thumbnail.scrubHint')}
        </p>
        <Button type="button" loading={busy} disabled={disabled || !isReady} onClick={capture}>
          {!busy && <UIcon name="camera" />}
          {t('workouts.library.thumbnail.useFrame')}
        </Button>
      </div>
    </section>
  );
}
