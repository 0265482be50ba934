/*
 * Gives callers what their MQTT connection needs, with their own user id as the username and a
 * token requested from the sessions on each call as the password.
 */
import { json } from '../http/reply';
import { type Route, route } from '../http/routes';
import type { Sessions } from '../people/sessions';
import type { Broker } from './broker';

const KEEPALIVE_SECONDS = 30;

/** Tells a signed-in person how to reach the broker. */
export const realtimeRoutes = (broker: Broker, sessions: Sessions): readonly Route[] => [
  route('GET /api/v2/mqtt/credentials', ({ caller }) =>
    json({
      url: broker.url,
      username: caller.userId,
      password: sessions.realtimeToken(caller),
      keepalive: KEEPALIVE_SECONDS,
    }),
  ),
];
