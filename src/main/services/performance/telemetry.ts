/**
 * The seams at which the application reports its speed and its use. Nothing samples or
 * records yet: timings run their work unmeasured and reports end here. Callers are written
 * against the final signatures, and none of these calls ever fails its caller.
 */
import type { DiagnosticPerformance } from '@shared/mirror/sync-diagnosis';
import { tableConfigs } from '@shared/sdk/generated/tables';

export type PerformanceMetadata = Readonly<Record<string, string | number | undefined>>;
export type PerformanceOutcome = 'ok' | 'error';
export type UsageProperties = Readonly<Record<string, string>>;

/** The table names that performance records may carry. */
export const DESKTOP_PERFORMANCE_TABLES: ReadonlySet<string> = new Set(
  tableConfigs.map((config) => config.table),
);

/** Starts timing an operation; the answer ends it, once. */
export function beginDesktopPerformance(
  _operation: string,
  _metadata: PerformanceMetadata = {},
): (outcome?: PerformanceOutcome) => void {
  return () => undefined;
}

/** Runs `work` timed as one operation and answers its result; a failure passes through. */
export function measureDesktopPerformance<T>(
  _operation: string,
  _metadata: PerformanceMetadata,
  work: () => T,
): T {
  return work();
}

/** Ends the measurement of the start-up: the first window is ready to show. */
export function finishPerformanceStartup(): void {}

/** The latest process sample, for the sync diagnosis; none while nothing samples. */
export const getSyncDiagnosticPerformance = (): DiagnosticPerformance | undefined => undefined;

export function reportMainUsageFeature(_feature: string, _properties: UsageProperties = {}): void {}

export function reportSignIn(_method: 'password' | 'otp' | 'magic_link'): void {}

/** The account and company that the events from now on belong to. */
export function usageAuthScope(_userId: string, _companyId: string | null): void {}

export function usageAuthLogout(): void {}

/** Whose error reports follow; null when nobody is signed in. */
export function reportingUser(_userId: string | null): void {}

export interface ReportOptions {
  readonly level?: 'warning' | 'error' | 'fatal';
  readonly tags?: Readonly<Record<string, string>>;
  readonly extra?: Readonly<Record<string, unknown>>;
}

export function reportMessage(_message: string, _options: ReportOptions = {}): void {}

export function reportException(_error: Error, _options: ReportOptions = {}): void {}

export interface StackFrame {
  readonly filename?: string;
  readonly function?: string;
  readonly lineno?: number;
  readonly colno?: number;
}

export interface ErrorEvent {
  readonly message: string;
  readonly level: 'warning' | 'error' | 'fatal';
  readonly contexts?: Readonly<Record<string, Readonly<Record<string, unknown>>>>;
  readonly exception?: {
    readonly type: string;
    readonly value: string;
    /** The outermost call first. */
    readonly frames: readonly StackFrame[];
  };
}

export function reportEvent(_event: ErrorEvent): void {}

export interface Breadcrumb {
  readonly category: string;
  readonly level: 'warning' | 'error';
  readonly message: string;
  readonly data?: Readonly<Record<string, unknown>>;
}

/** Travels with the next error report. */
export function addBreadcrumb(_breadcrumb: Breadcrumb): void {}
