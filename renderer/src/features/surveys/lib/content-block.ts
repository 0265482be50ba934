/*
 * Reads and changes the content of media blocks: which file they show and which cover a video has.
 * Texts count as filled only after trimming. The with and without functions return new objects and
 * leave the given content as it was.
 */
import { isText } from '@shared/core/guards';
import {
  type ContentBlockMetadata,
  elementsOf,
  type FormSchema,
  type Question,
} from '@shared/surveys/form-schema';

type Content = ContentBlockMetadata | null | undefined;

export interface Poster {
  readonly url: string;
  readonly mediaItemId: string;
}

export type BlockMediaType = 'image' | 'video' | 'pdf';

const MEDIA_TYPES = new Map<string, BlockMediaType>([
  ['content_image', 'image'],
  ['content_video', 'video'],
  ['content_pdf', 'pdf'],
]);

/**
 * Undefined for a type that shows no file, such as content_text, which callers use as a test.
 */
export const blockMediaType = (type: string) => MEDIA_TYPES.get(type);

export const supportsCoverImage = (type: string): boolean => type === 'content_video';

const firstFilled = (...texts: unknown[]) =>
  texts
    .filter(isText)
    .map((text) => text.trim())
    .find(Boolean);

/** The public form can't show these: the server gives media only to signed-in readers. */
export const countMediaContentBlocks = (schema: FormSchema | null | undefined): number =>
  elementsOf(schema).filter(
    ({ type, metadata }) => blockMediaType(type) && firstFilled(metadata?.content?.mediaItemId),
  ).length;

/**
 * The media item wins over a plain URL when both are filled.
 */
export const getContentBlockMediaSource = (content: Content): string | null =>
  firstFilled(content?.mediaItemId, content?.mediaUrl) ?? null;

export function getContentBlockPoster(content: Content): Poster | null {
  // The poster fields come before the thumbnail fields, which serve as a fallback.
  const url = firstFilled(content?.posterUrl, content?.thumbnailUrl);
  const mediaItemId = firstFilled(content?.posterMediaItemId, content?.thumbnailMediaItemId);
  // A cover needs both its address and its media item, so half a pair reads as none.
  return url && mediaItemId ? { url, mediaItemId } : null;
}

export const getContentBlockPosterSource = (content: Content): string | null =>
  getContentBlockPoster(content)?.mediaItemId ?? null;

export function withoutContentBlockPoster(content: Content): ContentBlockMetadata {
  // The thumbnail fields must go too, or getContentBlockPoster would fall back to them and the
  // removed cover would show again.
  const { posterUrl, posterMediaItemId, thumbnailUrl, thumbnailMediaItemId, ...rest } =
    content ?? {};
  return rest;
}

/** Half a pair clears the cover. */
export function withContentBlockPoster(
  content: Content,
  pair: Partial<Poster>,
): ContentBlockMetadata {
  const [posterUrl, posterMediaItemId] = [firstFilled(pair.url), firstFilled(pair.mediaItemId)];
  return {
    ...withoutContentBlockPoster(content),
    ...(posterUrl && posterMediaItemId && { posterUrl, posterMediaItemId }),
  };
}

/** The file itself stays on the server: copies of the survey refer to it too. */
export function withoutContentBlockMedia(content: Content): ContentBlockMetadata {
  // Caption and cover are not in this list, so they stay when the file is removed.
  const { mediaItemId, mediaUrl, storagePath, fileName, mimeType, ...rest } = content ?? {};
  return rest;
}

/**
 * A block without content hands an empty object to change, and its other metadata, such as
 * progress tracking, is kept.
 */
export const withContent = (
  block: Question,
  change: (content: ContentBlockMetadata) => ContentBlockMetadata,
): Question => ({
  ...block,
  metadata: { ...block.metadata, content: change(block.metadata?.content ?? {}) },
});
