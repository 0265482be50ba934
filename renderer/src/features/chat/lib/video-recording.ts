/** The decisions of the video recorder, without any device. */
import {
  CHAT_MAX_ATTACHMENT_BYTES,
  CHAT_UPLOAD_MIME_BY_EXTENSION,
  chatUploadExtensionsForKind,
} from '@shared/chat/media';
import { asRecord } from '@shared/core/guards';
import { formatMinutesSeconds } from '@shared/text/clock-text';

export interface PreparedVideoClip {
  readonly blob: Blob;
  /** The uploader types a file by its extension. */
  readonly extension: string;
  readonly mimeType: string;
  /** Null for an attached file. */
  readonly durationSeconds: number | null;
}

export const MAX_CHAT_VIDEO_BYTES = CHAT_MAX_ATTACHMENT_BYTES;
/**
 * Rounded to whole MiB, so it suits a text, while an exact size check needs the byte value.
 */
export const MAX_CHAT_VIDEO_MIB = Math.round(MAX_CHAT_VIDEO_BYTES / 2 ** 20);
export const VIDEO_FILE_EXTENSIONS = chatUploadExtensionsForKind('video');

/** MP4 first: the players on phones can't all decode VP8 or VP9. */
export const VIDEO_MIME_PREFERENCE = [
  'video/mp4;codecs=avc1.42E01E,mp4a.40.2',
  'video/mp4;codecs=avc1',
  'video/mp4',
  'video/webm;codecs=vp8,opus',
  'video/webm',
] as const;

type MaybeText = string | null | undefined;

/**
 * Matches WebM by prefix because a recorder's type can carry codecs, as in
 * 'video/webm;codecs=vp8,opus'. Null and unknown types come out as 'mp4'.
 */
export function videoFileExtension(mimeType: MaybeText): 'mp4' | 'webm' | 'mov' {
  if (mimeType?.startsWith('video/webm')) return 'webm';
  return mimeType === 'video/quicktime' ? 'mov' : 'mp4';
}

/**
 * Takes a bare 'webm' as well, which videoFileExtension alone would turn into 'mp4'.
 */
export const isIosIncompatibleVideo = (typeOrExtension: MaybeText): boolean =>
  typeOrExtension === 'webm' || videoFileExtension(typeOrExtension) === 'webm';

/**
 * Takes the first preferred type that passes, so WebM is reached only when the three MP4 entries
 * fail. Null means that no listed type can be recorded.
 */
export function pickVideoMimeType(isSupported: (mimeType: string) => boolean) {
  const mimeType = VIDEO_MIME_PREFERENCE.find((type) => {
    // A check that throws counts as a no, and the search goes on to the next type.
    try {
      return isSupported(type);
    } catch {
      return false;
    }
  });
  if (!mimeType) return null;
  const extension = videoFileExtension(mimeType);
  return { mimeType, extension, isFallbackContainer: extension === 'webm' };
}

/**
 * 'Trip.Day1.MP4' gives 'mp4'; 'clip' and 'clip.' give ''.
 */
export const fileExtensionOf = (fileName: string): string =>
  /\.([^.]+)$/.exec(fileName)?.[1]?.toLowerCase() ?? '';

/**
 * A type, if there is one, decides alone and must match exactly; the name counts only when the
 * type is ''.
 */
export const isSupportedVideoFile = ({ name, type }: { name: string; type: string }): boolean =>
  type
    ? VIDEO_FILE_EXTENSIONS.some(
        (extension) => CHAT_UPLOAD_MIME_BY_EXTENSION.get(extension) === type,
      )
    : VIDEO_FILE_EXTENSIONS.includes(fileExtensionOf(name));

export function clipOfFile(file: File): PreparedVideoClip {
  const named = fileExtensionOf(file.name);
  // An MP4 called "clip.m4v" would be uploaded as a file of unknown type.
  const extension = VIDEO_FILE_EXTENSIONS.includes(named) ? named : videoFileExtension(file.type);
  return {
    blob: file,
    extension,
    mimeType: file.type || `video/${extension}`,
    durationSeconds: null,
  };
}

export function formatClipDuration(seconds: number): string {
  // 75.9 becomes 75; negative, NaN and infinite lengths become 0.
  const whole = Number.isFinite(seconds) ? Math.max(0, Math.floor(seconds)) : 0;
  return formatMinutesSeconds(whole);
}

export type CaptureErrorKind = 'denied' | 'no-device' | 'busy' | 'unsupported' | 'unknown';

export function classifyCaptureError(error: unknown, videoInputCount?: number): CaptureErrorKind {
  switch (asRecord(error).name) {
    case 'NotAllowedError':
      return 'denied';
    case 'NotReadableError':
      return 'busy';
    // Also reported for a camera that the system's privacy settings block.
    case 'NotFoundError':
      // If a camera is listed, it exists but is withheld; a count of 0 or no count at all gives
      // 'no-device'.
      return videoInputCount ? 'denied' : 'no-device';
    case 'OverconstrainedError':
      return 'unsupported';
    default:
      // Only a count of exactly 0 gives 'no-device' here; without a count the cause stays
      // 'unknown'.
      return videoInputCount === 0 ? 'no-device' : 'unknown';
  }
}

export const captureErrorMessageKey = (kind: CaptureErrorKind) =>
  `chat.video.errors.${kind}` as const;

export type VideoRecorderPhase = 'idle' | 'preview' | 'recording' | 'review' | 'error';

export type VideoRecorderEvent =
  | 'camera-ready'
  | 'camera-failed'
  | 'start-recording'
  | 'stop-recording'
  | 'clip-ready'
  | 'file-attached'
  | 'retake'
  | 'reset';

/**
 * The moves that each phase allows. 'stop-recording' has no entry, so the phase stays 'recording'
 * until 'clip-ready' arrives.
 */
const TRANSITIONS: Record<
  VideoRecorderPhase,
  Partial<Record<VideoRecorderEvent, VideoRecorderPhase>>
> = {
  idle: { 'camera-ready': 'preview', 'camera-failed': 'error' },
  preview: { 'start-recording': 'recording', 'camera-failed': 'error' },
  recording: { 'clip-ready': 'review' },
  review: { retake: 'idle' },
  error: {},
};

export function nextVideoRecorderPhase(
  phase: VideoRecorderPhase,
  event: VideoRecorderEvent,
): VideoRecorderPhase {
  // A file can be attached in any phase, even 'error', so this comes before the table.
  if (event === 'file-attached') return 'review';
  // Reset works from any phase too. An event that the phase doesn't list, such as a late
  // 'camera-ready' during 'review', changes nothing.
  return event === 'reset' ? 'idle' : (TRANSITIONS[phase][event] ?? phase);
}
