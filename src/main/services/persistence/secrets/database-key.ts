import { existsSync, renameSync } from 'node:fs';
import { join } from 'node:path';
import { asArray } from '@shared/core/guards';
import { isDamage } from '../store/engine-errors';
import { SDK_DB_FILE_NAME } from '../store/layout';
import { CredentialStoreUnavailableError } from './credential-store';

const DATABASE_FILES_SHARING_THE_KEY = [SDK_DB_FILE_NAME] as const;

/** The database itself goes last: while it is there, the key check still asks about it. */
const SQLITE_SIDE_SUFFIXES = ['-wal', '-shm', ''] as const;

export type DatabaseKeyAccess =
  /** A key is there, or nothing that a new key could lock out. */
  | 'ok'
  | 'missing'
  /** The credential store was unavailable. */
  | 'refused'
  /** The database is damaged, or encrypted with another key than the stored one. */
  | 'unreadable';

/** Minting a key now would make these databases unreadable for good. */
export class DatabaseKeyMissingError extends Error {
  override readonly name = 'DatabaseKeyMissingError';

  constructor(readonly existingFiles: readonly string[]) {
    super(
      `Database key not found although encrypted database(s) exist (${existingFiles.join(', ')}). Refusing to mint a new key, which would make them permanently unreadable.`,
    );
  }
}

interface KeyCheckDeps {
  /** Copies that nobody has opened yet are replaced when they don't open, so they don't count. */
  readonly pendingAdopted?: (userDataDir: string) => readonly string[];
}

function databasesAKeyWouldLockOut(
  userDataDir: string,
  { pendingAdopted }: KeyCheckDeps = {},
): readonly string[] {
  const replaceable = pendingAdopted?.(userDataDir) ?? [];
  return DATABASE_FILES_SHARING_THE_KEY.filter(
    (name) => !replaceable.includes(name) && existsSync(join(userDataDir, name)),
  );
}

export function assertMayMintDatabaseKey(userDataDir: string, deps: KeyCheckDeps = {}): void {
  const existing = databasesAKeyWouldLockOut(userDataDir, deps);
  if (existing.length > 0) throw new DatabaseKeyMissingError(existing);
}

export async function checkDatabaseKeyAccess(
  userDataDir: string,
  readKey: () => Promise<string | null>,
  deps: KeyCheckDeps = {},
): Promise<DatabaseKeyAccess> {
  try {
    if (await readKey()) return 'ok';
  } catch (error) {
    const access = accessAfterFailure(error);
    if (access) return access;
    throw error;
  }
  return databasesAKeyWouldLockOut(userDataDir, deps).length > 0 ? 'missing' : 'ok';
}

class DamagedDatabaseError extends Error {
  override readonly name = 'DamagedDatabaseError';
}

/** What a failure says about the key and its database; null when it is about neither. */
export function accessAfterFailure(error: unknown): Exclude<DatabaseKeyAccess, 'ok'> | null {
  if (error instanceof CredentialStoreUnavailableError) return 'refused';
  if (error instanceof DatabaseKeyMissingError) return 'missing';
  return error instanceof DamagedDatabaseError || isDamage(error) ? 'unreadable' : null;
}

/** The part of a connection that the check needs. */
interface Checkable {
  pragma(source: string): unknown;
}

/** Throws with the first problem that the database reports. */
export function integrityCheck(db: Checkable): void {
  const findings = asArray(db.pragma('integrity_check(1)')).map((row) =>
    String(Object.values(row ?? {})[0] ?? ''),
  );
  if (findings.length === 1 && findings[0] === 'ok') return;
  throw new DamagedDatabaseError(`integrity_check reported: ${findings.join('; ') || '(no rows)'}`);
}

export interface SetAsideResult {
  readonly stamp: string;
  readonly moved: readonly { readonly from: string; readonly to: string }[];
}

interface SetAsideDeps {
  readonly names?: readonly string[];
  readonly exists?: (path: string) => boolean;
  readonly rename?: (from: string, to: string) => void;
  readonly now?: () => Date;
}

/** Renames and never deletes: a key that turns up later still opens the old files. */
export function setAsideUnreadableDatabases(
  userDataDir: string,
  {
    names = DATABASE_FILES_SHARING_THE_KEY,
    exists = existsSync,
    rename = renameSync,
    now = () => new Date(),
  }: SetAsideDeps = {},
): SetAsideResult {
  const stamp = now().toISOString().replaceAll(/[:.]/g, '-');
  const moved = names
    .flatMap((name) => SQLITE_SIDE_SUFFIXES.map((suffix) => join(userDataDir, name + suffix)))
    .filter(exists)
    .map((from) => {
      const to = `${from}.unreadable-${stamp}`;
      rename(from, to);
      return { from, to };
    });
  return { stamp, moved };
}
