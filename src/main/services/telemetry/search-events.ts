import { isUuid } from '@shared/core/guards';
import { SEARCH_DOMAINS, SEARCH_SURFACES, SEARCH_TRIGGERS } from '@shared/usage/search';
import { z } from 'zod';
import { enqueueEvent } from './outbox/event-outbox';

const wholeNumber = z.number().transform((value) => Math.max(0, Math.round(value)));

const context = z.object({
  domain: z.enum(SEARCH_DOMAINS),
  surface: z.enum(SEARCH_SURFACES),
  trigger: z.enum(SEARCH_TRIGGERS).default('typed'),
  query: z.string().trim().min(1),
});

const search = context
  .extend({ resultCount: wholeNumber })
  .transform(({ resultCount, ...rest }) => ({ ...rest, result_count: resultCount }));

const click = context
  .extend({
    entityKind: z.enum(SEARCH_DOMAINS),
    entityId: z.custom<string>(isUuid),
    source: z.string().optional(),
    rank: wholeNumber.optional(),
  })
  .transform(({ entityKind, entityId, source, rank, ...rest }) => ({
    ...rest,
    result_count: 0,
    clicked_entity_kind: entityKind,
    clicked_entity_id: entityId,
    clicked_source: source || undefined,
    clicked_rank: rank,
  }));

/** Invalid input records nothing, and no failure reaches the search. */
const recorder =
  (schema: z.ZodType<object>) =>
  (input: unknown): void => {
    const { data } = schema.safeParse(input);
    if (!data) return;
    const event = { occurred_at: new Date().toISOString(), ...data };
    enqueueEvent('search_events', event).catch(() => undefined);
  };

export const recordSearch = recorder(search);
export const recordClick = recorder(click);
