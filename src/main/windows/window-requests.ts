/*
 * Lets a page control and query the window it runs in. The window comes from the request's sender,
 * never from its arguments, so a page can't name another one. `onOwnWindow` wraps the actions and
 * turns their completion into a response.
 */
import type { IpcResponse } from '@shared/bridge/ipc-response';
import type { DesktopWindow, RequestSender } from '../platform/desktop';
import { serveMembers } from '../services/ipc/serve-members';

/** Serves a page's request about its own window; nobody steers another one. */
const onOwnWindow =
  (act: (window: DesktopWindow, ...args: unknown[]) => Promise<unknown>) =>
  async ({ window, mainFrame }: RequestSender, ...args: unknown[]): Promise<IpcResponse<void>> => {
    // Frames embedded in the page are refused as well.
    if (!window || window.destroyed || !mainFrame)
      return { success: false, error: 'Window not found' };
    await act(window, ...args);
    return { success: true };
  };

/**
 * 799.6 becomes 800, while 0, NaN and the string '800' become null.
 */
const pixels = (value: unknown): number | null =>
  typeof value === 'number' && Number.isFinite(value) && value > 0 ? Math.round(value) : null;

export function registerWindowRequests(): void {
  serveMembers({
    minimizeWindow: onOwnWindow((window) => window.minimize()),
    maximizeWindow: onOwnWindow((window) =>
      window.maximized ? window.restore() : window.maximize(),
    ),
    closeWindow: onOwnWindow((window) => window.close()),
    setResizable: onOwnWindow((window, on) => window.setResizable(on === true)),
    setSize: onOwnWindow(async (window, width, height) => {
      const size = { width: pixels(width), height: pixels(height) };
      // Also drops a 0 that rounding made, as from 0.4. One unusable side leaves the whole size
      // unchanged.
      if (size.width && size.height)
        await window.setSize({ width: size.width, height: size.height });
    }),
    getWindowState: ({ window }) => ({
      maximized: window?.maximized ?? false,
      fullscreen: window?.fullscreen ?? false,
    }),
  });
}
