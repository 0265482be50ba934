import { existsSync, readFileSync, rmSync } from 'node:fs';
import { join } from 'node:path';
import { isRecord, isText, parseJson } from '@shared/core/guards';
import { logger } from '../../../logger';
import { writeFileAtomically } from '../../atomic-file';

/** Records that the older shared folder has been checked, and which copies are unproven. */
export const MIGRATION_MARKER = 'user-data-migration.json';

export interface MigrationMarker {
  readonly migratedAt: string;
  /** Database copies that nobody has opened yet. */
  readonly pendingVerification: readonly string[];
}

export function readMarker(folder: string): MigrationMarker | null {
  let text: string;
  try {
    text = readFileSync(join(folder, MIGRATION_MARKER), 'utf8');
  } catch {
    return null;
  }
  return parseMarker(text) ?? { migratedAt: text, pendingVerification: [] };
}

function parseMarker(text: string): MigrationMarker | null {
  const marker = parseJson(text);
  if (!isRecord(marker) || !Array.isArray(marker.pendingVerification)) return null;
  return {
    migratedAt: isText(marker.migratedAt) ? marker.migratedAt : '',
    pendingVerification: marker.pendingVerification.filter(isText),
  };
}

export function writeMarker(folder: string, marker: MigrationMarker): void {
  writeFileAtomically(join(folder, MIGRATION_MARKER), JSON.stringify(marker));
}

export function pendingAdoptedDatabases(folder: string): readonly string[] {
  return readMarker(folder)?.pendingVerification ?? [];
}

/** The copy is proven, or gone. */
export function forgetAdoptedDatabase(folder: string, dbFileName: string): void {
  const marker = readMarker(folder);
  if (!marker?.pendingVerification.includes(dbFileName)) return;
  const pendingVerification = marker.pendingVerification.filter((name) => name !== dbFileName);
  try {
    writeMarker(folder, { ...marker, pendingVerification });
  } catch (error) {
    logger.error('[UserData] Could not update the migration marker.', error);
  }
}

/** Deletes a copy that proved unusable, with its side files; returns what was deleted. */
export function discardAdoptedDatabase(folder: string, dbFileName: string): readonly string[] {
  const removed = ['', '-wal', '-shm']
    .map((suffix) => join(folder, `${dbFileName}${suffix}`))
    .filter((path) => existsSync(path) && removeFile(path));
  forgetAdoptedDatabase(folder, dbFileName);
  return removed;
}

function removeFile(path: string): boolean {
  try {
    rmSync(path);
    return true;
  } catch (error) {
    logger.error(`[UserData] Could not remove the unusable adopted file "${path}"`, error);
    return false;
  }
}

export interface AdoptedDatabaseSteps<Db> {
  readonly userDataDir: string;
  readonly dbFileName: string;
  /** Opens and keys the file. */
  readonly open: () => Db;
  /** Throws when the opened database cannot be used. */
  readonly verify: (db: Db) => void;
  readonly close: (db: Db) => void;
}

/**
 * Opens a database; one that was copied out of the shared folder must prove itself the first
 * time. A copy that doesn't is replaced by an empty database, which fills from the server.
 */
export function openAdoptedDatabase<Db>(steps: AdoptedDatabaseSteps<Db>): Db {
  const { userDataDir, dbFileName, open } = steps;
  if (!pendingAdoptedDatabases(userDataDir).includes(dbFileName)) return open();
  try {
    const db = openVerified(steps);
    forgetAdoptedDatabase(userDataDir, dbFileName);
    return db;
  } catch (error) {
    logger.error(
      `[AdoptedDatabase] "${dbFileName}" was copied out of the shared userData directory and did not verify. Discarding the copy and starting empty; the data re-syncs from the server. The shared directory is left exactly as it was.`,
      error,
    );
    discardAdoptedDatabase(userDataDir, dbFileName);
    return open();
  }
}

function openVerified<Db>({ open, verify, close }: AdoptedDatabaseSteps<Db>): Db {
  const db = open();
  try {
    verify(db);
    return db;
  } catch (error) {
    close(db);
    throw error;
  }
}
