/*
 * Pins how ranges are cut to 2 MiB and how media addresses map to their twin and back.
 */
import { expect, it } from 'vitest';
import { limitRange, mediaAddress, mediaTwin } from './media-addresses';

// The last byte is inclusive: 100 + 2097152 - 1 = 2097251. Suffix and multiple ranges pass
// unchanged.
it.each([
  ['bytes=0-', 'bytes=0-2097151'],
  ['bytes=100-', 'bytes=100-2097251'],
  ['bytes=0-9', 'bytes=0-9'],
  ['bytes=5-9999999', 'bytes=5-2097156'],
  ['bytes=-500', 'bytes=-500'],
  ['bytes=0-1,5-9', 'bytes=0-1,5-9'],
])('requests %s as %s', (asked, limited) => {
  expect(limitRange(asked)).toBe(limited);
});

it("maps the pages' address to the twin and back", () => {
  const twin = mediaTwin('media-cache://ab12#t=3');
  expect(twin).toBe('https://media-cache.localhost/ab12#t=3');
  expect(mediaAddress(String(twin))).toBe('media-cache://ab12#t=3');
  expect(mediaAddress('https://media-cache.localhost.example.org/ab12')).toBeNull();
});
