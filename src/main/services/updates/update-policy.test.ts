import { installDesktop } from '@main/platform/current';
import { createStandInDesktop } from '@main/platform/testing/stand-in-desktop';
import { temporaryFolder } from '@main/testing/temporary-folder';
import { BRAND_CONFIG } from '@shared/brand/brand-config';
import { afterEach, expect, it, vi } from 'vitest';
import { createRecommendationFetcher } from './recommendation-fetcher';
import { readUpdateRecommendation } from './update-policy';

const policy = (linux: unknown) => ({ schemaVersion: 1, apps: { desktop: { linux } } });
const linked = (downloadUrl: unknown) => policy({ recommendedVersion: '1.4.0', downloadUrl });
const read = (document: unknown) => readUpdateRecommendation(document, 'desktop', 'linux');

afterEach(() => vi.unstubAllGlobals());

// The rows follow the order of the checks in `readUpdateRecommendation`. The last host begins with
// a trusted one but is refused, because hosts are compared whole.
it.each([
  [[], 'Invalid update policy'],
  [{ schemaVersion: 2, apps: {} }, 'Unsupported update policy'],
  [{ schemaVersion: 1, apps: [] }, 'Invalid update products'],
  [policy([]), 'Invalid update requirement'],
  [policy({ recommendedVersion: '1.4.0-beta' }), 'Invalid recommended version'],
  [linked(7), 'Invalid update link'],
  [linked('http://apps.apple.com/a'), 'Untrusted update link'],
  [linked('https://me@apps.apple.com/a'), 'Untrusted update link'],
  [linked('https://apps.apple.com.evil.example/a'), 'Untrusted update link'],
])('refuses the policy %j', (document, message) => expect(() => read(document)).toThrow(message));

it('normalises a trusted link, and recommends nothing to a platform without an entry', () => {
  const { releaseHostUrl } = BRAND_CONFIG;
  // Parsing collapses `/a/../b` to `/b`, and the parsed `href` is what comes back.
  expect(read(linked(`${releaseHostUrl}/a/../b`))?.downloadUrl).toBe(`${releaseHostUrl}/b`);
  expect(read(policy(undefined))).toBeUndefined();
});

it('falls back on the last good policy, which only a valid one replaces', async () => {
  const desktop = createStandInDesktop();
  desktop.app.userData = temporaryFolder();
  installDesktop(desktop);
  // Each call builds a new fetcher, so a kept policy cannot come from the closure of an earlier
  // one.
  const fetchWith = (response: Response) => {
    vi.stubGlobal('fetch', async () => response);
    return createRecommendationFetcher()();
  };
  const down = () => new Response('', { status: 503 });
  const good = { recommendedVersion: '1.4.0' };

  // This has to come first: as long as no policy has been kept, a failure has nothing to fall back
  // on.
  await expect(fetchWith(down())).rejects.toThrow('Update policy HTTP 503');
  expect(await fetchWith(Response.json(policy(good)))).toEqual(good);
  expect(await fetchWith(Response.json({ schemaVersion: 2 }))).toEqual(good);
  expect(await fetchWith(down())).toEqual(good);
});
