import { asRecord } from '../core/guards';
import { within } from '../performance/limits';
import type { PerformanceMetadata } from '../performance/timing';
import { performanceNames } from './performance-names';

const MAX_COUNT = 10 ** 12;

let nameSets: readonly (readonly [key: string, names: ReadonlySet<unknown>])[] | undefined;

/** Keeps catalogue values and bounded figures, and nothing else. Runs for every store read. */
export function sanitizeDesktopPerformanceMetadata(value: unknown): PerformanceMetadata {
  // Built on first use: every window waits for the script that holds this module.
  nameSets ??= Object.entries(performanceNames()).map(([key, names]) => [key, new Set(names)]);
  const raw = asRecord(value);
  const kept: Record<string, unknown> = {};
  for (const [key, names] of nameSets) if (names.has(raw[key])) kept[key] = raw[key];
  if (within(raw.count, MAX_COUNT)) kept.count = Math.floor(raw.count);
  if (within(raw.bytes, MAX_COUNT)) kept.bytes = Math.floor(raw.bytes);
  if (typeof raw.cacheHit === 'boolean') kept.cacheHit = raw.cacheHit;
  return kept;
}
