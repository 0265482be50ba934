import type { Rectangle } from './desktop';

/** A window counts as being on the display that shows its middle. */
export function showsMiddleOf(area: Rectangle, { x, y, width, height }: Rectangle): boolean {
  const [right, down] = [x + width / 2 - area.x, y + height / 2 - area.y];
  return right >= 0 && right < area.width && down >= 0 && down < area.height;
}
