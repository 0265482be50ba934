/*
 * Applies the retention policy that a server response echoes to the mirrored readings, and undoes
 * it when a response reports a fallback. A policy deletes one bounded portion at once; if that
 * removed anything, a timer repeats the deletion until a round finds nothing left. Policy and rows
 * change in one transaction, and the read caches are emptied after it. Falling back also cancels
 * the pending round.
 */
import { logger } from '@main/logger';
import { announceChanges } from '@main/services/broadcast';
import { asRecord } from '@shared/core/guards';
import type { DailyMirrorScope } from '@shared/metrics/daily-mirror';
import { EMPTY_CHANGE_SET } from '@shared/sdk/change-set';
import { clearLocalReadCaches } from '../query/read-caches';
import { clearSyncCursor, unsentRowKeys } from '../store/bookkeeping';
import type { StoreDatabase } from '../store/connection';
import type { MetricDailyCache } from './daily-cache';
import { type DailyMirrorHost, isSameScope, ownersScope } from './daily-mirror-host';
import {
  parseSensorMirrorPolicy,
  type SensorMirrorPolicy,
  SensorMirrorPolicyStore,
} from './sensor-policy';

const METRICS = 'metric_entries';
const CLEANUP_PAUSE_MS = 25;

/** Keeps the raw sensor readings of the mirror within what the server still serves. */
export class SensorMirror {
  readonly #policies: SensorMirrorPolicyStore;
  #cleanup: NodeJS.Timeout | undefined;

  constructor(
    private readonly db: StoreDatabase,
    private readonly host: DailyMirrorHost,
    private readonly dailyCache: () => MetricDailyCache,
  ) {
    this.#policies = new SensorMirrorPolicyStore(db);
  }

  close(): void {
    clearTimeout(this.#cleanup);
    this.#cleanup = undefined;
  }

  /**
   * Returns the size of the first portion only; later rounds aren't counted. Without a scope or a
   * valid policy it is 0.
   */
  applyPolicy(response: unknown): number {
    const scope = ownersScope(this.host);
    const policy = parseSensorMirrorPolicy(response);
    if (!scope || !policy) return 0;
    this.dailyCache();
    const removed = this.#removeExcluded(scope, policy);
    // The revision is taken now and travels with the timer, so that a later round can tell whether
    // the scope still holds.
    if (removed > 0) this.#scheduleCleanup(scope, policy, this.host.scopeRevision());
    return removed;
  }

  /**
   * The server responded without a policy that it had honoured before: readings that were deleted
   * under it must come back. Happens once, since the policy is gone afterwards.
   */
  consumeFallback(response: unknown): boolean {
    const scope = asRecord(response).sensor_policy_fallback ? ownersScope(this.host) : null;
    if (!scope) return false;
    this.#policies.ensure();
    if (!this.#policies.read(scope.actorId, scope.companyId)) return false;
    const cache = this.dailyCache();
    this.db.transaction(() => {
      this.#policies.clear(scope.actorId, scope.companyId);
      cache.dropScope(scope);
      // Throwing rolls the transaction back: the policy stays stored, so a later fallback response
      // can try again.
      if (!clearSyncCursor(this.db, METRICS)) throw new Error('Metric cursor was not cleared');
      this.host.recordDerivedGlobalChange();
    })();
    // A waiting round still carries the old policy and would store it again.
    this.close();
    clearLocalReadCaches();
    return true;
  }

  #removeExcluded({ actorId, companyId }: DailyMirrorScope, policy: SensorMirrorPolicy): number {
    const removed = this.db.transaction(() => {
      this.#policies.ensure();
      // Read anew in each round, since changes may be queued during the pauses.
      const unsent = unsentRowKeys(this.db, METRICS);
      const count = this.#policies.apply(actorId, companyId, policy, unsent);
      if (count > 0) this.host.recordDerivedGlobalChange();
      return count;
    })();
    if (removed > 0) clearLocalReadCaches();
    return removed;
  }

  /** The rest goes in small rounds, so that other work finds the database free in between. */
  #scheduleCleanup(scope: DailyMirrorScope, policy: SensorMirrorPolicy, generation: string): void {
    // At most one round waits. Replacing it loses no limits, because `apply` merges each policy
    // with the stored one.
    this.close();
    this.#cleanup = setTimeout(() => {
      this.#cleanup = undefined;
      try {
        this.#cleanUp(scope, policy, generation);
      } catch (error) {
        const name = error instanceof Error ? error.name : 'unknown';
        logger.warn('[SdkStorage] Deferred sensor cache cleanup paused', name);
      }
    }, CLEANUP_PAUSE_MS).unref();
  }

  #cleanUp(scope: DailyMirrorScope, policy: SensorMirrorPolicy, generation: string): void {
    // The database may have been closed or the scope changed during the pause.
    if (!this.db.open || !isSameScope(this.host, scope, generation)) return;
    // With 2,500 expired readings and no omitted keys, `applyPolicy` deletes 1,000, the rounds
    // 1,000, 500 and 0, and the last one announces the change.
    if (this.#removeExcluded(scope, policy) > 0) this.#scheduleCleanup(scope, policy, generation);
    else announceChanges(METRICS, EMPTY_CHANGE_SET);
  }
}
