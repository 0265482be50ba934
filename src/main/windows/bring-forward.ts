import { logger } from '../logger';
import type { DesktopWindow } from '../platform/desktop';

/** Brings a window to the front. One that closes meanwhile no longer needs it. */
export async function bringForward(window: DesktopWindow): Promise<void> {
  if (window.destroyed) return;
  try {
    await window.show();
    await window.focus();
  } catch (error) {
    if (!window.destroyed) logger.warn('[Windows] A window could not be shown:', error);
  }
}
