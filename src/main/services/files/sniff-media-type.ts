export const SNIFFED_BYTES = 64;

/** Type and the bytes that identify it, by offset. The first match wins. */
const SIGNATURES: readonly (readonly [string, Readonly<Record<number, string>>])[] = [
  ['video/quicktime', { 4: 'ftypqt  ' }],
  ['audio/mp4', { 4: 'ftypM4A' }],
  ['video/mp4', { 4: 'ftyp' }],
  ['application/pdf', { 0: '%PDF-' }],
  ['video/webm', { 0: '\x1a\x45\xdf\xa3' }],
  ['image/jpeg', { 0: '\xff\xd8\xff' }],
  ['image/png', { 0: '\x89PNG' }],
  ['image/gif', { 0: 'GIF8' }],
  ['audio/mpeg', { 0: 'ID3' }],
  ['audio/ogg', { 0: 'OggS' }],
  ['image/webp', { 0: 'RIFF', 8: 'WEBP' }],
  ['audio/wav', { 0: 'RIFF' }],
];

/** The content type according to a file's first bytes; cached files have no name to go by. */
export function sniffMediaMimeType(bytes: Uint8Array): string | null {
  const head = String.fromCharCode(...bytes.subarray(0, SNIFFED_BYTES));
  const match = SIGNATURES.find(([, marks]) =>
    Object.entries(marks).every(([offset, mark]) => head.startsWith(mark, Number(offset))),
  );
  return match?.[0] ?? null;
}
