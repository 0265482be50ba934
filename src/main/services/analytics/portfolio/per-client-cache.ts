import { isSameList } from '@shared/core/same-list';
import { slices } from '@shared/core/slices';
import type { AnalyticsService } from '../analytics-service';
import { readSubject, type Subject } from '../client/consistency-rows';
import type { JobReads } from '../job-reads';
import { withOneRetry } from '../read-scope';
import { RevisionResultCache } from '../revision-result-cache';
import { sideBySide } from '../side-by-side';
import type { KnownSummary, StoredSummaries } from './stored-summaries';

/**
 * Room for a whole company. Entries end with any change of the client's rows anyway; the hour only
 * bounds how far the rolling windows may lag behind the clock.
 */
const LIMITS = { maxEntries: 16_384, maxBytes: 64 * 1024 * 1024, ttlMs: 60 * 60_000 };

/** Whatever a client's time zone, their day changes on the edge of one of these. */
const QUARTER_HOUR_MS = 15 * 60_000;

/** A checkpoint costs several times as much as a lookup. */
const HITS_PER_CHECKPOINT = 100;

/** One transaction for so many, since each makes the windows' query caches stale. */
const STORED_TOGETHER = 256;

/** After a start each comes from the disk, which takes up to a millisecond. */
const RESTORED_TOGETHER = 16;

interface Request<Value> {
  readonly clientIds: readonly string[];
  readonly companyId: string;
  readonly skipCache?: boolean;
  /** Whatever else than the client's own rows the value depends on. */
  readonly sharedRevision?: string;
  readonly compute: (reads: JobReads, subject: Subject) => Promise<Value>;
  /** Awaited before any client is computed, with how many there are to compute. */
  readonly begin?: (missing: number) => Promise<unknown>;
  /** Called before the first client that must be computed, and after each. */
  readonly onProgress?: (done: number) => void;
}

type Key = readonly [key: string, revision: string];

interface Found<Value> {
  readonly state: string;
  readonly clientIds: readonly string[];
  readonly values: readonly Readonly<Value>[];
}

interface Computed<Value> {
  readonly clientId: string;
  readonly key: Key;
  readonly value: Value;
  readonly timeZone: string;
  readonly computedAt: number;
}

/** What each client adds to a figure over many, kept until that client's rows change. */
export class PerClientCache<Value> {
  readonly #values = new RevisionResultCache<Value>(LIMITS);
  readonly #running = new Map<string, Promise<Value>>();
  /** The clients whose summaries of an earlier run have been looked up. */
  readonly #restored = new Set<string>();
  #unstored: Computed<Value>[] = [];
  #last: Found<Value> | null = null;

  constructor(
    private readonly clients: Pick<AnalyticsService, 'clientScope' | 'revision'>,
    private readonly stored: StoredSummaries<Value> | null = null,
  ) {}

