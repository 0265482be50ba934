/*
 * Sets a policy and one manifest on a release host, then requests them from its feed, expecting
 * the policy as equal JSON and the manifest as YAML text.
 */
import { afterEach, expect, test } from 'vitest';
import { secureGet } from '../testing/secure-get';
import { ReleaseHost } from './release-host';

const releases = new ReleaseHost();
afterEach(() => releases.host.close());

test('policy and manifests are what was published; a platform without a release has none', async () => {
  await releases.host.open();
  const feed = releases.feedOf('quorvandel');
  const read = (name: string) => secureGet(releases.host, `${feed}/${name}`);
  const recommendation = { recommendedVersion: '1.2.3', downloadUrl: `${feed}/setup.exe` };
  releases.policy = { schemaVersion: 1, apps: { desktop: { windows: recommendation } } };
  releases.manifests.set('latest.yml', { version: '1.3.0', path: 'setup.exe' });

  expect(JSON.parse((await read('policy.json')).text)).toEqual(releases.policy);
  expect((await read('latest.yml')).text).toBe('version: 1.3.0\npath: setup.exe\n');
  // Only latest.yml was put into the map, so the macOS manifest has no release to announce.
  expect((await read('latest-mac.yml')).status).toBe(404);
});
