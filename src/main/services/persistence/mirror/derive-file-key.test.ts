/*
 * Checks that a derived key and the passphrase behind it are interchangeable for one encrypted
 * file, whichever of the two created it.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, expect, it } from 'vitest';
import { deriveFileKey } from './derive-file-key';
import { openConnection } from './open-connection';

const folder = mkdtempSync(join(tmpdir(), 'key-'));
afterEach(() => rmSync(folder, { recursive: true, maxRetries: 5 }));

it('opens what the passphrase has encrypted, and the other way round', async () => {
  const path = join(folder, 'queue.db');
  const derived = () => deriveFileKey(path, 'passphrase');
  // Both keys are settled while no file exists yet, so the derived one carries a random salt,
  // which the new file then begins with.
  for (const key of [await derived(), 'passphrase']) {
    const db = openConnection(path, key);
    db.exec('CREATE TABLE IF NOT EXISTS texts (text); INSERT INTO texts VALUES (1)');
    db.close();
  }
  const db = openConnection(path, await derived());
  expect(db.prepare('SELECT count(*) FROM texts').pluck().get()).toBe(2);
  db.close();
  // Now the passphrase creates the file, and the key is derived from the salt found in it.
  rmSync(path);
  openConnection(path, 'passphrase').close();
  openConnection(path, await derived()).close();
});
