import { copyFileSync, existsSync, mkdirSync, readdirSync, renameSync, rmSync } from 'node:fs';
import { join } from 'node:path';
import { logger } from './logger';
import { desktop } from './platform/current';
import { MIGRATION_MARKER, writeMarker } from './services/persistence/secrets/adopted-database';
import { STORE_FILE } from './services/persistence/secrets/fallback-store';
import { SDK_DB_FILE_NAME } from './services/persistence/store/layout';

/** Earlier releases of both flavours shared this folder. */
export const LEGACY_USER_DATA_DIR_NAME = 'coaching-desktop';

const MIGRATED_FILES = [STORE_FILE, SDK_DB_FILE_NAME, 'chat-event-state.json', 'window-state.json'];
const VERIFIED_ON_FIRST_OPEN: readonly string[] = [SDK_DB_FILE_NAME];
const DB_FILES = ['.db', '.db-wal', '.db-shm'];
const MIGRATION_TMP_SUFFIX = '.adopting';

/**
 * Takes over what is worth keeping from the older shared folder. Only for the instance that holds
 * the folder: a second one would overwrite a database in use.
 */
export function adoptSharedUserData(): void {
  const { paths, userData } = desktop().app;
  migrateLegacyUserData(join(paths.appData, LEGACY_USER_DATA_DIR_NAME), userData);
}

/** Copies once per installation and never moves: the shared folder stays as it was. */
export function migrateLegacyUserData(sharedFolder: string, flavorFolder: string): void {
  if (sharedFolder === flavorFolder) return;
  const copied: string[] = [];
  let pendingVerification: readonly string[] = [];
  try {
    mkdirSync(flavorFolder, { recursive: true });
    if (existsSync(join(flavorFolder, MIGRATION_MARKER))) return;
    if (existsSync(sharedFolder)) {
      removeUnfinishedCopies(flavorFolder);
      for (const name of MIGRATED_FILES) adoptFile(sharedFolder, flavorFolder, name, copied);
      pendingVerification = copied.filter((name) => VERIFIED_ON_FIRST_OPEN.includes(name));
      if (copied.length > 0) {
        logger.info(
          `[UserData] Adopted ${copied.length} file(s) from the shared directory at ${sharedFolder}`,
        );
      }
    }
  } catch (error) {
    logger.error('[UserData] Migration from the shared directory failed; starting fresh.', error);
    for (const name of copied) {
      if (DB_FILES.some((ending) => name.endsWith(ending))) removeQuietly(join(flavorFolder, name));
    }
  }
  try {
    mkdirSync(flavorFolder, { recursive: true });
    writeMarker(flavorFolder, { migratedAt: new Date().toISOString(), pendingVerification });
  } catch (error) {
    logger.error('[UserData] Could not write the migration marker.', error);
  }
}

/**
 * An existing file stays. The side files of a database only ever come with it: beside another
 * database they would damage it. It is copied last, so that it is complete once it exists.
 */
function adoptFile(from: string, to: string, name: string, copied: string[]): void {
  if (!existsSync(join(from, name)) || existsSync(join(to, name))) return;
  const sideFiles = VERIFIED_ON_FIRST_OPEN.includes(name) ? [`${name}-wal`, `${name}-shm`] : [];
  for (const file of [...sideFiles, name]) {
    const target = join(to, file);
    rmSync(target, { force: true });
    if (!existsSync(join(from, file))) continue;
    copyWhole(join(from, file), target);
    copied.push(file);
  }
}

function copyWhole(from: string, to: string): void {
  const unfinished = `${to}${MIGRATION_TMP_SUFFIX}`;
  try {
    copyFileSync(from, unfinished);
    renameSync(unfinished, to);
  } catch (error) {
    // On a full disk half a database would stay forever: the copy is never retried.
    removeQuietly(unfinished);
    throw error;
  }
}

function removeUnfinishedCopies(folder: string): void {
  for (const name of readdirSync(folder)) {
    if (name.endsWith(MIGRATION_TMP_SUFFIX)) removeQuietly(join(folder, name));
  }
}

function removeQuietly(path: string): void {
  try {
    rmSync(path, { recursive: true, force: true });
  } catch {
    // Nothing depends on it: the next start tries again.
  }
}
