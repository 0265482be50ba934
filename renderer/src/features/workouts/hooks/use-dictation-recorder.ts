import { asRecord } from '@shared/core/guards';
import { useEffect, useRef, useState } from 'react';
import { pausePlayback } from '@/features/chat/lib/capture';
import {
  baseMime,
  classifyMicError,
  countAudioInputs,
  type DictationMicError,
  pickRecorderMime,
} from '../lib/dictation/microphone';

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
  const recorder = useRef<MediaRecorder>(null);
  useEffect(() => () => attempt.current?.abort(), []);

  const stop = () => recorder.current?.stop();

  function discard(): void {
    attempt.current?.abort();
    setStatus({ state: 'idle' });
  }

  function record(stream: MediaStream, mimeType: string, signal: AbortSignal): void {
    const chunks: Blob[] = [];
    let clock: ReturnType<typeof setInterval> | undefined;
    const release = () => {
      clearInterval(clock);
      for (const track of stream.getTracks()) track.stop();
    };
    // Closed while the system was still asking for permission.
    if (signal.aborted) return void release();
    signal.addEventListener('abort', release);

    pausePlayback();
    const running = new MediaRecorder(stream, { mimeType, audioBitsPerSecond: BITS_PER_SECOND });
    running.ondataavailable = ({ data }) => chunks.push(data);
    running.onstop = () => {
      release();
      const mime = baseMime(mimeType);
      if (!signal.aborted)
        setStatus({
          state: 'recorded',
          recording: { blob: new Blob(chunks, { type: mime }), mime },
        });
    };
    running.start();
    recorder.current = running;
    let elapsed = 0;
    clock = setInterval(() => {
      setSeconds(++elapsed);
      if (elapsed >= MAX_SECONDS) running.stop();
    }, 1000);
    setSeconds(0);
    setStatus({ state: 'recording' });
  }

  async function start(): Promise<void> {
    attempt.current?.abort();
    const own = new AbortController();
    attempt.current = own;
    const mime =
      window.MediaRecorder && pickRecorderMime((each) => MediaRecorder.isTypeSupported(each));
    if (!mime || !navigator.mediaDevices)
      return setStatus({ state: 'error', error: 'unsupported' });
    try {
      record(await navigator.mediaDevices.getUserMedia({ audio: true }), mime, own.signal);
    } catch (failure) {
      if (own.signal.aborted) return;
      own.abort();
      setStatus({
        state: 'error',
        error: classifyMicError(asRecord(failure).name, await countAudioInputs()),
      });
    }
  }

  return { ...status, seconds, maxSeconds: MAX_SECONDS, start, stop, discard };
}

export type DictationRecorder = ReturnType<typeof useDictationRecorder>;
