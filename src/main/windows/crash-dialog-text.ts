import type { CrashDialogText } from '@shared/bridge/members/appearance';

const FALLBACK: CrashDialogText = {
  rendererCrashedTitle: 'The window has crashed',
  rendererCrashedMessage: 'You can reload the window or quit the application.',
  rendererCrashedReload: 'Reload',
  rendererCrashedQuit: 'Quit',
  unresponsiveTitle: 'The window is not responding',
  unresponsiveMessage: 'Do you want to wait or reload the window?',
  unresponsiveWait: 'Wait',
  unresponsiveReload: 'Reload',
};

let current = FALLBACK;

/** A crashed page can't supply its dialog's texts, so it sends them in advance. */
export const crashDialogText = (): CrashDialogText => current;

export function setCrashDialogText(texts: CrashDialogText): void {
  current = texts;
}
