/*
 * Runs updates on real folders: releases are packed, signed, fetched, unpacked and started, while
 * `fetch` and the desktop application are replaced. The packed program is a script that prints its
 * version, so starting the launcher shows which version is active. Tests begin with an installed
 * 1.0.0 and act through `run`, whose calls share nothing but the disk, like successive processes.
 * A run that never quits therefore stands for a killed one.
 */
import { execFileSync, spawn, spawnSync } from 'node:child_process';
import { generateKeyPairSync } from 'node:crypto';
import { once } from 'node:events';
import { copyFileSync, mkdirSync, readdirSync, readFileSync } from 'node:fs';
import { writeFile } from 'node:fs/promises';
import { dirname, join } from 'node:path';
import { gunzipSync } from 'node:zlib';
import { temporaryFolder } from '@main/testing/temporary-folder';
import { failureText } from '@shared/core/failure-text';
import { extract } from 'tar';
import { afterEach, describe, expect, it, vi } from 'vitest';
import { type ReleaseOptions, writeRelease } from '../../../../scripts/packaging/write-release';
import { StandInApp } from '../testing/stand-in-app';
import { FeedUpdater } from './feed-updater';
import { Installation } from './installation';

const newKey = () =>
  String(generateKeyPairSync('ed25519').privateKey.export({ type: 'pkcs8', format: 'pem' }));
const privateKey = newKey();

/** A release whose "Node.js" only prints its version. */
const release = (version: string, feed: string, options?: Partial<ReleaseOptions>) =>
  writeRelease({ flavorId: 'quorvandel', version, privateKey, feed, ...options }, (folder) =>
    writeFile(join(folder, 'node'), `#!/bin/sh\nprintf ${version}`, { mode: 0o755 }),
  );

async function installVersionOne() {
  const [home, feed] = [temporaryFolder(), temporaryFolder()];
  await extract({ file: (await release('1.0.0', feed)).archive, cwd: home });
  // The feed is a folder, so the address that the updater builds is a file path; a missing file
  // rejects like a failed request.
  vi.stubGlobal('fetch', async (url: string) => new Response(readFileSync(url)));
  const versions = join(home, 'quorvandel/versions');
  return {
    feed,
    versions,
    launched: () => execFileSync(join(home, 'quorvandel/quorvandel'), { encoding: 'utf8' }),
    run(version: string) {
      const installation = Installation.around(join(versions, version));
      if (!installation) throw new Error('Not an installation');
      const app = new StandInApp();
      const updater = new FeedUpdater(installation, app);
      // Settles with the payload or the failure's text, whichever event comes first. Without a
      // newer version neither event fires and the promise stays pending.
      const update = () =>
        new Promise((resolve) => {
          updater.on('downloaded', resolve);
          updater.on('error', (error) => resolve(failureText(error)));
          // The rejection can be dropped because the same error has already been emitted.
          updater.checkForUpdates(feed).catch(() => undefined);
        });
      return { installation, app, update };
    },
  };
}

/**
 * latin1 maps each byte to one character and back, so a binary archive survives the round trip.
 */
async function rewrite(file: string, change: (text: string) => string) {
  await writeFile(file, change(readFileSync(file, 'latin1')), 'latin1');
}

afterEach(() => vi.unstubAllGlobals());

describe.skipIf(process.platform === 'win32')('an installation', () => {
  it('becomes the next version at quit and no sooner, and then drops the old one', async () => {
    const { feed, versions, launched, run } = await installVersionOne();
    await release('2.0.0', feed);
    expect(await run('1.0.0').update()).toEqual({ version: '2.0.0' });
    // That run was killed, and so was one in the middle of a download.
    mkdirSync(join(versions, '.scratch-left'));
    expect(launched()).toBe('1.0.0');

    // 2.0.0 is already in place, so this run skips the download and only announces it; the quit
    // then switches the pointer.
    const again = run('1.0.0');
    await again.installation.tidy();
    const remembered = again.installation.lastingPath(join(versions, '1.0.0/node'));
    expect(await again.update()).toEqual({ version: '2.0.0' });
    await again.app.quit();
    expect(launched()).toBe('2.0.0');

    const { installation } = run('2.0.0');
    await installation.tidy();
    expect(readdirSync(versions)).toEqual(['2.0.0']);
    // The remembered path leads through `latest`, which the second tidy has pointed at 2.0.0, so
    // it outlives the deleted folder.
    expect(execFileSync(remembered, { encoding: 'utf8' })).toBe('2.0.0');
  });

  // Needs a real binary: for a script the system runs the interpreter, and opening the script for
  // writing would still succeed.
  it.runIf(process.platform === 'linux')('keeps an older version that somebody runs', async () => {
    const { versions, run } = await installVersionOne();
    const program = join(versions, '0.9.0/node');
    mkdirSync(dirname(program));
    copyFileSync('/bin/sleep', program);
    const colleague = spawn(program, ['60']);
    await once(colleague, 'spawn');
    await run('1.0.0').installation.tidy();
    expect(readdirSync(versions)).toEqual(['0.9.0', '1.0.0']);

    colleague.kill();
    await once(colleague, 'exit');
    await run('1.0.0').installation.tidy();
    expect(readdirSync(versions)).toEqual(['1.0.0']);
  });

  it('stays the old version until the next one is wholly unpacked over it', async () => {
    const { feed, versions, launched, run } = await installVersionOne();
    await run('1.0.0').installation.tidy();
    // Unzipped first, because tar consists of 512-byte blocks and the loop cuts between them.
    const archive = gunzipSync(readFileSync((await release('2.0.0', feed)).archive));
    const starts = new Set<string>();
    // Cut anywhere behind the launcher, which comes first.
    for (let size = archive.indexOf('quorvandel/versions/'); size <= archive.length; size += 512) {
      // `spawnSync` doesn't throw when tar fails on a truncated archive, which is expected here.
      spawnSync('tar', ['x'], { cwd: join(versions, '../..'), input: archive.subarray(0, size) });
      starts.add(launched());
    }
    // A set keeps the order of first appearance, so 1.0.0 came first and no start printed anything
    // else.
    expect([...starts]).toEqual(['1.0.0', '2.0.0']);
  });

  const tampered =
    (file: 'archive' | 'manifest', change: (text: string) => string) => async (feed: string) =>
      rewrite((await release('2.0.0', feed))[file], change);
  const built = (options: Partial<ReleaseOptions>) => (feed: string) =>
    release('2.0.0', feed, options);

  // The first change keeps the length, so only the digest can notice it. `../2.0` is refused as a
  // version before any signature is checked.
  it.each([
    ['changed bytes', tampered('archive', (text) => `x${text.slice(1)}`), /digest/],
    ['added bytes', tampered('archive', (text) => `${text}x`), /larger/],
    ['another version', tampered('manifest', (text) => text.replace('2.0', '3.0')), /signature/],
    ['a path as version', tampered('manifest', (text) => text.replace('2.0', '../2')), /version/],
    ["a stranger's key", built({ privateKey: newKey() }), /signature/],
    ['no signature', built({ privateKey: undefined }), /signature/],
    ['the other flavour', built({ flavorId: 'tallowbrink' }), /signature/],
  ])('refuses a package with %s, and still starts', async (_, publish, reason) => {
    const { feed, versions, launched, run } = await installVersionOne();
    await publish(feed);
    const { app, update } = run('1.0.0');
    expect(await update()).toMatch(reason);
    // Quitting after a refusal must activate nothing, and the scratch folder must be gone too.
    await app.quit();
    expect(readdirSync(versions)).toEqual(['1.0.0']);
    expect(launched()).toBe('1.0.0');
  });
});
