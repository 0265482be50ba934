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

/** A page that is gone can't word its own dialog: it hands the words over in advance. */
export const crashDialogText = (): CrashDialogText => current;

export function setCrashDialogText(texts: CrashDialogText): void {
  current = texts;
}
