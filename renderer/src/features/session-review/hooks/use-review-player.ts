/*
 * Wraps a video element in React state and a set of controls. The ref callback hands over the
 * element, its events and each control copy its state back through `stateOf`, and during playback
 * an animation loop does the same. A seek made too early waits for the metadata, and a failure is
 * tied to the address that failed.
 */
import { isOneOf } from '@shared/core/guards';
import { clamp } from '@shared/core/numbers';
import { type SyntheticEvent, useCallback, useEffect, useRef, useState } from 'react';
import { useCachedMedia } from '@/hooks/use-cached-media';
import { useVideoDecodeGuard } from '@/hooks/use-video-decode-guard';

/**
 * One step is 33.3 ms, whatever the clip's own frame rate.
 */
const FRAME_MS = 1000 / 30;
const KNOWN_REFUSALS = ['NotAllowedError', 'NotSupportedError', 'InvalidStateError'];
const UNLOADED = {
  playing: false,
  positionMs: 0,
  durationMs: 0,
  aspectRatio: 0,
  speed: 1,
  level: 1,
  muted: false,
};

/**
 * A duration is NaN before the metadata and can be infinite, and a ratio of 0 / 0 is NaN; each of
 * these becomes 0. A position of 1.25 s becomes 1250 ms.
 */
const stateOf = (video: HTMLVideoElement): typeof UNLOADED => ({
  playing: !video.paused,
  positionMs: Math.round(video.currentTime * 1000),
  durationMs: Number.isFinite(video.duration) ? Math.round(video.duration * 1000) : 0,
  aspectRatio: video.videoWidth / video.videoHeight || 0,
  speed: video.playbackRate,
  level: video.volume,
  muted: video.muted,
});

function logRefusedStart(mediaId: string, video: HTMLVideoElement, name: string): void {
  const { readyState, networkState, videoWidth, videoHeight } = video;
  // A name outside the list is logged as `PlaybackError`.
  const errorName = isOneOf(KNOWN_REFUSALS, name) ? name : 'PlaybackError';
  const mediaErrorCode = video.error?.code ?? null;
  const facts = {
    mediaId,
    errorName,
    mediaErrorCode,
    readyState,
    networkState,
    videoWidth,
    videoHeight,
  };
  console.warn(`[SetVideo] Playback start failed ${JSON.stringify(facts)}`);
}

export type ReviewPlayer = ReturnType<typeof useReviewPlayer>;

/** Drives one video element, which stays the owner of position, speed and volume. */
export function useReviewPlayer(mediaId: string) {
  const media = useCachedMedia(mediaId, { playback: true });
  const { report, attach, reset } = useVideoDecodeGuard(media.cachedUrl);
  const [video, setVideo] = useState<HTMLVideoElement | null>(null);
  const [state, setState] = useState(UNLOADED);
  const [failedUrl, setFailedUrl] = useState<string | null>(null);
  // The marks can be clicked before the clip has loaded.
  const earlySeekMs = useRef<number | null>(null);
  // Only a failure of the current address counts. A new address makes an old failure irrelevant
  // without a reset, and no address at all is not a failure.
  const playbackFailed = failedUrl !== null && failedUrl === media.cachedUrl;

  // An element keeps its picture when only its address is taken away.
  useEffect(() => {
    // An element with `readyState` 0 has no picture to drop. The `emptied` event that follows
    // brings the state up to date.
    if (!media.cachedUrl && video?.readyState) video.load();
  }, [video, media.cachedUrl]);

  // A report disables the controls, so the clip's sound must not run on behind it.
  useEffect(() => {
    if (report) video?.pause();
  }, [report, video]);

  // `timeupdate` comes four times a second: too coarse for a cue or the playhead.
  useEffect(() => {
    if (!video || !state.playing) return;
    // Each frame requests the next one and stores its number in `frame`, so the cleanup cancels
    // the request that is still pending.
    let frame = requestAnimationFrame(function follow() {
      setState(stateOf(video));
      frame = requestAnimationFrame(follow);
    });
    return () => cancelAnimationFrame(frame);
  }, [video, state.playing]);

  const onChange = ({ currentTarget }: SyntheticEvent<HTMLVideoElement>) =>
    setState(stateOf(currentTarget));
  // Makes a control that does nothing without an element and reads the state back after acting.
  // Speed and volume have no event handler in `videoProps`, so on a paused clip their change would
  // not show without this read.
  const drive =
    <Args extends unknown[]>(act: (video: HTMLVideoElement, ...args: Args) => void) =>
    (...args: Args) => {
      if (!video) return;
      act(video, ...args);
      setState(stateOf(video));
    };
  // Without metadata the duration counts as 0 and would clamp every target to the start, so the
  // target is kept instead. A later early seek replaces it.
  const seek = drive((element, ms: number) => {
    if (!element.readyState) earlySeekMs.current = ms;
    else element.currentTime = clamp(ms, 0, stateOf(element).durationMs) / 1000;
  });
  function onLoadedMetadata(event: SyntheticEvent<HTMLVideoElement>): void {
    // The metadata is there now, so this call moves the clip, within its real duration. The target
    // is cleared afterwards so that the next load doesn't jump to it.
    if (earlySeekMs.current !== null) seek(earlySeekMs.current);
    earlySeekMs.current = null;
    onChange(event);
  }

  return {
    ...state,
    media,
    report,
    playbackFailed,
    volume: state.muted ? 0 : state.level,
    videoProps: {
      ref: useCallback(
        (element: HTMLVideoElement | null) => {
          // The ref callback must keep its identity: React calls a changed one with null and then
          // with the element again, which would set the state anew each time.
          attach(element);
          setVideo(element);
        },
        [attach],
      ),
      src: media.cachedUrl ?? undefined,
      onLoadedMetadata,
      onEmptied: onChange,
      onDurationChange: onChange,
      onTimeUpdate: onChange,
      onPlay: onChange,
      onPause: onChange,
      onError: () => setFailedUrl(media.cachedUrl),
    },
    seek,
    pause: drive((element) => element.pause()),
    togglePlay: drive((element) => {
      // With a report, a failure or no address, the control neither starts nor pauses.
      if (playbackFailed || report || !media.cachedUrl) return;
      if (!element.paused) return element.pause();
      element.play().catch(({ name }: DOMException) => {
        // A pause or a new load that interrupts a start rejects with this name, and the clip
        // itself has not failed.
        if (name === 'AbortError') return;
        // Remembered by address, so a refusal that arrives after a reload marks nothing.
        setFailedUrl(media.cachedUrl);
        logRefusedStart(mediaId, element, name);
      });
    }),
    stepFrame: drive((element, step: 1 | -1) => {
      // Pausing first keeps the clip on the chosen frame. From 1000 ms a step forward asks for
      // about 1033 ms, and `seek` stops at both ends.
      element.pause();
      seek(element.currentTime * 1000 + step * FRAME_MS);
    }),
    setSpeed: drive((element, speed: number) => {
      element.playbackRate = speed;
    }),
    setVolume: drive((element, level: number) => {
      // The element throws on a volume outside 0 to 1, so 0.95 raised by 0.1 must end at 1. A
      // muted clip reports volume 0, so the same step unmutes it at 0.1.
      element.volume = clamp(level, 0, 1);
      element.muted = false;
    }),
    toggleMute: drive((element) => {
      element.muted = !element.muted;
    }),
    resetGuard: reset,
    reload(): void {
      // Without this, a retry that gives the same address again would still count as failed.
      setFailedUrl(null);
      media.retry();
    },
  };
}
