/*
 * Tests how reading the personal legal status acts on local health data, pending withdrawals and
 * writes. Storage runs in a temporary folder, and `fetch` is replaced by the `server` mock, whose
 * answers each test sets. The desktop is installed once before the service starts, and the user is
 * set again before each test, because one test switches the account. The tests share one storage,
 * so the erasure state is cleared after each.
 */
import { installDesktop } from '@main/platform/current';
import { createStandInDesktop } from '@main/platform/testing/stand-in-desktop';
import { captureLog } from '@main/testing/captured-log';
import { temporaryFolder } from '@main/testing/temporary-folder';
import { afterAll, afterEach, beforeAll, beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import { healthErasureState } from '../persistence/health/erasure-state';
import { sdkStorage } from '../persistence/sdk-storage';
import { mainSdkService } from '../sdk/main-sdk-service';
import { readPersonalLegalStatus } from './personal-legal-status';

const uuid = (digit: string) => `${digit.repeat(8)}-0000-4000-8000-000000000000`;
const ME = uuid('a');
const PHOTO = uuid('b');
const ACCEPTANCE = uuid('c');

const log = captureLog();
const desktop = createStandInDesktop();
const server = vi.fn<(request: string, body: unknown) => unknown>();
const asked = () => server.mock.calls.map(([request]) => request);

beforeAll(() => {
  desktop.app.userData = temporaryFolder();
  installDesktop(desktop);
  vi.stubGlobal('fetch', async (url: string, { method, body }: RequestInit) => {
    const { pathname, search } = new URL(url);
    const answer = await server(`${method} ${pathname}${search}`, body && JSON.parse(String(body)));
    // A falsy answer becomes a 503 and any other a 200 with the answer as JSON, so a test makes a
    // route fail by returning false or nothing for it.
    return new Response(JSON.stringify(answer ?? {}), { status: answer ? 200 : 503 });
  });
});

beforeEach(async () => {
  mainSdkService.setUserId(ME);
  await mainSdkService.initialize({ authToken: 'token', userRoles: ['trainer'] });
  // Created on 2024-01-01, before the cutoff of 2024-02-01 in the first test, so that erasure
  // covers it.
  sdkStorage.storeRows('body_photos', [{ id: PHOTO, user_id: ME, created_at: '2024-01-01' }]);
});

afterEach(() => {
  sdkStorage.clearTable('_legal_health_state');
  server.mockReset();
});

afterAll(() => {
  sdkStorage.close();
  vi.unstubAllGlobals();
  log.release();
});

const status = { requirements: [], health_epochs: { body: 1 } };

it('erases what was withdrawn on another device', async () => {
  // The slash in the id checks the escaping: `e/1` must reach the path as `e%2F1`.
  const erasure = { id: 'e/1', scope: 'body', status: 'completed', cutoff_at: '2024-02-01' };
  server.mockImplementation((request) =>
    request.includes('/status')
      ? { ...status, erasures: [erasure] }
      : { items: [], has_more: false },
  );
  await readPersonalLegalStatus('de');
  expect(sdkStorage.getRawRowById('body_photos', PHOTO)).toBeNull();
  expect(asked()).toEqual([
    'GET /api/v2/legal/status?audience=b2c&locale=de',
    'GET /api/v2/legal/erasures/e%2F1/items?cursor=',
  ]);
});

it('sends a withdrawal again, under the same id, until the server has confirmed it', async () => {
  healthErasureState.remember(ME, [
    { id: ACCEPTANCE, actor_id: ME, kind: 'health_consent', scope: 'body' },
  ]);
  healthErasureState.beginWithdrawal(ME, ACCEPTANCE, 'request');
  // Requests other than the status get false and so a 503. The withdrawal stays pending, yet the
  // status is still read.
  server.mockImplementation((request) => request.includes('/status') && status);
  await readPersonalLegalStatus('en');
  expect(healthErasureState.withdrawals(ME)).toHaveLength(1);

  server.mockImplementation((request) =>
    request.includes('/status')
      ? status
      : { id: ACCEPTANCE, actor_id: ME, withdrawn_at: '2024-03-01' },
  );
  await readPersonalLegalStatus('en');
  expect(healthErasureState.withdrawals(ME)).toEqual([]);
  const withdrawal = [
    `POST /api/v2/legal/acceptances/${ACCEPTANCE}/withdraw`,
    { id: 'request', expected_actor_id: ME },
  ];
  // Each read sends the withdrawal before it asks for the status, so calls 0 and 2 are the two
  // attempts and call 1 is the first status.
  expect(server.mock.calls[0]).toEqual(withdrawal);
  expect(server.mock.calls[2]).toEqual(withdrawal);
});

it('reads the status again until the server has finished an erasure, which pauses writes', async () => {
  // Must come before the first read, which starts the repetition's timer. Only timeouts are faked,
  // so the rest of the clock stays real.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
  // The arguments are the same for both checks, so only the progress of the erasure can change the
  // result.
  const write = () =>
    healthErasureState.assertIntent(ME, 'profiles', { id: ME, height_cm: 180 }, { body: 1 });
  const erasure = { id: 'e', scope: 'vitals', status: 'deleting_media', cutoff_at: '2024-02-01' };
  const answerWith = (progress: string) =>
    server.mockImplementation((request) =>
      request.includes('/status')
        ? { ...status, erasures: [{ ...erasure, status: progress }] }
        : { items: [], has_more: false },
    );
  answerWith('deleting_media');
  await readPersonalLegalStatus('de');
  expect(write).toThrow('health_consent_epoch_changed');
  answerWith('completed');
  await vi.advanceTimersByTimeAsync(5 * 60_000);
  // Advancing the clock starts the second read, but its promises may still be running, hence the
  // wait.
  await vi.waitFor(() => expect(write).not.toThrow());
  // Once the erasure is completed no timer is left, so another five minutes add no request: one
  // status from the direct read and one from the repetition make two.
  await vi.advanceTimersByTimeAsync(5 * 60_000);
  expect(asked().filter((request) => request.includes('/status'))).toHaveLength(2);
});

it('ignores a response that comes after an account switch', async () => {
  server.mockImplementation(() => {
    // The account changes while the status request is under way, so the response belongs to a user
    // who is no longer signed in. It must be rejected and leave nothing in that user's erasure
    // state.
    mainSdkService.setUserId(uuid('d'));
    return status;
  });
  await expect(readPersonalLegalStatus('de')).rejects.toThrow();
  expect(healthErasureState.snapshot(ME)).toEqual({});
});