  /** In the order of the clients. It is the same list as before while none of them has changed. */
  async readAll(request: Request<Value>, job: JobReads): Promise<Found<Value>['values']> {
    const { clientIds, skipCache } = request;
    const state = this.#stateOf(request);
    const last = skipCache ? null : this.#last;
    if (last?.state === state && isSameList(last.clientIds, clientIds)) return last.values;
    const { values, isComplete } = await this.#readEach(request, job);
    if (isComplete && state === this.#stateOf(request)) this.#last = { state, clientIds, values };
    return values;
  }

  async #readEach(request: Request<Value>, job: JobReads) {
    const { clientIds, onProgress } = request;
    const { values, missing } = await this.findAll(request, job);
    if (missing.length > 0) await request.begin?.(missing.length);
    if (missing.length > 0) onProgress?.(values.size);
    await sideBySide(job, missing, async (reads, clientId) => {
      values.set(clientId, await this.#compute(request, clientId, reads));
      onProgress?.(values.size);
    });
    this.#store(request);
    const isKept = (clientId: string) => this.#values.peek(...this.#keyOf(request, clientId));
    return {
      values: clientIds
        .map((clientId) => values.get(clientId))
        .filter((value) => value !== undefined),
      /** A client of whom a query failed isn't kept. */
      isComplete: missing.every(isKept),
    };
  }

  /** What needn't be computed, and of whom the rest is. */
  async findAll(request: Request<Value>, job: JobReads) {
    const { clientIds, skipCache } = request;
    if (!skipCache) await this.#restore(request, job);
    const values = new Map<string, Readonly<Value>>();
    const missing: string[] = [];
    for (const [position, clientId] of clientIds.entries()) {
      if (position % HITS_PER_CHECKPOINT === 0) await job.checkpoint();
      const value = skipCache ? null : this.#values.peek(...this.#keyOf(request, clientId));
      if (value) values.set(clientId, value);
      else missing.push(clientId);
    }
    return { values, missing };
  }

  /** What the last computation of each client has found, even if it is out of date. */
  async findKnown(clientIds: readonly string[], job: JobReads): Promise<KnownSummary<Value>[]> {
    const known: KnownSummary<Value>[] = [];
    for (const some of slices(clientIds, RESTORED_TOGETHER))
      known.push(...(await job.run(() => this.stored?.read(some) ?? [])));
    return known;
  }

  clear(): void {
    this.#values.clear();
    this.#last = null;
    this.#unstored = [];
    this.#restored.clear();
    this.stored?.clear();
  }

  #stateOf({ companyId, sharedRevision }: Request<Value>): string {
    const quarterHour = Math.floor(Date.now() / QUARTER_HOUR_MS);
    return JSON.stringify([this.clients.revision(), companyId, sharedRevision, quarterHour]);
  }

  #keyOf({ companyId, sharedRevision = '' }: Request<Value>, clientId: string): Key {
    const state = this.clients.clientScope(clientId).watch(clientId);
    return [`${clientId} ${companyId}`, state + sharedRevision];
  }

  /** Takes over what an earlier run of the application has computed, once for each client. */
  async #restore(request: Request<Value>, job: JobReads): Promise<void> {
    const { stored } = this;
    if (!stored) return;
    const unknown = request.clientIds.filter((clientId) => !this.#restored.has(clientId));
    for (const clientIds of slices(unknown, RESTORED_TOGETHER)) {
      await job.run(() => {
        for (const summary of stored.read(clientIds, Date.now() - LIMITS.ttlMs)) {
          const { client, timeZone, computedAt } = summary;
          this.#values.adopt(...this.#keyOf(request, client), summary, timeZone, computedAt);
        }
      });
      for (const clientId of clientIds) this.#restored.add(clientId);
    }
  }

  /** A query that comes meanwhile joins the computation. */
  #compute(request: Request<Value>, clientId: string, shared: JobReads): Promise<Value> {
    const flight = JSON.stringify(this.#keyOf(request, clientId));
    const running = this.#running.get(flight);
    if (running) return running;
    const computing = this.#computeAnew(request, clientId, shared).finally(() =>
      this.#running.delete(flight),
    );
    this.#running.set(flight, computing);
    return computing;
  }

  /** A client whose rows change meanwhile is computed again, and the others are not. */
  #computeAnew(request: Request<Value>, clientId: string, shared: JobReads): Promise<Value> {
    return withOneRetry(this.clients.clientScope(clientId), async () => {
      const scope = this.clients.clientScope(clientId);
      scope.watch(clientId);
      const key = this.#keyOf(request, clientId);
      const reads = shared.within(scope.assertCurrent);
      const subject = await readSubject(reads, clientId, request.companyId);
      const value = await request.compute(reads, subject);
      scope.assertCurrent();
      if (!reads.isComplete) return value;
      const { timeZone, now: computedAt } = subject;
      this.#values.set(...key, value, timeZone);
      if (this.stored) this.#unstored.push({ clientId, key, value, timeZone, computedAt });
      if (this.#unstored.length >= STORED_TOGETHER) this.#store(request);
      return value;
    });
  }

  /** Only those whose rows are still the same: nothing would outdate the others any more. */
  #store(request: Request<Value>): void {
    const summaries = this.#unstored
      .filter(({ clientId, key }) => this.#keyOf(request, clientId)[1] === key[1])
      .map(({ clientId: client, ...summary }) => ({ client, ...summary }));
    this.#unstored = [];
    if (summaries.length > 0) this.stored?.store(summaries);
  }
}
