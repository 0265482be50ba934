/** The requests about a client's activity. Only the ids are required; a sloppy option is dropped. */
import { EVENT_TYPES } from '@shared/activity/activity-feed';
import { isOneOf, isText } from '@shared/core/guards';
import { ifValid } from '@shared/core/lenient';
import { finiteOrNull } from '@shared/core/numbers';
import { dateOnly } from '@shared/days/civil-day';
import { z } from 'zod';
import { parsePeriod } from '../../activity/rails/parse-period';
import { requiredId } from '../arguments';

/**
 * The check accepts any value, so a bad one cannot refuse the request. What becomes of it is up to
 * read.
 */
const loose = <T>(read: (value: unknown) => T) => z.unknown().optional().transform(read);

const text = ifValid(z.string());
/**
 * null becomes undefined, so an unusable number looks the same as one that was not sent.
 */
const number = loose((value) => finiteOrNull(value) ?? undefined);
const dayBound = loose(dateOnly);
/**
 * Anything but an array, a missing one included, becomes an empty list. The elements are still
 * unknown, and the schemas below filter them one by one.
 */
const list = z.array(z.unknown()).catch([]);

/** An invalid time gives an empty curve, not a failure. */
export const instantMs = z.number().catch(Number.NaN);

const client = z.object({ clientUserId: requiredId('clientUserId') });
const viewed = client.extend({ viewerUserId: text, companyId: text });

export const contractRequest = client.extend({ clientContractId: requiredId('clientContractId') });

export const feedRequest = contractRequest.extend({
  cursor: text,
  limit: number,
  types: list.transform((types) => types.filter((type) => isOneOf(EVENT_TYPES, type))),
  language: text,
  from: dayBound,
  to: dayBound,
});

/**
 * An unusable type or key becomes an empty text, so the request still reaches the builder, which
 * has to cope with it.
 */
export const detailRequest = client.extend({
  type: z.string().catch(''),
  key: z.string().catch(''),
  slot: text,
  language: text,
});

const period = loose(parsePeriod);

export const comparisonRequest = contractRequest.extend({ period });

export const periodGroupsRequest = client.extend({
  period,
  granularity: ifValid(z.enum(['day', 'week'])),
});

/**
 * Both days are required here. The feed drops a bound such as 2026-02-30, but a calendar request
 * with it is refused.
 */
export const calendarRequest = client.extend({ from: z.iso.date(), to: z.iso.date() });

export const plannedRequest = contractRequest.extend({
  recordingWindowDays: ifValid(z.number().positive()),
});

export const metricDetailRequest = viewed.extend({
  metricKey: requiredId('metricKey'),
  days: number,
  dailyOnly: z.boolean().optional(),
});

export const nightStagesRequest = viewed.extend({ night: z.iso.date() });

export const metricBandsRequest = viewed.extend({
  metricKeys: list.transform((keys) => keys.filter(isText)),
  days: number,
});

export const pulseRequest = viewed.extend({
  sessionId: requiredId('sessionId'),
  fromMs: instantMs,
  toMs: instantMs,
});

export const sessionHistoryRequest = z.object({
  clientUserId: requiredId('clientUserId'),
  limit: z.int().positive().optional(),
});

/**
 * Strict throughout, unlike the feed: a limit of 0 or 501 refuses the request, and so does a
 * missing one.
 */
export const metricEntriesRequest = z.object({
  clientUserId: z.string().min(1),
  metricKeys: z.array(z.string()),
  exceptSourceTypes: z.array(z.string()).optional(),
  offset: z.int().min(0).optional(),
  limit: z.int().min(1).max(500),
});
