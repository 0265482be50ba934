/*
 * Tests the start of a page against a stubbed bridge, from the first status request to a signed-in
 * account. A tiny component prints the phase and error, so the tests can wait for text instead of
 * reaching into the store. Answers held back or changed midway put a failure, another window or a
 * sign-out at a chosen moment of the run.
 */
import type { SyncStatus } from '@shared/mirror/sync-status';
import { act, render, screen } from '@testing-library/react';
import { toast } from 'sonner';
import { afterEach, beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest';
import { Toaster } from '@/components/ui/toaster';
import { i18n } from '@/i18n';
import { friendlyError } from '@/lib/friendly-error';
import { createQueryClient } from '@/lib/query/query-client';
import { accountStorage } from '@/stores/account-storage';
import { useAuthStore } from '@/stores/auth-store';
import { stubBridge } from '@/test/page-bridge';
import { type Boot, startBoot } from './boot';
import { needsInitialSync } from './bootstrap';
import { pageRoleOf } from './page-role';

/**
 * By default nothing is left to synchronise, so a test names only the facts that make its case
 * differ.
 */
const status = (facts: Partial<SyncStatus> = {}) => ({
  success: true,
  data: {
    isAuthenticated: true,
    initialSyncComplete: true,
    missingTables: [],
    mirrorEmpty: false,
    ...facts,
  },
});
const session = {
  success: true,
  data: { userId: 'u', companyId: 'c', roles: ['trainer', 'manager'] },
};

/**
 * Its one button both displays the state and starts again when clicked, which is how the tests
 * retry.
 */
function Page({ useBoot, start }: Boot) {
  const { phase, error } = useBoot();
  return (
    <button type="button" onClick={start}>
      {phase} {error !== undefined && friendlyError(error)}
    </button>
  );
}

/**
 * `members` is spread last, so a test can replace the session too. The release is registered
 * before rendering, so the listeners go even if the test fails; otherwise they would react in
 * later tests.
 */
function open(members: Record<string, unknown>) {
  const bridge = stubBridge({ getSession: async () => session, ...members });
  const cache = createQueryClient();
  const boot = startBoot(cache);
  onTestFinished(boot.release);
  render(<Page {...boot} />);
  return { ...bridge, cache };
}

beforeEach(() => {
  vi.stubGlobal('api', { entity: () => ({ get: async () => ({}), getPage: async () => ({}) }) });
  vi.spyOn(console, 'log').mockImplementation(() => {});
  vi.spyOn(console, 'error').mockImplementation(() => {});
});
// The auth store belongs to the module and outlives a test, so an account left in it would be
// signed in for the next one.
afterEach(() => {
  vi.restoreAllMocks();
  useAuthStore.getState().clearAuth();
});

// A missing mark counts as not complete, while a missing `mirrorEmpty` counts as not empty. Hence
// `{}` needs the synchronisation and `{ initialSyncComplete: true }` does not.
it.each([
  [{}, true],
  [{ initialSyncComplete: false, mirrorEmpty: false }, true],
  [{ initialSyncComplete: true, mirrorEmpty: true }, true],
  [{ initialSyncComplete: true, mirrorEmpty: false }, false],
  [{ initialSyncComplete: true }, false],
])('with %j the first synchronisation is needed: %s', (facts, needed) => {
  expect(needsInitialSync(facts)).toBe(needed);
});

// The order of the roles does not decide: a trainer who is also an owner counts as owner, and an
// admin counts as manager even when trainer is listed first.
it.each([
  [['trainer', 'owner'], 'owner'],
  [['client', 'trainer'], 'trainer'],
  [['admin'], 'manager'],
  [['trainer', 'admin'], 'manager'],
  [['client'], 'client'],
])('treats the roles %j as %s', (roles, role) => {
  expect(pageRoleOf(roles)).toBe(role);
});

describe('the start of a page', () => {
  it.each(['is asked to', 'hears that the mirror is filled'])(
    'fills an empty mirror first, reports a failure and begins again when it %s',
    async (cause) => {
      let initialSyncComplete = false;
      // Only the first call has an answer here, the failure. The success is queued after the error
      // is on screen, so the retry cannot begin too early.
      const startInitialSync = vi.fn().mockResolvedValueOnce({ success: false, status: 503 });
      const page = open({
        getSyncStatus: async () => status({ initialSyncComplete }),
        startInitialSync,
      });
      await screen.findByText(`error ${i18n.t('errors.server')}`);
      startInitialSync.mockResolvedValueOnce({ success: true });
      // When the page only hears of the filled mirror, the status has to say so before the event
      // is sent. The new run then finds nothing to synchronise and leaves the queued success
      // unused.
      initialSyncComplete = cause !== 'is asked to';
      act(() =>
        initialSyncComplete ? page.send('onSyncStatusChanged') : screen.getByRole('button').click(),
      );
      await screen.findByText('ready');
      expect(useAuthStore.getState()).toMatchObject({ userId: 'u', role: 'manager' });
    },
  );

  it('says what happens meanwhile in the language that the page has by then', async () => {
    const page = open({ getSyncStatus: async () => status() });
    // Sent before the language changes and before a toaster exists. The text can only match at the
    // end if it is worded at drawing time.
    page.send('onAuthRefreshDegraded', { reason: 'server' });
    const before = i18n.language;
    onTestFinished(() => void i18n.changeLanguage(before));
    await i18n.changeLanguage(before === 'de' ? 'en' : 'de');
    render(<Toaster />);
    await screen.findByText(i18n.t('auth.refreshDegradedServer'));
  });

  it('finds what other windows have stored during a first synchronisation', async () => {
    const stored = { item: 'before' };
    open({
      getSyncStatus: async () => status({ mirrorEmpty: true }),
      // Copied for each answer. If the object itself were handed out, the first answer would
      // change along with `stored`, and the test would pass without a second read.
      getPageItems: async () => ({ success: true, data: { ...stored } }),
      startInitialSync: async () => {
        stored.item = 'since';
        return { success: true };
      },
    });
    await screen.findByText('ready');
    expect(accountStorage.getItem('item')).toBe('since');
  });

  it('overtaken by a sign-out changes nothing afterwards', async () => {
    let finishSync = (_answer: object) => {};
    const page = open({
      getSyncStatus: async () => status({ mirrorEmpty: true }),
      startInitialSync: () =>
        new Promise((resolve) => {
          // Keeps the synchronisation pending until the test ends it, so the sign-out surely falls
          // in between.
          finishSync = resolve;
        }),
    });
    await screen.findByText('syncing');
    // A cache entry and a toast are planted as remains of the account; the sign-out has to remove
    // both.
    page.cache.setQueryData(['notes'], 'of the former account');
    toast.error('A note of the former account', { duration: 20_000 });
    act(() => page.send('onAuthLogout'));
    // The late success reaches a run that is no longer the latest, so it must neither sign in nor
    // change the phase.
    await act(async () => finishSync({ success: true }));
    expect(screen.getByRole('button')).toHaveTextContent('unauthenticated');
    expect(useAuthStore.getState().isAuthenticated).toBe(false);
    expect(page.cache.getQueryCache().getAll()).toEqual([]);
    expect(toast.getToasts()).toEqual([]);
  });
});
