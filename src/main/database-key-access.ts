import { BRAND_CONFIG } from '@shared/brand-config';
import { desktop } from './platform/current';
import { logger } from './services/logger';
import { pendingAdoptedDatabases } from './services/persistence/secrets/adopted-database';
import {
  DATABASE_KEY_ACCOUNT,
  getSecretWithLegacyAdoption,
} from './services/persistence/secrets/credential-store';
import {
  checkDatabaseKeyAccess,
  setAsideUnreadableDatabases,
} from './services/persistence/secrets/database-key';
import { askDatabaseKeyChoice } from './services/persistence/secrets/database-key-dialogs';

/** Before anything opens the store: false when the user chose to quit instead. */
export async function ensureDatabaseKeyAccessible(): Promise<boolean> {
  const { app, dialogs } = desktop();
  for (;;) {
    const access = await checkDatabaseKeyAccess(
      app.userData,
      () => getSecretWithLegacyAdoption(DATABASE_KEY_ACCOUNT),
      { pendingAdopted: pendingAdoptedDatabases },
    );
    if (access === 'ok') return true;
    logger.error(`[Startup] Database key ${access}; asking the user to check the keychain`);
    const choice = await askDatabaseKeyChoice(access, BRAND_CONFIG.appName, (box) =>
      dialogs.message(box),
    );
    if (choice === 'quit') {
      await app.quit();
      return false;
    }
    if (choice === 'reset') {
      const setAside = setAsideUnreadableDatabases(app.userData);
      logger.warn(
        `[Startup] Database key lost; set aside ${setAside.moved.length} file(s) as .unreadable-*`,
      );
    }
  }
}
