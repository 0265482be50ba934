import { parseVideoCodecLoose, type VideoCodecInfo } from '@shared/media/video-codec';

const PROBE_BYTES = 262_144;

/** The index box that names the codec is either before or after the media data. */
export async function probeVideoCodec(src: string): Promise<VideoCodecInfo | null> {
  const head = await readSlice(src, `bytes=0-${PROBE_BYTES - 1}`);
  const found = head && parseVideoCodecLoose(head);
  if (found || (head && head.length < PROBE_BYTES)) return found;
  const tail = await readSlice(src, `bytes=-${PROBE_BYTES}`);
  return tail && parseVideoCodecLoose(tail);
}

/** Stops after `PROBE_BYTES` even when the range is ignored and the whole clip comes. */
async function readSlice(src: string, range: string): Promise<Uint8Array | null> {
  try {
    const response = await fetch(src, { headers: { Range: range } });
    const reader = response.body?.getReader();
    if (!response.ok || !reader) return null;
    const slice = new Uint8Array(PROBE_BYTES);
    let length = 0;
    while (length < PROBE_BYTES) {
      const { value } = await reader.read();
      if (!value) break;
      const wanted = value.subarray(0, PROBE_BYTES - length);
      slice.set(wanted, length);
      length += wanted.length;
    }
    await reader.cancel();
    return slice.subarray(0, length);
  } catch {
    return null;
  }
}
