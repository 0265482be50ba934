import type { DesktopWindow } from '../platform/desktop';
import { mainWindowRef } from './main-window';
import { shellWindows } from './shell-windows';

/** Where the user sees a notice: the main window, unless they work in a popped-out one. */
export function windowInUse(): DesktopWindow | undefined {
  const windows = shellWindows();
  return windows.find(({ focused }) => focused) ?? mainWindowRef() ?? windows[0];
}
