import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { loadCredentials } from '@main/platform/chromium/credentials';
import { installDesktop } from '@main/platform/current';
import { createStandInDesktop } from '@main/platform/testing/stand-in-desktop';
import {
  CredentialStore,
  CredentialStoreUnavailableError,
} from '@main/services/persistence/secrets/credential-store';
import { captureLog } from '@main/testing/captured-log';
import { temporaryFolder } from '@main/testing/temporary-folder';
import { expect, it, onTestFinished } from 'vitest';
import { provideDisplay } from './support/display';
import { startKeyring } from './support/keyring';

it.runIf(process.platform === 'linux')('keeps secrets in a real keyring', async () => {
  const log = captureLog();
  const keyring = await startKeyring();
  // Set before the credentials are loaded and a store is built, so that both run with the
  // environment of the test's keyring.
  Object.assign(process.env, keyring.env);
  const desktop = createStandInDesktop();
  desktop.app.userData = temporaryFolder();
  const credentials = await loadCredentials();
  const release = installDesktop(
    Object.defineProperty(desktop, 'credentials', { value: credentials }),
  );
  try {
    const store = new CredentialStore();
    expect(await store.getPassword('a-service', 'token')).toBeNull();
    await store.setPassword('a-service', 'token', 'Schlüssel');
    await store.setPassword('a-service', 'empty', '');
    // A second store has not seen the passwords being set, so what it returns must come from
    // outside the first one.
    const restarted = new CredentialStore();
    await keyring.stall(3);
    expect(await restarted.getPassword('a-service', 'token')).toBe('Schlüssel');
    // An empty secret is a stored value and must come back as such, unlike the null for an entry
    // that was never set.
    expect(await restarted.getPassword('a-service', 'empty')).toBe('');
    await keyring.crash();
    expect(await restarted.getPassword('a-service', 'empty')).toBe('');
    expect(await restarted.deletePassword('a-service', 'token')).toBe(true);
    expect(await restarted.deletePassword('a-service', 'token')).toBe(false);

    await keyring.release();
    // With the keyring gone, a read must fail loudly. A null would look as if the secret had never
    // been stored.
    await expect(restarted.getPassword('a-service', 'empty')).rejects.toThrow(
      CredentialStoreUnavailableError,
    );
    await restarted.setPassword('a-service', 'empty', 'kept by the fallback');
    expect(await restarted.getPassword('a-service', 'empty')).toBe('kept by the fallback');
  } finally {
    release();
    log.release();
    // Runs a second time when the test got as far as its own release, so releasing twice has to be
    // harmless.
    await keyring.release();
  }
});

it.runIf(process.platform === 'linux')(
  'ends the application while a locked keyring waits for its password',
  async () => {
    // Vitest runs these handlers in reverse order: the application is killed first, then the
    // keyring is released, and the display goes last.
    onTestFinished(await provideDisplay());
    const keyring = await startKeyring();
    onTestFinished(keyring.release);
    await keyring.lock();
    const application = spawn(process.execPath, ['out/main/index.js'], {
      stdio: 'ignore',
      env: { ...process.env, ...keyring.env, XDG_CONFIG_HOME: temporaryFolder() },
    });
    onTestFinished(() => void application.kill('SIGKILL'));
    // Listens before the signal is sent, as an exit that came earlier would be missed and the wait
    // would never end.
    const ended = once(application, 'exit');
    await keyring.prompts();
    // Sends SIGTERM, which the application has to obey by itself. The SIGKILL above is for a test
    // that failed before.
    application.kill();
    await ended;
  },
);
