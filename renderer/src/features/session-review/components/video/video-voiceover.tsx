import type { VideoAnnotation } from '@shared/media/video-annotation';
import { useEffect, useRef } from 'react';
import { useCachedMedia } from '@/hooks/use-cached-media';

/** Seeking at every smaller drift would make the audio stutter. */
const DRIFT_TOLERANCE_S = 0.15;

interface VideoVoiceoverProps {
  annotation: VideoAnnotation;
  positionMs: number;
  playing: boolean;
  speed: number;
}

/** Plays a voice-over in step with the video. Removing the element pauses it. */
export function VideoVoiceover({ annotation, positionMs, playing, speed }: VideoVoiceoverProps) {
  const { cachedUrl } = useCachedMedia(annotation.audioMediaId);
  const ref = useRef<HTMLAudioElement>(null);

  function synchronise() {
    const audio = ref.current;
    if (!audio || audio.readyState < HTMLMediaElement.HAVE_METADATA) return;
    const offset = Math.max(0, positionMs - annotation.timestampMs) / 1000;
    // Playing an audio that has ended would start it over.
    if (offset >= audio.duration) return audio.pause();
    if (Math.abs(audio.currentTime - offset) > DRIFT_TOLERANCE_S) audio.currentTime = offset;
    audio.playbackRate = speed;
    if (!playing) audio.pause();
    else if (audio.paused && !audio.ended) audio.play().catch(() => {});
  }
  useEffect(() => void synchronise());

  // biome-ignore lint/a11y/useMediaCaption: a spoken note has none
  return cachedUrl && <audio ref={ref} src={cachedUrl} preload="auto" onCanPlay={synchronise} />;
}
