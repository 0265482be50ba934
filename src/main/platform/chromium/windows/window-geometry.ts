import type { Display, Rectangle, Size, WindowOptions } from '../../desktop';

/** Where a new window goes; what is left out, the system chooses. */
export function initialBounds(
  { size, position }: Pick<WindowOptions, 'size' | 'position'>,
  displays: readonly Display[],
): Size & Partial<Rectangle> {
  if (!position) return size;
  if (position !== 'center') return { ...size, ...position };
  const area = displays[0]?.workArea;
  if (!area) return size;
  return {
    ...size,
    x: Math.round(area.x + Math.max(0, area.width - size.width) / 2),
    y: Math.round(area.y + Math.max(0, area.height - size.height) / 2),
  };
}

export interface SizeRules {
  readonly size: Size;
  readonly minSize?: Size;
  readonly resizable: boolean;
}

/** The size that a window should have after the user has resized it to this one. */
export function allowedSize(pulled: Size, { size, minSize, resizable }: SizeRules): Size {
  if (!resizable) return size;
  return {
    width: Math.max(pulled.width, minSize?.width ?? 0),
    height: Math.max(pulled.height, minSize?.height ?? 0),
  };
}

export const sameSize = (a: Size, b: Size) => a.width === b.width && a.height === b.height;
