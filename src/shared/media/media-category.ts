export const MEDIA_CATEGORIES = ['default', 'profile', 'exercise', 'chat', 'team'] as const;

/**
 * How long the fetched copy of a media file is kept. `team` also says that the team has written the
 * address itself: only then may it lie outside the company.
 */
export type MediaCategory = (typeof MEDIA_CATEGORIES)[number];
