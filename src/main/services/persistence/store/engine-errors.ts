import Database from 'better-sqlite3-multiple-ciphers';

/** A table that was never written does not exist yet; queries treat it as empty. */
export const isMissingTable = (error: unknown): boolean =>
  error instanceof Error && error.message.startsWith('no such table');

/** The file holds something else than the engine once wrote there; trying again won't help. */
export const isDamage = (error: unknown): boolean =>
  error instanceof Database.SqliteError && /^SQLITE_(NOTADB|CORRUPT)/.test(error.code);
