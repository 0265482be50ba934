/*
 * Pins down which addresses an element may load itself, which go through the main process and
 * which are dropped, first as a kind and then as the reference built from the address.
 */
import { expect, it } from 'vitest';
import { mediaAddressKind, toCacheableMediaRef } from './media-address';

it.each([
  ['/assets/a.png', 'local'],
  ['file:///tmp/a.png', 'local'],
  ['media-cache://0af3', 'local'],
  ['data:image/png;base64,AA', 'local'],
  ['https://cdn.test/a.png', 'remote'],
  ['6f9619ff-8b86-4011-b42d-00c04fc964ff', 'remote'],
  // All of these lead an image element to another host, or to a file share on Windows.
  ['//host/share/a.png', 'refused'],
  ['\\\\host\\share\\a.png', 'refused'],
  ['/\\host/share/a.png', 'refused'],
  [' /\t/host/share/a.png', 'refused'],
  ['file://host/share/a.png', 'refused'],
  ['file:////host/share/a.png', 'refused'],
  ['file:///x/..//host/share/a.png', 'refused'],
])('takes %j as %s', (address, kind) => {
  expect(mediaAddressKind(address)).toBe(kind);
});

/**
 * The mixed case shows that an id is matched in either case and handed on as written.
 */
const ID = '6F9619FF-8b86-4011-b42d-00c04fc964ff';

// An empty object means there is nothing to load, as for a refused or missing address. The query
// is cut off a server address but kept on another host's.
it.each([
  [`https://api.test/api/v1/media/${ID}?size=small`, { hookInput: ID }],
  [`https://api.test/api/v2/media/${ID}#x`, { hookInput: ID }],
  [`/api/v1/media/${ID}`, { hookInput: ID }],
  ['https://cdn.test/a.png?x=1', { hookInput: 'https://cdn.test/a.png?x=1' }],
  ['data:image/png;base64,AA', { directSrc: 'data:image/png;base64,AA' }],
  ['file:///tmp/a.png', { directSrc: 'file:///tmp/a.png' }],
  ['file://host/share/a.png', {}],
  ['', {}],
  [null, {}],
])('shows %j through %j', (src, ref) => {
  expect(toCacheableMediaRef(src)).toEqual(ref);
});
