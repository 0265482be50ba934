/*
 * Turns an unknown value into a typed performance batch, or into null. The version, both flags and
 * the samples decide whether it is accepted; a bad heap reading or an unknown screen is merely
 * left out. The result is built anew from checked fields, so other properties of the input don't
 * get through.
 */
import { isOneOf, isRecord } from '../core/guards';
import {
  hundredths,
  MAX_BYTES,
  MAX_PAGE_DURATION_MS,
  MAX_PAGE_SAMPLES,
  within,
} from '../performance/limits';
import type {
  DesktopRendererPerformanceBatch,
  HeapReading,
  PageOperation,
  PerformanceSample,
} from '../performance/timing';
import { DESKTOP_USAGE_SCREENS } from '../usage/screens';
import { sanitizeDesktopPerformanceMetadata } from './performance-metadata';

const pageOperations: readonly PageOperation[] = ['ui.navigation', 'ui.longtask', 'ui.action'];

function sampleOf(raw: unknown): PerformanceSample | null {
  if (!isRecord(raw)) return null;
  const { operation, durationMs, metadata } = raw;
  // The limit applies to the duration as given, before hundredths converts it.
  if (!isOneOf(pageOperations, operation) || !within(durationMs, MAX_PAGE_DURATION_MS)) return null;
  return {
    operation,
    durationMs: hundredths(durationMs),
    metadata: sanitizeDesktopPerformanceMetadata(metadata),
  };
}

function heapOf(raw: unknown): HeapReading | null {
  if (!isRecord(raw)) return null;
  const { usedBytes, totalBytes } = raw;
  // One figure out of range drops the pair, so a reading is never half filled.
  if (!within(usedBytes, MAX_BYTES) || !within(totalBytes, MAX_BYTES)) return null;
  return { usedBytes, totalBytes };
}

/** All or nothing: one bad sample refuses the whole batch. */
export function validateRendererPerformanceBatch(
  raw: unknown,
): DesktopRendererPerformanceBatch | null {
  if (!isRecord(raw) || raw.version !== 1) return null;
  const { heartbeat, visible, samples, screen } = raw;
  if (typeof heartbeat !== 'boolean' || typeof visible !== 'boolean') return null;
  // Comes before the mapping, so an oversized list costs no work per sample.
  if (!Array.isArray(samples) || samples.length > MAX_PAGE_SAMPLES) return null;
  const checked = samples.map(sampleOf).filter((sample) => sample !== null);
  // Bad samples became null and were filtered out: with one bad out of three, 2 < 3 refuses the
  // batch.
  if (checked.length < samples.length) return null;
  const heap = heapOf(raw.heap);
  return {
    version: 1,
    heartbeat,
    visible,
    samples: checked,
    ...(isOneOf(DESKTOP_USAGE_SCREENS, screen) && { screen }),
    ...(heap && { heap }),
  };
}
