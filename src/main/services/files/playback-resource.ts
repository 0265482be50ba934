/*
 * Turns a media source into an address to play. A source in which no media id is found goes back
 * unchanged, without a request. For the rest, the server's metadata decides between the full
 * variant, the original and an error while a video is in processing.
 */
import { asRecord, isOneOf, textOrNull } from '@shared/core/guards';
import { callServer, jsonOf } from '../sdk/server-call';
import { MediaError } from './media-error';
import { playbackMediaId, serverMediaUrl } from './media-url';

const METADATA_TIMEOUT_MS = 15_000;

export interface PlaybackResource {
  readonly url: string;
  readonly kind: 'full' | 'original' | 'external';
  readonly identity?: string;
}

/** Asks the server which variant can be played: the transcoded one, else the original upload. */
export async function resolvePlaybackResource(
  source: string,
  apiBaseUrl: string,
  token: string,
): Promise<PlaybackResource> {
  const id = playbackMediaId(source, apiBaseUrl);
  if (!id) return { url: source, kind: 'external' };
  const original = serverMediaUrl(id, apiBaseUrl);
  const response = await callServer(
    `${original}/meta`,
    { headers: { Authorization: `Bearer ${token}` }, redirect: 'error' },
    METADATA_TIMEOUT_MS,
  );
  if (!response.ok) throw new MediaError('Could not load video metadata', response.status);
  const { full_url, media_type, processing_status } = asRecord(await jsonOf(response));
  const fullUrl = textOrNull(full_url);
  if (fullUrl) {
    // A relative address is resolved against the server's. The identity leaves out host and query,
    // so "/v/a.mp4?s=1" and "/v/a.mp4?s=2" both give "full:/v/a.mp4".
    const { href, pathname } = new URL(fullUrl, apiBaseUrl);
    return { url: href, kind: 'full', identity: `full:${pathname}` };
  }
  // Only a video has to wait; other media, and videos with any other status, fall through to the
  // original.
  if (media_type === 'video' && isOneOf(['pending', 'processing'], processing_status)) {
    throw new MediaError('Media is still processing', 425, 'MEDIA_PROCESSING');
  }
  return { url: original, kind: 'original', identity: `original:${id}` };
}
