/** What is told of a timing. */
import type { UsageScreen } from '../usage/screens';
import type { PerformanceOperation } from './limits';

export type NameKey = 'table' | 'channel' | 'screen' | 'catalog' | 'queue' | 'phase';

export interface PerformanceMetadata extends Readonly<Partial<Record<NameKey, string>>> {
  readonly count?: number;
  readonly bytes?: number;
  readonly cacheHit?: boolean;
}

/** Timings that a page takes itself; all others are the main process's own. */
export type PageOperation = Extract<PerformanceOperation, `ui.${string}`>;

export interface PerformanceSample {
  readonly operation: PageOperation;
  readonly durationMs: number;
  readonly metadata: PerformanceMetadata;
}

export interface HeapReading {
  readonly usedBytes: number;
  readonly totalBytes: number;
}

/** What a page measured of itself since its last report. */
export interface DesktopRendererPerformanceBatch {
  readonly version: 1;
  readonly heartbeat: boolean;
  readonly visible: boolean;
  readonly samples: readonly PerformanceSample[];
  readonly screen?: UsageScreen;
  /** Read by the bridge script; a page's own figure is never passed on. */
  readonly heap?: HeapReading;
}
