/*
 * Drives the update service with a fake updater, an in-memory feed and a recorded list of
 * broadcasts, so no test touches the network or installs anything. The platform decides the path:
 * win32 and a signed darwin build go through the updater, whose events the tests emit by hand,
 * while the rest read manifests from the feed. The expectations look at the returned status, at
 * what was broadcast and at how often the fakes were called.
 */
import type { Updater, UpdaterEvents } from '@main/platform/desktop';
import { Emitter } from '@main/platform/emitter';
import { captureLog } from '@main/testing/captured-log';
import type { UpdateCheckStatus } from '@shared/bridge/members/updates';
import { afterAll, afterEach, expect, it, vi } from 'vitest';
import {
  type AutoUpdaterDeps,
  AutoUpdaterService,
  CHECK_INTERVAL_MS,
} from './auto-updater-service';

const log = captureLog();
afterAll(log.release);
afterEach(() => vi.useRealTimers());

const folder = '/apps/quorvandel';
const NEWER = 'version: 2.0.0\npath: two';

/**
 * The defaults give a linux build at 1.0.0 without a policy, which therefore reads manifests.
 * Entries in `deps` replace them one by one.
 */
function setUp(deps: Partial<AutoUpdaterDeps>, feed: Record<string, string> = {}) {
  const events = new Emitter<UpdaterEvents>();
  const updater = {
    folder,
    checkForUpdates: vi.fn<Updater['checkForUpdates']>(async () => ({ version: '2.0.0' })),
    quitAndInstall: vi.fn(async () => {}),
    on: events.on.bind(events),
  };
  const sent: UpdateCheckStatus[] = [];
  const service = new AutoUpdaterService({
    platform: 'linux',
    feedUrl: 'https://feed//',
    currentVersion: '1.0.0',
    folder,
    isSignedBuild: async () => false,
    loadUpdater: () => updater,
    fetchManifest: async (url) =>
      feed[url.replace('https://feed/', '')] ?? Promise.reject(new Error('404 Not Found')),
    broadcast: (status) => sent.push(status),
    ...deps,
  });
  return { service, updater, events, sent };
}

const offer = { status: 'update-available', latestVersion: '2.0.0' };
const byHand = { ...offer, canInstall: false, folder };
const failed = (error: string) => ({ status: 'error', error });

// The darwin build is unsigned here and finds just the fallback manifest, which lends its version
// but no download address. When the fallback has no version either, the failure of the platform's
// own manifest is the one reported.
it.each([
  ['linux', { 'latest-linux.yml': NEWER }, { ...byHand, downloadUrl: 'https://feed/two' }],
  ['darwin', { 'latest.yml': NEWER }, byHand],
  ['linux', { 'latest.yml': 'version: 1.0.0' }, { status: 'up-to-date', latestVersion: '1.0.0' }],
  ['linux', { 'latest.yml': '' }, failed('404 Not Found')],
  [
    'linux',
    { 'latest-linux.yml': '', 'latest.yml': '' },
    failed('latest-linux.yml carries no version'),
  ],
] as const)('on %s, reads the feed %j', async (platform, feed, expected) => {
  const { service, updater } = setUp({ platform }, feed);
  expect(await service.checkNow()).toEqual({ ...expected, currentVersion: '1.0.0' });
  expect(updater.checkForUpdates).not.toHaveBeenCalled();
});

it('goes on announcing the version that it knows while it checks again, and when that fails', async () => {
  const feed: Record<string, string> = { 'latest-linux.yml': NEWER };
  const { service, sent } = setUp({}, feed);
  const { latestVersion, downloadUrl } = await service.checkNow();
  delete feed['latest-linux.yml'];
  // Drops the broadcasts of the first check, whose `checking` status could not know a version yet.
  sent.length = 0;
  expect(await service.checkNow()).toMatchObject({ status: 'error', latestVersion, downloadUrl });
  expect(sent.map((status) => status.latestVersion)).toEqual(sent.map(() => latestVersion));
});

// With a policy fetcher the first check has no delay, so one day holds two: one at the start and
// one from the interval. The second `start` adds no timers, and the service without a feed sets
// none. After `stop` another day adds nothing, and two simultaneous calls share the third check.
it('checks at once and then daily, one check at a time, and never without a feed', async () => {
  vi.useFakeTimers();
  const fetchRecommendation = vi.fn(async () => undefined);
  const { service } = setUp({ fetchRecommendation });
  setUp({ fetchRecommendation, feedUrl: undefined }).service.start();
  service.start();
  service.start();
  await vi.advanceTimersByTimeAsync(CHECK_INTERVAL_MS);
  service.stop();
  await vi.advanceTimersByTimeAsync(CHECK_INTERVAL_MS);
  expect(fetchRecommendation).toHaveBeenCalledTimes(2);
  await Promise.all([service.checkNow(), service.checkNow()]);
  expect(fetchRecommendation).toHaveBeenCalledTimes(3);
});

// The `downloaded` event carries no version, so 2.0.0 has to come from the earlier status. Later
// checks still ask the policy: 1.5.0 makes 1.0.0 outdated, and the failed request after it must
// leave that answer in place. The updater is asked once, because a finished download ends the feed
// check early.
it('follows a download, after which only the policy moves', async () => {
  const fetchRecommendation = vi.fn().mockResolvedValueOnce(undefined);
  const { service, updater, events, sent } = setUp({ platform: 'win32', fetchRecommendation });
  expect(await service.checkNow()).toMatchObject({ ...offer, canInstall: true, outdated: false });
  events.emit('progress', { percent: 41.6 });
  expect(sent.at(-1)).toMatchObject({ status: 'downloading', latestVersion: '2.0.0', percent: 42 });
  expect(service.quitAndInstall()).toBe(false);
  events.emit('downloaded', {});

  fetchRecommendation.mockResolvedValueOnce({ recommendedVersion: '1.5.0' });
  await service.checkNow();
  fetchRecommendation.mockRejectedValueOnce(new Error('offline'));
  expect(await service.checkNow()).toMatchObject({
    status: 'update-downloaded',
    latestVersion: '2.0.0',
    outdated: true,
    recommendedVersion: '1.5.0',
  });
  expect(log.lines('warn')).toContain('[AutoUpdater] policy check failed: offline');
  expect(updater.checkForUpdates).toHaveBeenCalledOnce();
  expect(service.quitAndInstall()).toBe(true);
  expect(updater.quitAndInstall).toHaveBeenCalledOnce();
});

it.each([
  ['downloaded', 'update-downloaded'],
  ['error', 'error'],
] as const)('keeps the outcome "%s" that overtakes its check', async (event, status) => {
  const { service, updater, events } = setUp({ platform: 'win32' });
  // Emits the event before the check returns its version, so the check resumes with the outcome
  // already set and must not replace it with `update-available`.
  updater.checkForUpdates.mockImplementation(async () => {
    events.emit(event, {});
    return { version: '2.0.0' };
  });
  expect(await service.checkNow()).toMatchObject({ status });
});

it.each([
  ['win32', failed('refused')],
  ['darwin', { ...byHand, downloadUrl: 'https://feed/two' }],
] as const)('on %s, handles a download that fails at once', async (platform, expected) => {
  const deps = { platform, isSignedBuild: async () => true };
  const { service, events } = setUp(deps, { 'latest-mac.yml': NEWER });
  await service.checkNow();
  events.emit('error', new Error('refused'));
  // The darwin failure starts a second check that nobody awaits, hence the polling. That check
  // reads `latest-mac.yml` and offers the download by hand; on win32 the error simply stays.
  await expect.poll(() => service.getStatus()).toMatchObject(expected);
});
