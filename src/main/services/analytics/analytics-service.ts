/*
 * Takes a request for one client's figures to its result, reusing or sharing work where that is
 * allowed. A full computation passes through `#run`, which decides on sharing and retrying, and
 * ends in `#compute`, where the cache is asked, the rows are read and the result is stored and
 * perhaps published. Pillars, bridges and survey metrics take the shorter way through
 * `#narrowRead` and touch neither cache nor flights. Clearing raises the epochs that the scopes of
 * running jobs compare, so emptying the cache and ending the work that would refill it belong
 * together.
 */
import type { ClientAnalytics, InsightsPillarsPayload } from '@shared/analytics/client-analytics';
import type { GoalProgressBridgeResult } from '@shared/goals/progress-bridge';
import type { SurveyMetricsResult } from '@shared/surveys/survey-metrics';
import { type MirrorReader, mirrorReader } from '../persistence/reader/mirror-reader';
import { sdkStorage } from '../persistence/sdk-storage';
import { mainSdkService } from '../sdk/main-sdk-service';
import { CatalogReadSession } from './catalog-read-session';
import { computeClientBundle, type ProgressListener } from './client/client-bundle';
import { readSubject } from './client/consistency-rows';
import { computeBridges } from './client/goal-bridge';
import { computePillars } from './client/pillars';
import { computeSurveyMetrics } from './client/survey-metrics';
import { JobReads } from './job-reads';
import { analyticsReadScheduler } from './read-scheduler';
import { type ReadPremises, ReadScope, sessionPremises, withOneRetry } from './read-scope';
import { RevisionResultCache } from './revision-result-cache';
import { type AnalyticsRun, saveAnalyticsSnapshot } from './snapshot-publisher';

/**
 * A bound on the map of shared computations, not on the work: beyond it a computation still runs,
 * but others can't join it.
 */
const MAX_FLIGHTS = 64;

export interface ClientReadOptions {
  /** Only reads: it may share a running computation, and publishes no snapshot. */
  readonly liveRead?: boolean;
  /**
   * Skips only the lookup. The fresh result is still stored for later requests.
   */
  readonly skipCache?: boolean;
  /** The session's company when absent. */
  readonly companyId?: string;
}

export interface AnalyticsDependencies {
  readonly reader: MirrorReader;
  readonly premises: ReadPremises;
  readonly catalogRevision: () => string;
  readonly sessionCompanyId: () => string | null;
  readonly publish: (run: AnalyticsRun) => Promise<void>;
}

/**
 * A job has its company settled, so the cache key and the reads can't disagree if the session
 * changes meanwhile.
 */
interface ClientJob extends Omit<ClientReadOptions, 'companyId'> {
  readonly clientId: string;
  readonly companyId: string | null;
  readonly onProgress: ProgressListener;
}

/**
 * Computes one client's figures from the mirror. A computation ends as superseded as soon as the
 * account, the viewer's rights or the client's rows change underneath it.
 */
export class AnalyticsService {
  readonly #cache = new RevisionResultCache<ClientAnalytics>();
  readonly #flights = new Map<string, Promise<ClientAnalytics>>();
  /**
   * A client without an entry counts as 0. Entries stay even after `clearCache`, so an epoch never
   * returns to a value that an older job has seen.
   */
  readonly #clientEpochs = new Map<string, number>();
  #cacheEpoch = 0;
  /**
   * Rises with both kinds of clearing, so that `revision` also moves when just one client is
   * cleared.
   */
  #clearings = 0;

  constructor(private readonly deps: AnalyticsDependencies) {}

