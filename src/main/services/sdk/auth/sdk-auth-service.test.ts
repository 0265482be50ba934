import { installDesktop } from '@main/platform/current';
import { createStandInDesktop, type StandInDesktop } from '@main/platform/testing/stand-in-desktop';
import { captureLog } from '@main/testing/captured-log';
import { afterAll, beforeAll, beforeEach, describe, expect, it, vi } from 'vitest';
import type { Fault } from '../../../../../demo/http/faults';
import { type DemoAccount, type DemoServer, startDemoServer } from '../../../../../demo/server';
import { authErrorEnvelope } from './auth-failure';
import type { CaptchaSolution } from './captcha-challenge';

const SEND = 'POST /api/v2/auth/magic-link';
const REVOKE = 'POST /api/v2/auth/logout';

let server: DemoServer;
let desktop: StandInDesktop;
let trainer: DemoAccount;
/**
 * Only the type is imported here, which loads nothing; the module itself comes in `beforeAll`.
 */
let auth: typeof import('./sdk-auth-service');
const log = captureLog();

/** Opens the captcha page as its window would, and takes the token out of the hand-back. */
async function solve(path: string): Promise<CaptchaSolution> {
  const page = await (await fetch(`${server.url}${path}`)).text();
  // The pattern stops at the first character outside letters, digits, underscore and hyphen, so
  // whatever follows the token is left behind.
  const token = /cf_turnstile_token=([\w-]+)/.exec(page)?.[1];
  return token ? { status: 'solved', token } : { status: 'failed', reason: 'no token' };
}

/**
 * A new service has no account in memory, so a test that needs somebody signed in must log in
 * first.
 */
function start(solveCaptcha = solve) {
  const service = new auth.SdkAuthService();
  service.connectShell({ solveCaptcha, handleAuthenticationFailure: async () => {} });
  return service;
}

beforeAll(async () => {
  server = await startDemoServer();
  trainer = server.account('trainer');
  // Read once, when the modules load.
  process.env.QUORVANDEL_API_URL = server.url;
  // A static import would be hoisted above the assignment, and the modules would then read the
  // address before it is set.
  auth = await import('./sdk-auth-service');
});

beforeEach(() => {
  // Sessions stored by one test stay behind in its own desktop, so the next one starts with
  // another credential store.
  desktop = createStandInDesktop();
  installDesktop(desktop);
  desktop.windows.add();
  server.faults.clear();
  // Request counts in the tests are therefore counts for that test alone.
  server.journal.clear();
  Object.assign(server.captcha, { demand: 'never', page: 'solve' });
});

afterAll(async () => {
  log.release();
  await server.close();
});

describe('a mailed code', () => {
  const states = () => desktop.windows.all()[0]?.page.received('auth:captcha-state');

  it('goes out after one solved challenge', async () => {
    server.captcha.demand = 'next';
    expect(await start().sendMagicLink(server.account('manager').email)).toEqual({ success: true });
    // The first request is answered with the challenge, the second carries the token.
    expect(server.journal.of(SEND)).toHaveLength(2);
    expect(states()).toEqual(['solving', 'solved']);
  });

  it('is given up when the server asks for a challenge again', async () => {
    server.captcha.demand = 'insist';
    expect(await start().sendMagicLink(trainer.email)).toMatchObject({ code: 'captcha_loop' });
    expect(server.journal.of(SEND)).toHaveLength(2);
    // 'solved' belongs to the first challenge; the second demand is not put to the solver and ends
    // the attempt as 'failed'.
    expect(states()).toEqual(['solving', 'solved', 'failed']);
  });

  it.each([
    [{ status: 'cancelled' }, 'captcha_cancelled'],
    [{ status: 'unavailable', reason: 'no keys' }, 'captcha_unavailable'],
    [{ status: 'failed', reason: 'timed out' }, 'captcha_failed'],
  ] as const)('is not asked for again after %j', async (solution, code) => {
    server.captcha.demand = 'always';
    const result = await start(async () => solution).sendMagicLink(trainer.email);
    expect(result).toMatchObject({ success: false, code });
    // Without a token there is nothing new to send, so the refused first request stays the only
    // one.
    expect(server.journal.of(SEND)).toHaveLength(1);
  });

  it('signs in, once the caller has accepted the account', async () => {
    const service = start();
    await service.login(trainer.email, trainer.password);
    const owner = server.account('owner');
    await service.sendMagicLink(owner.email);
    const code = server.codes.sentTo(owner.email) ?? '';
    const beforeAdopt = vi.fn(async () => false);

    // The real code could happen to be 000000, and the attempt would then succeed; in that case
    // 000001 is used.
    const wrong = code === '000000' ? '000001' : '000000';
    expect(await service.verifyMagicLink(owner.email, wrong, { beforeAdopt })).toMatchObject({
      status: 401,
      errorCode: 'AUTH_OTP_INVALID',
    });
    // A refused code returns before there is any incoming account to ask about.
    expect(beforeAdopt).not.toHaveBeenCalled();

    expect(await service.verifyMagicLink(owner.email, code, { beforeAdopt })).toMatchObject({
      errorCode: 'ACCOUNT_SWITCH_CANCELLED',
    });
    expect(beforeAdopt).toHaveBeenCalledWith({ userId: owner.userId, email: owner.email });
    // The code was accepted, so the server had already opened a session for the owner; declining
    // has to end it with exactly one logout.
    expect(server.journal.of(REVOKE)).toHaveLength(1);
    expect(service.getUserId()).toBe(trainer.userId);
    expect(server.sessions.live.filter(({ userId }) => userId === owner.userId)).toEqual([]);

    // This time no `beforeAdopt` is passed, so nobody can decline and the switch goes through.
    await service.sendMagicLink(owner.email);
    await service.verifyMagicLink(owner.email, server.codes.sentTo(owner.email) ?? '');
    expect(service.getUserId()).toBe(owner.userId);
  });
});

