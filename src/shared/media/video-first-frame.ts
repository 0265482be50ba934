/** What a video shows and how much room it takes before it plays. */

/** Where the still of a linked video lies, under its id. */
export const VIDEO_STILLS = 'https://img.youtube.com/vi/';

export const DEFAULT_VIDEO_ASPECT = 16 / 9;

export const aspectRatioOf = (width: number, height: number): number =>
  width > 0 && height > 0 ? width / height : DEFAULT_VIDEO_ASPECT;

/** A signature in the query changes from one address of a clip to the next. */
const withoutQuery = (address: string): string => address.replace(/[?#].*$/, '');

export const videoAspectCacheKey = (identity: string | null | undefined): string | null =>
  identity ? withoutQuery(identity) : null;

/** The generated poster is beside its video. A bare media id has no such neighbour. */
export function videoPosterSource(source: string | null | undefined): string | null {
  const path = withoutQuery(source ?? '');
  const [, stem] = /^(.*[^/]\/[^/]+|[^/]+)\.[a-z0-9]+$/i.exec(path) ?? [];
  return stem ? `${stem}.poster.jpg` : null;
}

/** A start just after zero makes the element paint a frame before it plays. */
export const withFirstFrameFragment = (address: string): string =>
  `${address.replace(/#.*$/, '')}#t=0.001`;
