/*
 * Starts the application as a user or developer would, as separate processes with their own home
 * folder, and watches it from outside through its output, its files, its exit code and the windows
 * on the display. The cases cover the start script with its demo server, a port that something
 * else holds, an instance that no longer answers, and a kill in the middle of opening a window.
 * Most of the effort goes into ending what was started, since left-over processes would hold on to
 * the display, the ports and the folders.
 */
import { execFile, spawn } from 'node:child_process';
import { once } from 'node:events';
import {
  existsSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  rmSync,
  writeFileSync,
} from 'node:fs';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { promisify } from 'node:util';
import { temporaryFolder } from '@main/testing/temporary-folder';
import { expect, it, onTestFinished } from 'vitest';
import { findBrowsers } from '../src/main/platform/chromium/find-browser';
import { provideDisplay } from './support/display';
import { freePort } from './support/free-port';
import { startKeyring } from './support/keyring';

/** What the application has written to its log files so far. */
function logsBelow(home: string): string {
  // Without a folder there are no logs yet, so the function can be polled from the very start.
  const folder = join(home, 'quorvandel-desktop/logs');
  if (!existsSync(folder)) return '';
  return readdirSync(folder)
    .map((name) => readFileSync(join(folder, name), 'utf8'))
    .join('');
}

it.runIf(process.platform === 'linux')(
  'opens the application beside the demo with one command, on a display',
  async () => {
    const home = mkdtempSync(join(tmpdir(), 'start-'));
    const releaseDisplay = await provideDisplay();
    const keyring = await startKeyring();
    const port = await freePort();
    const started = spawn(process.execPath, ['scripts/start.mjs'], {
      // A group of its own, so that the server and the application end with it.
      detached: true,
      stdio: ['ignore', 'pipe', 'pipe'],
      env: {
        ...process.env,
        ...keyring.env,
        XDG_CONFIG_HOME: home,
        QUORVANDEL_API_URL: '',
        // The switches of the build at hand: others would rebuild `out/` under the running tests.
        QUORVANDEL_AI: process.env.QUORVANDEL_AI ?? '',
        QUORVANDEL_DEMO_PORT: String(port),
        QUORVANDEL_DEMO_SNAPSHOT: join(home, 'demo.json'),
      },
    });
    // Listens from the beginning; an exit before the kill below would otherwise be missed and
    // waited for without end.
    const ended = once(started, 'exit');
    let printed = '';
    // Collects both streams in one text, and keeps the pipes from filling up and blocking the
    // script.
    for (const stream of [started.stdout, started.stderr])
      stream.on('data', (text) => {
        printed += text;
      });
    try {
      await expect.poll(() => printed).toContain('Sign in with the password');
      await expect.poll(() => logsBelow(home)).toContain('Creating Login Window');
      // The command keeps running as long as the application does.
      expect(started.exitCode).toBeNull();
      // With the m flag, ^ matches at each line, so a line such as '[auth] ready' would fail: log
      // lines belong in the files, not in the terminal.
      expect(printed, 'log lines begin with their area').not.toMatch(/^\[\w+\]/m);
      // Signals just the script, not its group, so the script itself has to end the application
      // and the server. Had the signal killed it outright, its exit code would be null and not 0.
      started.kill();
      await ended;
      expect(started.exitCode, 'has waited for the application').toBe(0);
      // SQLite removes this file when its last connection closes in order, so its absence shows an
      // orderly end of the application.
      const log = join(home, 'quorvandel-desktop/quorvandel.db-wal');
      expect(existsSync(log), 'the next start has no log to read through').toBe(false);
      // Any answer counts as served, whatever its status; a refused connection gives false.
      const isServed = () => fetch(`http://127.0.0.1:${port}`).then(Boolean, () => false);
      await expect.poll(isServed).toBe(false);
    } finally {
      // After a failed step the script may still run, so its whole group is ended before the
      // display and the folder go.
      if (started.pid && started.exitCode === null) process.kill(-started.pid, 'SIGTERM');
      await ended;
      await keyring.release();
      await releaseDisplay();
      // Retries, as processes that are just ending can still write into the folder.
      rmSync(home, { recursive: true, force: true, maxRetries: 20 });
    }
  },
);

it('never sends the application to whatever has the port of its server', async () => {
  // Holds the port with a server that answers everything with 404, so a check that merely looks
  // for an answer would be deceived.
  const stranger = createServer((_request, response) => response.writeHead(404).end());
  onTestFinished(() => void stranger.close());
  await once(stranger.listen(0, '127.0.0.1'), 'listening');
  const { port } = stranger.address() as AddressInfo;
  const starting = promisify(execFile)(process.execPath, ['scripts/start.mjs'], {
    env: {
      ...process.env,
      // Never opened.
      DISPLAY: ':0',
      QUORVANDEL_API_URL: '',
      QUORVANDEL_AI: process.env.QUORVANDEL_AI ?? '',
      QUORVANDEL_DEMO_PORT: String(port),
    },
  });
  // A promisified execFile rejects on a non-zero exit and puts the code and the output on the
  // error.
  await expect(starting).rejects.toMatchObject({
    code: 1,
    stderr: expect.stringContaining('QUORVANDEL_DEMO_PORT names another port'),
  });
});

