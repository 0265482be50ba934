/*
 * Checks the rules of signing in, refreshing, captchas, passwords and roles over HTTP against a
 * running demo server. Requests go through test clients that carry a token pair, while the tests
 * reach straight into the server's clock, accounts, sessions, codes and captcha to set up a case
 * or look at its result. Time passes by moving `clock.offsetMs`, not by waiting.
 */
import { randomUUID } from 'node:crypto';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { type DemoServer, startDemoServer } from '../server';
import { type Answer, TestClient } from '../testing/client';

let server: DemoServer;
let guest: TestClient;
let owner: TestClient;

// Each test gets its own server, so a moved clock, a demanded captcha or a changed password does
// not reach the next one.
beforeEach(async () => {
  server = await startDemoServer();
  guest = new TestClient(server.url);
  owner = await TestClient.signIn(server, server.account('owner'));
});
afterEach(() => server.close());

/**
 * Several refusals share the status 401, so the code is compared along with it.
 */
const codeOf = ({ status, body }: Answer) => [status, (body.error as { code: string }).code];
/**
 * Needs a valid access token, which makes it a probe for whether a token still serves.
 */
const PULL = '/api/v1/sync/client_notes';

test('refreshing rotates both tokens, and a repeated request gets the same pair', async () => {
  const requestId = randomUUID();
  const first = await owner.refresh(requestId);
  expect(first.body.token).not.toBe(owner.token);
  expect(first.body.refresh_token).not.toBe(owner.refreshToken);

  // `owner` still holds the old refresh token. The new pair is derived from that token, the
  // request id and the time of the first exchange, so it comes out identical.
  expect((await owner.refresh(requestId)).body).toEqual(first.body);
  // The same spent token under another request id is refused.
  expect(codeOf(await owner.refresh())).toEqual([401, 'AUTH_REFRESH_REUSED']);

  const next = owner.with(first);
  // The refused reuse has not ended the session: the pair from the first exchange still works.
  expect((await next.get(PULL)).status).toBe(200);
  expect((await next.refresh()).status).toBe(200);
});

test('a refresh reports why the session is over', async () => {
  const unknown = new TestClient(server.url, '', 'made-up');
  expect(codeOf(await unknown.refresh())).toEqual([401, 'AUTH_REFRESH_INVALID']);

  // One day more than the 30 that a refresh token lasts.
  server.clock.offsetMs = 31 * 86_400_000;
  expect(codeOf(await owner.refresh())).toEqual([401, 'AUTH_REFRESH_EXPIRED']);
  // A refused refresh does not spend the token, so the same one serves for the cases below.
  server.clock.offsetMs = 0;

  const { userId } = server.account('owner');
  // Changed directly, which leaves the session live. Had it ended as well, the refresh would
  // report `AUTH_SESSION_REVOKED`, since that is checked first.
  server.people.change(userId, { disabled: true });
  expect(codeOf(await owner.refresh())).toEqual([403, 'AUTH_ACCOUNT_DISABLED']);
  server.people.change(userId, { disabled: false });

  server.sessions.endAllOf(userId);
  expect(codeOf(await owner.refresh())).toEqual([403, 'AUTH_SESSION_REVOKED']);
});

test('an access token serves only while it is fresh, untouched and its session lives', async () => {
  expect((await guest.get(PULL)).status).toBe(401);
  const [header, payload, signature] = owner.token.split('.');
  const claims = JSON.parse(Buffer.from(payload ?? '', 'base64url').toString());
  // Moves the expiry by one second and keeps the old signature. The claims would still pass on
  // their own, so the refusal comes from the signature.
  const forged = Buffer.from(JSON.stringify({ ...claims, exp: claims.exp + 1 })).toString(
    'base64url',
  );
  const forger = new TestClient(server.url, `${header}.${forged}.${signature}`);
  expect((await forger.get(PULL)).status).toBe(401);

  // One minute more than the 15 that an access token lasts.
  server.clock.offsetMs = 16 * 60_000;
  expect((await owner.get(PULL)).status).toBe(401);
  server.clock.offsetMs = 0;
  // Expiry is worked out anew for each request and leaves no trace, so the token serves again once
  // the clock is back.
  expect((await owner.get(PULL)).status).toBe(200);

  await owner.send('POST', '/api/v2/auth/logout', { refresh_token: owner.refreshToken });
  expect((await owner.get(PULL)).status).toBe(401);
  // The status is 403, not 401: the ended session is still found by its refresh token and reported
  // as revoked.
  expect((await owner.refresh()).status).toBe(403);
});

