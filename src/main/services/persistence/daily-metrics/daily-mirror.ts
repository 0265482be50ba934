import type { DailyMirrorScope } from '@shared/metrics/daily-mirror';
import { clearLocalReadCaches } from '../query/read-caches';
import type { StoreDatabase } from '../store/connection';
import { hasTable } from '../store/layout';
import { ROWS } from './cache-schema';
import { type CoveredRange, MetricDailyCache } from './daily-cache';
import { type DailyMirrorHost, isSameScope, ownersScope } from './daily-mirror-host';
import { dailyMirrorReadSql } from './read-rewrite';
import { SensorMirror } from './sensor-mirror';
import type { MetricDailySnapshot } from './snapshot';
import { evidenceTime } from './timestamp';

/**
 * The store's side of the daily metric mirror, one per connection: queries of `metric_entries` see
 * the server's daily values, and those are written only for the account that they were fetched for.
 */
export class DailyMirror {
  readonly #cache: MetricDailyCache;
  readonly #sensors: SensorMirror;
  #ensuredSchema: unknown = null;

  constructor(
    private readonly db: StoreDatabase,
    private readonly host: DailyMirrorHost,
  ) {
    this.#cache = new MetricDailyCache(db);
    this.#sensors = new SensorMirror(db, host, () => this.dailyCache());
  }

  close(): void {
    this.#sensors.close();
  }

  dailyMirrorScope(): DailyMirrorScope | null {
    return this.host.account();
  }

  /** The connection's cache, with its tables and its view. */
  dailyCache(): MetricDailyCache {
    const schema = this.db.pragma('schema_version', { simple: true });
    if (schema !== this.#ensuredSchema) {
      this.#cache.ensure();
      // What a transaction creates may yet be undone, so only a settled schema is remembered.
      this.#ensuredSchema = this.db.inTransaction
        ? null
        : this.db.pragma('schema_version', { simple: true });
    }
    return this.#cache;
  }

  // --- reads -----------------------------------------------------------------

  /** The SQL to run for a query, so that it sees daily values where the account has them. */
  metricReadSql(sql: string): string {
    return /metric_entries/i.test(sql) && this.projects() ? dailyMirrorReadSql(sql) : sql;
  }

  /** Whether queries about these people, or about anybody, must see daily values. */
  projects(subjects?: readonly unknown[], leavesOutSensors?: boolean): boolean {
    const scope = ownersScope(this.host);
    if (!scope) return false;
    const cache = this.dailyCache();
    cache.activate(scope);
    return cache.hasProjection(subjects, leavesOutSensors);
  }

  /** The client's certified ranges, oldest first. */
  getMetricDailyMirrorCoverage(subject: string): readonly CoveredRange[] {
    const scope = ownersScope(this.host);
    return scope ? this.dailyCache().ranges(scope, subject) : [];
  }

  hasMetricDailyMirrorCoverage(subject: string, fromDay: string, toDay: string): boolean {
    const scope = ownersScope(this.host);
    if (!scope) return false;
    const cache = this.dailyCache();
    cache.touch(scope, subject);
    return cache.covers(scope, subject, fromDay, toDay);
  }

  /** The client's keys of which queries return nothing, since the server withholds them. */
  getMetricDailyMirrorDenials(subject: string): readonly string[] {
    const scope = ownersScope(this.host);
    return scope ? this.dailyCache().refusedKeys(scope, subject) : [];
  }

  /** The server's daily values changed: all cached results are stale. */
  invalidateMetricDailyReadViews(): void {
    clearLocalReadCaches();
  }

  // --- server responses ------------------------------------------------------

