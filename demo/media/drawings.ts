/** The demo's pictures as SVG. Everybody in them is invented, so they are drawn, not photographed. */

const svg = (width: number, height: number, content: string): Buffer =>
  Buffer.from(
    `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}">${content}</svg>`,
  );

const backdrop = (colour: string) => `<rect width="100%" height="100%" fill="${colour}"/>`;

/**
 * Round caps add half the width at each end, so short, thick strokes serve as heads, necks and
 * limbs.
 */
const stroke = (path: string, colour: string, width: number) =>
  `<path d="${path}" fill="none" stroke="${colour}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round"/>`;

const disc = (x: number, y: number, radius: number, colour: string) =>
  `<circle cx="${x}" cy="${y}" r="${radius}" fill="${colour}"/>`;

export interface Looks {
  /**
   * An angle on the HSL colour wheel, in degrees.
   */
  readonly hue: number;
  readonly skin: string;
  readonly hair: string;
  readonly longHair: boolean;
}

/**
 * Later shapes cover earlier ones, so hair comes first and the face last. Long hair is a capsule
 * from y 30 to 166, which shows beside the neck; the shoulders are a disc whose lower part falls
 * outside the picture.
 */
export const portrait = ({ hue, skin, hair, longHair }: Looks): Buffer =>
  svg(
    192,
    192,
    backdrop(`hsl(${hue},35%,78%)`) +
      (longHair ? stroke('M96 76v44', hair, 92) : disc(96, 74, 41, hair)) +
      disc(96, 214, 76, `hsl(${hue},40%,36%)`) +
      stroke('M96 110v26', skin, 28) +
      stroke('M96 86v8', skin, 66),
  );

/** A standing figure, 900 by 1200. `girth` is the width of the trunk. */
export function bodyPhoto({ hue, skin, hair }: Looks, pose: string, girth: number): Buffer {
  // From the side the trunk is narrower: a girth of 200 becomes 140.
  const trunk = pose === 'side_left' ? girth * 0.7 : girth;
  // The side view has one arm and one leg in the middle, the others a mirrored pair. With a trunk
  // of 200 the arms start at x 350 and 550 and reach 75 further out.
  const limbs = (pose === 'side_left' ? [0] : [-1, 1]).map(
    (side) =>
      stroke(`M${450 + side * 50} 680l${side * 22} 410`, skin, 78) +
      stroke(`M${450 + (side * trunk) / 2} 350l${side * 75} 300`, skin, 54),
  );
  // The trunk is painted over the tops of the limbs. Seen from behind the figure has no face, and
  // from the side the face sits 20 to the right.
  return svg(
    900,
    1200,
    backdrop('#d9dde2') +
      limbs.join('') +
      stroke('M450 400v230', `hsl(${hue},40%,36%)`, trunk) +
      disc(450, 190, 80, hair) +
      (pose === 'back' ? '' : disc(pose === 'side_left' ? 470 : 450, 210, 68, skin)),
  );
}

/** A brand's carton. */
export const packet = (hue: number): Buffer =>
  svg(
    400,
    400,
    backdrop(`hsl(${hue} 35% 90%)`) +
      `<path d="M120 110l30-50h100l30 50v230H120z" fill="hsl(${hue} 45% 42%)"/>` +
      disc(200, 200, 48, '#fff') +
      stroke('M155 285h90M175 310h50', '#fff', 10),
  );

export const SQUAT_SIZE = { width: 640, height: 360 };

/** A back squat seen from the side. `depth` runs from 0 (standing) to 1. */
export function squat(depth: number): Buffer {
  // The foot stays fixed while the joints move in a straight line with `depth`. Since y grows
  // downwards, the hip sinks from 178 to 266 and ends just below the knee, which goes from 250 to
  // 262.
  const knee = `${325 + 42 * depth} ${250 + 12 * depth}`;
  const hip = `${318 - 28 * depth} ${178 + 88 * depth}`;
  // The shoulder, from (320, 92) standing to (334, 192) at full depth. Head and barbell are placed
  // relative to it, so they follow the trunk.
  const [x, y] = [320 + 14 * depth, 92 + 100 * depth];
  return svg(
    SQUAT_SIZE.width,
    SQUAT_SIZE.height,
    backdrop('#2b3440') +
      stroke('M0 350H640', '#1c232c', 36) +
      stroke(`M346 322H320L${knee}L${hip}`, '#d9a77f', 20) +
      stroke(`M${hip}L${x} ${y}`, '#4f8fc9', 32) +
      disc(x + 12, y - 34, 19, '#d9a77f') +
      disc(x - 12, y, 30, '#11161c') +
      disc(x - 12, y, 6, '#c5ccd6'),
  );
}
