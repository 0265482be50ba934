/*
 * Takes a video clip from the camera or from a file and holds it for review. An effect asks for
 * the stream while there is no clip and stops it once there is one; `start` records from that
 * stream, and both a finished recording and an attached file end up in `review`. `restart` drops
 * the clip and makes the effect ask for the camera again. The phase changes only through signals
 * to its reducer.
 */
import { useEffect, useReducer, useRef, useState } from 'react';
import { inputsOf, type Recording, record, stopTracks } from '../lib/capture';
import {
  type CaptureErrorKind,
  classifyCaptureError,
  clipOfFile,
  isSupportedVideoFile,
  MAX_CHAT_VIDEO_BYTES,
  nextVideoRecorderPhase,
  type PreparedVideoClip,
  pickVideoMimeType,
} from '../lib/video-recording';

const CAMERA = { video: { width: { ideal: 1280 }, height: { ideal: 720 } }, audio: true };

/** Owns the camera. It is on only while there is no clip to review. */
export function useVideoRecorder() {
  const [phase, signal] = useReducer(nextVideoRecorderPhase, 'idle');
  // The number itself means nothing. A new one reruns the camera effect even where `needsCamera`
  // stays true, as after an error.
  const [attempt, askAgain] = useReducer((count: number) => count + 1, 0);
  const [stream, setStream] = useState<MediaStream>();
  const [clip, setClip] = useState<PreparedVideoClip>();
  const [seconds, setSeconds] = useState(0);
  const [errorKind, setErrorKind] = useState<CaptureErrorKind>();
  const [isTooLarge, setTooLarge] = useState(false);
  const recording = useRef<Recording>(undefined);
  const needsCamera = clip === undefined;

  // biome-ignore lint/correctness/useExhaustiveDependencies: each attempt asks for the camera again
  useEffect(() => {
    if (!needsCamera) return;
    let isWanted = true;
    let granted: MediaStream | undefined;
    void (async () => {
      try {
        granted = await navigator.mediaDevices.getUserMedia(CAMERA);
        // The permission prompt can outlast the effect. Its cleanup had no stream to stop then, so
        // that is done here.
        if (!isWanted) return stopTracks(granted);
        setStream(granted);
        setErrorKind(undefined);
        signal('camera-ready');
      } catch (error) {
        const cameras = await inputsOf('videoinput');
        if (!isWanted) return;
        console.error('[VideoRecorder] Failed to access camera:', error);
        fail(classifyCaptureError(error, cameras?.length));
      }
    })();
    return () => {
      isWanted = false;
      // Must come before the tracks stop: a recorder whose tracks have all ended stops by itself,
      // and `onDone` would still deliver a clip.
      recording.current?.discard();
      if (granted) stopTracks(granted);
      setStream(undefined);
    };
  }, [needsCamera, attempt]);

  function fail(kind: CaptureErrorKind): void {
    setErrorKind(kind);
    signal('camera-failed');
  }

  function review(next: PreparedVideoClip, event: 'clip-ready' | 'file-attached'): void {
    // A recording over the limit is still shown, with the flag set, whereas `attach` turns such a
    // file away and leaves the phase as it is.
    setTooLarge(next.blob.size > MAX_CHAT_VIDEO_BYTES);
    setErrorKind(undefined);
    setClip(next);
    signal(event);
  }

  function restart(event: 'retake' | 'reset'): void {
    setClip(undefined);
    setTooLarge(false);
    setErrorKind(undefined);
    signal(event);
    askAgain();
  }

  function start() {
    if (!stream) return;
    const choice = pickVideoMimeType((type) => MediaRecorder.isTypeSupported(type));
    if (!choice) return fail('unsupported');
    const { mimeType, extension } = choice;
    // A supported type doesn't guarantee that the recorder accepts this stream; creating or
    // starting it can still throw.
    try {
      recording.current = record(stream, {
        mimeType,
        chunkMs: 250,
        onSecond: setSeconds,
        onDone: (blob, durationSeconds) =>
          blob.size === 0
            ? restart('reset')
            : review({ blob, extension, mimeType, durationSeconds }, 'clip-ready'),
      });
    } catch (error) {
      console.error('[VideoRecorder] MediaRecorder rejected the stream:', error);
      return fail('unsupported');
    }
    setSeconds(0);
    setTooLarge(false);
    signal('start-recording');
  }

  function stop(): void {
    signal('stop-recording');
    recording.current?.stop();
  }

  function attach(file: File): void {
    if (!isSupportedVideoFile(file)) fail('unsupported');
    else if (file.size > MAX_CHAT_VIDEO_BYTES) setTooLarge(true);
    else review(clipOfFile(file), 'file-attached');
  }

  const retake = () => restart(phase === 'review' ? 'retake' : 'reset');
  return { phase, stream, clip, seconds, errorKind, isTooLarge, start, stop, attach, retake };
}
