import { installDesktop } from '@main/platform/current';
import { createStandInDesktop, type StandInDesktop } from '@main/platform/testing/stand-in-desktop';
import { captureLog } from '@main/testing/captured-log';
import { afterAll, beforeAll, beforeEach, describe, expect, it, vi } from 'vitest';
import { type DemoAccount, type DemoServer, startDemoServer } from '../../../../../demo/server';

/**
 * Both the fault list and the journal are keyed by this text.
 */
const REFRESH = 'POST /api/v2/auth/refresh';

let server: DemoServer;
let desktop: StandInDesktop;
let trainer: DemoAccount;
let auth: typeof import('./sdk-auth-service');
/**
 * One instance serves the whole file, while the session services are made anew; the tests read
 * from it which token is in use.
 */
let mainSdkService: typeof import('../main-sdk-service').mainSdkService;
const log = captureLog();

/** As after a restart: nothing in memory, everything in the credential store. */
function start() {
  const service = new auth.SdkAuthService();
  const handleAuthenticationFailure = vi.fn(async () => {});
  const solveCaptcha = async () => ({ status: 'cancelled' }) as const;
  service.connectShell({ handleAuthenticationFailure, solveCaptcha });
  return Object.assign(service, { forcedOut: handleAuthenticationFailure });
}

async function signedIn(account = trainer) {
  const service = start();
  await service.login(account.email, account.password);
  return service;
}

/**
 * Repeated requests for the same renewal should carry the same id, which the tests check by
 * counting distinct ones.
 */
const refreshIds = () =>
  server.journal.of(REFRESH).map(({ headers }) => headers['x-refresh-request-id']);

/** Whether the server still accepts this session's token. */
const isAccepted = async (token: string | null) => {
  // Asks the server directly, past the service, so that no renewal on the way can hide a token
  // that is no longer valid.
  const answer = await fetch(`${server.url}/api/v1/sync/metadata`, {
    headers: { Authorization: `Bearer ${token}` },
  });
  return answer.ok;
};

beforeAll(async () => {
  server = await startDemoServer();
  trainer = server.account('trainer');
  // Read once, when the modules load.
  process.env.QUORVANDEL_API_URL = server.url;
  auth = await import('./sdk-auth-service');
  ({ mainSdkService } = await import('../main-sdk-service'));
});

// The server is shared by all tests, so its faults, journal and token lifetime are reset here,
// while the desktop and its credential store are new each time. The window must exist, because the
// notices are read from its page.
beforeEach(() => {
  desktop = createStandInDesktop();
  desktop.userEncryption.kind = 'none';
  installDesktop(desktop);
  desktop.windows.add();
  server.faults.clear();
  server.journal.clear();
  server.sessions.accessSeconds = 900;
});

afterAll(async () => {
  log.release();
  await server.close();
});

const notices = () => desktop.windows.all()[0]?.page.received('auth:refresh-degraded');

