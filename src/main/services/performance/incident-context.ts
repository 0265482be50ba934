/** Rebuilds what surrounds an incident from catalogue values and bounded numbers only. */

import { sanitizeDesktopPerformanceMetadata } from '@shared/bridge/performance-metadata';
import { ifValid, upTo, validEntries } from '@shared/core/lenient';
import {
  BUCKET_BOUNDS_MS,
  DESKTOP_PERFORMANCE_OPERATIONS,
  MAX_BYTES,
  MAX_DURATION,
  PERFORMANCE_OUTCOMES,
} from '@shared/performance/limits';
import { DESKTOP_USAGE_SCREENS } from '@shared/usage/screens';
import { z } from 'zod';
import { PROCESS_ROLES } from '../../platform/desktop';
import { COMPLETED_COUNT, SLOT_COUNT } from './ring/layout';

const bytes = upTo(MAX_BYTES);
const duration = upTo(MAX_DURATION);
/**
 * The largest number of milliseconds a Date can hold.
 */
const instant = upTo(8.64e15);
const percent = upTo(100);
const counter = upTo(Number.MAX_SAFE_INTEGER);
/**
 * Gives the fixed text whatever comes in, even nothing, so a sample needn't bring its own label.
 */
const always = <const T extends string>(text: T) => z.literal(text).catch(text);

/**
 * Role and count are required, and an entry without them is refused. A bad figure is only left
 * out, and the heap label stays on renderer entries alone.
 */
const processEntry = z
  .object({
    role: z.enum(PROCESS_ROLES),
    count: upTo(64).transform(Math.floor),
    cpuPercent: ifValid(percent),
    cpuIntervalMs: ifValid(duration),
    workingSetBytes: ifValid(bytes),
    privateBytes: ifValid(bytes),
    heapScope: ifValid(z.literal('sampled-renderer-isolate')),
    heapAgeMs: ifValid(duration),
    heapUsedBytes: ifValid(bytes),
    heapTotalBytes: ifValid(bytes),
  })
  .transform(({ heapScope, ...entry }) => ({
    ...entry,
    ...(entry.role === 'renderer' && heapScope && { heapScope }),
  }));

/**
 * Keeps the first entry of each role. The comparison is by identity: find returns the first object
 * with that role, so a later one with the same role is never equal to it.
 */
const processes = validEntries(processEntry, PROCESS_ROLES.length).transform((entries) =>
  entries.filter((entry) => entry === entries.find(({ role }) => role === entry.role)),
);

/**
 * Fields without ifValid are required: a sample without main.rssBytes is refused whole, while a
 * bad swapFreeBytes just disappears.
 */
const resourceSample = z.object({
  sampledAtMs: instant,
  intervalMs: duration,
  system: z.object({
    cpuScope: always('all-logical-processors'),
    logicalProcessors: z.number().min(1).max(65_536).transform(Math.floor),
    totalRamBytes: bytes,
    freeRamBytes: bytes,
    cpuPercent: ifValid(percent),
    nativeMemoryAgeMs: ifValid(duration),
    availableRamBytes: ifValid(bytes),
    fileBackedBytes: ifValid(bytes),
    purgeableBytes: ifValid(bytes),
    swapTotalBytes: ifValid(bytes),
    swapFreeBytes: ifValid(bytes),
  }),
  main: z.object({
    cpuScope: always('whole-machine'),
    cpuPercent: percent,
    rssBytes: bytes,
    heapUsedBytes: ifValid(bytes),
    heapTotalBytes: ifValid(bytes),
    externalBytes: ifValid(bytes),
    arrayBuffersBytes: ifValid(bytes),
    eventLoopDelayMs: ifValid(duration),
    ageMs: ifValid(duration),
    eventLoopUtilizationPercent: ifValid(percent),
  }),
  processes: ifValid(processes),
  processesAgeMs: ifValid(duration),
});

export type ResourceSample = z.output<typeof resourceSample>;

const operation = z.enum(DESKTOP_PERFORMANCE_OPERATIONS);
/**
 * Optional, so an entry without metadata is still accepted.
 */
const metadata = z.unknown().optional().transform(sanitizeDesktopPerformanceMetadata);
const timing = z.object({ operation, durationMs: duration, metadata });

/**
 * Also used by the report envelope, for operations that stand directly on the incident.
 */
export const activeOperations = validEntries(timing, SLOT_COUNT);

const completed = timing.extend({ completedAtMs: instant, outcome: z.enum(PERFORMANCE_OUTCOMES) });

/**
 * There must be one bucket for each bound. With another number the counts couldn't be matched to
 * their bounds, so the aggregate is refused.
 */
const aggregate = z.object({
  operation,
  metadata,
  count: counter,
  totalMs: counter,
  maxMs: duration,
  buckets: z.array(counter).length(BUCKET_BOUNDS_MS.length),
});

/**
 * Missing or unreadable operations and resources become empty lists, whereas aggregates are then
 * left out. An empty aggregates list therefore means that a list came but no entry was kept.
 */
const context = z.object({
  recentOperationsSource: ifValid(z.literal('completed-at-least-16ms')),
  recentOperations: validEntries(completed, COMPLETED_COUNT).catch([]),
  activeOperations: activeOperations.catch([]),
  resources: validEntries(resourceSample, -16).catch([]),
  aggregatesSource: ifValid(z.literal('cumulative-all-measured-calls')),
  aggregates: ifValid(validEntries(aggregate, 20)),
  aggregatesAtMs: ifValid(instant),
  ui: ifValid(
    z.object({ screen: ifValid(z.enum(DESKTOP_USAGE_SCREENS)), visible: ifValid(z.boolean()) }),
  ),
});

/**
 * Gives an empty list, not undefined, when the input can't be read.
 */
export const sanitizeDesktopPerformanceProcesses = (raw: unknown) =>
  processes.safeParse(raw).data ?? [];

/**
 * Undefined when a required field is missing or out of range.
 */
export const sanitizeDesktopPerformanceResourceSample = (raw: unknown) =>
  resourceSample.safeParse(raw).data;

/**
 * Every field has a fallback, so this is undefined only when the input isn't an object at all.
 */
export const sanitizeDesktopPerformanceContext = (raw: unknown) => context.safeParse(raw).data;
