/** Rows that both the feed and the rails judge a client's days by. */
import { type DayOverrideFeature, withUnjudgedDays } from '@shared/contracts/day-overrides';
import type { ClientFrame } from './client-frame';

export function supplementSchedule({ reader, userId, timeZone }: ClientFrame) {
  // What is deleted by now still names what was taken.
  const withDeleted = { withPast: true, includeDeleted: true } as const;
  const plans = reader.rows('supplement_plans', { where: { user_id: userId }, ...withDeleted });
  const items = reader.rows('supplement_plan_items', {
    where: { plan_id: { in: plans.map(({ id }) => id) } },
    ...withDeleted,
  });
  return { plans, items, timeZone };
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
