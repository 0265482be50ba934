import type { DesktopWindow } from '../platform/desktop';
import { captureIdentity } from '../services/sdk/identity-guard';
import { createWindow, mainWindowRef } from './main-window';

const listening = new WeakSet<DesktopWindow>();
const waiting = new WeakMap<DesktopWindow, readonly (() => void)[]>();

/** Calls `tell` once the shell in the window listens: a moment after it has opened or reloaded. */
export function whenShellListens(window: DesktopWindow, tell: () => void): void {
  if (listening.has(window) && !window.page.crashed) tell();
  else waiting.set(window, [...(waiting.get(window) ?? []), tell]);
}

export function shellReady(window: DesktopWindow): void {
  listening.add(window);
  const release = window.page.on('replaced', () => {
    release();
    listening.delete(window);
  });
  for (const tell of waiting.get(window) ?? []) tell();
  waiting.delete(window);
}

/** Brings the main window forward, or opens it where only popped-out tabs are left, and tells it. */
export async function inMainWindow(tell: (main: DesktopWindow) => void): Promise<void> {
  const identity = captureIdentity();
  await createWindow();
  const main = mainWindowRef();
  if (main) whenShellListens(main, () => identity.isSame() && tell(main));
}
