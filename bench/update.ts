/** A real package is downloaded, verified and unpacked while the application would be in use. */

import { generateKeyPairSync } from 'node:crypto';
import { once } from 'node:events';
import { createReadStream } from 'node:fs';
import { createServer } from 'node:http';
import { basename, join, resolve } from 'node:path';
import { FeedUpdater } from '@main/platform/installation/feed-updater';
import { Installation } from '@main/platform/installation/installation';
import { StandInApp } from '@main/platform/testing/stand-in-app';
import { BRAND_CONFIG } from '@shared/brand/brand-config';
import { extract } from 'tar';
import { freePort } from '../e2e/support/free-port';
import { packageApplication } from '../scripts/packaging/package-application';
import { writeRelease } from '../scripts/packaging/write-release';
import { type Figure, withinStall } from './measuring/figure';
import { inFolder } from './measuring/in-folder';
import { longestStall } from './measuring/times';

/**
 * Puts version 1.0.0 into the feed folder as an unpacked installation and version 2.0.0 beside it
 * as the update. Both are made with the same key and flavor, so that the installed one can accept
 * the newer. The root of the package is the working directory, which therefore has to be the
 * project's.
 */
async function installWithUpdateWaiting(feed: string): Promise<Installation> {
  const { flavorId } = BRAND_CONFIG;
  const key = generateKeyPairSync('ed25519').privateKey.export({ type: 'pkcs8', format: 'pem' });
  const release = { flavorId, feed, privateKey: String(key) };
  const { archive } = await writeRelease({ ...release, version: '1.0.0' }, async () => {});
  await extract({ file: archive, cwd: feed });
  await packageApplication({ ...release, version: '2.0.0', root: resolve('.') });
  const installation = Installation.around(join(feed, flavorId, 'versions/1.0.0'));
  if (!installation) throw new Error('The archive holds no installation');
  return installation;
}

export const run = (): Promise<Figure[]> =>
  inFolder(async (feed) => {
    // Only the last part of the requested path counts, as the feed is one flat folder: /a/b.tar is
    // answered with b.tar.
    const host = createServer(({ url = '' }, response) =>
      createReadStream(join(feed, basename(url))).pipe(response),
    );
    try {
      const updater = new FeedUpdater(await installWithUpdateWaiting(feed), new StandInApp());
      const port = await freePort();
      // Resolves once the port accepts connections; an error while binding rejects instead of
      // waiting for ever.
      await once(host.listen(port, '127.0.0.1'), 'listening');
      // The listeners are attached before the check begins, so neither event can slip by. An error
      // rejects the promise, which ends the measurement rather than leaving it waiting.
      const downloaded = new Promise((done, fail) => {
        updater.on('downloaded', done);
        updater.on('error', fail);
      });
      // Not timed: a process's first request loads the HTTP client.
      await updater.checkForUpdates(`http://127.0.0.1:${port}`);
      // The promise already exists, so this starts no work of its own; it watches for stalls until
      // the updater reports the end.
      const stall = await longestStall(() => downloaded);
      return [withinStall('longest stall while an update is installed', stall)];
    } finally {
      // Runs after a failure too, since a listening server would keep the process alive.
      host.close();
    }
  });
