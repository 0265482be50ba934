export type Vertex = readonly [x: number, y: number];

/** Maps `min` to `from` and `max` to `to`; a domain without extent maps to the middle. */
export const linearScale =
  ({ min, max }: { readonly min: number; readonly max: number }, from: number, to: number) =>
  (value: number): number =>
    from + (max > min ? (value - min) / (max - min) : 0.5) * (to - from);

/** The `points` attribute of a polyline or polygon. */
export const pointList = (vertices: readonly Vertex[]): string =>
  vertices.map(([x, y]) => `${x.toFixed(1)},${y.toFixed(1)}`).join(' ');

/** The point at an angle, counted clockwise from 12 o'clock, around the centre of a square. */
export function polar(centre: number, radius: number, degrees: number): Vertex {
  const angle = (degrees * Math.PI) / 180;
  return [centre + radius * Math.sin(angle), centre - radius * Math.cos(angle)];
}

/** `y` and `height` of a bar from `base` to `end`. One that is too short grows from its base. */
export function barSpan(base: number, end: number, least = 1) {
  const height = Math.max(least, Math.abs(end - base));
  return { y: end > base ? base : base - height, height };
}
