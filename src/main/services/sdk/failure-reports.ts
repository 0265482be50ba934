import { countEach } from '@shared/core/count-each';
import { isTransportNoiseMessage } from '@shared/sdk/transport-noise';
import { logger } from '../../logger';

/**
 * What the sync layer sends to the error-reporting service. The messages are fixed, so that every
 * occurrence lands under one issue; the details travel in `extra`.
 */

const SYNC_PASS_FAILURE_MESSAGE = '[SdkSync] Table sync failures during sync pass';
const SYNC_CONNECTIVITY_OUTAGE_MESSAGE =
  '[SdkSync] Sync has not reached the server for an extended period';
const SYNC_UNSENT_PARKED_MESSAGE = '[SdkSync] Queued changes moved to the unsent ledger';

export const UNSENT_REPORT_WINDOW_MS = 10_000;

/** An offline pass fails on every table there is. */
const MAX_REPORTED_TABLES = 10;

export type SyncFailureKind =
  'rate_limited' | 'route_missing' | 'server_fault' | 'transport' | 'other';

export interface SyncTableFailure {
  readonly table: string;
  readonly kind: SyncFailureKind;
  readonly message: string;
}

export interface ConnectivityOutage {
  readonly failedPasses: number;
  readonly outageMinutes: number;
  readonly tables: readonly string[];
}

/** A change that was moved to the unsent ledger. */
export interface ParkRecord {
  readonly table: string;
  readonly operation: string;
  readonly code: string;
  readonly attempts: number;
}

export interface ErrorReport {
  readonly message: string;
  readonly level: 'error';
  readonly extra: Readonly<Record<string, unknown>>;
}

const report = (message: string, extra: ErrorReport['extra']): ErrorReport => ({
  message,
  level: 'error',
  extra,
});

export const isConnectivityFailure = ({ message }: SyncTableFailure): boolean =>
  isTransportNoiseMessage(message);

/** A missing route means a server of another version, and connectivity has a report of its own. */
const reportableFailures = (failures: readonly SyncTableFailure[]): SyncTableFailure[] =>
  failures.filter((failure) => failure.kind !== 'route_missing' && !isConnectivityFailure(failure));

export function buildSyncPassFailureReport(
  context: string,
  failures: readonly SyncTableFailure[],
): ErrorReport | null {
  const kept = reportableFailures(failures);
  if (kept.length === 0) return null;
  const reasons = new Map<string, { kind: string; message: string; tables: string[] }>();
  for (const { table, kind, message } of kept) {
    const key = `${kind}::${message}`;
    const reason = reasons.get(key);
    if (reason) reason.tables.push(table);
    else reasons.set(key, { kind, message, tables: [table] });
  }
  return report(SYNC_PASS_FAILURE_MESSAGE, {
    context,
    failedTableCount: kept.length,
    failedTables: kept.map(({ table }) => table),
    reasons: [...reasons.values()],
  });
}

export function buildConnectivityOutageReport(
  context: string,
  { failedPasses, outageMinutes, tables }: ConnectivityOutage,
): ErrorReport {
  return report(SYNC_CONNECTIVITY_OUTAGE_MESSAGE, {
    context,
    failedPasses,
    outageMinutes,
    tables: tables.slice(0, MAX_REPORTED_TABLES),
  });
}

const countBy = (values: readonly string[]): Record<string, number> =>
  Object.fromEntries(countEach(values));

function buildUnsentParkedReport(parked: readonly ParkRecord[]): ErrorReport | null {
  if (parked.length === 0) return null;
  return report(SYNC_UNSENT_PARKED_MESSAGE, {
    parkedCount: parked.length,
    tables: [...new Set(parked.map(({ table }) => table))].slice(0, MAX_REPORTED_TABLES),
    codes: countBy(parked.map(({ code }) => code)),
    operations: countBy(parked.map(({ operation }) => operation)),
    maxAttempts: Math.max(0, ...parked.map(({ attempts }) => attempts)),
  });
}

type ReportSink = (report: ErrorReport) => void;

let sink: ReportSink | null = null;
let parked: ParkRecord[] = [];
let windowTimer: NodeJS.Timeout | undefined;

/** Who gets the reports of parked changes; without a sink they are logged. */
export function setUnsentParkedReportSink(next: ReportSink | null): void {
  sink = next;
}

/** Collects a parked change; those of ten seconds go out in one report. */
export function noteParked(record: ParkRecord): void {
  parked.push(record);
  windowTimer ??= setTimeout(flushUnsentParkedReport, UNSENT_REPORT_WINDOW_MS).unref();
}

export function flushUnsentParkedReport(): ErrorReport | null {
  clearTimeout(windowTimer);
  windowTimer = undefined;
  const built = buildUnsentParkedReport(parked);
  parked = [];
  if (!built) return null;
  if (sink) sink(built);
  else logger.warn(built.message, built.extra);
  return built;
}
