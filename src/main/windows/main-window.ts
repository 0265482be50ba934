import { BRAND_CONFIG } from '@shared/brand-config';
import { desktop } from '../platform/current';
import type { DesktopWindow } from '../platform/desktop';
import { finishPerformanceStartup } from '../services/performance/telemetry';
import { guardAppPage } from './external-links';
import { appWindowDefaults } from './window-defaults';
import { liesOnDisplay, readWindowState, type WindowState, writeWindowState } from './window-state';

const DEFAULT_SIZE = { width: 1280, height: 800 };
const SAVE_DELAY_MS = 500;

let current: DesktopWindow | null = null;

export const mainWindowRef = (): DesktopWindow | null =>
  current && !current.destroyed ? current : null;

/** Shows the live main window, or opens one as the last one was left. */
export async function createWindow(): Promise<void> {
  const open = mainWindowRef();
  if (open) {
    await open.show();
    return open.focus();
  }
  const saved = readWindowState(desktop().app.userData);
  const place = saved && liesOnDisplay(saved, desktop().windows.displays()) ? saved : null;
  const window = await desktop().windows.create({
    ...appWindowDefaults(),
    title: BRAND_CONFIG.appName,
    size: saved ?? DEFAULT_SIZE,
    minSize: { width: 800, height: 600 },
    position: place ?? 'center',
  });
  current = window;
  guardAppPage(window.page);
  keepState(window);
  window.on('maximize', () => window.page.send('window-maximized'));
  window.on('unmaximize', () => window.page.send('window-unmaximized'));
  window.on('ready-to-show', () => void present(window, saved));
  window.on('closed', () => {
    if (current === window) current = null;
  });
  await window.load({ kind: 'app', page: 'window' });
}

async function present(window: DesktopWindow, saved: WindowState | null): Promise<void> {
  finishPerformanceStartup();
  const maximize = saved ? saved.maximized : !process.env.DISABLE_AUTO_MAXIMIZE;
  try {
    if (saved?.fullscreen) await window.setFullscreen(true);
    else if (maximize) await window.maximize();
  } catch {
    // A window manager may refuse; the window then keeps its size.
  }
  await window.show();
  await window.focus();
}

/** The record on disk tells how the window stood when it closed. */
function keepState(window: DesktopWindow): void {
  let timer: NodeJS.Timeout | undefined;
  const save = () => {
    clearTimeout(timer);
    if (window.destroyed) return;
    const { bounds, maximized, fullscreen } = window;
    writeWindowState(desktop().app.userData, { ...bounds, maximized, fullscreen });
  };
  const saveLater = () => {
    clearTimeout(timer);
    timer = setTimeout(save, SAVE_DELAY_MS);
    timer.unref();
  };
  for (const event of ['move', 'resize', 'maximize', 'unmaximize'] as const)
    window.on(event, saveLater);
  window.on('close', save);
}
