/*
 * Serves each kind of insight under its own GET route for a single client. A request builds a
 * fresh Subject, passes it with the query to the matching function, and has empty lists turned
 * into null before the reply. Functions wrapped in overPeriod receive a window that is already
 * resolved, while the others get the raw query or ignore it.
 */
import { type AdherenceWindow, windowFromRange } from '@shared/analytics/adherence-window';
import { resolveComparisonWindow } from '@shared/analytics/comparison-window';
import { isRecord } from '@shared/core/guards';
import type { ComparisonPeriod } from '@shared/days/timeframe';
import { ERHOLUNG_SERIES_DAYS } from '@shared/insights/recovery';
import { z } from 'zod';
import { badRequest } from '../http/refusal';
import { json } from '../http/reply';
import { route } from '../http/routes';
import type { RouteFamily } from '../route-family';
import { behaviourInsights } from './behaviour';
import { crossDomainInsights } from './cross-domain';
import { doseTiming } from './doses';
import { fitnessAge } from './fitness-age';
import { nutritionInsights } from './nutrition';
import { recoveryInsights } from './recovery';
import { Subject } from './subject';
import { insightsSummary } from './summary';
import { trainingInsights } from './training';

/**
 * Query values arrive as text and are coerced first, so '28' passes, while '0', '731' and '1.5'
 * are refused.
 */
const dayCount = z.coerce.number().int().min(1).max(730);

/**
 * The period parameter selects the shape, and each branch renames it to type for the shared
 * resolver. A query that fits no branch is refused as a whole.
 */
const periodQuery: z.ZodType<ComparisonPeriod> = z.union([
  z
    .object({ period: z.literal('rolling'), days: dayCount })
    .transform(({ period: type, days }) => ({ type, days })),
  z
    .object({ period: z.literal('iso_week'), offset: z.coerce.number().int().min(0) })
    .transform(({ period: type, offset }) => ({ type, offset })),
  z
    .object({ period: z.literal('phase'), phase_id: z.string() })
    .transform(({ period: type, phase_id }) => ({ type, phaseId: phase_id })),
  z
    .object({ period: z.literal('custom'), from: z.iso.date(), to: z.iso.date() })
    .transform(({ period: type, from, to }) => ({ type, from, to })),
]);

function parsed<Value>(schema: z.ZodType<Value>, input: unknown): Value {
  const result = schema.safeParse(input);
  if (!result.success) throw badRequest('Invalid period');
  return result.data;
}

/** The period is resolved in the client's time zone. */
const overPeriod =
  (compute: (subject: Subject, window: AdherenceWindow) => object) =>
  (subject: Subject, query: URLSearchParams) => {
    // If a parameter is repeated in the query, its last value wins.
    const period = parsed(periodQuery, Object.fromEntries(query));
    const { start, end } = resolveComparisonWindow(period, subject.today, subject.rows('phases'));
    return compute(subject, windowFromRange(start, end, subject.today));
  };

/**
 * The keys are the last segment of the route, so renaming one changes the public path.
 */
const INSIGHTS: Readonly<Record<string, (subject: Subject, query: URLSearchParams) => object>> = {
  training: overPeriod(trainingInsights),
  nutrition: overPeriod(nutritionInsights),
  adherence: overPeriod(doseTiming),
  'cross-domain': overPeriod(crossDomainInsights),
  summary: insightsSummary,
  // Only an absent parameter gets the default. An empty one is coerced to 0 and refused.
  recovery: (subject, query) =>
    recoveryInsights(subject, parsed(dayCount, query.get('days') ?? ERHOLUNG_SERIES_DAYS)),
  behaviour: behaviourInsights,
  'fitness-age': fitnessAge,
};

/** The coaching server sends null for an empty list, and the pages must cope with that. */
function withNullLists(value: unknown): unknown {
  // Works at any depth: { series: [] } becomes { series: null }, and lists inside list items are
  // treated alike. Objects are kept even when empty.
  if (Array.isArray(value)) return value.length > 0 ? value.map(withNullLists) : null;
  if (!isRecord(value)) return value;
  return Object.fromEntries(
    Object.entries(value).map(([key, field]) => [key, withNullLists(field)]),
  );
}

/** One client's insights, computed from the rows for every request. */
export const routes: RouteFamily = (parts) =>
  Object.entries(INSIGHTS).map(([name, compute]) =>
    route(`GET /api/v2/staff/clients/:clientId/insights/${name}`, ({ request, params, caller }) =>
      json(
        withNullLists(compute(new Subject(parts, caller, params.clientId ?? ''), request.query)),
      ),
    ),
  );
