export interface VideoCodecInfo {
  readonly label: string;
  /** For `canPlayType`. */
  readonly contentType: string;
}

export interface UnplayableVideoReport {
  /** Null when the file didn't say. */
  readonly codecLabel: string | null;
  /** The player itself says that it can't play this codec. */
  readonly confirmed: boolean;
}

const codec = (label: string, parameter: string): VideoCodecInfo => ({
  label,
  contentType: `video/mp4; codecs="${parameter}"`,
});

const CODECS: readonly (readonly [sampleEntry: RegExp, VideoCodecInfo])[] = [
  [/^avc[13]$/, codec('H.264', 'avc1.42E01E')],
  [/^(hvc1|hev1)$/, codec('HEVC (H.265)', 'hvc1.1.6.L93.B0')],
  [/^dvh[1e]$/, codec('HEVC (H.265, HDR)', 'dvh1.05.06')],
  [/^av01$/, codec('AV1', 'av01.0.04M.08')],
  [/^vp09$/, codec('VP9', 'vp09.00.10.08')],
  [/^mp4v$/, codec('MPEG-4 Visual', 'mp4v.20.8')],
  [/^s263$/, codec('H.263', 's263')],
];

/** The type of the first sample entry follows version, flags, entry count and entry size. */
const SAMPLE_DESCRIPTION = /stsd.{12}(.{4})/gs;

/** Finds the video codec in any slice of an MP4-family file; the slice needn't begin at a box. */
export function parseVideoCodecLoose(bytes: Uint8Array): VideoCodecInfo | null {
  for (const [, type = ''] of new TextDecoder('latin1')
    .decode(bytes)
    .matchAll(SAMPLE_DESCRIPTION)) {
    const known = CODECS.find(([sampleEntry]) => sampleEntry.test(type));
    if (known) return known[1];
  }
  return null;
}

export interface PlayerState {
  readonly readyState: number;
  readonly videoWidth: number;
  readonly videoHeight: number;
  readonly error: { readonly code: number } | null;
}

const HAVE_CURRENT_DATA = 2;

/** A player that lacks the video codec plays the sound over a blank picture, without an error. */
export const isSilentDecodeFailure = (player: PlayerState): boolean =>
  player.readyState >= HAVE_CURRENT_DATA &&
  !player.error &&
  player.videoWidth === 0 &&
  player.videoHeight === 0;

export const describeUnplayableVideo = (
  info: VideoCodecInfo | null,
  canPlayType: (contentType: string) => string,
): UnplayableVideoReport => ({
  codecLabel: info?.label ?? null,
  confirmed: info !== null && canPlayType(info.contentType) === '',
});