  /** The scope for a new job, which `clearCache` ends. */
  scope(): ReadScope {
    return new ReadScope(this.deps.premises, () => this.#cacheEpoch);
  }

  /** Like `scope`, but clearing that client's cache ends it as well. */
  clientScope(clientId: string): ReadScope {
    return new ReadScope(this.deps.premises, () => this.#epochOf(clientId));
  }

  /** Moves whenever a figure of any client may, except with the time of day. */
  revision(): string {
    const { identity, scopeRevision, inputRevision } = this.deps.premises;
    return JSON.stringify([identity(), scopeRevision(), inputRevision(), this.#clearings]);
  }

  /**
   * The scheduler is common to all jobs, while each call starts a new catalogue session.
   * `assertCurrent` is handed over detached from its scope and must work that way.
   */
  reads(scope: ReadScope): JobReads {
    const { reader, catalogRevision } = this.deps;
    return new JobReads(
      reader,
      analyticsReadScheduler,
      new CatalogReadSession(reader, catalogRevision),
      scope.assertCurrent,
    );
  }

  /** With `sharedReads` the client is part of a larger job, which does its own retrying. */
  async computeClientAnalytics(
    clientId: string,
    options: ClientReadOptions = {},
    onProgress: ProgressListener = () => {},
    sharedReads?: JobReads,
  ): Promise<ClientAnalytics> {
    const job = {
      ...options,
      clientId,
      companyId: options.companyId ?? this.deps.sessionCompanyId(),
      onProgress,
    };
    // A job that joins a running computation or hits the cache hears of no stages in between,
    // which is why completion is reported here and not by the computation.
    const analytics = await this.#run(job, sharedReads);
    onProgress({ stage: 'complete', percent: 100 });
    return analytics;
  }

  computeClientPillars(
    clientId: string,
    companyId?: string,
    summaryOnly = false,
  ): Promise<InsightsPillarsPayload> {
    // The session's company is looked up inside the callback, so a repeated attempt takes the one
    // that holds by then.
    return this.#narrowRead(async (reads) =>
      computePillars(
        reads,
        await readSubject(reads, clientId, companyId ?? this.deps.sessionCompanyId()),
        summaryOnly,
      ),
    );
  }

  computeBridges(
    clientId: string,
    companyId: string,
    rangeDays?: unknown,
  ): Promise<GoalProgressBridgeResult> {
    return this.#narrowRead((reads) => computeBridges(reads, clientId, companyId, rangeDays));
  }

  computeSurveyMetrics(
    clientId: string,
    companyId: string,
    rangeDays?: unknown,
  ): Promise<SurveyMetricsResult> {
    return this.#narrowRead((reads) => computeSurveyMetrics(reads, clientId, companyId, rangeDays));
  }

  /**
   * Emptying the cache isn't enough: a computation already running would put its old result back.
   * The raised epoch makes its scope fail first.
   */
  clearCache(): void {
    this.#cacheEpoch += 1;
    this.#clearings += 1;
    this.#cache.clear();
  }

  clearClientCache(clientId: string): void {
    this.#clientEpochs.set(clientId, (this.#clientEpochs.get(clientId) ?? 0) + 1);
    this.#clearings += 1;
    // Keys are client, space, company. The space keeps `c1` from also matching `c12`, and the
    // prefix covers the client under every company.
    this.#cache.deleteWhere((key) => key.startsWith(`${clientId} `));
  }

  /** For results that are not kept: only the account and its rights must hold to the end. */
  #narrowRead<T>(read: (reads: JobReads) => Promise<T>): Promise<T> {
    // Each attempt gets a new scope and new reads, so a second one doesn't inherit premises that
    // no longer hold.
    const attempt = () => read(this.reads(new ReadScope(this.deps.premises)));
    return withOneRetry(new ReadScope(this.deps.premises), attempt);
  }

  #epochOf(clientId: string): string {
    // With two clearings of the client this gives `0.2`, and after `clearCache` `1.2`: one
    // comparison notices either kind.
    return `${this.#cacheEpoch}.${this.#clientEpochs.get(clientId) ?? 0}`;
  }

  /** Exercises and staff roles are nobody's own rows, but the figures name and use them. */
  #watch(scope: ReadScope, clientId: string): string {
    return `${scope.watch(clientId)} ${this.deps.catalogRevision()}`;
  }

  #run(job: ClientJob, sharedReads?: JobReads): Promise<ClientAnalytics> {
    // A computation that publishes must not be shared, and one with `sharedReads` is bound to its
    // larger job, so both go straight to `#compute`.
    if (sharedReads || !job.liveRead) return this.#compute(job, sharedReads);
    if (job.skipCache) return this.#computeShared(job);
    return withOneRetry(this.clientScope(job.clientId), () => this.#computeShared(job));
  }

  /** Identical queries that overlap share one computation; those that join it get a copy. */
  async #computeShared(job: ClientJob): Promise<ClientAnalytics> {
    const { clientId, companyId, skipCache = false } = job;
    const scope = this.clientScope(clientId);
    // `skipCache` is part of the key because a caller who wants fresh figures must not join a
    // computation that may answer from the cache.
    const key = JSON.stringify([clientId, companyId, this.#watch(scope, clientId), skipCache]);
    const running = this.#flights.get(key);
    if (running) {
      const analytics = await running;
      // The computation checked its own scope, not this caller's, which may have ended during the
      // wait.
      scope.assertCurrent();
      return structuredClone(analytics);
    }
    // Nothing is awaited between the lookup and `set`, so two identical calls can't both start a
    // computation unnoticed.
    const flight = this.#compute(job);
    if (this.#flights.size >= MAX_FLIGHTS) return flight;
    this.#flights.set(key, flight);
    // Removed on failure too, or later callers would be handed the old error.
    return flight.finally(() => this.#flights.delete(key));
  }

  async #compute(job: ClientJob, sharedReads?: JobReads): Promise<ClientAnalytics> {
    const { clientId, companyId } = job;
    const startedAt = performance.now();
    const scope = this.clientScope(clientId);
    // The revision is taken before any row is read. A result is thus never filed under a revision
    // newer than its data.
    const [key, revision] = [`${clientId} ${companyId}`, this.#watch(scope, clientId)];
    const reads = sharedReads?.within(scope.assertCurrent) ?? this.reads(scope);
    await reads.checkpoint();
    const cached = job.skipCache ? null : this.#cache.get(key, revision);
    if (cached) return cached;

    const subject = await readSubject(reads, clientId, companyId);
    const analytics = await computeClientBundle(reads, subject, job.onProgress);
    // Must come before storing and publishing, since rows read before and after a change don't fit
    // together.
    scope.assertCurrent();
    // A partial result is good enough to show but is neither cached nor published, so the next
    // request reads again. A larger job is told that it is incomplete as well.
    if (!reads.isComplete) {
      if (sharedReads) sharedReads.isComplete = false;
      return analytics;
    }
    this.#cache.set(key, revision, analytics, subject.timeZone);
    if (job.liveRead) return analytics;

    await this.deps.publish({
      analytics,
      subject,
      inputRevision: this.deps.premises.inputRevision(clientId),
      durationMs: Math.round(performance.now() - startedAt),
      triggeredBy: job.skipCache ? 'refresh' : 'request',
      assertCurrent: scope.assertCurrent,
    });
    return analytics;
  }
}

export const analyticsService = new AnalyticsService({
  reader: mirrorReader,
  premises: sessionPremises,
  // Wrapped in functions so that the revision and the company are looked up at each use and not
  // once at start-up.
  catalogRevision: () => sdkStorage.getAnalyticsCatalogRevision(),
  sessionCompanyId: () => mainSdkService.getEffectiveTenantId(),
  publish: saveAnalyticsSnapshot,
});
