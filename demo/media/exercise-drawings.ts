/** A stick figure for each movement pattern: its limbs as a path, and where its head is. */
const STANDING = ['M80 40v38l-8 40m8-40l8 40M80 46l-10 24 18-8', 80, 26] as const;

/**
 * Coordinates lie in a box of 160 by 132; `x` and `y` are the centre of the head, which must meet
 * the end of the trunk in `limbs`.
 */
const POSES: Readonly<Record<string, readonly [limbs: string, x: number, y: number]>> = {
  squat: ['M82 56L62 88l30 2-14 28h12M80 60h26', 88, 43],
  hinge: ['M100 58L62 72l12 22-4 24h12M96 60v36', 113, 51],
  lunge: ['M80 48v38l24 4v28M80 86l-10 26-24 4M80 54l4 28', 80, 34],
  horizontal_push: ['M104 88L32 116M100 90v28', 118, 82],
  vertical_push: ['M80 52v32l-8 34m8-34l8 34M58 20l4 32h36l4-32M46 20h68', 80, 38],
  horizontal_pull: ['M98 58L62 74l12 20-4 24h12M94 60l-18-12 8 28', 111, 50],
  vertical_pull: ['M80 48v36l6 18-16 12M60 18l-2 30h44l-2-30M40 18h80', 80, 34],
  core: ['M106 98L30 116M102 100v18h20', 120, 93],
};

export function exerciseFigure(pattern: string): Buffer {
  // A pattern without a pose of its own gets the standing figure.
  const [limbs, x, y] = POSES[pattern] ?? STANDING;
  // The view box is enlarged four times to 640 by 528: the standing head at (80, 26) with radius 9
  // appears at (320, 104) with radius 36.
  return Buffer.from(
    `<svg xmlns="http://www.w3.org/2000/svg" width="640" height="528" viewBox="0 0 160 132">
      <rect width="160" height="132" fill="#363d44"/>
      <path d="${limbs}" fill="none" stroke="#b9c2cb" stroke-width="7" stroke-linecap="round" stroke-linejoin="round"/>
      <circle cx="${x}" cy="${y}" r="9" fill="#b9c2cb"/>
    </svg>`,
  );
}
