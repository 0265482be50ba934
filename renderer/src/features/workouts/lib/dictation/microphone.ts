/**
 * Picks a recording format, sorts microphone errors into a few kinds and turns a recording into
 * base64 text. The helpers share no state and can be used in any order.
 */
export type DictationMicError =
  'denied' | 'no_device' | 'blocked' | 'busy' | 'unsupported' | 'unknown';

/**
 * In order of preference: the first one that the callback accepts wins.
 */
const RECORDER_MIMES = [
  'audio/webm;codecs=opus',
  'audio/webm',
  'audio/ogg;codecs=opus',
  'audio/mp4',
];

export const pickRecorderMime = (isSupported: (mime: string) => boolean): string | null =>
  RECORDER_MIMES.find(isSupported) ?? null;

export const baseMime = (mime: string): string => mime.replace(/\s*;.*/, '');

/**
 * The count only matters when no device was found: with 2 inputs listed that gives 'blocked', with
 * 0 or null 'no_device'.
 */
export function classifyMicError(name: unknown, audioInputCount: number | null): DictationMicError {
  if (name === 'NotAllowedError' || name === 'SecurityError') return 'denied';
  // A device that is listed but can't be found is hidden by the system's privacy settings.
  if (name === 'NotFoundError' || name === 'OverconstrainedError')
    return audioInputCount ? 'blocked' : 'no_device';
  return name === 'NotReadableError' || name === 'AbortError' ? 'busy' : 'unknown';
}

export const blobToBase64 = (blob: Blob): Promise<string> =>
  new Promise((resolve, reject) => {
    const reader = new FileReader();
    // The pattern runs up to ";base64," because the type may have parameters of its own, as in
    // "data:audio/webm;codecs=opus;base64,…".
    reader.onload = () => resolve(String(reader.result).replace(/^.*;base64,/, ''));
    reader.onerror = () => reject(reader.error);
    reader.readAsDataURL(blob);
  });
