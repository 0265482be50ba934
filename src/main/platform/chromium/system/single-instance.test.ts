/*
 * Launches several instances within one process on a shared temporary folder, and checks who gets
 * the lock and what the others are told. A launch that wins gets a release function, which is kept
 * and called after the test; one that loses gets a word such as 'received'. What the winner's
 * listener returns decides the reply to later launches.
 */
import { spawnSync } from 'node:child_process';
import { chmodSync, statSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { temporaryFolder } from '@main/testing/temporary-folder';
import type { Release } from '@shared/core/release';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { holdInstance } from './single-instance';

let folder: string;
let releases: Release[];

beforeEach(() => {
  folder = temporaryFolder();
  releases = [];
});
afterEach(() => {
  for (const release of releases) release();
  vi.unstubAllEnvs();
});

async function launch(args: readonly string[], onLaunch = vi.fn(() => true), version = '1.2.3') {
  const hold = await holdInstance(folder, version, args, onLaunch);
  if (typeof hold === 'function') releases.push(hold);
  return { first: typeof hold === 'function', hold, onLaunch };
}

// The distant home adds 130 characters, more than the path of a Unix socket can hold, so the
// socket cannot simply lie in that folder.
it.each([
  ['a home', ''],
  ['a home on a distant drive', 'a-folder-with-a-long-name/'.repeat(5)],
])('passes the arguments of a second launch to the first, in %s', async (_, below) => {
  vi.stubEnv('TMPDIR', folder);
  folder = join(folder, below);
  const { first, onLaunch } = await launch([]);
  const second = await launch(['quorvandel://auth/callback?code=1', '--flag']);
  expect([first, second.first]).toEqual([true, false]);
  await vi.waitFor(() =>
    expect(onLaunch).toHaveBeenCalledWith(['quorvandel://auth/callback?code=1', '--flag']),
  );
});

// Compared as text, 1.10.0 would sort before 1.2.3; the first case makes sure that numbers are
// compared.
it.each([
  ['1.10.0', 'older'],
  ['1.2.3', 'received'],
  ['1.2.0', 'received'],
])('tells version %s that the running one is %s', async (version, hold) => {
  await launch([]);
  expect(await launch([], undefined, version)).toMatchObject({ hold });
});

it('takes the place of an instance that is quitting, once that has ended', async () => {
  await launch(
    [],
    vi.fn(() => {
      // Deferred so that the reply is written before the lock goes. The second launch then tries
      // again until it gets the lock.
      setImmediate(() => releases[0]?.());
      return false;
    }),
  );
  expect((await launch([])).first).toBe(true);
});

it('starts whatever a crash has left in its lock, in a folder that nobody else can enter', async () => {
  writeFileSync(join(folder, 'instance.lock'), 'half a file of something else '.repeat(200));
  // The mode given to mkdir has no effect on a folder that exists, so this needs the separate
  // chmod.
  chmodSync(folder, 0o755);
  expect([(await launch([])).first, (await launch([])).first]).toEqual([true, false]);
  expect(statSync(folder).mode & 0o777).toBe(0o700);
});

it('takes the place of an instance that was killed, once among several', async () => {
  const socket = join(folder, 'instance.sock');
  // SIGKILL leaves the process no chance to remove its socket, so the file stays behind with
  // nobody listening.
  const dying = `require('net').createServer().listen(${JSON.stringify(socket)}, () => process.kill(process.pid, 'SIGKILL'))`;
  spawnSync(process.execPath, ['-e', dying]);
  const launches = await Promise.all([launch(['a']), launch(['b']), launch(['c'])]);
  expect(launches.filter(({ first }) => first)).toHaveLength(1);
});
