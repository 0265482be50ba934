/** The messages between the main thread and the watchdog. */
import type { PerformanceOutcome } from '@shared/performance/limits';
import type { PerformanceMetadata } from '@shared/performance/timing';
import type { Aggregate } from '../aggregates';
import type { ResourceSample } from '../incident-context';
import type { RingCatalogs } from '../ring/layout';

export const SLOW_KINDS = ['operation.slow', 'main.eventloop'] as const;
export const INCIDENT_KINDS = [...SLOW_KINDS, 'main.stall', 'renderer.hang'] as const;

/** As what incidents are reported. */
export const PERFORMANCE_SOURCE = 'desktop-performance';
export const PERFORMANCE_MESSAGE = 'Desktop performance incident';

export interface Incident {
  readonly kind: (typeof INCIDENT_KINDS)[number];
  readonly operation?: string;
  readonly metadata: PerformanceMetadata;
  readonly durationMs: number;
  /** The watched thread is running again. */
  readonly recovered: boolean;
  readonly context?: unknown;
}

export interface WatchdogData {
  readonly shared: SharedArrayBuffer;
  readonly directory: string;
  readonly catalogs: RingCatalogs;
  readonly logicalProcessors: number;
  /** Where the main thread's monotonic clock has its zero, on `systemClock`. */
  readonly clockOrigin: number;
}

/** The one monotonic clock that all threads share. */
export const systemClock = (): number => Number(process.hrtime.bigint()) / 1e6;

export interface SlowRecord extends Incident {
  readonly type: 'slow';
  readonly outcome: PerformanceOutcome;
  /** Somebody wants it back as an incident. */
  readonly report: boolean;
}

export type WatchdogRecord =
  | { readonly type: 'start' }
  | SlowRecord
  | { readonly type: 'resources'; readonly sample: ResourceSample; readonly health: object }
  | {
      readonly type: 'summary';
      readonly summary: number;
      readonly atMs: number;
      readonly aggregates: readonly Aggregate[];
    };

export interface WatchedWindow {
  readonly id: number;
  /** The last heartbeat, in the ring's time. */
  readonly at: number;
  readonly visible: boolean;
  readonly screen?: string;
}

export interface WatchdogBatch {
  readonly type: 'batch';
  readonly records: readonly WatchdogRecord[];
  readonly windows: readonly WatchedWindow[];
  readonly ack?: number;
}

export type ToWatchdog = WatchdogBatch | { readonly type: 'stop' };

export type FromWatchdog =
  | { readonly type: 'ready'; readonly writable: boolean }
  | { readonly type: 'unavailable' }
  | { readonly type: 'ack'; readonly ack: number }
  | { readonly type: 'incident'; readonly incident: Incident };
