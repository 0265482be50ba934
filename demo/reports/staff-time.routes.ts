/*
 * Takes in batches of screen time from staff and reports the seconds per day or week, person,
 * client and feature area. Writing goes through bookOnce, so a batch that is resent under its key
 * adds nothing. Reading collects the spans of the people in scope, filters them, and sums those
 * that share all four values.
 */
import { groupBy } from '@shared/core/group-by';
import { sum } from '@shared/core/numbers';
import { isoMonday, utcMidnight, ymdUtc } from '@shared/days/civil-day';
import { z } from 'zod';
import { parsedBody } from '../http/parsed-body';
import { badRequest } from '../http/refusal';
import { json } from '../http/reply';
import { route } from '../http/routes';
import type { RouteFamily } from '../route-family';
import { bookOnce } from './idempotency';
import { bookSpans, spansOf, spansSchema } from './staff-time';
import { Team } from './team';

const batch = z.object({ events: spansSchema });

/**
 * Somebody may hold several roles and so have several rows; the set keeps their spans from being
 * counted once per role.
 */
const staffOf = (team: Team): string[] =>
  [...new Set(team.rows('user_company_roles').map((row) => String(row.user_id)))].filter((id) =>
    team.covers(id),
  );

export const routes: RouteFamily = ({ database, documents }) => [
  route('POST /api/v2/staff/activity/staff-time', (call) => {
    const { events } = parsedBody(call.request, batch);
    return bookOnce(documents, call, () => bookSpans(documents, call.caller.userId, events));
  }),

  route('GET /api/v1/analytics/staff-activity', ({ request: { query }, caller }) => {
    // People who ask for their own time skip the Team, whose constructor refuses anyone below
    // manager.
    const isOwn = query.get('user_id') === caller.userId;
    const people = isOwn ? [caller.userId] : staffOf(new Team(database, caller));
    const from = Date.parse(query.get('from') ?? '');
    const to = Date.parse(query.get('to') ?? '');
    // NaN survives addition, so one check catches either date being absent or unreadable.
    if (Number.isNaN(from + to)) throw badRequest('from and to are required');
    // Any bucket other than week means days. A span on Thursday, 2020-01-09 falls under 2020-01-06
    // by week.
    const bucketOf = (at: number) =>
      utcMidnight(query.get('bucket') === 'week' ? isoMonday(ymdUtc(at)) : ymdUtc(at));

    const spans = people.flatMap((user_id) =>
      spansOf(documents, user_id).flatMap((span) => {
        const at = Date.parse(span.started_at);
        // A span without a client and one whose client is null end up in the same cell.
        const { feature_area, client_id = null } = span;
        const cell = { bucket: bucketOf(at).toISOString(), user_id, client_id, feature_area };
        const fits = (['user_id', 'client_id', 'feature_area'] as const).every(
          (name) => !query.has(name) || query.get(name) === cell[name],
        );
        return fits && from <= at && at <= to ? { cell, seconds: span.duration_seconds } : [];
      }),
    );
    // Objects would be compared by identity as group keys, so the cell's JSON text stands in for
    // it.
    const rows = [...groupBy(spans, ({ cell }) => JSON.stringify(cell)).values()].map((same) => ({
      ...same[0]?.cell,
      total_seconds: sum(same.map(({ seconds }) => seconds)),
    }));
    return json({ rows });
  }),
];
