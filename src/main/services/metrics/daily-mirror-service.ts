import { forgetOldest } from '@shared/core/forget-oldest';
import { textOrNull } from '@shared/core/guards';
import { slices } from '@shared/core/slices';
import { addDays, earlierDay } from '@shared/days/civil-day';
import { todayInZone } from '@shared/days/client-day';
import { EMPTY_CHANGE_SET, type SyncChangeSet } from '@shared/sdk/change-set';
import { logger } from '../../logger';
import { announceChanges } from '../broadcast';
import type { MetricDailyRawChange } from '../persistence/daily-metrics/raw-changes';
import type { MetricDailySnapshot } from '../persistence/daily-metrics/snapshot';
import { type SdkStorageService, sdkStorage } from '../persistence/sdk-storage';
import { waitUntil } from '../sdk/retry-delay';
import { type Chunk, chunkKey } from './chunk';
import { RawRefreshQueue } from './raw-refresh-queue';
import { currentMetricReadContext, isSameContext, type MetricReadContext } from './read-context';
import { type DayRange, fetchSourceDays, SourceDaysNotOffered } from './source-days';

export const MAX_METRIC_HISTORY_DAYS = 760;
const CHUNK_DAYS = 31;
const CHUNKS_AT_ONCE = 4;
const FRESH_MS = 60_000;
const BACK_OFF_MS = 5 * 60_000;
const MAX_REMEMBERED = 256;

/** On `unavailable` the caller reads what the mirror holds already. */
export type MirrorOutcome = 'installed' | 'unavailable';

/** Holds until its time, and only while the client's inputs stay at the revision. */
interface Memory {
  readonly subject: string;
  readonly until: number;
  revision: string | null;
}

/** The client's inputs as they were when a request left. */
interface Asked {
  readonly subject: string;
  revision: string | null;
}

interface FreshChunk extends Memory {
  /** A chunk whose keys are all withheld is known without being covered. */
  readonly isCovered: boolean;
}

function remember<T>(memories: Map<string, T>, key: string, memory: T): void {
  memories.delete(key);
  memories.set(key, memory);
  forgetOldest(memories, MAX_REMEMBERED);
}

function chunksOf(from: string, to: string): DayRange[] {
  const chunks: DayRange[] = [];
  for (let start = from; start < to; start = addDays(start, CHUNK_DAYS))
    chunks.push({ from: start, to: earlierDay(addDays(start, CHUNK_DAYS), to) });
  return chunks;
}

const endpointKey = ({ baseUrl, actor, company }: MetricReadContext, subject: string): string =>
  JSON.stringify([baseUrl, actor, company, subject]);

/**
 * Keeps the server's daily sensor values cached for the clients that somebody looks at. New
 * values make the windows read again, so what was just fetched must be remembered as fresh, or they
 * would never stop asking.
 */
export class MetricDailyMirrorService {
  readonly #flights = new Map<string, Promise<MirrorOutcome>>();
  readonly #asked = new Set<Asked>();
  readonly #recent = new Map<string, FreshChunk>();
  readonly #unsupported = new Map<string, Memory>();
  readonly #rawRefresh: RawRefreshQueue;