it.runIf(process.platform === 'linux')(
  'shows why no window comes while another instance is frozen',
  async () => {
    onTestFinished(await provideDisplay());
    const home = temporaryFolder();
    const start = () => {
      const env = { ...process.env, XDG_CONFIG_HOME: home };
      const started = spawn(process.execPath, ['out/main/index.js'], { env, stdio: 'ignore' });
      // SIGKILL also ends a stopped process, whereas SIGTERM would wait until it is continued.
      onTestFinished(() => void started.kill('SIGKILL'));
      return started;
    };
    const frozen = start();
    const listens = () => existsSync(join(home, 'quorvandel-desktop/instance.sock'));
    // The socket shows that the first instance can be reached. Frozen before that, it wouldn't yet
    // stand in the second one's way.
    await expect.poll(listens).toBe(true);
    frozen.kill('SIGSTOP');

    const second = start();
    const xdotool = async (...args: string[]) =>
      (await promisify(execFile)('xdotool', args)).stdout;
    // xdotool prints the ids of the windows it finds, so a digit means that the message is
    // visible.
    const message = () => xdotool('search', '--onlyvisible', '--name', '^Quorvandel$');
    await expect.poll(message, { timeout: 90_000 }).toMatch(/\d/);
    // Its button may not have the focus yet.
    const exitCode = () => xdotool('key', 'Return').then(() => second.exitCode);
    await expect.poll(exitCode).toBe(0);
  },
);

it.runIf(process.platform === 'linux')(
  'starts after a kill in the moment of opening a window, below a folder that the locale cannot spell',
  async () => {
    onTestFinished(await provideDisplay());
    const keyring = await startKeyring();
    onTestFinished(keyring.release);
    const home = join(temporaryFolder(), 'Jörg');
    mkdirSync(home);
    // This script takes the browser's place. Until the first request for a window it keeps
    // removing the browser's socket, which forces another start of the program. That start leaves
    // the file '.asked', waits 3 seconds, leaves '.late' and then runs the real browser; later
    // starts pass straight through.
    const program = join(home, 'browser');
    // The first browser can't be asked for a window without another start of its program, which
    // comes when that browser has gone with the application.
    const script = `#!/bin/sh
until [ -e "$0.asked" ]; do rm -f "$HOME/quorvandel-desktop/browser/SingletonSocket"; sleep 0.05; done &
case "$*" in *opening=*) [ -e "$0.asked" ] || { touch "$0.asked"; sleep 3; touch "$0.late"; } ;; esac
exec '${findBrowsers()[0]}' "$@"
`;
    writeFileSync(program, script, { mode: 0o755 });
    // Spread last, so these win over the surrounding environment. HOME and the configuration
    // folder are the same, so the script's path to the socket is the right one.
    const settings = {
      HOME: home,
      XDG_CONFIG_HOME: home,
      LC_ALL: 'C',
      QUORVANDEL_BROWSER: program,
    };
    const start = () => {
      const env = { ...process.env, ...keyring.env, ...settings };
      const started = spawn(process.execPath, ['out/main/index.js'], { env, stdio: 'ignore' });
      onTestFinished(() => void started.kill('SIGKILL'));
      return started;
    };
    const killed = start();
    await expect.poll(() => existsSync(`${program}.asked`), { timeout: 90_000 }).toBe(true);
    // Comes while the request for a window is still held up, and leaves the application no chance
    // to clean up.
    killed.kill('SIGKILL');
    await expect.poll(() => existsSync(`${program}.late`), { timeout: 90_000 }).toBe(true);
    // Gives the late browser time to come up, so that the second start has to cope with it.
    await wait(2000);

    const second = start();
    const signIn = () => promisify(execFile)('xdotool', ['search', '--name', 'Anmelden']);
    // xdotool fails while no window matches; the null keeps the poll going until the sign-in
    // window is there.
    await expect.poll(() => signIn().catch(() => null), { timeout: 90_000 }).not.toBeNull();
    second.kill();
    await once(second, 'exit');
    // Read after the exit, so that crash dumps written while closing would be found too.
    const files = readdirSync(home, { recursive: true, encoding: 'utf8' });
    expect(files.filter((file) => file.endsWith('.dmp'))).toEqual([]);
  },
);
