/*
 * Lets a signed-in person change their password and profile, give up the account and export their
 * data. The writing routes take the user id from the caller, not from the path or body, so they
 * act on the caller's own account. The address lives both in the account and in the profile row,
 * which is why a profile change may touch both.
 */
import { DAY_MS } from '@shared/days/civil-day';
import { forbidden } from '../http/refusal';
import { json } from '../http/reply';
import { text } from '../http/request';
import { route } from '../http/routes';
import type { RouteFamily } from '../route-family';
import { checkColumns } from '../sync/column-check';
import { assertPassword } from './password';
import { sessionResponse } from './session-response';

const DELETION_DAYS = 30;
/** The fields of their own profile that nobody may change. */
const FIXED = new Set(['id', 'company_id', 'created_at', 'updated_at', 'deleted_at']);

export const routes: RouteFamily = ({ people, sessions, database }) => [
  route('PUT /api/v2/me/password', async ({ request, caller }) => {
    const body = request.json();
    const account = people.byId(caller.userId);
    // Somebody who has signed in with mailed codes so far sets a first password without giving a
    // current one.
    if (account?.password) {
      // People read these two verbatim.
      const current = text.optional(body, 'current_password');
      if (!current) throw forbidden('Current password required');
      // Serves as a password check only; no session starts here.
      const fits = await people.signIn(caller.email, current);
      if (!fits) throw forbidden('Current password is incorrect');
    }
    const changed = await people.setPassword(
      caller.userId,
      assertPassword(text(body, 'new_password')),
    );
    // Has to run before the response is built, since that starts a new session which this call
    // would end too.
    sessions.endAllOf(caller.userId);
    return sessionResponse(sessions, changed);
  }),

  route('PUT /api/v2/me/profile', ({ request, caller: { userId } }) => {
    const body = request.json();
    // Fixed fields are dropped without an error, so a client may send back the whole profile it
    // has read.
    const changes = Object.entries(body).filter(([name]) => !FIXED.has(name));
    const columns = checkColumns('profiles', Object.fromEntries(changes), false);
    // It is also the one with which they sign in.
    const email = text.optional(body, 'email');
    // A taken address throws here, before the account or the profile row is written.
    if (email) people.change(userId, { email: people.freeAddress(email, userId) });
    return json(database.write('profiles', { ...columns, id: userId }));
  }),

  route('DELETE /api/v2/me', ({ caller }) => {
    people.change(caller.userId, { disabled: true });
    sessions.endAllOf(caller.userId);
    const deletion = new Date(database.clock.now() + DELETION_DAYS * DAY_MS);
    return json({ hard_delete_at: deletion.toISOString() });
  }),

  route('GET /api/v2/users/me/export', ({ caller }) => {
    const { email, roles } = caller;
    return json({ email, roles, profile: database.get('profiles', caller.userId) ?? null });
  }),

  route('GET /api/v2/users/email-exists', ({ request }) =>
    json({ exists: people.byEmail(request.query.get('email') ?? '') !== undefined }),
  ),
];
