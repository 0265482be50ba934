/*
 * Takes batches of telemetry events over HTTP, checks them against a schema and appends them to
 * the caller's stored events. Product usage is compared by event id with what is already stored,
 * while the two staff activity routes leave repeats to `bookOnce`. A batch that fails a check
 * throws before anything is stored.
 */
import type { UnknownRecord } from '@shared/core/guards';
import { DAY_MS } from '@shared/days/civil-day';
import { isUsageEventName, isUsageFlowName, isUsageScreen } from '@shared/usage/catalogue';
import { SEARCH_DOMAINS, SEARCH_SURFACES, SEARCH_TRIGGERS } from '@shared/usage/search';
import { z } from 'zod';
import { parsedBody } from '../http/parsed-body';
import { badRequest } from '../http/refusal';
import { noContent } from '../http/reply';
import { route } from '../http/routes';
import type { RouteFamily } from '../route-family';
import { bookOnce } from './idempotency';
import { eventsOf, keepEvents } from './telemetry-events';

const MAX_USAGE_AGE_MS = 7 * DAY_MS;

/**
 * An empty batch fails, as does one of 101 events.
 */
const batchOf = <Event>(event: z.ZodType<Event>) =>
  z.object({ events: z.array(event).min(1).max(100) });

/**
 * Loose, so keys that the schema doesn't name pass instead of being stripped.
 */
const occurred = z.looseObject({ occurred_at: z.iso.datetime() });

const IS_KNOWN = {
  screen: isUsageScreen,
  active: isUsageScreen,
  feature: isUsageEventName,
  flow: isUsageFlowName,
};

/**
 * The kind picks the check for the name: a `flow` is looked up among the flow names, while
 * `screen` and `active` share the list of screens.
 */
const usage = batchOf(
  occurred
    .extend({
      id: z.guid(),
      session_id: z.guid(),
      kind: z.enum(['screen', 'active', 'feature', 'flow']),
      name: z.string(),
    })
    .refine(({ kind, name }) => IS_KNOWN[kind](name), 'The name is not in the catalogue'),
);

const KEYED = {
  'app-opened': batchOf(occurred.extend({ installation_id: z.string(), platform: z.string() })),
  'search-events': batchOf(
    occurred.extend({
      domain: z.enum(SEARCH_DOMAINS),
      surface: z.enum(SEARCH_SURFACES),
      trigger: z.enum(SEARCH_TRIGGERS),
      query: z.string().min(1),
      result_count: z.int().min(0),
    }),
  ),
};

export const routes: RouteFamily = ({ database, documents }) => [
  route('POST /api/v1/product-analytics/events', ({ request, caller: { userId } }) => {
    const { events } = parsedBody(request, usage);
    // Age counts from the server's clock, not the sender's. One event that is too old refuses the
    // whole batch; one exactly 7 days old still passes.
    const oldest = database.clock.now() - MAX_USAGE_AGE_MS;
    if (events.some(({ occurred_at }) => Date.parse(occurred_at) < oldest))
      throw badRequest('Events older than 7 days are refused');
    const known = new Set(eventsOf(documents, 'product-usage', userId).map(({ id }) => id));
    // Makes resending harmless: with events 1 and 2 stored, a batch of 2 and 3 appends only 3.
    const fresh = events.filter(({ id }) => !known.has(id));
    keepEvents(documents, 'product-usage', userId, fresh);
    return noContent;
  }),

  ...(['app-opened', 'search-events'] as const).map((kind) =>
    route(`POST /api/v2/staff/activity/${kind}`, (call) => {
      const { events } = parsedBody<{ events: UnknownRecord[] }>(call.request, KEYED[kind]);
      return bookOnce(documents, call, () =>
        keepEvents(documents, kind, call.caller.userId, events),
      );
    }),
  ),
];
