/*
 * Opens the main window and gives other code access to it. `createWindow` goes through one
 * `SingleWindow`, which calls `create` only when no live window exists and loads the page
 * afterwards, so the handlers attached here are in place before loading starts. `present` follows
 * on `ready-to-show` and restores the saved state.
 */
import { BRAND_CONFIG } from '@shared/brand/brand-config';
import { desktop } from '../platform/current';
import type { DesktopWindow } from '../platform/desktop';
import { sendEvent } from '../services/broadcast';
import { finishPerformanceStartup } from '../services/performance/telemetry';
import { reloadBlankPage } from './blank-page';
import { bringForward } from './bring-forward';
import { attachContextMenu } from './edit-context-menu';
import { guardAppPage } from './external-links';
import { relayPageConsole } from './page-console';
import { watchPageFailures } from './page-failures';
import { SingleWindow } from './single-window';
import { appWindowDefaults } from './window-defaults';
import { keepWindowState, readWindowState, type WindowState } from './window-state';

const DEFAULT_SIZE = { width: 1280, height: 800 };

/** Opens as the last one was left. */
async function create(): Promise<DesktopWindow> {
  const { app, windows } = desktop();
  const saved = readWindowState(app.userData);
  const window = await windows.create({
    ...appWindowDefaults(),
    title: BRAND_CONFIG.appName,
    size: saved ?? DEFAULT_SIZE,
    minSize: { width: 800, height: 600 },
    position: saved,
  });
  guardAppPage(window.page);
  attachContextMenu(window);
  watchPageFailures(window);
  relayPageConsole(window.page);
  if (!app.packaged) reloadBlankPage(window.page);
  window.on('maximize', () => sendEvent(window.page, 'onWindowMaximized'));
  window.on('unmaximize', () => sendEvent(window.page, 'onWindowUnmaximized'));
  window.on('ready-to-show', () => void present(window, saved));
  return window;
}

async function present(window: DesktopWindow, saved: WindowState | null): Promise<void> {
  finishPerformanceStartup();
  // Must come before maximising: it takes the current bounds as the window's own, and would
  // otherwise start from those of the display.
  keepWindowState(window, saved);
  // A saved record decides alone. Without one the window opens maximised unless the variable is
  // non-empty; even `0` counts, being a string.
  const maximize = saved ? saved.maximized : !process.env.DISABLE_AUTO_MAXIMIZE;
  try {
    if (maximize) await window.maximize();
    if (saved?.fullscreen) await window.setFullscreen(true);
  } catch {
    // A window manager may refuse; the window then keeps its size.
  }
  // Outside the `try`, so a refused maximise still ends with the window in front.
  await bringForward(window);
}

const mainWindow = new SingleWindow({ kind: 'app', page: 'window' }, create);

export const mainWindowRef = () => mainWindow.ref;
export const openingMainWindow = () => mainWindow.opening;

/** Shows the live main window, or opens one. */
export const createWindow = () => mainWindow.show();
