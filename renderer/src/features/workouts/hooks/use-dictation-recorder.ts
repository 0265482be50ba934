/*
 * Records speech from the microphone and hands it over as one blob, with the status as a small
 * state machine. Each start gets its own AbortController, and aborting it is the single way to let
 * go of the stream and drop an unfinished recording. Discarding, starting again, a failure and
 * unmounting go through that abort, while a normal stop ends in onDone, which keeps the audio.
 */
import { asRecord } from '@shared/core/guards';
import { useEffect, useRef, useState } from 'react';
import { inputsOf, type Recording, record, stopTracks } from '@/features/chat/lib/capture';
import {
  baseMime,
  classifyMicError,
  type DictationMicError,
  pickRecorderMime,
} from '../lib/dictation/microphone';

/**
 * In seconds. At 48,000 bits per second a full recording is about 48,000 × 300 / 8 = 1.8 million
 * bytes.
 */
const MAX_SECONDS = 300;
/** Plenty for speech, and the longest recording stays well below the server's limit. */
const BITS_PER_SECOND = 48_000;

type RecorderStatus =
  | { readonly state: 'idle' | 'recording' }
  | {
      readonly state: 'recorded';
      readonly recording: { readonly blob: Blob; readonly mime: string };
    }
  | { readonly state: 'error'; readonly error: DictationMicError };

/** The microphone is held only while recording: stopping, discarding and unmounting release it. */
export function useDictationRecorder() {
  const [status, setStatus] = useState<RecorderStatus>({ state: 'idle' });
  const [seconds, setSeconds] = useState(0);
  const attempt = useRef<AbortController>(null);
  const recording = useRef<Recording>(undefined);
  useEffect(() => () => attempt.current?.abort(), []);

  // Sets no status itself: the state becomes 'recorded' only when onDone delivers the blob.
  const stop = () => recording.current?.stop();

  function discard(): void {
    attempt.current?.abort();
    setStatus({ state: 'idle' });
  }

  async function start(): Promise<void> {
    attempt.current?.abort();
    const own = new AbortController();
    attempt.current = own;
    const mimeType =
      window.MediaRecorder && pickRecorderMime((each) => MediaRecorder.isTypeSupported(each));
    if (!mimeType || !navigator.mediaDevices)
      return setStatus({ state: 'error', error: 'unsupported' });
    try {
      const stream = await navigator.mediaDevices.getUserMedia({ audio: true });
      const release = () => stopTracks(stream);
      // Closed while the system was still asking for permission.
      if (own.signal.aborted) return release();
      // Registered before recording begins, so that the abort in the catch block also frees the
      // stream when record() throws.
      own.signal.addEventListener('abort', release);
      const running = record(stream, {
        mimeType,
        chunkMs: 1000,
        audioBitsPerSecond: BITS_PER_SECOND,
        onSecond(elapsed) {
          setSeconds(elapsed);
          if (elapsed >= MAX_SECONDS) running.stop();
        },
        onDone(blob) {
          release();
          setStatus({ state: 'recorded', recording: { blob, mime: baseMime(mimeType) } });
        },
      });
      own.signal.addEventListener('abort', running.discard);
      recording.current = running;
      setSeconds(0);
      setStatus({ state: 'recording' });
    } catch (failure) {
      if (own.signal.aborted) return;
      own.abort();
      const inputs = await inputsOf('audioinput');
      // A null count means that the inputs couldn't be listed, which is different from a list of
      // zero.
      const error = classifyMicError(asRecord(failure).name, inputs?.length ?? null);
      setStatus({ state: 'error', error });
    }
  }

  return { ...status, seconds, maxSeconds: MAX_SECONDS, start, stop, discard };
}

export type DictationRecorder = ReturnType<typeof useDictationRecorder>;