test('repeated wrong passwords are throttled, with a retry delay', async () => {
  const attempt = { email: server.account('trainer').email, password: 'wrong' };
  // Ten failures are answered as wrong passwords; the eleventh attempt is stopped before the
  // password is looked at.
  for (let count = 0; count < 10; count += 1) {
    expect((await guest.send('POST', '/api/v2/auth/login', attempt)).status).toBe(401);
  }
  const refused = await guest.send('POST', '/api/v2/auth/login', attempt);
  expect(codeOf(refused)).toEqual([429, 'AUTH_LOGIN_RATE_LIMITED']);
  // The full delay is 900 seconds; the margin allows for the time the test itself takes.
  expect(Number(refused.headers.get('retry-after'))).toBeGreaterThan(890);
});

test('a mailed code signs in once, and only after a demanded captcha is solved', async () => {
  const { email } = server.account('manager');
  // `next` asks for one solved challenge and then falls back to `never`.
  server.captcha.demand = 'next';
  server.captcha.page = 'solve';
  const demanded = await guest.send('POST', '/api/v2/auth/magic-link', { email });
  expect(demanded.status).toBe(403);
  // The captcha is checked before a code is made, so the refused request has sent none.
  expect(server.codes.sentTo(email)).toBeUndefined();

  const page = await guest.get(`${demanded.headers.get('x-captcha-page')}?lang=en`);
  // The page hands the token over in the fragment of a scripted redirect. No browser runs here, so
  // it is read from the markup.
  const cf_turnstile_token = /cf_turnstile_token=([\w-]+)/.exec(page.text)?.[1];
  const solved = { email, cf_turnstile_token };
  expect((await guest.send('POST', '/api/v2/auth/magic-link', solved)).status).toBe(204);
  // Demanded again, because the solved request has switched the demand off; without this the spent
  // token would not be looked at.
  server.captcha.demand = 'next';
  expect((await guest.send('POST', '/api/v2/auth/magic-link', solved)).status).toBe(403);

  const code = server.codes.sentTo(email);
  const verify = () => guest.send('POST', '/api/v2/auth/magic-link/verify', { email, code });
  const session = await verify();
  expect(session.body.user).toMatchObject({ email, roles: ['manager'] });
  // Redeeming deletes the code, so the same one fails the second time.
  expect((await verify()).status).toBe(401);
});

test('a new password ends every session and returns a new one', async () => {
  const { password } = server.account('owner');
  const change = (current_password: string) =>
    owner.send('PUT', '/api/v2/me/password', { current_password, new_password: 'something new' });
  // A wrong current password leaves the sessions alone, and the next call goes out with the same
  // access token.
  expect((await change('wrong')).status).toBe(403);
  const changed = await change(password);
  // This token has not expired; it fails because its session has ended.
  expect((await owner.get(PULL)).status).toBe(401);
  expect((await owner.with(changed).get(PULL)).status).toBe(200);
});

test('whoever changes the address in their profile signs in with the new one', async () => {
  const { email, password } = server.account('trainer');
  const trainer = await TestClient.signIn(server, server.account('trainer'));
  const move = (to: string) => trainer.send('PUT', '/api/v2/me/profile', { email: to });
  const signIn = async (as: string) =>
    (await guest.send('POST', '/api/v2/auth/login', { email: as, password })).status;
  expect((await move(server.account('owner').email)).status).toBe(409);
  expect((await move('Moved@example.com')).status).toBe(200);
  // The address was given with a capital letter and is stored in lower case. The old one no longer
  // finds an account, which login answers like a wrong password.
  expect([await signIn(email), await signIn('moved@example.com')]).toEqual([401, 200]);
  await move(email);
});

test('a silo serves only its own kind of caller', async () => {
  const client = await TestClient.signIn(server, server.account('client'));
  const path = '/api/v2/staff/sync/client-notes';
  expect((await owner.get(path)).status).toBe(200);
  expect((await client.get(path)).status).toBe(403);
  expect((await owner.get('/api/v2/client/sync/client-notes')).status).toBe(404);
});

test('a changed role ends the sessions, and holds from the next sign-in on', async () => {
  const manager = server.account('manager');
  const signIn = async () => {
    const session = await guest.send('POST', '/api/v2/auth/login', manager);
    // `owner` only lends its client here; the tokens are those of the manager's new session.
    return { user: session.body.user, of: owner.with(session) };
  };
  const [row] = server.database.find(
    'user_company_roles',
    ({ user_id }) => user_id === manager.userId,
  );
  // Signed in before the role changes, so that there is a live session to end.
  const before = await signIn();
  // The write names only the row and its new role. The account takes the role over and its
  // sessions end, since `CompanyRoles` follows this table.
  server.database.write('user_company_roles', { id: row?.id, role: 'trainer' });
  expect((await before.of.get(PULL)).status).toBe(401);
  expect((await signIn()).user).toMatchObject({ roles: ['trainer'] });
  // Without a row in the company and without a `personal_` role, the list is empty, but the
  // account itself stays and can sign in.
  server.database.delete('user_company_roles', String(row?.id));
  expect((await signIn()).user).toMatchObject({ roles: [] });
});
