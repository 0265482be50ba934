/** What recorders share of the browser's capture devices. */

import { ignoreRestOfDoubleClick } from '@/lib/input/double-click';

export function stopTracks(stream: MediaStream): void {
  for (const track of stream.getTracks()) track.stop();
}

/** Over loudspeakers, what plays would be recorded, too. The camera's own picture has no sound. */
function pausePlayback(): void {
  for (const media of document.querySelectorAll<HTMLMediaElement>('audio, video'))
    if (!media.srcObject) media.pause();
}

/** Undefined when the devices can't be listed. */
export async function inputsOf(kind: MediaDeviceKind): Promise<MediaDeviceInfo[] | undefined> {
  try {
    return (await navigator.mediaDevices.enumerateDevices()).filter(
      (device) => device.kind === kind,
    );
  } catch {
    return undefined;
  }
}

export interface Recording {
  /** Ends the recording; `onDone` follows. */
  stop(): void;
  /** Ends it without a result. */
  discard(): void;
}

interface RecordingOptions extends MediaRecorderOptions {
  readonly mimeType: string;
  readonly chunkMs: number;
  readonly onSecond: (seconds: number) => void;
  /** Also called when the device goes away. */
  readonly onDone: (blob: Blob, seconds: number) => void;
}

export function record(
  stream: MediaStream,
  { chunkMs, onSecond, onDone, ...format }: RecordingOptions,
): Recording {
  pausePlayback();
  const recorder = new MediaRecorder(stream, format);
  const chunks: Blob[] = [];
  let seconds = 0;
  recorder.ondataavailable = ({ data }) => {
    if (data.size > 0) chunks.push(data);
  };
  recorder.start(chunkMs);
  const clock = setInterval(() => onSecond(++seconds), 1000);
  recorder.onstop = () => {
    clearInterval(clock);
    onDone(new Blob(chunks, { type: format.mimeType }), seconds);
  };
  const stop = () => {
    // It would send what nobody has heard yet.
    ignoreRestOfDoubleClick();
    if (recorder.state !== 'inactive') recorder.stop();
  };
  return {
    stop,
    discard() {
      clearInterval(clock);
      recorder.onstop = null;
      stop();
    },
  };
}
