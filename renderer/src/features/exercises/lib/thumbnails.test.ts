/*
 * Checks which preview a medium gets from its type and address alone, and who may set a thumbnail.
 */
import { expect, it } from 'vitest';
import { canSetExerciseThumbnail, mediaThumbnail } from './thumbnails';

const STILL = 'https://img.youtube.com/vi/abcDEF_12-4/mqdefault.jpg';

// A YouTube address without a video id and an upload without a derivable poster still count as
// videos, just with no picture. An empty address gives "none" whatever the type says.
it.each([
  ['youtube', 'https://youtu.be/abcDEF_12-4', STILL, 'image'],
  ['youtube', 'https://www.youtube.com/watch?v=abcDEF_12-4&t=9', STILL, 'image'],
  ['youtube', 'https://example.test/squat', null, 'video-no-poster'],
  ['video', 'exercises/abc/squat.mp4', 'exercises/abc/squat.poster.jpg', 'video-poster'],
  ['video', '7c9e6679-7425-40de-944b-e07fc1f90ae7', null, 'video-no-poster'],
  ['image', '', null, 'none'],
  ['pdf', 'plan.pdf', null, 'none'],
])('previews the %s at "%s" without loading a video', (type, url, src, kind) => {
  expect(mediaThumbnail({ type, url })).toEqual({ src, kind });
});

// The capability matters for global exercises alone: it does not open private ones, and company
// ones do without it.
it.each([
  ['company', undefined, true],
  ['global', undefined, false],
  ['global', { catalog_media_editable: false }, false],
  ['global', { catalog_media_editable: true }, true],
  ['private', { catalog_media_editable: true }, false],
] as const)('a %s exercise under %o takes a thumbnail: %s', (scope, capabilities, allowed) => {
  expect(canSetExerciseThumbnail({ scope }, capabilities)).toBe(allowed);
});
