import type { Display, Rectangle, Size, WindowOptions } from '../../desktop';

const contains = ({ x, y, width, height }: Rectangle, place: { x: number; y: number }) =>
  x <= place.x && place.x < x + width && y <= place.y && place.y < y + height;

/** What is free of the screen on which the place lies, else of the first one. */
function workAreaAt(place: { x: number; y: number }, displays: readonly Display[]) {
  const areas = displays.map(({ workArea }) => workArea);
  return areas.find((area) => contains(area, place)) ?? areas[0];
}

/** What lies beyond the edge of a small screen can't be reached; the page scrolls instead. */
const fitting = ({ width, height }: Size, area: Size = { width, height }): Size => ({
  width: Math.min(width, area.width),
  height: Math.min(height, area.height),
});

/** Where a new window goes; what is left out, the system chooses. */
export function initialBounds(
  { size, position }: Pick<WindowOptions, 'size' | 'position'>,
  displays: readonly Display[],
): Size & Partial<Rectangle> {
  if (position && position !== 'center')
    return { ...fitting(size, workAreaAt(position, displays)), ...position };
  const area = displays[0]?.workArea;
  const fitted = fitting(size, area);
  if (!position || !area) return fitted;
  return {
    ...fitted,
    x: Math.round(area.x + (area.width - fitted.width) / 2),
    y: Math.round(area.y + (area.height - fitted.height) / 2),
  };
}

export interface SizeRules {
  readonly size: Size;
  readonly minSize?: Size;
  readonly resizable: boolean;
}

/** The size that a window should have after the user has resized it to this one. */
export function allowedSize(
  pulled: Rectangle,
  { size, minSize = { width: 0, height: 0 }, resizable }: SizeRules,
  displays: readonly Display[],
): Size {
  const area = workAreaAt(pulled, displays);
  if (!resizable) return fitting(size, area);
  const least = fitting(minSize, area);
  return {
    width: Math.max(pulled.width, least.width),
    height: Math.max(pulled.height, least.height),
  };
}

export const sameSize = (a: Size, b: Size) => a.width === b.width && a.height === b.height;
