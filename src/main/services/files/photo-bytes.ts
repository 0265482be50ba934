import { createRequire } from 'node:module';
import { heavyTurn } from '../heavy-turn';

const MAX_IMAGE_BYTES = 25 * 1024 * 1024;
const PHOTO_TYPE = /^image\/(jpeg|png|webp|heic|heif|avif)\s*(;|$)/i;

/** `size` is how much of it has arrived. */
export function refusePhoto({ headers }: Response, size: number): void {
  if (!PHOTO_TYPE.test(headers.get('Content-Type') ?? ''))
    throw new Error('Unsupported photo format');
  if (Math.max(size, Number(headers.get('Content-Length'))) > MAX_IMAGE_BYTES)
    throw new Error('Photo is too large');
}

export async function readPhotoBytes(response: Response): Promise<Buffer> {
  if (!response.body) throw new Error('Photo response is empty');
  const photo = Buffer.from(await response.arrayBuffer());
  refusePhoto(response, photo.length);
  return photo;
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