describe('renewing the tokens', () => {
  it('makes one request for all concurrent callers', async () => {
    const service = await signedIn();
    const before = await service.getAccessToken();
    // All three calls are made before any of them can finish, which is what makes them share a
    // request.
    const answers = await Promise.all([1, 2, 3].map(() => service.refreshToken()));
    expect(answers).toEqual([true, true, true]);
    expect(server.journal.of(REFRESH)).toHaveLength(1);
    expect(await service.getAccessToken()).not.toBe(before);
    expect(mainSdkService.getAuthToken()).toBe(await service.getAccessToken());
  });

  it('gets the pair whose first responses were lost, at once or after a restart', async () => {
    const service = await signedIn();
    // One lost response is made up for within the same call.
    server.faults.next(REFRESH, { after: 'cut' });
    expect(await service.refreshTokenOutcome()).toEqual({ kind: 'refreshed' });
    server.journal.clear();
    // Three lost responses use up the attempts of one call, so the outcome is unavailable although
    // the server has already issued a pair.
    server.faults.next(REFRESH, { after: 'cut' }, 3);
    expect(await service.refreshTokenOutcome()).toMatchObject({ kind: 'unavailable' });
    const restarted = start();
    expect(await restarted.refreshToken()).toBe(true);
    // The journal was cleared before the second round, so a single id here means that the
    // restarted service repeated the stored id instead of making up a new one.
    expect(new Set(refreshIds()).size).toBe(1);
    expect(await isAccepted(await restarted.getAccessToken())).toBe(true);
  });

  it('gives an expired token to a request that finds no server, but none once it is rejected', async () => {
    // Tokens are issued already expired, so every read of the access token first tries to renew
    // it.
    server.sessions.accessSeconds = -1;
    const service = await signedIn();
    const expired = mainSdkService.getAuthToken();
    server.faults.next(REFRESH, { answer: { status: 502 } });
    // A 502 says nothing about the session, so the old token is handed out and the request itself
    // may fail with the real reason.
    expect(await service.getAccessToken()).toBe(expired);
    const answer = { status: 401, body: { error: { code: 'AUTH_REFRESH_REUSED' } } };
    server.faults.next(REFRESH, { answer });
    expect(await service.getAccessToken()).toBeNull();
  });

  it('leaves a valid pair alone although this machine’s clock is a day ahead', async () => {
    const service = await signedIn();
    vi.setSystemTime(Date.now() + 86_400_000);
    // Takes back the day that the line above added, so that the server keeps the true time and the
    // service alone is ahead.
    server.clock.offsetMs = -86_400_000;
    try {
      expect(await isAccepted(await service.getAccessToken())).toBe(true);
      expect(server.journal.of(REFRESH)).toHaveLength(0);
    } finally {
      // Both clocks are restored even if an expectation fails; the tests after this one rely on
      // them.
      server.clock.offsetMs = 0;
      vi.useRealTimers();
    }
  });

  it('spends no token that it could not recover after a crash', async () => {
    const service = await signedIn();
    desktop.credentialStore.fail('write');
    expect(await service.refreshTokenOutcome()).toEqual({
      kind: 'unavailable',
      reason: 'keychain',
    });
    await service.refreshToken();
    // The store is written before the request goes out, so a failing write means that no request
    // is made at all.
    expect(server.journal.of(REFRESH)).toHaveLength(0);
    // Two failed attempts for the same reason give one notice.
    expect(notices()).toEqual([{ reason: 'keychain' }]);
  });

  it('works on with a new pair that cannot be stored, and stores it before the next one', async () => {
    const service = await signedIn();
    // The one write left is used before the request; the new pair then finds the store failing and
    // lives in memory.
    desktop.credentialStore.writesLeft = 1;
    expect(await service.refreshToken()).toBe(true);
    expect(await isAccepted(await service.getAccessToken())).toBe(true);
    // Another renewal is refused while the current pair is still unstored, since a crash would
    // then lose it.
    expect(await service.refreshToken()).toBe(false);

    desktop.credentialStore.recover();
    // With every response of this call lost, the restarted service can recover only from what was
    // stored before the request went out.
    server.faults.next(REFRESH, { after: 'cut' }, 3);
    await service.refreshToken();
    expect(await start().refreshToken()).toBe(true);
  });

  // The status and the code must fit together for a rejection: AUTH_REFRESH_REUSED ends the
  // session with 401 but not with 403. Everything else leaves it alive.
  it.each([
    [401, 'AUTH_REFRESH_REUSED', { kind: 'rejected', status: 401 }],
    [403, 'AUTH_ACCOUNT_DISABLED', { kind: 'rejected', status: 403 }],
    [401, 'SOMETHING_ELSE', { kind: 'unavailable', reason: 'server' }],
    [403, 'AUTH_REFRESH_REUSED', { kind: 'unavailable', reason: 'server' }],
    [429, undefined, { kind: 'unavailable', reason: 'rate_limited' }],
    [502, undefined, { kind: 'unavailable', reason: 'server' }],
  ])('treats status %i with the code %s as %j', async (status, code, outcome) => {
    const service = await signedIn();
    server.faults.next(REFRESH, { answer: { status, body: { error: { code } } } });
    expect(await service.refreshTokenOutcome()).toMatchObject(outcome);
    // A rejection forces the user out exactly once and passes the server's code along; any other
    // outcome must not force anyone out.
    expect(service.forcedOut.mock.calls).toEqual(outcome.kind === 'rejected' ? [[code]] : []);
  });

  it('logs once in five minutes, for each reason, that it cannot renew them', async () => {
    const service = await signedIn();
    const refuse = (status: number) => server.faults.next(REFRESH, { answer: { status } });
    // The second 500 follows the first within moments, so three failures give two notices, one for
    // each reason.
    for (const status of [500, 429, 500]) {
      refuse(status);
      await service.refreshToken();
    }
    expect(notices()).toEqual([{ reason: 'server' }, { reason: 'rate_limited' }]);
  });
});

