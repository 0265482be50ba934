/*
 * Records the data folder of an application as a fixture, and lays it out again for a later start.
 * Recording turns each encrypted database into SQL text and keeps plain files and secrets beside
 * it. Placing copies the fixture, hands the secrets to the credentials and rebuilds each database
 * under its recorded key. The keys come from `ReadableCredentials`, so the application must have
 * run with these before its state can be recorded.
 */
import { cpSync, mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { join, resolve } from 'node:path';
import { openConnection } from '@main/services/persistence/mirror/open-connection';
import { registerSqlFunctions } from '@main/services/persistence/mirror/sql-functions';
import Database from 'better-sqlite3-multiple-ciphers';
import { StandInCredentials } from '../../src/main/platform/testing/stand-in-credentials';

/** What an installed version has stored, with its databases as text. */
const FIXTURE = resolve('e2e/fixtures/stored-state');
const SECRETS = join(FIXTURE, 'secrets.json');

const SERVICE = 'quorvandel-desktop';
/** Each encrypted file with the account of its key. */
const DATABASES = [
  ['quorvandel.db', 'database-key'],
  ['chat-offline-queue.db', 'chat-queue-key'],
] as const;
const FILES = ['language', 'chat-event-state.json', 'browser/Default/Local Storage'];

type Secret = readonly [service: string, account: string, secret: string];

/** Lets a test keep the secrets that the application has stored. */
export class ReadableCredentials extends StandInCredentials {
  /**
   * In the order of the calls; a repeated account appears again.
   */
  readonly kept: Secret[] = [];

  override put(...secret: Secret): void {
    this.kept.push(secret);
    super.put(...secret);
  }
}

/**
 * The latest entry counts, as a later `put` for the same account follows the earlier one. The
 * service is not compared.
 */
const keyOf = (secrets: readonly Secret[], account: string): string =>
  secrets.findLast((each) => each[1] === account)?.[2] ?? '';

const quoted = (name: string) => `"${name.replaceAll('"', '""')}"`;

function textOf(path: string, key: string): string {
  const db = openConnection(path, key);
  try {
    // Tables first, with their rows: indexes and triggers need their table, and a trigger created
    // after the rows can't fire while they are inserted. Indexes that SQLite makes by itself have
    // no `sql` and come back with their table.
    const objects = db
      .prepare<[], { type: string; name: string; sql: string }>(
        "SELECT type, name, sql FROM sqlite_master WHERE sql IS NOT NULL AND name NOT LIKE 'sqlite_%' ORDER BY type = 'table' DESC, name",
      )
      .all();
    return objects
      .flatMap(({ type, name, sql }) => {
        if (type !== 'table') return `${sql};`;
        const columns = db.prepare(`SELECT * FROM ${quoted(name)}`).columns();
        // SQLite's `quote` writes each value as a literal, so a row of 1, it's and NULL becomes
        // `1,'it''s',NULL`. Without it, one NULL would make the whole joined row NULL.
        const values = columns.map((column) => `quote(${quoted(column.name)})`).join(` || ',' || `);
        const rows = db
          .prepare<[], string>(`SELECT ${values} FROM ${quoted(name)}`)
          .pluck()
          .all();
        return [`${sql};`, ...rows.map((row) => `INSERT INTO ${quoted(name)} VALUES (${row});`)];
      })
      .join('\n');
  } finally {
    db.close();
  }
}

export function recordState(userData: string, { kept }: ReadableCredentials): void {
  // Nothing of an earlier recording may stay behind.
  rmSync(FIXTURE, { recursive: true, force: true });
  mkdirSync(FIXTURE, { recursive: true });
  // The browser's log names the folder of this computer.
  const filter = (path: string) => !/LO(CK|G(\.old)?)$/.test(path);
  for (const name of FILES)
    cpSync(join(userData, name), join(FIXTURE, name), { recursive: true, filter });
  for (const [name, account] of DATABASES)
    writeFileSync(
      join(FIXTURE, `${name}.sql`),
      `${textOf(join(userData, name), keyOf(kept, account))}\n`,
    );
  writeFileSync(SECRETS, `${JSON.stringify({ recordedAt: Date.now(), kept }, null, 2)}\n`);
}

const keptSecrets = (): { readonly recordedAt: number; readonly kept: readonly Secret[] } =>
  JSON.parse(readFileSync(SECRETS, 'utf8'));

export const recordedAt = (): number => keptSecrets().recordedAt;

/** As if this computer had last run the version that stored it. */
export function placeState(appData: string, credentials: StandInCredentials): void {
  const userData = join(appData, SERVICE);
  cpSync(FIXTURE, userData, { recursive: true });
  const { kept: secrets } = keptSecrets();
  for (const secret of secrets) credentials.put(...secret);
  for (const [name, account] of DATABASES) {
    const db = new Database(join(userData, name));
    // Before the script runs, since a schema that calls one of these functions could not be
    // replayed without it.
    registerSqlFunctions(db);
    // Written out: whoever changes how the files are encrypted has to carry these over.
    db.pragma(`key = '${keyOf(secrets, account)}'`);
    // The first write to the new file, so the key has to be set by now.
    db.exec(readFileSync(join(FIXTURE, `${name}.sql`), 'utf8'));
    db.close();
  }
}
