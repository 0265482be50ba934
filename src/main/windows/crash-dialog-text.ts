import type { CrashDialogText } from '@shared/bridge/members/appearance';
import { isRecord } from '@shared/core/guards';
import { logger } from '../logger';
import { desktop } from '../platform/current';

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

/** Answers whether the texts were taken: all of them, or none. */
function setCrashDialogText(texts: unknown): boolean {
  const given = isRecord(texts) ? texts : {};
  const next = { ...FALLBACK };
  for (const name of Object.keys(FALLBACK) as (keyof CrashDialogText)[]) {
    const text = given[name];
    if (typeof text !== 'string' || text.trim() === '') {
      logger.warn('[Language] crash dialog text rejected — keeping the previous one');
      return false;
    }
    next[name] = text;
  }
  current = next;
  return true;
}

export function acceptCrashDialogText(): void {
  desktop().requests.onMessage('set-crash-dialog-text', (_sender, texts) => {
    setCrashDialogText(texts);
  });
}
