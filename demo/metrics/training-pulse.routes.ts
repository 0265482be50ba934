/*
 * Serves staff three reads of a client's heart rate: whether the detail may be read, the whole
 * series of a workout session, and the one reading closest to an instant. Each takes its rows from
 * sharedReadings, which also reports what is withheld. The two session routes share sessionPulse,
 * which ties the session to the client in the path and builds the head that both replies begin
 * with. Nothing is written here.
 */
import { mean } from '@shared/core/numbers';
import { badRequest, notFound } from '../http/refusal';
import { json } from '../http/reply';
import { route } from '../http/routes';
import type { Caller } from '../people/caller';
import type { RouteFamily, ServerParts } from '../route-family';
import { sharedReadings } from './shared-readings';

const protocol = 'training-pulse-v1';
const VALID_MS = 5 * 60_000;

type Params = Readonly<Record<string, string | undefined>>;

const heartRate = (parts: ServerParts, caller: Caller, { clientId }: Params) =>
  sharedReadings(parts, caller, clientId, ['heart_rate']);

/** A session's readings, oldest first; none while the client doesn't share their vitals. */
function sessionPulse(parts: ServerParts, caller: Caller, params: Params) {
  const { withheld, rows } = heartRate(parts, caller, params);
  const session = parts.reach.row(caller, 'workout_sessions', params.sessionId);
  // The path names client and session separately, so a session the caller can reach may still
  // belong to another client. Such a pair is answered as a missing session.
  if (session.user_id !== params.clientId) throw notFound('Session');
  const readings = rows
    .filter((row) => row.session_id === session.id)
    .map((row) => ({ measured_at: String(row.measured_at), bpm: Number(row.value_number) }));
  // The row count alone can't tell a client who doesn't share from a session without measurements.
  // Hence 'withheld' takes precedence in the head, and this value is used only when nothing is
  // withheld.
  const whenShared = readings.length ? 'available' : 'not_recorded';
  const head = {
    protocol,
    session_id: session.id,
    detail_state: withheld.length ? 'withheld' : whenShared,
  };
  return { session, readings, head };
}

export const routes: RouteFamily = (parts) => [
  route('GET /api/v2/staff/clients/:clientId/training-pulse-settings', ({ params, caller }) =>
    json({
      protocol,
      automatic_prefetch: false,
      valid_until: new Date(Date.now() + VALID_MS).toISOString(),
      detail_read_allowed: heartRate(parts, caller, params).withheld.length === 0,
    }),
  ),

  route(
    'GET /api/v2/staff/clients/:clientId/workout-sessions/:sessionId/heart-rate-series',
    ({ params, caller }) => {
      const { session, readings, head } = sessionPulse(parts, caller, params);
      // Points are placed in seconds after the session's start: a reading taken a minute and a
      // half in gets t = 90, and one from before the start would be negative.
      const origin = Date.parse(String(session.started_at));
      // Without rates the summary is null, because Math.min and Math.max of nothing would give
      // infinities.
      const rates = readings.map(({ bpm }) => bpm);
      return json({
        ...head,
        started_at: session.started_at,
        withheld: head.detail_state === 'withheld',
        truncated: false,
        points: readings.map(({ measured_at, bpm }) => ({
          t: (Date.parse(measured_at) - origin) / 1000,
          bpm,
        })),
        summary: rates.length
          ? { avg_hr: mean(rates), min_hr: Math.min(...rates), max_hr: Math.max(...rates) }
          : null,
      });
    },
  ),

  route(
    'GET /api/v2/staff/clients/:clientId/workout-sessions/:sessionId/heart-rate-point',
    ({ request: { query }, params, caller }) => {
      const [at, tolerance] = [
        Date.parse(query.get('at') ?? ''),
        Number(query.get('tolerance_seconds')),
      ];
      // A missing `at` parses to NaN, and a missing tolerance becomes 0. Writing the test as a
      // negated comparison also refuses a tolerance that is NaN, which `tolerance <= 0` would let
      // through.
      if (Number.isNaN(at) || !(tolerance > 0)) throw badRequest('Invalid instant or tolerance');
      const { readings, head } = sessionPulse(parts, caller, params);
      const distance = ({ measured_at }: (typeof readings)[number]) =>
        Math.abs(Date.parse(measured_at) - at);
      // The limit is inclusive: with a tolerance of 5, a reading exactly 5000 ms away still
      // counts. On a tie the stable sort keeps the reading that came first in the list, and if
      // none is near enough the point is null.
      const [point = null] = readings
        .filter((reading) => distance(reading) <= tolerance * 1000)
        .sort((a, b) => distance(a) - distance(b));
      return json({ ...head, point });
    },
  ),
];
