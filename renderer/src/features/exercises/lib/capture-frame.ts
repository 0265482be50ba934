/**
 * Turns the current picture of a video element into a JPEG blob, by drawing it on a canvas that is
 * not part of the page.
 */
const FRAME_JPEG_QUALITY = 0.9;
const FRAME_MAX_EDGE = 1280;

/** Scaled down, never up. */
function frameSize(width: number, height: number) {
  // One factor for both edges keeps the proportions: 1920 × 1080 becomes 1280 × 720, while 640 ×
  // 360 stays as it is.
  const scale = Math.min(1, FRAME_MAX_EDGE / Math.max(width, height));
  return { width: Math.round(width * scale), height: Math.round(height * scale) };
}

export const holdsFrame = (video: HTMLVideoElement): boolean =>
  !video.seeking && video.readyState >= video.HAVE_CURRENT_DATA;

/** Null when the frame can't be encoded. */
export function captureFrame(video: HTMLVideoElement): Promise<Blob | null> {
  const canvas = Object.assign(
    document.createElement('canvas'),
    frameSize(video.videoWidth, video.videoHeight),
  );
  const context = canvas.getContext('2d');
  if (!context) return Promise.resolve(null);
  context.drawImage(video, 0, 0, canvas.width, canvas.height);
  return new Promise((resolve) => canvas.toBlob(resolve, 'image/jpeg', FRAME_JPEG_QUALITY));
}
