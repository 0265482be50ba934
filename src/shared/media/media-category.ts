/** How long the fetched copy of a media file is kept. */
export type MediaCategory = 'default' | 'profile' | 'exercise' | 'chat';
