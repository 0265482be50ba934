import { readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { temporaryFolder } from '@main/testing/temporary-folder';
import { afterAll, afterEach, beforeEach, expect, it } from 'vitest';
import { ensureDatabaseKeyAccessible } from './database-key-access';
import { installDesktop } from './platform/current';
import { createStandInDesktop, type StandInDesktop } from './platform/testing/stand-in-desktop';
import { openMirrorDatabase } from './services/persistence/mirror/open-mirror';
import { SdkStorageService } from './services/persistence/sdk-storage';
import {
  DATABASE_KEY_ACCOUNT,
  KEYCHAIN_SERVICE_NAME,
} from './services/persistence/secrets/credential-store';
import { SDK_DB_FILE_NAME } from './services/persistence/store/layout';
import { captureLog } from './testing/captured-log';

const log = captureLog();
afterAll(log.release);

const RESET = [1, 0] as const;
/**
 * Positions of the buttons in the first box; the one between them, 1, begins the reset.
 */
const [RETRY, QUIT] = [0, 2];

let desktop: StandInDesktop;
let store: SdkStorageService;
let release: () => void;
const mirror = () => join(desktop.app.userData, SDK_DB_FILE_NAME);
const setAside = () =>
  readdirSync(desktop.app.userData).filter((name) => name.includes('.unreadable-'));
const start = () => ensureDatabaseKeyAccessible(() => store.initialize());

/** A first run: it leaves a key and a database that holds one row. */
beforeEach(async () => {
  desktop = createStandInDesktop();
  desktop.app.userData = temporaryFolder();
  release = installDesktop(desktop);
  store = new SdkStorageService(() => openMirrorDatabase(desktop.app.userData));
  expect(await start()).toBe(true);
  // The long title makes the file grow well beyond its first 4096 bytes, so `damageInside` has
  // something to ruin.
  store.storeRows('tasks', [{ id: 'a', title: 'x'.repeat(20_000) }]);
  store.close();
});

afterEach(() => {
  store.close();
  release();
});

const exchangeKey = () =>
  desktop.credentialStore.put(KEYCHAIN_SERVICE_NAME, DATABASE_KEY_ACCOUNT, 'other');

/** The first page still decrypts; the rest does not. */
function damageInside(): void {
  const bytes = readFileSync(mirror());
  // Fills from byte 4096 to the end and leaves what comes before as it was.
  writeFileSync(mirror(), bytes.fill(7, 4096));
}

it.each([
  ['encrypted with another key', exchangeKey],
  ['damaged further inside', damageInside],
])('offers a new start for a database that is %s, and keeps the old file', async (_, spoil) => {
  spoil();
  desktop.dialogs.answers.push(RETRY, ...RESET);
  expect(await start()).toBe(true);
  // One box for the retry, which fails again, and two for the reset: 1 + 2 = 3. The third round
  // then opens a new, empty database.
  expect(desktop.dialogs.messages).toHaveLength(3);
  expect(store.getRows('tasks')).toEqual([]);
  expect(setAside()).toContainEqual(expect.stringContaining(`${SDK_DB_FILE_NAME}.unreadable-`));
});

it('quits when the user wants that, and touches nothing', async () => {
  exchangeKey();
  desktop.dialogs.answers.push(QUIT);
  expect(await start()).toBe(false);
  expect(desktop.app.quitted).toBe(true);
  expect(setAside()).toEqual([]);
});

it('asks for the credential store when a new key cannot be kept there', async () => {
  // Without a file and a key this start has to make a new key, and the store refuses to write it.
  rmSync(mirror());
  await desktop.credentialStore.delete(KEYCHAIN_SERVICE_NAME, DATABASE_KEY_ACCOUNT);
  desktop.userEncryption.kind = 'none';
  desktop.credentialStore.fail('write');
  // The store recovers while the box is open, as if the user had unlocked it before choosing to
  // retry.
  desktop.dialogs.answers.push(() => {
    desktop.credentialStore.recover();
    return RETRY;
  });
  expect(await start()).toBe(true);
  expect(desktop.dialogs.messages.map(({ buttons }) => buttons.length)).toEqual([2]);
});

it('asks nobody about a credential store that was only late', async () => {
  desktop.credentialStore.fail('read');
  const starting = start();
  // After 100 ms the store is back, well within the 1000 ms that `ensureDatabaseKeyAccessible`
  // waits before its second try, so no box appears.
  setTimeout(() => desktop.credentialStore.recover(), 100);
  expect(await starting).toBe(true);
  expect(desktop.dialogs.messages).toEqual([]);
  // The row is still there: the old database was opened with its own key.
  expect(store.getRows('tasks')).toHaveLength(1);
});
