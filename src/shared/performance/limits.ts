/*
 * Holds the limits for performance timings and the checks that go with them. The table of slow
 * durations is the source of both the operation type and the list of operations, so a new
 * operation is added there.
 */
import { roundTo } from '../core/numbers';
import { DAY_MS } from '../days/civil-day';

/** Every operation that can be timed, with the duration from which it counts as slow. */
export const SLOW_AT_MS = {
  startup: 3000,
  'ipc.request': 250,
  'storage.read': 100,
  'storage.write': 100,
  'sync.apply': 250,
  'sync.pull': 2000,
  'analytics.flush': 1000,
  'analytics.compute': 100,
  'ui.navigation': 250,
  'ui.longtask': 50,
  'ui.action': 250,
} as const;

export type PerformanceOperation = keyof typeof SLOW_AT_MS;

/**
 * Looks at own keys only, so an inherited name such as `toString` is refused.
 */
export const isDesktopPerformanceOperation = (value: unknown): value is PerformanceOperation =>
  typeof value === 'string' && Object.hasOwn(SLOW_AT_MS, value);

/**
 * `Object.keys` is typed as plain strings, and the filter narrows them without a cast.
 */
export const DESKTOP_PERFORMANCE_OPERATIONS: readonly PerformanceOperation[] = Object.keys(
  SLOW_AT_MS,
).filter(isDesktopPerformanceOperation);

export const PERFORMANCE_OUTCOMES = ['ok', 'error', 'cancelled'] as const;
export type PerformanceOutcome = (typeof PERFORMANCE_OUTCOMES)[number];

/** Inclusive upper bounds of the latency buckets. */
export const BUCKET_BOUNDS_MS = [16, 50, 100, 250, 1000, 5000, Number.POSITIVE_INFINITY] as const;

export const MAX_DURATION = 7 * DAY_MS;
export const MAX_BYTES = 2 ** 50;
export const MAX_PAGE_DURATION_MS = 600_000;
export const MAX_PAGE_SAMPLES = 32;

/**
 * NaN fails both comparisons, and infinity fails against any finite maximum. Fractions pass.
 */
export const within = (value: unknown, max: number): value is number =>
  typeof value === 'number' && value >= 0 && value <= max;

export const hundredths = (value: number): number => roundTo(value, 2);
