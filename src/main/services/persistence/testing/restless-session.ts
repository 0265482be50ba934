/*
 * Opens the mirror in a given folder and writes to it in an endless loop, so that a process can be
 * killed at an arbitrary moment and the folder opened again with `startIn`. The credentials lie in
 * a JSON file beside the database, so the key survives the kill too. The loop also replaces the
 * mirror at times, and at times deletes the key.
 */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { installDesktop } from '@main/platform/current';
import type { CredentialBackend } from '@main/platform/desktop';
import { createStandInDesktop } from '@main/platform/testing/stand-in-desktop';
import { writeFileAtomically } from '@main/services/atomic-file';
import { type SdkStorageService, sdkStorage } from '../sdk-storage';
import {
  DATABASE_KEY_ACCOUNT,
  getSecretWithLegacyAdoption,
  KEYCHAIN_SERVICE_NAME,
} from '../secrets/credential-store';
import { checkDatabaseKeyAccess, setAsideUnreadableDatabases } from '../secrets/database-key';

/** A credential store that outlives the process, as the system's does. */
function credentialsIn(file: string): CredentialBackend {
  // Read afresh for every call, so a second instance over the same file sees what the first has
  // written. A missing or unparsable file counts as an empty store.
  const load = (): Record<string, string> => {
    try {
      return JSON.parse(readFileSync(file, 'utf8'));
    } catch {
      return {};
    }
  };
  return {
    read: async (service, account) => load()[`${service}/${account}`] ?? null,
    write: async (service, account, secret) =>
      writeFileAtomically(file, JSON.stringify({ ...load(), [`${service}/${account}`]: secret })),
    delete: async (service, account) => {
      const { [`${service}/${account}`]: secret, ...others } = load();
      writeFileAtomically(file, JSON.stringify(others));
      return secret !== undefined;
    },
  };
}

/** Opens the mirror of a folder as a start of the application does, lost key and all. */
export async function startIn(folder: string): Promise<SdkStorageService> {
  const desktop = createStandInDesktop();
  desktop.app.userData = folder;
  const credentials = credentialsIn(join(folder, 'credentials.json'));
  installDesktop(Object.defineProperty(desktop, 'credentials', { value: credentials }));
  await reopen(folder);
  return sdkStorage;
}

async function reopen(folder: string): Promise<void> {
  const readKey = () => getSecretWithLegacyAdoption(DATABASE_KEY_ACCOUNT);
  const access = await checkDatabaseKeyAccess(folder, readKey);
  // Without the key the old files cannot be opened, so they make way before `initialize` runs. Any
  // other obstacle ends the start with an error.
  if (access === 'missing') setAsideUnreadableDatabases(folder);
  else if (access !== 'ok') throw new Error(`The database is ${access}`);
  await sdkStorage.initialize();
}

const rows = (owner: string, batch: number, count: number) =>
  Array.from({ length: count }, (_, n) => ({ id: `row ${n}`, owner, batch }));

/** Works without a pause, for one account after the other, until somebody kills the process. */
export async function workRestlessly(folder: string): Promise<never> {
  const storage = await startIn(folder);
  for (let batch = 1; ; batch += 1) {
    // Owners rotate: batches 1, 2, 3 and 4 belong to accounts 1, 2, 0 and 1.
    const owner = `account ${batch % 3}`;
    storage.bindOwner(owner);
    storage.storeServerRows('tasks', rows(owner, batch, 300));
    for (let edit = 0; edit < 3; edit += 1) {
      const edited = rows(owner, batch + edit / 10, 100);
      // Notes and pending change carry the same number, 4.1 for the second edit of batch 4, so a
      // write that was only half kept would show as a mismatch.
      storage.atomicWrite(() => {
        storage.storeRows('client_notes', edited);
        storage.storeRows('_pending_changes', [
          { id: 'client_notes', owner, batch: batch + edit / 10, changes: JSON.stringify(edited) },
        ]);
      });
    }
    if (batch % 4 === 0) await storage.replaceAll({ keepOutboxFor: owner });
    // Loses the key on purpose: the store is closed first, and `reopen` then takes the path for a
    // missing key.
    if (batch % 5 === 0) {
      storage.close();
      await credentialsIn(join(folder, 'credentials.json')).delete(
        KEYCHAIN_SERVICE_NAME,
        DATABASE_KEY_ACCOUNT,
      );
      await reopen(folder);
    }
  }
}
