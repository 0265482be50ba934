/*
 * Records sound from the moment of mounting and ends in a review with the blob and its loudness
 * samples, or in an error. The effect opens the microphone, then starts the sampler and the
 * recorder, and notes how to release each resource as soon as it has it. Finishing, failing and
 * unmounting all go through the same `release`.
 */
import { roundTo } from '@shared/core/numbers';
import { useEffect, useRef, useState } from 'react';
import { inputsOf, type Recording, record, stopTracks } from '../lib/capture';
import { type CaptureErrorKind, classifyCaptureError } from '../lib/video-recording';

const OPUS = 'audio/webm;codecs=opus';
const SAMPLE_MS = 100;

type VoiceState =
  | { readonly phase: 'recording'; readonly seconds: number }
  | { readonly phase: 'review'; readonly blob: Blob; readonly waveform: readonly number[] }
  | { readonly phase: 'error'; readonly kind: CaptureErrorKind };

/** Samples the loudness, from 0 to 1, ten times a second. */
function sampleLoudness(stream: MediaStream) {
  const context = new AudioContext();
  // An `fftSize` of 256 gives 128 frequency bins, each a byte from 0 to 255.
  const analyser = new AnalyserNode(context, { fftSize: 256 });
  context.createMediaStreamSource(stream).connect(analyser);
  const bins = new Uint8Array(analyser.frequencyBinCount);
  const samples: number[] = [];
  const timer = setInterval(() => {
    analyser.getByteFrequencyData(bins);
    // A mean of 51 over all bins, for example, becomes 51 / 255 = 0.2.
    const mean = bins.reduce((sum, bin) => sum + bin, 0) / bins.length;
    samples.push(roundTo(mean / 255, 3));
  }, SAMPLE_MS);
  const release = () => {
    clearInterval(timer);
    void context.close();
  };
  return { samples, release };
}

/** Records from the moment it is mounted, and gives the microphone back as soon as it stops. */
export function useVoiceRecorder() {
  const [state, setState] = useState<VoiceState>({ phase: 'recording', seconds: 0 });
  const recording = useRef<Recording>(undefined);

  useEffect(() => {
    let isOpen = true;
    const releases: (() => void)[] = [];
    const release = () => {
      // `splice` empties the list while handing it over, so a second call finds nothing left to
      // release.
      for (const each of releases.splice(0)) each();
    };

    async function start(): Promise<void> {
      const stream = await navigator.mediaDevices.getUserMedia({ audio: true });
      // Noted before the check below, so that a microphone granted only after unmounting is
      // switched off at once.
      releases.push(() => stopTracks(stream));
      if (!isOpen) return release();
      const loudness = sampleLoudness(stream);
      releases.push(loudness.release);
      recording.current = record(stream, {
        mimeType: MediaRecorder.isTypeSupported(OPUS) ? OPUS : 'audio/webm',
        chunkMs: SAMPLE_MS,
        onSecond: (seconds) => setState({ phase: 'recording', seconds }),
        onDone(blob) {
          // This also stops the sampler, so the waveform handed over next no longer grows.
          release();
          setState(
            blob.size > 0
              ? { phase: 'review', blob, waveform: loudness.samples }
              : { phase: 'error', kind: 'unknown' },
          );
        },
      });
    }

    start().catch(async (error: unknown) => {
      release();
      console.error('[VoiceRecorder] Failed to access microphone:', error);
      const inputs = await inputsOf('audioinput');
      console.warn(
        '[VoiceRecorder] Audio input devices:',
        inputs?.length,
        inputs?.map(({ label }) => label),
      );
      if (isOpen) setState({ phase: 'error', kind: classifyCaptureError(error, inputs?.length) });
    });
    return () => {
      isOpen = false;
      // Comes before `release`: it detaches `onDone`, which would otherwise set a state after
      // unmounting.
      recording.current?.discard();
      release();
    };
  }, []);

  return { state, stop: () => recording.current?.stop() };
}
