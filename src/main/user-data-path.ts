import { join } from 'node:path';
import { BRAND_CONFIG } from '@shared/brand/brand-config';
import { logger } from './logger';
import { desktop } from './platform/current';

/** Gives the flavour a folder of its own, before anything reads or writes files. */
export function applyUserDataPath(): void {
  try {
    const { app } = desktop();
    app.userData = join(app.paths.appData, `${BRAND_CONFIG.flavorId}-desktop`);
  } catch (error) {
    logger.error('[UserData] Could not apply the per-flavor userData path.', error);
  }
}
