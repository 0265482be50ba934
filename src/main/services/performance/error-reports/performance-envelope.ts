/*
 * Builds a performance report anew instead of removing fields from the event it gets. The schema
 * strips keys it doesn't list and leaves out optional fields that are invalid, while a bad
 * incident rejects the whole report. The message, level, tags and fingerprint are then set here,
 * whatever the event held.
 */
import type { ErrorEvent } from '@sentry/node';
import { BRANDS } from '@shared/brand/brands';
import { sanitizeDesktopPerformanceMetadata } from '@shared/bridge/performance-metadata';
import { ifValid, upTo } from '@shared/core/lenient';
import { isPseudonym } from '@shared/error-reports/scrub';
import {
  DESKTOP_PERFORMANCE_OPERATIONS,
  MAX_BYTES,
  MAX_DURATION,
} from '@shared/performance/limits';
import { z } from 'zod';
import { activeOperations, sanitizeDesktopPerformanceContext } from '../incident-context';
import { INCIDENT_KINDS, PERFORMANCE_MESSAGE, PERFORMANCE_SOURCE } from '../watchdog/protocol';
import { pseudonym } from './pseudonym';

const version = z.string().regex(/^\d[\w.+-]{0,63}$/);
const figure = ifValid(upTo(MAX_BYTES));
/**
 * Fails on undefined, so the sanitizers below run only on a value that is there.
 */
const present = z.custom((value) => value !== undefined);

/** A record of optional fields, left out when none of them is valid. */
const group = <Shape extends z.ZodRawShape>(shape: Shape) =>
  ifValid(z.object(shape).refine((kept) => Object.values(kept).some((each) => each !== undefined)));

/**
 * The first three fields are required: one bad value among them rejects the report. The others are
 * left out when invalid.
 */
const incident = z.object({
  kind: z.enum(INCIDENT_KINDS),
  durationMs: upTo(MAX_DURATION),
  recovered: z.boolean(),
  operation: ifValid(z.enum(DESKTOP_PERFORMANCE_OPERATIONS)),
  metadata: ifValid(present.transform(sanitizeDesktopPerformanceMetadata)),
  context: ifValid(present.transform(sanitizeDesktopPerformanceContext)),
  activeOperations: ifValid(activeOperations),
});

/**
 * An id that already is a pseudonym stays, since hashing it again would give the same user a
 * second one. Numbers become text first, as the hash takes a string.
 */
const userId = z
  .union([z.string().min(1), z.number().transform(String)])
  .transform((id) => (isPseudonym(id) ? id : pseudonym(id)));

/**
 * Only extra.performance is required. Any other field here can fail without costing the report.
 */
const envelope = z.object({
  extra: z.object({ performance: incident }),
  event_id: ifValid(z.string().regex(/^[\da-f]{32}$/i)),
  timestamp: ifValid(z.number().min(0)),
  release: ifValid(z.string().regex(/^[a-z\d.-]{1,64}-desktop@\d[\w.+-]{0,63}$/)),
  environment: ifValid(z.enum(['production', 'development', 'tallowbrink', 'staging', 'test'])),
  user: ifValid(z.object({ id: userId })),
  contexts: group({
    os: group({
      name: ifValid(z.enum(['Windows', 'macOS', 'Linux'])),
      version: ifValid(version),
      build: ifValid(version),
      kernel_version: ifValid(version),
    }),
    device: group({
      arch: ifValid(z.enum(['x64', 'arm64', 'ia32', 'arm'])),
      memory_size: figure,
      free_memory: figure,
      processor_count: figure,
      processor_frequency: figure,
    }),
    app: group({
      app_name: ifValid(z.enum(Object.values(BRANDS).map(({ appName }) => appName))),
      app_version: ifValid(version),
      app_build: ifValid(version),
      app_memory: figure,
      free_memory: figure,
    }),
  }),
  sdk: ifValid(z.object({ name: z.string().regex(/^sentry\.[a-z\d_.-]{1,80}$/), version })),
});

/** Rebuilds a performance report from the listed fields; null without a valid incident. */
export function performanceEnvelope(event: unknown): ErrorEvent | null {
  const { data } = envelope.safeParse(event);
  if (!data) return null;
  // The fingerprint replaces the one set at capture, which holds the time and so differs between
  // incidents. A main.stall without an operation ends in "event-loop", and all such stalls share
  // one fingerprint.
  const { kind, operation = 'event-loop' } = data.extra.performance;
  return {
    ...data,
    type: undefined,
    message: PERFORMANCE_MESSAGE,
    level: 'warning',
    platform: 'node',
    tags: { source: PERFORMANCE_SOURCE, kind },
    fingerprint: [PERFORMANCE_SOURCE, kind, operation],
  };
}
