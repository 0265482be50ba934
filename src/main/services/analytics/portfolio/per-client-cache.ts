import type { AnalyticsService } from '../analytics-service';
import { readSubject, type Subject } from '../client/consistency-rows';
import type { JobReads } from '../job-reads';
import { RevisionResultCache } from '../revision-result-cache';

/**
 * Room for a whole company. Entries end with any change of the client's rows anyway; the hour only
 * bounds how far the rolling windows may lag behind the clock.
 */
const LIMITS = { maxEntries: 16_384, maxBytes: 64 * 1024 * 1024, ttlMs: 60 * 60_000 };

/** A checkpoint costs several times as much as a lookup. */
const HITS_PER_CHECKPOINT = 100;

interface Request {
  readonly clientId: string;
  readonly companyId: string;
  readonly skipCache?: boolean;
  /** Whatever else than the client's own rows the value depends on. */
  readonly sharedRevision?: string;
}

/** What each client adds to a figure over many, kept until that client's rows change. */
export class PerClientCache<Value> {
  readonly #values = new RevisionResultCache<Value>(LIMITS);
  #hits = 0;

  constructor(private readonly clients: Pick<AnalyticsService, 'clientScope'>) {}

  async read(
    { clientId, companyId, skipCache, sharedRevision = '' }: Request,
    sharedReads: JobReads,
    compute: (reads: JobReads, subject: Subject) => Promise<Value>,
  ): Promise<Readonly<Value>> {
    const scope = this.clients.clientScope(clientId);
    const [key, revision] = [`${clientId} ${companyId}`, scope.watch(clientId) + sharedRevision];
    const reads = sharedReads.within(scope.assertCurrent);
    const cached = skipCache ? null : this.#values.peek(key, revision);
    if (cached) {
      this.#hits += 1;
      if (this.#hits % HITS_PER_CHECKPOINT === 0) await reads.checkpoint();
      return cached;
    }

    const subject = await readSubject(reads, clientId, companyId);
    const value = await compute(reads, subject);
    scope.assertCurrent();
    if (reads.isComplete) this.#values.set(key, revision, value, subject.timeZone);
    return value;
  }

  clear(): void {
    this.#values.clear();
  }
}
