import type Database from 'better-sqlite3-multiple-ciphers';

export type StoreDatabase = Database.Database;

/** What a statement can bind. */
export type SqlValue = string | number | bigint | null;
