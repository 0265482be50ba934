import { clamp } from '@shared/core/numbers';
import type { Display, Rectangle, Size, WindowOptions } from '../../desktop';
import { showsMiddleOf } from '../../shows-middle-of';

/** What is free of the screen that the window is on, else of the first one. */
function workAreaOf(window: Rectangle, displays: readonly Display[]): Rectangle {
  const areas = displays.map(({ workArea }) => workArea);
  return areas.find((area) => showsMiddleOf(area, window)) ?? areas[0] ?? window;
}

/** What lies beyond the edge of a small screen can't be reached; the page scrolls instead. */
const fitting = ({ width, height }: Size, area: Size): Size => ({
  width: Math.min(width, area.width),
  height: Math.min(height, area.height),
});

/** Keeps two titles in sight: that of the window beneath, and the new one's own. */
const STEP = 40;

/** Past the edge of the screen it begins anew, or all further windows would hide each other. */
function boundsBeside(beneath: Rectangle, size: Size, displays: readonly Display[]): Rectangle {
  const area = workAreaOf(beneath, displays);
  const free = { width: area.width - STEP, height: area.height - STEP };
  const { width, height } = fitting(size, free);
  const next = (distance: number, room: number) => STEP + (Math.max(distance, 0) % (room + 1));
  return {
    x: area.x + next(beneath.x - area.x, free.width - width),
    y: area.y + next(beneath.y - area.y, free.height - height),
    width,
    height,
  };
}

/** Where a new window goes, whole on its screen. */
export function initialBounds(
  { size, position }: Pick<WindowOptions, 'size' | 'position'>,
  displays: readonly Display[],
): Rectangle {
  if (position && 'beside' in position) return boundsBeside(position.beside, size, displays);
  const wanted = { x: 0, y: 0, ...position, ...size };
  const area = position ? workAreaOf(wanted, displays) : (displays[0]?.workArea ?? wanted);
  const { width, height } = fitting(size, area);
  const last = { x: area.x + area.width - width, y: area.y + area.height - height };
  const { x, y } = position ?? { x: (area.x + last.x) / 2, y: (area.y + last.y) / 2 };
  return {
    x: Math.round(clamp(x, area.x, last.x)),
    y: Math.round(clamp(y, area.y, last.y)),
    width,
    height,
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
