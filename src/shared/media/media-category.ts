export const MEDIA_CATEGORIES = ['default', 'profile', 'exercise', 'chat'] as const;

/** How long the fetched copy of a media file is kept. */
export type MediaCategory = (typeof MEDIA_CATEGORIES)[number];