describe('a session that is not adopted', () => {
  it.each([
    [{ token: 'orphan' }, 1],
    [{ user: { id: 'anna' } }, 0],
  ])('because the code brought only %j is a failure', async (body, revoked) => {
    // The prepared answer replaces the server's own, so the code need not be a real one.
    server.faults.next(`${SEND}/verify`, { answer: { status: 200, body } });
    expect(await start().verifyMagicLink(trainer.email, '123456')).toEqual({
      success: false,
      error: 'Invalid login response from server',
    });
    // A token without a user is a session that must be ended, hence 1; a user without a token
    // leaves nothing to end, hence 0.
    expect(server.journal.of(REVOKE)).toHaveLength(revoked);
  });

  it.each([0, 1])('because the store took only %i writes ends on the server', async (writes) => {
    // Sessions of earlier tests may still be live on the shared server, so the count is compared
    // with this one and not with zero.
    const live = server.sessions.live.length;
    desktop.userEncryption.kind = 'none';
    // With 0 the first write fails; with 1 the first goes through and a later one fails, which
    // leaves a half-stored session to be undone.
    desktop.credentialStore.writesLeft = writes;
    const service = start();
    expect(await service.login(trainer.email, trainer.password)).toMatchObject({ success: false });
    expect([service.getUserId(), service.getUserRoles()]).toEqual([null, []]);
    expect(server.sessions.live).toHaveLength(live);
  });
});

describe('a refused request', () => {
  // Answers the next login with the given fault and returns the envelope that callers would
  // receive, built from the refusal.
  const login = async (answer: NonNullable<Fault['answer']>) => {
    server.faults.next('POST /api/v2/auth/login', { answer });
    const result = await start().login(trainer.email, trainer.password);
    return result.success ? result : authErrorEnvelope(result, 'fallback');
  };

  // Each row names only the fields it is about, since `toMatchObject` ignores the others. In the
  // row with both waits the text '900' comes out as the number 900 and wins over 42.
  it.each([
    ['no readable body', { status: 502, body: '<html>' }, { error: 'Login failed: 502' }],
    [
      'a sentence and a code',
      { status: 401, body: { error: { message: 'No', details: { error_code: 'AUTH_X' } } } },
      { error: 'No', code: 'AUTH_X', status: 401 },
    ],
    ['only a code', { status: 400, body: { error: { code: 'X' } } }, { error: 'X' }],
    [
      'a wait in its details, which beats the header',
      {
        status: 429,
        headers: { 'Retry-After': '42' },
        body: { details: { retry_after_seconds: '900' } },
      },
      { details: { retry_after_seconds: 900 } },
    ],
    [
      'a wait in its header',
      { status: 429, headers: { 'Retry-After': '42' } },
      { details: { retry_after_seconds: 42 } },
    ],
  ])('with %s', async (_what, answer, envelope) => {
    expect(await login(answer)).toMatchObject({ success: false, ...envelope });
  });

  it('ignores an invalid retry delay', async () => {
    // A wait of -3 seconds is dropped entirely, so no `details` appear in place of a wrong number.
    expect(await login({ status: 429, headers: { 'Retry-After': '-3' } })).not.toHaveProperty(
      'details',
    );
  });
});

it('sends no empty password along when somebody sets the first one', async () => {
  const service = start();
  const email = 'neu@example.com';
  // The account is created without a password, so the mailed code is its way in.
  await server.people.create({ email, roles: ['trainer'], companyId: server.companyId });
  await service.sendMagicLink(email);
  await service.verifyMagicLink(email, server.codes.sentTo(email) ?? '');
  expect(await service.changePassword('', 'ein neues Passwort')).toMatchObject({ success: true });
  const [request] = server.journal.of('PUT /api/v2/me/password');
  // The comparison is made on the parsed body: a `current_password` of '' would show up here as an
  // extra key.
  expect(JSON.parse(request?.body ?? '')).toEqual({ new_password: 'ein neues Passwort' });
  expect(await service.login(email, 'ein neues Passwort')).toMatchObject({ success: true });
});

it('stays signed in when the old tokens are refused while the password is being changed', async () => {
  const service = start();
  await service.login(trainer.email, trainer.password);
  const ended = vi.spyOn(server.sessions, 'endAllOf');
  let respond = () => {};
  // The executor runs at once, so `respond` is already the real resolver when it is used below.
  const after = new Promise<void>((resolve) => {
    respond = resolve;
  });
  server.faults.next('PUT /api/v2/me/password', { after });
  const changed = service.changePassword(trainer.password, trainer.password);
  // From here on the old tokens are dead on the server, while the answer with the new ones is
  // still held back.
  await vi.waitFor(() => expect(ended).toHaveBeenCalled());
  const refreshed = service.refreshTokenOutcome();
  // The refresh begins before the answer is released. It waits for the password change, sees that
  // a newer pair has arrived, and reports 'refreshed' without sending the old refresh token.
  setTimeout(respond, 50);
  expect(await refreshed).toEqual({ kind: 'refreshed' });
  expect(await changed).toMatchObject({ success: true });
});
