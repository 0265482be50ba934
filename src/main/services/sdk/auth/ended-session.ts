import { existsSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { logger } from '@main/logger';
import { desktop } from '@main/platform/current';

const path = () => join(desktop().app.userData, 'signing-out');

/** Until all of its data are gone, a restart must not take up the session again. */
export function markSessionEnded(): void {
  try {
    writeFileSync(path(), '');
  } catch (error) {
    logger.warn('[SdkAuth] Could not note that the session is ending:', error);
  }
}

export const unmarkSession = (): void => rmSync(path(), { force: true });

export const isSessionMarked = (): boolean => existsSync(path());
