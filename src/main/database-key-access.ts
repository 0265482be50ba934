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
  type DatabaseKeyAccess,
  isUnreadableDatabase,
  setAsideUnreadableDatabases,
} from './services/persistence/secrets/database-key';
import { askDatabaseKeyChoice } from './services/persistence/secrets/database-key-dialogs';

/** What keeps the local database shut, or `ok`. */
async function openingAccess(open: () => Promise<void>): Promise<DatabaseKeyAccess> {
  const access = await checkDatabaseKeyAccess(
    desktop().app.userData,
    () => getSecretWithLegacyAdoption(DATABASE_KEY_ACCOUNT),
    { pendingAdopted: pendingAdoptedDatabases },
  );
  if (access !== 'ok') return access;
  try {
    await open();
    return 'ok';
  } catch (error) {
    // The right key for a file that is damaged further inside.
    if (isUnreadableDatabase(error)) return 'unreadable';
    throw error;
  }
}

/** Opens the local store; false when it stays shut and the user chose to quit. */
export async function openDatabaseOrAsk(open: () => Promise<void>): Promise<boolean> {
  const { app, dialogs } = desktop();
  for (;;) {
    const access = await openingAccess(open);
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
      const { moved } = setAsideUnreadableDatabases(app.userData);
      logger.warn(
        `[Startup] Database key lost; set aside ${moved.length} file(s) as .unreadable-*`,
      );
    }
  }
}
