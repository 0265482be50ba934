import { clamp } from '@shared/core/numbers';
import type { Display, Rectangle, Size, WindowOptions } from '../../desktop';
import { showsMiddleOf } from '../../shows-middle-of';

/** What is free of the screen that the window is on, else of the first one. */
function workAreaOf(window: Rectangle, displays: readonly Display[]) {
  const areas = displays.map(({ workArea }) => workArea);
  return areas.find((area) => showsMiddleOf(area, window)) ?? areas[0];
}

/** What lies beyond the edge of a small screen can't be reached; the page scrolls instead. */
const fitting = ({ width, height }: Size, area: Size = { width, height }): Size => ({
  width: Math.min(width, area.width),
  height: Math.min(height, area.height),
});

/** Where a new window goes, whole on its screen; what is left out, the system chooses. */
export function initialBounds(
  { size, position }: Pick<WindowOptions, 'size' | 'position'>,
  displays: readonly Display[],
): Size & Partial<Rectangle> {
  const corner = position === 'center' ? undefined : position;
  const area = corner ? workAreaOf({ ...size, ...corner }, displays) : displays[0]?.workArea;
  const fitted = fitting(size, area);
  if (!position || !area) return fitted;
  const last = { x: area.x + area.width - fitted.width, y: area.y + area.height - fitted.height };
  const { x, y } = corner ?? { x: (area.x + last.x) / 2, y: (area.y + last.y) / 2 };
  return {
    ...fitted,
    x: Math.round(clamp(x, area.x, last.x)),
    y: Math.round(clamp(y, area.y, last.y)),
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
  const area = workAreaOf(pulled, displays);
  if (!resizable) return fitting(size, area);
  const least = fitting(minSize, area);
  return {
    width: Math.max(pulled.width, least.width),
    height: Math.max(pulled.height, least.height),
  };
}

export const sameSize = (a: Size, b: Size) => a.width === b.width && a.height === b.height;
