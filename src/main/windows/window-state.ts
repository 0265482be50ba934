import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { isDeepStrictEqual } from 'node:util';
import { isRecord, isWhole } from '@shared/core/guards';
import { desktop } from '../platform/current';
import type { DesktopWindow, Rectangle } from '../platform/desktop';
import { showsMiddleOf } from '../platform/shows-middle-of';
import { writeFileAtomically } from '../services/atomic-file';

/** Its bounds are those of the window when it is neither maximised nor in full screen. */
export interface WindowState extends Rectangle {
  readonly maximized: boolean;
  readonly fullscreen: boolean;
}

const SAVE_DELAY_MS = 500;

const file = (userData: string) => join(userData, 'window-state.json');

/** Null on a first run, and for a record that is invalid. */
export function readWindowState(userData: string): WindowState | null {
  try {
    const state: unknown = JSON.parse(readFileSync(file(userData), 'utf8'));
    if (!isRecord(state)) return null;
    const { x, y, width, height, maximized, fullscreen } = state;
    if (!isWhole(x) || !isWhole(y) || !isWhole(width, 1) || !isWhole(height, 1)) return null;
    return { x, y, width, height, maximized: maximized === true, fullscreen: fullscreen === true };
  } catch {
    return null;
  }
}

/** A maximised window reports the bounds of its display, not those that it will return to. */
function ownBounds({ bounds, maximized, fullscreen }: DesktopWindow, last: Rectangle): Rectangle {
  if (!maximized && !fullscreen) return bounds;
  return showsMiddleOf(bounds, last) ? last : { ...last, x: bounds.x, y: bounds.y };
}

/**
 * The record on disk holds the window's state when it closed. A window that a smaller screen made
 * smaller, and that nobody moved or resized there, keeps its `saved` bounds. Called when the window
 * shows: until then the browser and the window manager still correct where it opens.
 */
export function keepWindowState(window: DesktopWindow, saved: WindowState | null): void {
  let persistTimer: NodeJS.Timeout | undefined;
  const opened = window.bounds;
  let own = opened;
  let maximized = saved?.maximized ?? false;
  const saveStateNow = () => {
    clearTimeout(persistTimer);
    // Of a minimised one nobody can tell whether it comes back maximised.
    if (window.destroyed || window.minimized) return;
    own = ownBounds(window, own);
    const { fullscreen } = window;
    // What it returns to from full screen.
    if (!fullscreen) maximized = window.maximized;
    const bounds = saved && isDeepStrictEqual(own, opened) ? saved : own;
    const state: WindowState = { ...bounds, maximized, fullscreen };
    try {
      writeFileAtomically(file(desktop().app.userData), JSON.stringify(state));
    } catch {
      // The window merely opens where it was before.
    }
  };
  const saveSoon = () => {
    clearTimeout(persistTimer);
    persistTimer = setTimeout(saveStateNow, SAVE_DELAY_MS).unref();
  };
  for (const event of ['move', 'resize', 'maximize', 'unmaximize'] as const)
    window.on(event, saveSoon);
  window.on('close', saveStateNow);
}
