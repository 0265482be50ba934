/*
 * Answers calls about a daily metric mirror while keeping none: SQL comes back as it was given,
 * the projection data is an empty map, and activating, purging and closing do nothing. Only the
 * account scope has content, read from the host anew on each call.
 */
import type { DailyMirrorScope } from '@shared/metrics/daily-mirror';
import type { StoreDatabase } from './connection';

/** What the daily metric mirror asks of the store around it. */
export interface DailyMirrorHost {
  account(): DailyMirrorScope | null;
  owner(): string | null;
  hasTable(name: string): boolean;
  pendingChangeTimestamps(table: string): ReadonlyMap<string, unknown>;
  clearSyncCursor(table: string): boolean;
  scopeRevision(): string;
  inputRevision(subject: string): string | null;
  recordDerivedClientChange(subject: string): void;
  recordDerivedGlobalChange(): void;
}

export class DailyMirror {
  constructor(
    readonly db: StoreDatabase,
    readonly host: DailyMirrorHost,
  ) {}

  dailyMirrorScope(): DailyMirrorScope | null {
    return this.host.account();
  }

  metricReadSql(sql: string): string {
    return sql;
  }

  dailyCache(): {
    activate(scope: DailyMirrorScope | null): void;
    confirmedProjectionData(ids: readonly string[]): ReadonlyMap<string, string>;
  } {
    // Whatever ids are asked for, the map is empty, so callers find no entry for any of them.
    return { activate: () => undefined, confirmedProjectionData: () => new Map() };
  }

  purgeMetricDailyMirror(_subject?: string, _keys?: readonly string[]): void {}

  close(): void {}
}
