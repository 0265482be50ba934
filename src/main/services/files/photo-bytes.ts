import { createRequire } from 'node:module';
import { heavyTurn } from '../heavy-turn';

const MAX_IMAGE_BYTES = 25 * 1024 * 1024;
const PHOTO_TYPE = /^image\/(jpeg|png|webp|heic|heif|avif)\s*(;|$)/i;

/** Abandons an oversized response while reading, so that it is never held whole. */
export async function readPhotoBytes({ headers, body }: Response): Promise<Buffer> {
  const reader = body?.getReader();
  try {
    if (!PHOTO_TYPE.test(headers.get('Content-Type') ?? '')) {
      throw new Error('Unsupported photo format');
    }
    if (Number(headers.get('Content-Length')) > MAX_IMAGE_BYTES) {
      throw new Error('Photo is too large');
    }
    if (!reader) throw new Error('Photo response is empty');
    const chunks: Uint8Array[] = [];
    let length = 0;
    for (let read = await reader.read(); !read.done; read = await reader.read()) {
      length += read.value.length;
      if (length > MAX_IMAGE_BYTES) throw new Error('Photo is too large');
      chunks.push(read.value);
    }
    return Buffer.concat(chunks);
  } finally {
    await reader?.cancel().catch(() => {});
  }
}

/** The codec with the packages that it imports, one by one: together they would block the windows. */
async function loadCodec() {
  const fromCodec = createRequire(createRequire(import.meta.url).resolve('sharp'));
  for (const part of ['semver', 'detect-libc', '@img/colour']) {
    fromCodec(part);
    await heavyTurn();
  }
  return (await import('sharp')).default;
}

/** A JPEG whose longer side is at most `limit`. Re-encoding also drops place and camera data. */
export async function scaledJpeg(photo: Buffer, limit: number): Promise<Buffer> {
  const sharp = await loadCodec();
  // Its first picture takes a while, too.
  await heavyTurn();
  try {
    return await sharp(photo)
      .autoOrient()
      .resize(limit, limit, { fit: 'inside', withoutEnlargement: true })
      .jpeg({ quality: 85 })
      .toBuffer();
  } catch (cause) {
    throw new Error('Photo could not be decoded', { cause });
  }
}
