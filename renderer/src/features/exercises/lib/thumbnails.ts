/*
 * Picks the still picture that stands for a medium in a list, and decides whether an exercise's
 * thumbnail may be set. The preview follows from type and address without any request: an image is
 * its own preview, a YouTube video has a still under its id, and an uploaded video may have a
 * poster beside it.
 */
import type { ExerciseListItem } from '@shared/exercises/list-item';
import { VIDEO_STILLS, videoPosterSource } from '@shared/media/video-first-frame';

export interface MediaRefLike {
  readonly type: string;
  readonly url: string;
}

export interface ThumbnailSource {
  readonly src: string | null;
  readonly kind: 'image' | 'video-poster' | 'video-no-poster' | 'none';
}

export const IMAGE_EXTENSIONS = ['jpg', 'jpeg', 'png', 'webp', 'gif'];

/**
 * Takes the 11 characters after "youtu.be/" or "v=", so a trailing "&t=9" is left out. Other forms
 * of address give null.
 */
export const youtubeIdOf = (url: string | null | undefined): string | null =>
  /(?:youtu\.be\/|v=)([\w-]{11})/.exec(url ?? '')?.[1] ?? null;

/** A source that is cheap enough for a list row: never the video itself. */
export function mediaThumbnail(media: MediaRefLike | null | undefined): ThumbnailSource {
  // An empty address makes the whole expression falsy, so it ends in the default case whatever the
  // type is.
  switch (media?.url && media.type) {
    case 'image':
      return { src: media?.url ?? null, kind: 'image' };
    case 'youtube': {
      const id = youtubeIdOf(media?.url);
      return id
        ? { src: `${VIDEO_STILLS}${id}/mqdefault.jpg`, kind: 'image' }
        : { src: null, kind: 'video-no-poster' };
    }
    case 'video': {
      const src = videoPosterSource(media?.url);
      return { src, kind: src ? 'video-poster' : 'video-no-poster' };
    }
    default:
      return { src: null, kind: 'none' };
  }
}

/**
 * While the capabilities are still undefined, a global exercise counts as not editable.
 */
export const canSetExerciseThumbnail = (
  { scope }: Pick<ExerciseListItem, 'scope'>,
  capabilities: { readonly catalog_media_editable: boolean } | undefined,
): boolean =>
  scope === 'company' || (scope === 'global' && capabilities?.catalog_media_editable === true);

export const exerciseVideoRef = ({ mediaRefs }: Pick<ExerciseListItem, 'mediaRefs'>) =>
  mediaRefs.find(({ type }) => type === 'video') ?? null;