  /** Stores the keys that the server withholds; true when that changed anything. */
  applyMetricDailyMirrorDenials(
    scope: DailyMirrorScope,
    subject: string,
    { withheld, as_of }: MetricDailySnapshot,
    expectedScope: string,
  ): boolean {
    return this.#write(scope, expectedScope, (cache) => {
      const changed = cache.applyDenials(scope, subject, withheld, as_of) > 0;
      if (changed) this.host.recordDerivedClientChange(subject);
      return changed;
    });
  }

  /** Installs one snapshot beside what the client's cache holds. */
  installMetricDailyMirror(
    scope: DailyMirrorScope,
    subject: string,
    snapshot: MetricDailySnapshot,
    expectedRevision: string,
    expectedScope: string,
  ): number {
    return this.installMetricDailyMirrorBatch(
      scope,
      subject,
      [snapshot],
      expectedRevision,
      expectedScope,
      false,
    );
  }

  /**
   * Installs snapshots all or none, in place of the client's whole cache unless told otherwise. The
   * client's input revision moves only if queries return something else afterwards.
   */
  installMetricDailyMirrorBatch(
    scope: DailyMirrorScope,
    subject: string,
    snapshots: readonly MetricDailySnapshot[],
    expectedRevision: string,
    expectedScope: string,
    replaceSubject = true,
  ): number {
    return this.#write(scope, expectedScope, (cache, assertAccount) => {
      if (this.host.inputRevision(subject) !== expectedRevision) {
        throw new Error('Daily mirror inputs changed');
      }
      if (replaceSubject) {
        const [earliest] = snapshots.map(({ as_of }) => evidenceTime(as_of)).sort();
        if (earliest === undefined) throw new Error('Daily mirror rebuild has no snapshots');
        const withheld = snapshots.flatMap((snapshot) => snapshot.withheld);
        cache.assertReplacementFresh(scope, subject, earliest, withheld);
        cache.purge([subject], scope);
      }
      let isVisible = replaceSubject;
      let written = 0;
      for (const snapshot of snapshots) {
        // Again, since the purge has taken the refusals with it.
        if (cache.applyDenials(scope, subject, snapshot.withheld, snapshot.as_of) > 0)
          isVisible = true;
        const installed = cache.install(scope, subject, snapshot, assertAccount);
        isVisible ||= installed.isVisible;
        written += installed.written;
      }
      if (cache.enforceBudget(scope, subject) > 0) this.host.recordDerivedGlobalChange();
      if (isVisible) this.host.recordDerivedClientChange(subject);
      return written;
    });
  }

  /** One transaction, for the account that the work began with or not at all. */
  #write<T>(
    scope: DailyMirrorScope,
    expectedScope: string,
    work: (cache: MetricDailyCache, assertAccount: () => void) => T,
  ): T {
    const assertAccount = () => {
      if (!isSameScope(this.host, scope, expectedScope))
        throw new Error('Daily mirror account changed');
    };
    assertAccount();
    const cache = this.dailyCache();
    // What a write changes for queries is judged by what they see now.
    cache.activate(scope);
    return this.db.transaction(() => {
      const result = work(cache, assertAccount);
      assertAccount();
      return result;
    })();
  }

  // --- what may no longer be held ------------------------------------------------

  /** Deletes clients' daily values for the current account, or without a client everybody's. */
  purgeMetricDailyMirror(subject?: string | readonly string[], keys?: readonly string[]): void {
    if (!hasTable(this.db, ROWS)) return;
    const subjects = typeof subject === 'string' ? [subject] : subject;
    const scope = subjects && ownersScope(this.host);
    if (scope === null) return;
    const cache = this.dailyCache();
    // A range that outlived its days would hide the raw readings and show nothing in their place.
    this.db.transaction(() => cache.purge(subjects, scope, keys))();
    this.#recordPurge(subjects);
  }

  /** Deletes a client's daily values that an import contributed to. */
  purgeMetricDailyMirrorImport(subject: string, sourceType: string): void {
    if (!hasTable(this.db, ROWS)) return;
    this.dailyCache().purgeImport(subject, sourceType);
    this.#recordPurge([subject]);
  }

  #recordPurge(subjects: readonly string[] | undefined): void {
    if (subjects) this.host.recordDerivedClientChange(...subjects);
    else this.host.recordDerivedGlobalChange();
    clearLocalReadCaches();
  }

  // --- raw sensor readings ---------------------------------------------------------

  /**
   * Deletes raw readings that the server no longer mirrors; returns how many were deleted in this
   * call.
   */
  applySensorMirrorPolicy(response: unknown): number {
    return this.#sensors.applyPolicy(response);
  }

  /** True when the raw readings must be fetched again, since the server dropped its policy. */
  consumeSensorMirrorFallback(response: unknown): boolean {
    return this.#sensors.consumeFallback(response);
  }
}
