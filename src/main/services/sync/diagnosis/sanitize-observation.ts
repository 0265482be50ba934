/*
 * Rebuilds an observation field by field from unknown input, so that keys not named here are left
 * behind. A bad resource or stage rejects the whole, while another bad value costs its own field
 * or falls back to a default. What passes is a listed word, a number, an id, a date or a narrow
 * pattern, which keeps free text out.
 */
import {
  isFiniteNumber,
  isOneOf,
  isText,
  isUuid,
  isWhole,
  type UnknownRecord,
} from '@shared/core/guards';
import { HOUR_MS } from '@shared/days/civil-day';
import {
  DIAGNOSTIC_NOTICES,
  DIAGNOSTIC_REASONS,
  DIAGNOSTIC_RESOURCES,
  DIAGNOSTIC_STAGES,
  type DiagnosticEvent,
  TRACED_TABLES,
} from '@shared/mirror/sync-diagnosis';

export const MAX_COUNT = 100_000_000;
const MAX_DURATION_MS = HOUR_MS;
/**
 * Fits a timestamp such as `2026-03-01T10:00:00.000Z` or a plain number, but no words.
 */
const REVISION = /^[0-9TZtz:.+_-]{1,48}$/;
const MUTATION_ID = /^[0-9a-f]{64}$/;

const matches = (pattern: RegExp, value: unknown): value is string =>
  isText(value) && pattern.test(value);

/** The one way into the trail. Null when the resource or the stage isn't listed. */
export function sanitizeObservation(
  input: UnknownRecord,
  eventId: string,
  at: Date,
): DiagnosticEvent | null {
  const { resource, stage, reason, attempts, object_id, revision, mutation_id } = input;
  const { http_status, duration_ms, notice_key, dismissed_at } = input;
  if (!isOneOf(DIAGNOSTIC_RESOURCES, resource) || !isOneOf(DIAGNOSTIC_STAGES, stage)) return null;
  // NaN stands for both an absent and an unreadable date. A readable one is rewritten in UTC
  // below: 12:00+02:00 becomes 10:00Z.
  const dismissed = isText(dismissed_at) ? Date.parse(dismissed_at) : Number.NaN;
  // A failed check spreads `false`, which adds no key.
  return {
    event_id: eventId,
    recorded_at: at.toISOString(),
    resource,
    stage,
    reason: isOneOf(DIAGNOSTIC_REASONS, reason) ? reason : 'unknown',
    attempts: isWhole(attempts, 0) ? Math.min(attempts, MAX_COUNT) : 0,
    repeat_count: 1,
    ...(isOneOf(TRACED_TABLES, resource) && isUuid(object_id) && { object_id }),
    ...(matches(REVISION, revision) && { revision }),
    ...(matches(MUTATION_ID, mutation_id) && { mutation_id }),
    ...(isWhole(http_status, 100, 599) && { http_status }),
    ...(isFiniteNumber(duration_ms) &&
      duration_ms >= 0 && { duration_ms: Math.min(Math.round(duration_ms), MAX_DURATION_MS) }),
    ...(isOneOf(DIAGNOSTIC_NOTICES, notice_key) && { notice_key }),
    ...(!Number.isNaN(dismissed) && { dismissed_at: new Date(dismissed).toISOString() }),
  };
}
