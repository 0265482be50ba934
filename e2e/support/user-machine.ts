/*
 * Builds a throwaway home folder in which a packaged application can be launched as a process of
 * its own, with a display, a keyring, a demo server and a release host running beside it. What the
 * launched process learns of them comes from the one `env` object, built after they have started.
 * Callers end with `release`, which waits for the launched processes to exit before it closes the
 * services, and removes the folder last.
 */
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdirSync, mkdtempSync, readdirSync, rmSync, symlinkSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { startDemoServer } from '../../demo/server';
import { findBrowsers } from '../../src/main/platform/chromium/find-browser';
import { provideDisplay } from './display';
import { startKeyring } from './keyring';

/** A Linux user's account without Node.js, beside a coaching server and its release host. */
export async function userMachine() {
  const home = mkdtempSync(join(tmpdir(), 'machine-'));
  const releaseDisplay = await provideDisplay();
  const keyring = await startKeyring();
  const server = await startDemoServer();
  const { host } = server.releases;
  await host.open();

  // Executable for the sake of the `browser` script. The path is returned so that it can stand
  // directly as a value in `env`.
  const file = (name: string, text: string) => {
    writeFileSync(join(home, name), text, { mode: 0o755 });
    return join(home, name);
  };
  mkdirSync(join(home, '.config'));
  const env = {
    ...keyring.env,
    HOME: home,
    TZ: 'Europe/Berlin',
    DISPLAY: process.env.DISPLAY,
    PATH: programsWithoutNode(join(home, 'bin')),
    NODE_EXTRA_CA_CERTS: file('release-host.pem', host.certificate),
    QUORVANDEL_API_URL: server.url,
    QUORVANDEL_RELEASE_URL: host.url,
    // Without a collector the watchdog wouldn't start.
    QUORVANDEL_PERFORMANCE_DIAGNOSTICS: '1',
    // A packaged application opens no port through which a test could use its windows.
    QUORVANDEL_BROWSER: file(
      'browser',
      `#!/bin/sh\nexec '${findBrowsers()[0]}' --remote-debugging-port=0 "$@"`,
    ),
  };
  const stops: (() => Promise<unknown>)[] = [];

  return {
    home,
    env,
    server,
    userData: join(home, '.config/quorvandel-desktop'),
    launch() {
      const launcher = join(home, 'quorvandel/quorvandel');
      const child = spawn(launcher, { cwd: home, env, stdio: ['ignore', 'ignore', 'pipe'] });
      child.stderr.pipe(process.stderr);
      // Listened for from the launch on: a process that ended before `release` won't emit `exit`
      // again, and waiting for it then would hang.
      const ended = once(child, 'exit');
      stops.push(() => {
        child.kill();
        return ended;
      });
      return child;
    },
    async release() {
      await Promise.all(stops.map((stop) => stop()));
      await Promise.all([server.close(), keyring.release(), releaseDisplay()]);
      rmSync(home, { recursive: true, force: true, maxRetries: 20 });
    },
  };
}

function programsWithoutNode(folder: string): string {
  mkdirSync(folder);
  // `PATH` holds this folder alone, so a program is found by name only if it is linked here;
  // `node` and `nodejs` are not.
  for (const name of readdirSync('/usr/bin')) {
    if (!name.startsWith('node')) symlinkSync(join('/usr/bin', name), join(folder, name));
  }
  return folder;
}
