import {
  describeUnplayableVideo,
  isSilentDecodeFailure,
  type UnplayableVideoReport,
} from '@shared/media/video-codec';
import { useCallback, useEffect, useRef, useState } from 'react';
import { probeVideoCodec } from '@/lib/media/probe-video-codec';

const POLL_MS = 300;
/** A healthy clip may look the same for a moment, before its first frame is decoded. */
const CONFIRM_DELAY_MS = 900;

export interface VideoDecodeGuard {
  /** Null until a failure is confirmed. */
  readonly report: UnplayableVideoReport | null;
  /** The `ref` of the video element. */
  readonly attach: (element: HTMLVideoElement | null) => void;
  readonly reset: () => void;
}

/** Detects a clip that plays without ever painting a frame, and names its codec. */
export function useVideoDecodeGuard(src: string | null | undefined): VideoDecodeGuard {
  const video = useRef<HTMLVideoElement | null>(null);
  const [report, setReport] = useState<UnplayableVideoReport | null>(null);
  const [resets, setResets] = useState(0);

  // biome-ignore lint/correctness/useExhaustiveDependencies: a reset arms the guard again
  useEffect(() => {
    if (!src) return;
    let isCurrent = true;
    let suspiciousPolls = 0;
    const timer = setInterval(async () => {
      if (!video.current) return;
      suspiciousPolls = isSilentDecodeFailure(video.current) ? suspiciousPolls + 1 : 0;
      if ((suspiciousPolls - 1) * POLL_MS < CONFIRM_DELAY_MS) return;
      clearInterval(timer);
      const codec = await probeVideoCodec(src);
      const canPlayType = (type: string) => video.current?.canPlayType(type) ?? '';
      if (isCurrent) setReport(describeUnplayableVideo(codec, canPlayType));
    }, POLL_MS);
    return () => {
      isCurrent = false;
      clearInterval(timer);
      setReport(null);
    };
  }, [src, resets]);

  const attach = useCallback((element: HTMLVideoElement | null) => {
    video.current = element;
  }, []);
  const reset = useCallback(() => setResets((count) => count + 1), []);
  return { report, attach, reset };
}
