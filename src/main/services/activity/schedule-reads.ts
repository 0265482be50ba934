/** Rows that both the feed and the rails judge a client's days by. */
import { type DayOverrideFeature, withUnjudgedDays } from '@shared/contracts/day-overrides';
import type { ClientFrame } from './client-frame';

export function supplementSchedule({ reader, userId, timeZone }: ClientFrame) {
  const ofClient = { where: { user_id: userId }, withPast: true } as const;
  return {
    plans: reader.rows('supplement_plans', ofClient),
    // Those that are deleted by now still name what was taken.
    items: reader.rows('supplement_plan_items', { ...ofClient, includeDeleted: true }),
    timeZone,
  };
}

export const supplementCompletionsInRange = (client: ClientFrame, from: string, to: string) =>
  client.reader.rows('supplement_completions', {
    where: { user_id: client.userId, scheduled_date: { gte: from, lte: to } },
  });

type SpanOfOverrides = readonly [feature: DayOverrideFeature, from: string, to: string];

/** As a client or a trainer set them. */
export const storedOverrides = (client: ClientFrame, ...[feature, from, to]: SpanOfOverrides) =>
  client.reader.rows('day_overrides', {
    where: { user_id: client.userId, feature, override_date: { gte: from, lte: to } },
  });

/** What a client is judged by. */
export const dayOverrides = (client: ClientFrame, ...[feature, from, to]: SpanOfOverrides) =>
  withUnjudgedDays(storedOverrides(client, feature, from, to), client, from, to);