  constructor(
    private readonly store: SdkStorageService,
    private readonly context: () => MetricReadContext | null,
    private readonly announce: (changes: SyncChangeSet) => void,
  ) {
    this.#rawRefresh = new RawRefreshQueue({
      store,
      context,
      refresh: async (subject, { from, to }) =>
        (await this.ensureOutcome(subject, from, to)) === 'installed',
    });
  }

  /** The client's today and at least so many days before it. */
  async ensureRecent(subject: string, days: number): Promise<void> {
    const today = todayInZone(textOrNull(this.store.getRowById('profiles', subject)?.timezone));
    const tomorrow = addDays(today, 1);
    // In whole chunks, so that screens which show different spans share their newest ones.
    const span = CHUNK_DAYS * Math.ceil((days + 1) / CHUNK_DAYS);
    const from = addDays(tomorrow, -Math.min(span, MAX_METRIC_HISTORY_DAYS + 1));
    await this.ensure(subject, from, tomorrow);
  }

  async ensure(subject: string, from: string, to: string): Promise<void> {
    await this.ensureOutcome(subject, from, to);
  }

  /** `to` is the first day after the range. */
  async ensureOutcome(subject: string, from: string, to: string): Promise<MirrorOutcome> {
    const context = this.context();
    if (!context || !from || this.#holds(this.#unsupported.get(endpointKey(context, subject)))) {
      return 'unavailable';
    }
    // Rewriting a query switches the cache to the current account.
    this.store.metricReadSql('SELECT data FROM metric_entries');
    for (const ranges of slices(chunksOf(from, to), CHUNKS_AT_ONCE)) {
      const outcomes = await Promise.all(
        ranges.map((range) => this.#ensureChunk({ context, subject, range })),
      );
      const isInstalled = outcomes.every((outcome) => outcome === 'installed');
      if (!isInstalled || !isSameContext(context, this.context())) return 'unavailable';
    }
    return 'installed';
  }

  queueRawChanges(changes: readonly MetricDailyRawChange[]): void {
    this.#rawRefresh.add(changes);
  }

  /** The server's values changed. Only the windows that show them will ask for them again. */
  invalidateReads(): void {
    this.#recent.clear();
    this.#unsupported.clear();
    this.store.invalidateMetricDailyReadViews();
    this.announce(EMPTY_CHANGE_SET);
  }

  dispose(): void {
    this.#rawRefresh.clear();
  }

  #holds(memory: Memory | undefined): boolean {
    return (
      memory !== undefined &&
      waitUntil(memory.until) > 0 &&
      memory.revision === this.store.getAnalyticsInputRevision(memory.subject)
    );
  }

  async #ensureChunk(chunk: Chunk): Promise<MirrorOutcome> {
    const { subject, range } = chunk;
    const key = chunkKey(chunk);
    const recent = this.#recent.get(key);
    const isEvicted =
      recent?.isCovered && !this.store.hasMetricDailyMirrorCoverage(subject, range.from, range.to);
    if (this.#holds(recent) && !isEvicted) return 'installed';

    const flight =
      this.#flights.get(key) ??
      this.#fetchWithRetry(chunk).finally(() => this.#flights.delete(key));
    this.#flights.set(key, flight);
    return flight;
  }

  async #fetchWithRetry(chunk: Chunk): Promise<MirrorOutcome> {
    const first = await this.#fetchChunk(chunk);
    const outcome = first === 'retry' ? await this.#fetchChunk(chunk) : first;
    return outcome === 'installed' ? outcome : 'unavailable';
  }

  /** `retry`: the client's inputs moved while the response was on its way. */
  async #fetchChunk(chunk: Chunk): Promise<MirrorOutcome | 'retry'> {
    const { subject, range } = chunk;
    const context = this.context();
    const asked = { subject, revision: this.store.getAnalyticsInputRevision(subject) };
    if (!context || asked.revision === null || !isSameContext(chunk.context, context))
      return 'unavailable';
    this.#asked.add(asked);
    try {
      const snapshot = await fetchSourceDays(context, subject, range);
      if (!isSameContext(context, this.context())) return 'unavailable';
      const hasMoved = this.store.getAnalyticsInputRevision(subject) !== asked.revision;
      // A refusal takes effect even if the values beside it are already out of date.
      this.#applyRefusals(context, subject, snapshot);
      return hasMoved ? 'retry' : await this.#install(context, subject, snapshot);
    } catch (error) {
      if (error instanceof SourceDaysNotOffered && isSameContext(context, this.context())) {
        const memory = { ...asked, until: Date.now() + BACK_OFF_MS };
        remember(this.#unsupported, endpointKey(context, subject), memory);
      }
      logger.info('[MetricDailyMirror] Daily values unavailable:', String(error));
      return 'unavailable';
    } finally {
      this.#asked.delete(asked);
    }
  }

  #applyRefusals(context: MetricReadContext, subject: string, snapshot: MetricDailySnapshot): void {
    if (snapshot.withheld.length === 0) return;
    const scope = { actorId: context.actor, companyId: context.company };
    const hasChanged = this.#keepingFresh(subject, () =>
      this.store.applyMetricDailyMirrorDenials(scope, subject, snapshot, context.generation),
    );
    if (hasChanged) this.announce(EMPTY_CHANGE_SET);
  }

  async #install(
    context: MetricReadContext,
    subject: string,
    snapshot: MetricDailySnapshot,
  ): Promise<MirrorOutcome | 'retry'> {
    const { store } = this;
    const expected = store.getAnalyticsInputRevision(subject);
    const held = store.getMetricDailyMirrorCoverage(subject);
    // Days that were cut in another zone no longer line up, so all are replaced at once.
    const isRebuild = held.some(({ timezone }) => timezone !== snapshot.subject_timezone);
    const snapshots = [snapshot];
    for (const { from_day: from, to_day: to } of isRebuild ? held : []) {
      if (snapshots.some((known) => known.from === from && known.to === to)) continue;
      const other = await fetchSourceDays(context, subject, { from, to });
      if (!isSameContext(context, this.context())) return 'unavailable';
      if (other.subject_timezone !== snapshot.subject_timezone) return 'unavailable';
      snapshots.push(other);
    }
    if (expected === null || store.getAnalyticsInputRevision(subject) !== expected) return 'retry';

    const scope = { actorId: context.actor, companyId: context.company };
    // A refusal hid the entries of every source, not only the sensors'.
    const isRefusalLifted = store
      .getMetricDailyMirrorDenials(subject)
      .some((key) => !snapshot.withheld.includes(key));
    this.#keepingFresh(subject, () =>
      store.installMetricDailyMirrorBatch(
        scope,
        subject,
        snapshots,
        expected,
        context.generation,
        isRebuild,
      ),
    );
    for (const { from, to, days } of snapshots) {
      remember(this.#recent, chunkKey({ context, subject, range: { from, to } }), {
        subject,
        until: Date.now() + FRESH_MS,
        revision: store.getAnalyticsInputRevision(subject),
        isCovered: Object.keys(days).length > 0,
      });
    }
    // Values that are shown already would make the open screens refetch for nothing.
    if (store.getAnalyticsInputRevision(subject) !== expected) {
      this.announce(
        isRefusalLifted ? EMPTY_CHANGE_SET : { ...EMPTY_CHANGE_SET, sensorsOnly: true },
      );
    }
    return 'installed';
  }

  /** Our own writes move the client's revision, but don't make the other chunks stale. */
  #keepingFresh<T>(subject: string, write: () => T): T {
    const before = this.store.getAnalyticsInputRevision(subject);
    const result = write();
    const after = this.store.getAnalyticsInputRevision(subject);
    for (const known of [...this.#recent.values(), ...this.#asked]) {
      if (known.subject === subject && known.revision === before) known.revision = after;
    }
    return result;
  }
}

export const metricDailyMirrorService = new MetricDailyMirrorService(
  sdkStorage,
  currentMetricReadContext,
  (changes) => announceChanges('metric_entries', changes),
);
