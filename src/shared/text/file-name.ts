/** Names that Windows keeps for its devices, with any ending. */
export const WINDOWS_DEVICE = /^(con|prn|aux|nul|(com|lpt)[1-9])$/i;

/** Some systems read them as a folder, a drive or a stream, and others turn the rest around. */
const UNWRITABLE = /[<>:"/\\|?*\p{Cc}\p{Bidi_Control}]+/gu;

/** A file system takes 255; a copy beside another file still gets its number. */
const MAX_BYTES = 240;

const bytesOf = (text: string) => new TextEncoder().encode(text).length;

/** The name under which any system can save a file that was named on another one; empty if none. */
export function writableFileName(name: string): string {
  const plain = name.replace(UNWRITABLE, '-').replace(/^[-.\s]+|[.\s]+$/g, '');
  const ending = /\.\w{1,10}$/.exec(plain)?.[0] ?? '';
  const stem = [...plain.slice(0, plain.length - ending.length)];
  while (bytesOf(stem.join('') + ending) > MAX_BYTES) stem.pop();
  const [device = ''] = stem.join('').split('.');
  return `${WINDOWS_DEVICE.test(device) ? '_' : ''}${stem.join('')}${ending}`;
}
