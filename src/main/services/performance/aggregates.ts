/*
 * Adds up timings in memory, in one running aggregate for each operation and set of dimensions.
 * `add` finds or creates the aggregate and updates its figures. Once the room for distinct sets is
 * used up, new ones share one overflow aggregate per operation, so the map stays bounded while no
 * timing is lost.
 */
import {
  BUCKET_BOUNDS_MS,
  DESKTOP_PERFORMANCE_OPERATIONS,
  type PerformanceOperation,
  type PerformanceOutcome,
} from '@shared/performance/limits';
import type { PerformanceMetadata } from '@shared/performance/timing';

const MAX_AGGREGATES = 1024;
/** Leaves room for each operation's overflow aggregate. */
const MAX_DISTINCT = MAX_AGGREGATES - DESKTOP_PERFORMANCE_OPERATIONS.length;

/**
 * `count` is the number of timings, whereas `totalCount` sums the counts given in their metadata.
 */
export interface Aggregate {
  readonly operation: PerformanceOperation;
  readonly metadata: PerformanceMetadata;
  /** Takes whatever found no room of its own. */
  readonly dimensionMixed?: true;
  count: number;
  errors: number;
  totalMs: number;
  maxMs: number;
  totalCount: number;
  totalBytes: number;
  readonly buckets: number[];
}

/** Cumulative figures of all timings, by operation and dimensions. */
export class Aggregates {
  aggregateDropped = 0;
  /**
   * Ordinary keys are JSON arrays and begin with a bracket, so they can't collide with the
   * `other:` keys.
   */
  readonly #byKey = new Map<string, Aggregate>();

  /** Returns the aggregate that took the timing. */
  add(
    operation: PerformanceOperation,
    metadata: PerformanceMetadata,
    durationMs: number,
    outcome: PerformanceOutcome,
  ): Aggregate {
    const aggregate = this.#aggregateFor(operation, metadata);
    aggregate.count += 1;
    if (outcome === 'error') aggregate.errors += 1;
    aggregate.totalMs += durationMs;
    aggregate.maxMs = Math.max(aggregate.maxMs, durationMs);
    aggregate.totalCount += metadata.count ?? 0;
    aggregate.totalBytes += metadata.bytes ?? 0;
    // Takes the first bound that isn't below the duration, so a timing equal to a bound falls into
    // that bucket. Each timing counts in one bucket only.
    const bucket = BUCKET_BOUNDS_MS.findIndex((bound) => durationMs <= bound);
    aggregate.buckets[bucket] = (aggregate.buckets[bucket] ?? 0) + 1;
    return aggregate;
  }

  /**
   * The array is new, but its aggregates are the live ones and go on changing with later timings.
   */
  all(): readonly Aggregate[] {
    return [...this.#byKey.values()];
  }

  #aggregateFor(operation: PerformanceOperation, metadata: PerformanceMetadata): Aggregate {
    // `count` and `bytes` are left out, as they would split the timings into ever new aggregates.
    // Naming the dimensions in a fixed order gives equal sets the same key.
    const { table, channel, screen, catalog, phase, queue, cacheHit } = metadata;
    const dimensions = { table, channel, screen, catalog, phase, queue, cacheHit };
    const key = JSON.stringify([operation, dimensions]);
    const known = this.#byKey.get(key);
    if (known) return known;
    if (this.#byKey.size < MAX_DISTINCT)
      return this.#create(key, { operation, metadata: dimensions });
    // Counts the timings that overflowed, not the distinct sets: the same unplaced set adds one
    // each time.
    this.aggregateDropped += 1;
    const overflow = `other:${operation}`;
    return (
      this.#byKey.get(overflow) ??
      this.#create(overflow, { operation, metadata: {}, dimensionMixed: true })
    );
  }

  #create(key: string, identity: Pick<Aggregate, 'operation' | 'metadata' | 'dimensionMixed'>) {
    const aggregate: Aggregate = {
      ...identity,
      count: 0,
      errors: 0,
      totalMs: 0,
      maxMs: 0,
      totalCount: 0,
      totalBytes: 0,
      buckets: BUCKET_BOUNDS_MS.map(() => 0),
    };
    this.#byKey.set(key, aggregate);
    return aggregate;
  }
}