describe('tokens that change while a new pair is under way', () => {
  // A gate for a server fault: the request waits on until, and the test decides when to call
  // release. The promise's executor runs at once, so release is already the real resolver when it
  // is returned.
  const held = () => {
    let release = () => {};
    const until = new Promise<void>((resolve) => {
      release = resolve;
    });
    return { until, release };
  };

  it('leave nothing behind after a sign-out', async () => {
    const service = await signedIn();
    const { until, release } = held();
    // The response is held back after the server has handled the request, so a new pair exists
    // there that the service has not seen.
    server.faults.next(REFRESH, { after: until });
    const refresh = service.refreshToken();
    await server.journal.arrived(REFRESH);
    // Not awaited, because it ends the tokens before its first await: the session is already over
    // when the response is released.
    const signedOut = service.logout();
    release();
    expect(await refresh).toBe(false);
    await signedOut;
    expect(await service.getAccessToken()).toBeNull();
    expect(desktop.credentialStore.size).toBe(0);
    expect(service.forcedOut).not.toHaveBeenCalled();
  });

  it('are those of a changed password, which ended the older ones', async () => {
    const service = await signedIn();
    const { until, release } = held();
    // Held before the server handles it, so the old refresh token reaches it after the password
    // change has ended it.
    server.faults.next(REFRESH, { before: until });
    const refresh = service.refreshToken();
    await server.journal.arrived(REFRESH);
    expect(await service.changePassword(trainer.password, trainer.password)).toMatchObject({
      success: true,
      user: { id: trainer.userId },
    });
    release();
    // A renewal overtaken by newer tokens counts as a success, since a valid pair is there, and
    // the late refusal must not sign the user out.
    expect(await refresh).toBe(true);
    expect(service.forcedOut).not.toHaveBeenCalled();
    expect(await isAccepted(await service.getAccessToken())).toBe(true);
  });
});

describe('a restart', () => {
  it('resumes the stored session and reports its user', async () => {
    // This service is dropped; what it left in the credential store is all that the next one has.
    await signedIn();
    const service = start();
    expect(await service.initializeFromStoredCredentials()).toBe(true);
    expect(service.getUserId()).toBe(trainer.userId);
    expect(service.getNamespace()).toBe('staff');
    expect(mainSdkService.getEffectiveTenantId()).toBe(server.companyId);
  });

  it('works offline with an expired token, and doesn’t wait for an unresponsive server', async () => {
    // 30 seconds lie within the 60-second margin of a restore, so the stored token counts as due
    // and a renewal is tried.
    server.sessions.accessSeconds = 30;
    await signedIn();
    const silence = server.faults.always(REFRESH, { before: 'silence' });
    // The timeouts are faked before the service starts, so that its patience timer is one the test
    // can move; everything else runs in real time.
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    try {
      const service = start();
      const restored = service.initializeFromStoredCredentials();
      await server.journal.arrived(REFRESH);
      // This is exactly the patience of a restore. It then goes on with the stored token, which it
      // does because stored roles exist.
      vi.advanceTimersByTime(3_000);
      expect(await restored).toBe(true);
      expect(service.getUserRoles()).toEqual(['trainer']);
    } finally {
      vi.useRealTimers();
      silence();
    }
  });

  it('ends a session that the server has ended', async () => {
    server.sessions.accessSeconds = 30;
    await signedIn();
    server.sessions.endAllOf(trainer.userId);
    const service = start();
    expect(await service.initializeFromStoredCredentials()).toBe(false);
    // During a restore a rejection is remembered for the sign-in window and not sent to the shell,
    // as the start shows that window itself.
    expect(service.forcedOut).not.toHaveBeenCalled();
    expect(mainSdkService.isAuthenticated()).toBe(false);
  });

  it.each([0, 1, 2, 3, 4])(
    'finds one whole account or none when a sign-in stopped after %i writes',
    async (writes) => {
      await signedIn();
      // The trainer's session is stored in full first, so a broken sign-in of the owner could mix
      // the two accounts.
      const owner = server.account('owner');
      const refused = start();
      desktop.credentialStore.writesLeft = writes;
      // As if the process had ended there: nothing is tidied up either.
      desktop.credentialStore.fail('delete');
      const { success } = await refused.login(owner.email, owner.password);
      desktop.credentialStore.recover();

      const service = start();
      const restored = await service.initializeFromStoredCredentials();
      const found = restored && [service.getUserId(), ...service.getUserRoles()];
      const earlier = [trainer.userId, 'trainer'];
      const incoming = [owner.userId, 'owner'];
      expect([earlier, incoming, false]).toContainEqual(found);
      // No write leaves the trainer's session whole, and a successful login gives the owner. In
      // between, nothing may be restored: the owner's token beside the trainer's id is refused
      // because the two name different users.
      expect(found).toEqual(success ? incoming : writes === 0 ? earlier : false);
    },
  );
});
