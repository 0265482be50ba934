import type { AnalyticsService } from '../analytics-service';
import { readSubject, type Subject } from '../client/consistency-rows';
import type { JobReads } from '../job-reads';
import { withOneRetry } from '../read-scope';
import { RevisionResultCache } from '../revision-result-cache';
import { sideBySide } from '../side-by-side';

/**
 * Room for a whole company. Entries end with any change of the client's rows anyway; the hour only
 * bounds how far the rolling windows may lag behind the clock.
 */
const LIMITS = { maxEntries: 16_384, maxBytes: 64 * 1024 * 1024, ttlMs: 60 * 60_000 };

/** A checkpoint costs several times as much as a lookup. */
const HITS_PER_CHECKPOINT = 100;

interface Request<Value> {
  readonly clientIds: readonly string[];
  readonly companyId: string;
  readonly skipCache?: boolean;
  /** Whatever else than the client's own rows the value depends on. */
  readonly sharedRevision?: string;
  readonly compute: (reads: JobReads, subject: Subject) => Promise<Value>;
  /** Called before the first client that must be computed, and after each. */
  readonly onProgress?: (done: number) => void;
}

/** What each client adds to a figure over many, kept until that client's rows change. */
export class PerClientCache<Value> {
  readonly #values = new RevisionResultCache<Value>(LIMITS);

  constructor(private readonly clients: Pick<AnalyticsService, 'clientScope'>) {}

  /** In the order of the clients. */
  async readAll(request: Request<Value>, job: JobReads): Promise<Readonly<Value>[]> {
    const { clientIds, skipCache, onProgress } = request;
    const values = new Map<string, Readonly<Value>>();
    const missing: string[] = [];
    for (const [position, clientId] of clientIds.entries()) {
      if (position % HITS_PER_CHECKPOINT === 0) await job.checkpoint();
      const value = skipCache ? null : this.#values.peek(...this.#keyOf(request, clientId));
      if (value) values.set(clientId, value);
      else missing.push(clientId);
    }
    if (missing.length > 0) onProgress?.(values.size);
    await sideBySide(job, missing, async (reads, clientId) => {
      values.set(clientId, await this.#compute(request, clientId, reads));
      onProgress?.(values.size);
    });
    return clientIds.map((clientId) => values.get(clientId)).filter((value) => value !== undefined);
  }

  clear(): void {
    this.#values.clear();
  }

  #keyOf({ companyId, sharedRevision = '' }: Request<Value>, clientId: string) {
    const state = this.clients.clientScope(clientId).watch(clientId);
    return [`${clientId} ${companyId}`, state + sharedRevision] as const;
  }

  /** A client whose rows change meanwhile is computed again, and the others are not. */
  #compute(request: Request<Value>, clientId: string, shared: JobReads): Promise<Value> {
    return withOneRetry(this.clients.clientScope(clientId), async () => {
      const scope = this.clients.clientScope(clientId);
      scope.watch(clientId);
      const [key, revision] = this.#keyOf(request, clientId);
      const reads = shared.within(scope.assertCurrent);
      const subject = await readSubject(reads, clientId, request.companyId);
      const value = await request.compute(reads, subject);
      scope.assertCurrent();
      if (reads.isComplete) this.#values.set(key, revision, value, subject.timeZone);
      return value;
    });
  }
}
