import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { installDesktop } from '@main/platform/current';
import { createStandInDesktop, type StandInDesktop } from '@main/platform/testing/stand-in-desktop';
import { temporaryFolder } from '@main/testing/temporary-folder';
import { afterEach, beforeEach, describe, expect, it } from 'vitest';
import { setLogSink } from '../../../logger';
import {
  CredentialStore,
  CredentialStoreShuttingDownError,
  CredentialStoreUnavailableError,
  DATABASE_KEY_ACCOUNT,
  getSecretWithLegacyAdoption,
  KEYCHAIN_SERVICE_NAME,
  LEGACY_KEYCHAIN_SERVICE_NAME,
} from './credential-store';
import { STORE_FILE } from './fallback-store';

const SERVICE = 'a-service';
const ACCOUNT = 'token-pair';

let stand: StandInDesktop;
let store: CredentialStore;
let logged: string[];
const releases: (() => void)[] = [];

/**
 * A function, because the folder changes with each test and is only known once the setup has run.
 */
const fallbackFile = () => join(stand.app.userData, STORE_FILE);

beforeEach(() => {
  stand = createStandInDesktop();
  stand.app.userData = temporaryFolder();
  store = new CredentialStore();
  logged = [];
  releases.push(
    installDesktop(stand),
    setLogSink(({ message }) => void logged.push(message)),
  );
});

afterEach(() => {
  // Emptying the list while walking it keeps a later test from releasing the same hooks again.
  for (const release of releases.splice(0)) release();
});

describe('the latest accepted write is what is returned', () => {
  const refusing = ['read', 'write', 'delete'] as const;

  it.each([
    ['after a write while the system store refused', 'second'],
    ['after a removal while the system store refused', null],
  ])('%s', async (_, last) => {
    await store.setPassword(SERVICE, ACCOUNT, 'first');
    // From here the change can only go to the file. A removal is recorded there as null, which
    // differs from having no entry: without it, "first" would reappear from the system store.
    stand.credentialStore.fail(refusing);
    if (last) await store.setPassword(SERVICE, ACCOUNT, last);
    else await store.deletePassword(SERVICE, ACCOUNT);
    expect(await store.getPassword(SERVICE, ACCOUNT)).toBe(last);

    stand.credentialStore.recover();
    // The system store still holds "first", so this passes only because the file is consulted
    // before it.
    expect(await store.getPassword(SERVICE, ACCOUNT)).toBe(last);

    // An accepted write makes the file entry obsolete. With reads failing next, the lookup must
    // reject; a leftover entry would answer with the outdated value instead.
    await store.setPassword(SERVICE, ACCOUNT, 'third');
    stand.credentialStore.fail('read');
    await expect(store.getPassword(SERVICE, ACCOUNT)).rejects.toThrow(
      CredentialStoreUnavailableError,
    );
    stand.credentialStore.recover();
    expect(await store.getPassword(SERVICE, ACCOUNT)).toBe('third');
  });

  it('also when the file could not be read while the system store took the new secret', async () => {
    stand.credentialStore.fail(refusing);
    await store.setPassword(SERVICE, ACCOUNT, 'old');
    stand.credentialStore.recover();
    // The file still holds "old" but can't be opened while the system store accepts "new". Once
    // the file is readable again, "old" must not win.
    stand.userEncryption.decryptFailure = new Error('locked');
    await store.setPassword(SERVICE, ACCOUNT, 'new');
    expect(await store.getPassword(SERVICE, ACCOUNT)).toBe('new');
    stand.userEncryption.decryptFailure = null;
    expect(await store.getPassword(SERVICE, ACCOUNT)).toBe('new');
    await store.setPassword(SERVICE, ACCOUNT, 'newer');
    // A second instance shares no memory with the first, so an outdated entry left on disk would
    // show up here.
    expect(await new CredentialStore().getPassword(SERVICE, ACCOUNT)).toBe('newer');
  });

  it('for operations that were started without waiting for each other', async () => {
    // All five calls concern one secret, so each waits for the one before: the read sees "second",
    // the removal finds something, and the last read finds nothing.
    const [, , read, removed, gone] = await Promise.all([
      store.setPassword(SERVICE, ACCOUNT, 'first'),
      store.setPassword(SERVICE, ACCOUNT, 'second'),
      store.getPassword(SERVICE, ACCOUNT),
      store.deletePassword(SERVICE, ACCOUNT),
      store.getPassword(SERVICE, ACCOUNT),
    ]);
    expect([read, removed, gone]).toEqual(['second', true, null]);
  });
});

