/*
 * Handles the requests that come before or outside a session: signing in by password or mailed
 * code, refreshing, logging out and registering. Both ways of signing in end in `sessionResponse`,
 * which starts the session; registering creates an account and a profile but no session. Login and
 * mailed codes use the trimmed, lower-case address as their key, so different spellings of it
 * share one failure count and one code.
 */
import { randomUUID } from 'node:crypto';
import { isUuid } from '@shared/core/guards';
import { badRequest, Refusal } from '../http/refusal';
import { json, noContent } from '../http/reply';
import { nonEmptyText, text } from '../http/request';
import { openRoute } from '../http/routes';
import type { RouteFamily } from '../route-family';
import { checkColumns } from '../sync/column-check';
import { assertPassword } from './password';
import { sessionResponse } from './session-response';
import { Throttle } from './throttle';

const NEW_PROFILE = { unit_system: 'metric', show_unverified_foods: false };

export const routes: RouteFamily = ({ people, sessions, codes, captcha, database }) => {
  // Created outside the handlers, so that the counts outlast a single request.
  const failures = new Throttle(
    database.clock,
    'AUTH_LOGIN_RATE_LIMITED',
    'Too many attempts',
    10,
    900,
  );
  return [
    openRoute('HEAD /health/liveness', () => noContent),

    openRoute('POST /api/v2/auth/login', async ({ request }) => {
      const body = request.json();
      const email = text(body, 'email').trim().toLowerCase();
      // Runs before the password is looked at, so a blocked address is refused even with the right
      // one and costs no hashing.
      failures.check(email);
      const account = await people.signIn(email, text(body, 'password'));
      if (!account) {
        // An unknown address counts as a failure too, and gets the same response as a wrong
        // password.
        failures.count(email);
        throw new Refusal(401, 'AUTH_INVALID_CREDENTIALS', 'Wrong e-mail address or password');
      }
      failures.forget(email);
      return sessionResponse(sessions, account);
    }),

    openRoute('POST /api/v2/auth/magic-link', ({ request }) => {
      const body = request.json();
      const email = nonEmptyText(body, 'email').trim().toLowerCase();
      // Comes before the address is looked up, so a demanded captcha applies to unknown addresses
      // as well.
      captcha.check(text.optional(body, 'cf_turnstile_token'));
      // An unknown address gets the same response, and no mail.
      if (people.byEmail(email)) codes.send(email);
      return noContent;
    }),

    openRoute('POST /api/v2/auth/magic-link/verify', ({ request }) => {
      const body = request.json();
      const email = text(body, 'email').trim().toLowerCase();
      // The code is spent from here on, even if the account turns out to be gone or disabled.
      codes.redeem(email, text(body, 'code').trim());
      const account = people.byEmail(email);
      if (!account) throw new Refusal(401, 'AUTH_OTP_INVALID', 'The account is gone');
      return sessionResponse(sessions, account);
    }),

    openRoute('POST /api/v2/auth/refresh', ({ request }) => {
      const requestId = request.header('X-Refresh-Request-ID') ?? '';
      // `Sessions.refresh` uses this id to tell a repeated request, which gets its pair again,
      // from a second use of a spent token.
      if (!isUuid(requestId)) throw badRequest('X-Refresh-Request-ID must be a UUID');
      return json(sessions.refresh(nonEmptyText(request.json(), 'refresh_token'), requestId));
    }),

    openRoute('POST /api/v2/auth/logout', ({ request }) => {
      // Either token is enough to find the session.
      sessions.endByTokens(request.bearer, text.optional(request.json(), 'refresh_token'));
      return noContent;
    }),

    openRoute('POST /api/v2/auth/register', async ({ request }) => {
      // The password is taken out here so that it does not end up among the profile's columns.
      const { password, ...about } = request.json();
      const email = people.freeAddress(nonEmptyText(about, 'email'));
      // Later entries win: the defaults give way to what was sent, and the address as sent gives
      // way to its normalized form.
      const profile = checkColumns('profiles', { ...NEW_PROFILE, ...about, email }, false);
      const userId = randomUUID();
      const roles = ['personal_free'];
      await people.create({
        userId,
        email,
        roles,
        password: assertPassword(text({ password }, 'password')),
      });
      // Written only once the account exists, so a refused password leaves no profile behind. `id`
      // and `company_id` come last and override whatever the body had for them.
      database.write('profiles', { ...profile, id: userId, company_id: null });
      return json({ user: { id: userId, email, roles } }, 201);
    }),

    openRoute('POST /api/v2/auth/password-reset', ({ request }) => {
      nonEmptyText(request.json(), 'email');
      return noContent;
    }),
  ];
};
