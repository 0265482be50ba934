/*
 * Gives the caller the broker's address and a login. The username must be the user id, since the
 * broker refuses a connect whose password belongs to someone else.
 */
import { json } from '../http/reply';
import { route } from '../http/routes';
import type { RouteFamily } from '../route-family';

const KEEPALIVE_SECONDS = 30;

/** Tells a signed-in person how to reach the broker. */
export const routes: RouteFamily = ({ broker, sessions }) => [
  route('GET /api/v2/mqtt/credentials', ({ caller }) =>
    json({
      url: broker.url,
      username: caller.userId,
      password: sessions.realtimeToken(caller),
      keepalive: KEEPALIVE_SECONDS,
    }),
  ),
];
