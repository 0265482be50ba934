import type { DesktopWindow, RequestHandler } from '../platform/desktop';
import { serveRequests } from '../services/ipc/serve-requests';

const done = { success: true } as const;

/** Serves a page's request about its own window; nobody steers another one. */
const onOwnWindow =
  (act: (window: DesktopWindow, ...args: unknown[]) => Promise<unknown>): RequestHandler =>
  async ({ window, mainFrame }, ...args) => {
    if (!window || window.destroyed || !mainFrame)
      return { success: false, error: 'Window not found' };
    await act(window, ...args);
    return done;
  };

const pixels = (value: unknown): number | null =>
  typeof value === 'number' && Number.isFinite(value) && value > 0 ? Math.round(value) : null;

export function registerWindowRequests(): void {
  serveRequests({
    'window:minimize': onOwnWindow((window) => window.minimize()),
    'window:maximize': onOwnWindow((window) =>
      window.maximized ? window.restore() : window.maximize(),
    ),
    'window:close': onOwnWindow((window) => window.close()),
    'window:setResizable': onOwnWindow((window, on) => window.setResizable(on === true)),
    'window:setSize': onOwnWindow(async (window, width, height) => {
      const size = { width: pixels(width), height: pixels(height) };
      if (size.width && size.height)
        await window.setSize({ width: size.width, height: size.height });
    }),
    'window:getState': ({ window }) => ({
      maximized: window?.maximized ?? false,
      fullscreen: window?.fullscreen ?? false,
    }),
  });
}
