import { setTimeout as pause } from 'node:timers/promises';
import { BRAND_CONFIG } from '@shared/brand/brand-config';
import { logger } from './logger';
import { desktop } from './platform/current';
import { pendingAdoptedDatabases } from './services/persistence/secrets/adopted-database';
import {
  DATABASE_KEY_ACCOUNT,
  getSecretWithLegacyAdoption,
} from './services/persistence/secrets/credential-store';
import {
  accessAfterFailure,
  checkDatabaseKeyAccess,
  type DatabaseKeyAccess,
  setAsideUnreadableDatabases,
} from './services/persistence/secrets/database-key';
import { askDatabaseKeyChoice } from './services/persistence/secrets/database-key-dialogs';

/** Why the local database can't be opened, or `ok` once it is open. */
async function accessWhenOpened(open: () => Promise<void>): Promise<DatabaseKeyAccess> {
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
    // A wrong key, a damaged file, or a store that keeps no new key: these only show on opening.
    const failed = accessAfterFailure(error);
    if (failed) return failed;
    throw error;
  }
}

/** Started with the desktop, the application can be quicker than the credential store. */
const SECOND_TRY_MS = 1000;

/** Opens the local database; false when it stays closed and the user chose to quit. */
export async function ensureDatabaseKeyAccessible(open: () => Promise<void>): Promise<boolean> {
  const { app, dialogs } = desktop();
  for (;;) {
    let access = await accessWhenOpened(open);
    if (access === 'refused') {
      await pause(SECOND_TRY_MS);
      access = await accessWhenOpened(open);
    }
    if (access === 'ok') return true;
    logger.error(`[Startup] Database key ${access}; asking the user to check the keychain`);
    // The store opens while the windows are still starting.
    await app.ready();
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
