import { SQUAT_SIZE, squat } from './drawings';
import { webmOf } from './webm';

/** Loaded on first use: most servers of a test run never show a picture. */
const image = async (drawing: Buffer) => (await import('sharp')).default(drawing);

export const jpegOf = async (drawing: Buffer): Promise<Buffer> =>
  (await image(drawing)).jpeg().toBuffer();

/** As a phone stores it: the pixels are on their side, and a tag says which way is up. */
export const sidewaysJpegOf = async (drawing: Buffer): Promise<Buffer> =>
  (await image(drawing)).rotate(270).withMetadata({ orientation: 6 }).jpeg().toBuffer();

const FRAMES_PER_REP = 40;

/** Three squats in six seconds. */
export async function squatClip(): Promise<Buffer> {
  const rep = await Promise.all(
    Array.from({ length: FRAMES_PER_REP }, async (_, frame) => {
      const depth = (1 - Math.cos((frame / FRAMES_PER_REP) * 2 * Math.PI)) / 2;
      return (await image(squat(depth))).webp({ effort: 0 }).toBuffer();
    }),
  );
  return webmOf([...rep, ...rep, ...rep], { ...SQUAT_SIZE, frameMs: 50 });
}
