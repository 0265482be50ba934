/** The one performance runtime of the process. Without it every call here costs nothing. */

import { sanitizeDesktopPerformanceMetadata } from '@shared/bridge/performance-metadata';
import { validateRendererPerformanceBatch } from '@shared/bridge/renderer-batch';
import type { DiagnosticPerformance } from '@shared/mirror/sync-diagnosis';
import {
  isDesktopPerformanceOperation,
  type PerformanceOperation,
} from '@shared/performance/limits';
import type { PerformanceMetadata } from '@shared/performance/timing';
import { type Finish, PerformanceRuntime, type RuntimeOptions } from './runtime';

const NOOP: Finish = () => {};

let runtime: PerformanceRuntime | null = null;
let hasStartedUp = false;

export function desktopPerformanceAllowed(
  packaged: boolean,
  technicalReporting: boolean,
  override: string | undefined,
): boolean {
  if (override === '0' || override === '1') return override === '1';
  return packaged && technicalReporting;
}

export function startDesktopPerformance(options: RuntimeOptions & { readonly enabled: boolean }) {
  if (runtime || !options.enabled) return;
  try {
    runtime = new PerformanceRuntime(options);
  } catch {
    // Without its watchdog the telemetry stays off.
  }
}

export function stopDesktopPerformance(): void {
  runtime?.stop();
  runtime = null;
}

export const isDesktopPerformanceEnabled = (): boolean => runtime !== null;
export const pauseDesktopPerformance = (): void => runtime?.pause();
export const resumeDesktopPerformance = (): void => runtime?.resume();

/** Waits for the watchdog for two seconds at most, and never fails. */
export const flushDesktopPerformance = (): Promise<void> => runtime?.flush() ?? Promise.resolve();

/** Starts timing an operation. Only the first call of the returned function counts. */
export function beginDesktopPerformance(
  operation: PerformanceOperation,
  metadata?: PerformanceMetadata,
): Finish {
  if (!runtime || !isDesktopPerformanceOperation(operation)) return NOOP;
  return runtime.begin(operation, sanitizeDesktopPerformanceMetadata(metadata));
}

/** Times `work`, up to the end of the promise if it returns one. */
export function measureDesktopPerformance<T>(
  operation: PerformanceOperation,
  metadata: PerformanceMetadata,
  work: () => T,
): T {
  if (!runtime) return work();
  const finish = beginDesktopPerformance(operation, metadata);
  try {
    const result = work();
    if (result instanceof Promise) {
      result.then(
        () => finish(),
        () => finish('error'),
      );
    } else finish();
    return result;
  } catch (error) {
    finish('error');
    throw error;
  }
}

/** The first window is ready to show. The monotonic clock has run since the process began. */
export function finishPerformanceStartup(): void {
  if (!hasStartedUp) runtime?.record('startup', { phase: 'startup' }, performance.now());
  hasStartedUp = true;
}

/** Returns whether the batch's samples were recorded. */
export function ingestRendererPerformance(raw: unknown, senderId: number): boolean {
  if (!runtime) return false;
  const batch = validateRendererPerformanceBatch(raw);
  return batch !== null && runtime.ingest(batch, senderId);
}

export const forgetDesktopPerformanceRenderer = (senderId: number): void =>
  runtime?.windows.forget(senderId);

export const getSyncDiagnosticPerformance = (): DiagnosticPerformance | undefined =>
  runtime?.resources.diagnosis();