describe('without a system store', () => {
  beforeEach(() => {
    stand.credentialsMissing = true;
  });

  it('keeps every secret in the encrypted file', async () => {
    expect(await store.getPassword(SERVICE, ACCOUNT)).toBeNull();
    // Different accounts do not wait for each other, yet both changes must survive in the one
    // file.
    await Promise.all([
      store.setPassword(SERVICE, ACCOUNT, 'secret-1'),
      store.setPassword(SERVICE, 'other', 'secret-2'),
    ]);
    expect(readFileSync(fallbackFile(), 'utf8')).not.toContain('secret-');
    expect(await new CredentialStore().getPassword(SERVICE, ACCOUNT)).toBe('secret-1');
    expect(await store.deletePassword(SERVICE, ACCOUNT)).toBe(true);
    expect(await store.deletePassword(SERVICE, ACCOUNT)).toBe(false);
    expect(await store.getPassword(SERVICE, 'other')).toBe('secret-2');
  });

  it.each(['plain', 'none'] as const)('writes nothing under "%s" encryption', async (kind) => {
    stand.userEncryption.kind = kind;
    // Null would claim that nothing is stored, which cannot be known here.
    await expect(store.getPassword(SERVICE, ACCOUNT)).rejects.toThrow('no OS-backed encryption');
    await expect(store.setPassword(SERVICE, ACCOUNT, 'secret')).rejects.toThrow(
      CredentialStoreUnavailableError,
    );
    expect(existsSync(fallbackFile())).toBe(false);
    expect(logged.join()).not.toContain('secret');
  });
});

it('never overwrites a file that it cannot read', async () => {
  writeFileSync(fallbackFile(), 'from another machine');
  // Reads fail too, so that the lookup has to report why the file was refused.
  stand.credentialStore.fail(['write', 'read']);
  await expect(store.setPassword(SERVICE, ACCOUNT, 'new')).rejects.toThrow(
    'could not be decrypted',
  );
  await expect(store.getPassword(SERVICE, ACCOUNT)).rejects.toThrow('could not be decrypted');
  expect(readFileSync(fallbackFile(), 'utf8')).toBe('from another machine');

  // With a working system store, the unreadable file blocks neither lookup nor removal.
  stand.credentialStore.recover();
  stand.credentialStore.put(SERVICE, ACCOUNT, 'known');
  expect(await store.getPassword(SERVICE, ACCOUNT)).toBe('known');
  expect(await store.deletePassword(SERVICE, ACCOUNT)).toBe(true);
  expect(await store.getPassword(SERVICE, ACCOUNT)).toBeNull();
});

it('ends when the running operations have ended, and takes no new ones', async () => {
  let answer = () => {};
  stand.credentialStore.delay = new Promise((resolve) => {
    answer = resolve;
  });
  const order: string[] = [];
  const writing = store.setPassword(SERVICE, ACCOUNT, 'kept').then(() => order.push('written'));
  // The shutdown flag is set before this call returns, so the lookup below is refused at once
  // instead of queueing behind the held write.
  const ended = store.beginCredentialShutdown().then(() => order.push('ended'));
  await expect(store.getPassword(SERVICE, ACCOUNT)).rejects.toThrow(
    CredentialStoreShuttingDownError,
  );
  answer();
  await Promise.all([writing, ended]);
  expect(order).toEqual(['written', 'ended']);
  expect(stand.credentialStore.peek(SERVICE, ACCOUNT)).toBe('kept');
});

it('adopts a secret of an earlier release, again and again until that could be written', async () => {
  const adopted = () => stand.credentialStore.peek(KEYCHAIN_SERVICE_NAME, DATABASE_KEY_ACCOUNT);
  stand.credentialStore.put(LEGACY_KEYCHAIN_SERVICE_NAME, DATABASE_KEY_ACCOUNT, 'oldKey');
  stand.credentialStore.fail('write');
  // Together with the failing write, this leaves no place for the adopted secret; the caller must
  // still get the legacy value.
  stand.userEncryption.kind = 'none';
  expect(await getSecretWithLegacyAdoption(DATABASE_KEY_ACCOUNT)).toBe('oldKey');
  expect(adopted()).toBeNull();
  stand.credentialStore.recover();
  // Nothing was stored under the current name, so this call goes through the adoption again.
  expect(await getSecretWithLegacyAdoption(DATABASE_KEY_ACCOUNT)).toBe('oldKey');
  expect(adopted()).toBe('oldKey');
  // Adoption copies the secret and leaves the legacy entry in place.
  expect(stand.credentialStore.peek(LEGACY_KEYCHAIN_SERVICE_NAME, DATABASE_KEY_ACCOUNT)).toBe(
    'oldKey',
  );
});
