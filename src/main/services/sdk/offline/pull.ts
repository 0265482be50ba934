import type { SyncChangeSet } from '@shared/sdk/change-set';
import { PermissionChecker } from '@shared/sdk/permission-checker';
import { RESTORABLE_TABLES } from '@shared/sdk/recyclable';
import { embedsOf } from '@shared/sdk/schema/references';
import { askedColumnsOf } from '@shared/sdk/schema/tables';
import { logger } from '../../../logger';
import { RECORDS_FETCHED_MARK } from '../../persistence/reader/mirror-reader';
import type { MirrorRow } from '../../persistence/sdk-storage';
import { isLater } from '../../persistence/store/instants';
import { fingerprintRow, parseRow, rowKeyFor } from '../../persistence/store/rows';
import {
  preserveAbsentColumns,
  SYNC_DTO_ABSENT_COLUMNS,
} from '../../persistence/store/server-row-guards';
import { SENSOR_MIRROR_SYNC_OPTIONS } from '../sync-options';
import type { SyncPage } from '../table-client';
import { isBased } from './change/document-edits';
import { isDeletedHere } from './change/pending-change';
import { latest } from './change/stamps';
import type { ChangeQueue } from './change-queue';
import { fetchRecordsOfClients } from './clients-records';
import { editRulesOf } from './edits/rules-by-table';
import type { Merging } from './merging';
import { observeExchange } from './observations';
import type { PastKeeper } from './past-keeper';
import { createPendingProgramGuard, type PendingProgramGuard } from './program-guards';
import { CoalescingRunner } from './queues/coalescing-runner';
import type { Reconciler } from './reconcile';
import { partsIn } from './removal-basis';
import type { Removals } from './removals';
import { SliceSize } from './slice-size';
import type { AfterCommit, TableCore } from './table-core';

export interface PullResult {
  /** Rows that the server sent. */
  readonly received: number;
  readonly newCount: number;
  readonly updatedCount: number;
}

interface AppliedPage {
  readonly newCount: number;
  readonly updatedCount: number;
  /** The mirror's rows were reset: they have to be downloaded from the start. */
  readonly startOver: boolean;
}

export interface PullOptions {
  /** Replaces the repository's own announcement to the windows. */
  readonly announce?: (table: string, changes: SyncChangeSet) => void;
}

const PAGE_SIZE = 1000;
const SENSOR_TABLE = 'metric_entries';

/**
 * Tables whose deleted rows mean something: the recycle bin, revocations that were lifted, and
 * assignments of courses, each of which has one row for good.
 */
const NEEDS_DELETED_ROWS: ReadonlySet<string> = new Set([
  ...RESTORABLE_TABLES,
  'staff_scope_revocations',
  'kb_assignments',
]);

/** What is begun first is news once this column says that it is done. */
const FINISHED_BY: Readonly<Record<string, string | undefined>> = {
  survey_responses: 'submitted_at',
  meal_schedules: 'is_completed',
};

const NOTHING: PullResult = { received: 0, newCount: 0, updatedCount: 0 };

/** Downloads a table's changes page by page, one download at a time. */
export class Puller {
  private readonly runner = new CoalescingRunner<PullResult>();
  private readonly sliceSize = new SliceSize();
  /** Until when the server's rows were known before this pull, if the first download is over. */
  private knownUpTo: string | null = null;

  constructor(
    private readonly core: TableCore,
    private readonly reconciler: Reconciler,
    private readonly queue: ChangeQueue,
    private readonly merging: Merging,
    private readonly removals: Removals,
    private readonly past: PastKeeper,
  ) {}

  /** Resolves with the server's state as of the call, or later. */
  pull(options: PullOptions = {}): Promise<PullResult> {
    return this.runner.take(() => this.run(options));
  }

  private async run(options: PullOptions): Promise<PullResult> {
    const { account, deps, store, table } = this.core;
    this.core.assertWritable();
    if (!PermissionChecker.hasPermissionMultiRole(table, account.getUserRoles(), 'view')) {
      return NOTHING;
    }
    const generation = deps.pullGenerations.of(table);
    const isStale = () => this.core.isDisposed() || deps.pullGenerations.of(table) !== generation;
    const total = { received: 0, newCount: 0, updatedCount: 0 };
    const fetchedAt = store.getSyncCursor(RECORDS_FETCHED_MARK);
    // A table that was empty until now, or is downloaded again, has no cursor that says when.
    this.knownUpTo = fetchedAt && (this.core.pulledUpTo() || fetchedAt);
    for await (const { page, newCount, updatedCount } of this.storedPages(options, isStale)) {
      total.received += page.data.length;
      total.newCount += newCount;
      total.updatedCount += updatedCount;
    }
    if (isStale()) return total;
    // What follows the pull of many rows may take as long as a slice of them.
    if (total.received >= PAGE_SIZE) await store.nextTurn();
    if (isStale()) return total;
    observeExchange('download', account.getUserId(), account.getEffectiveTenantId());
    this.runAfterPull();
    return total;
  }

  /** Downloads and stores page after page, up to the last one or until the pull has gone stale. */
  private async *storedPages(
    options: PullOptions,
    isStale: () => boolean,
  ): AsyncGenerator<AppliedPage & { readonly page: SyncPage }, void> {
    const { store, table } = this.core;
    let cursor = store.getSyncCursor(table) ?? undefined;
    // Where rows are or have been, a full download has to bring the deletions too.
    const needsDeletedRows =
      cursor !== undefined ||
      this.knownUpTo !== null ||
      NEEDS_DELETED_ROWS.has(table) ||
      store.getMetadata(table).lastSyncAt !== null;
    let coming: Promise<SyncPage> | null = this.request(cursor, needsDeletedRows);
    while (coming) {
      const page: SyncPage = await coming;
      if (!isStale()) await fetchRecordsOfClients(this.core, page.data);
      if (isStale()) return;
      const following = (page.has_more && (page.next_cursor || page.cursor)) || undefined;
      const ahead = following && following !== cursor ? this.requestAhead(following) : null;
      const applied = await this.apply(page, options, isStale);
      if (!applied) return;
      yield { ...applied, page };
      cursor = applied.startOver ? undefined : following;
      coming = applied.startOver ? this.request(undefined, true) : ahead;
    }
  }

  /** Not awaited: what follows a pull may well ask for the next one. */
  private runAfterPull(): void {
    const { deps, table } = this.core;
    Promise.resolve(deps.hooks.afterPull?.(table)).catch((error) =>
      logger.error(`[SdkOfflineRepo] Work after the pull of ${table} failed:`, error),
    );
  }

  /** The next page is fetched while the current one is being stored. */
  private requestAhead(cursor: string): Promise<SyncPage> {
    // A row of the first page may be deleted before the last one has come.
    const page = this.request(cursor, true);
    // A failure reaches whoever awaits it, which may be nobody if the download ends first.
    page.catch(() => undefined);
    return page;
  }

  private request(cursor: string | undefined, includeSoftDeleted: boolean): Promise<SyncPage> {
    const { account, server, table } = this.core;
    return account.withAuthRetry(`Pull of ${table}`, () =>
      server.sync({
        ...(cursor !== undefined && { cursor }),
        limit: PAGE_SIZE,
        includeSoftDeleted,
        ...(table === SENSOR_TABLE && SENSOR_MIRROR_SYNC_OPTIONS),
      }),
    );
  }

  /**
   * Stores one page, in slices if it is large. The cursor moves with the last of them, so rows lost
   * to a power cut are fetched again. Null when the pull has gone stale.
   */
  private async apply(
    page: SyncPage,
    options: PullOptions,
    isStale: () => boolean,
  ): Promise<AppliedPage | null> {
    const { deps, store } = this.core;
    const total = { newCount: 0, updatedCount: 0, startOver: false };
    const waiting = [...page.data];
    do {
      await store.nextTurn();
      if (isStale()) return null;
      const startedAt = deps.now();
      const slice = this.sliceSize.take(waiting);
      const { received = (row: MirrorRow) => ({ ...row }) } = editRulesOf(this.core.table);
      const rows = slice.map((row) => this.withAbsentColumns(received(row)));
      const storeSlice = (after: AfterCommit) => {
        const { newCount, updatedCount } = this.storeRows(rows, options, after);
        total.newCount += newCount;
        total.updatedCount += updatedCount;
        if (waiting.length === 0) total.startOver = this.endPage(page);
      };
      this.core.commit(storeSlice, { isRepeatable: true });
      this.sliceSize.note(deps.now() - startedAt);
    } while (waiting.length > 0);
    return total;
  }

  /** Moves the cursor past the page, unless the download has to start over. */
  private endPage(page: SyncPage): boolean {
    const { store, table } = this.core;
    const startOver = table === SENSOR_TABLE && this.applySensorPolicy(page);
    const cursor = page.next_cursor || page.cursor;
    if (cursor && !startOver) store.setSyncCursor(table, cursor);
    return startOver;
  }

  private storeRows(rows: readonly MirrorRow[], { announce }: PullOptions, after: AfterCommit) {
    const { store, table } = this.core;
    const known = store.fingerprintStoredRows(table, rows);
    const before = (row: MirrorRow) => known.get(rowKeyFor(table, row) ?? '');
    const unconfirmedProgramOf = createPendingProgramGuard(store);
    const parts = this.askedParts(known.keys());
    this.removals.meet(rows);
    const free = rows.filter((row) => !this.isAheadHere(row, unconfirmedProgramOf));
    const merged = this.merging.meet(free, after);
    const wanted = free.filter((row) => !merged.has(row));
    const written = store.storeServerRows(table, wanted, merged);
    this.noteHeldBack(
      rows.filter((row) => !merged.has(row)),
      written,
    );
    const added = written.filter((row) => !before(row));
    const changed = written.filter((row) => !before(row) || before(row) !== fingerprintRow(row));
    for (const row of [...changed, ...merged]) this.keepPast(before(row), row, merged.has(row));
    for (const { part, row } of parts) {
      const next = store.getRawRowById(part, String(row.id));
      if (next) this.core.account.getOfflineRepo(part).past.keepPast(row, next);
    }
    const news = changed.filter((row) => this.isNews(before(row), row)).map(({ id }) => String(id));
    after.once('pulled', () => this.announce(changed, news, announce));
    // A row that was not here yet comes without the edits that wait for it.
    for (const row of written) this.queue.showAgain(rowKeyFor(table, row) ?? '', after);
    return { newCount: added.length, updatedCount: changed.length - added.length };
  }

  /** The past of a row that others have changed, also beneath an edit that waits here. */
  private keepPast(before: string | undefined, version: MirrorRow, isMerged: boolean): void {
    const { store, table } = this.core;
    if (!before || askedColumnsOf(table).length === 0) return;
    const [stored, { updated_at }] = [parseRow(before), version];
    const next = isMerged ? store.getRawRowById(table, String(stored.id)) : version;
    if (next && (isMerged || isLater(updated_at, stored.updated_at)))
      this.past.keepPast(stored, { ...next, updated_at });
  }

  /** What comes inside these rows, as it is stored so far, and has a past of its own. */
  private askedParts(ids: Iterable<string>) {
    const { store, table } = this.core;
    const parts = Object.values(embedsOf(table)).map(([part]) => part);
    return parts
      .filter((part) => askedColumnsOf(part).length > 0)
      .flatMap((part) =>
        [...ids].flatMap((id) => partsIn(store, table, id).map((row) => ({ part, row }))),
      );
  }

  /**
   * Versions that must not be shown whatever their stamp: of a row whose deletion waits, since a
   * deletion wins on the server, and our own earlier edit coming back while newer ones wait. So is
   * an edited row of a program whose adoption the server has stored but not yet confirmed to us.
   */
  private isAheadHere(row: MirrorRow, unconfirmedProgramOf: PendingProgramGuard): boolean {
    const { outbox, table } = this.core;
    const live = outbox.get(rowKeyFor(table, row) ?? '');
    if (!live) return false;
    if (isDeletedHere(live) || (live.earlier !== undefined && !isBased(live))) return true;
    return unconfirmedProgramOf(table, live.id) !== undefined;
  }

  /**
   * A version that waits behind a local change won't be sent again by itself, and the change may
   * turn out to be older than it.
   */
  private noteHeldBack(rows: readonly MirrorRow[], written: readonly MirrorRow[]): void {
    if (rows.length === written.length) return;
    const { ledger, outbox, table } = this.core;
    const stored = new Set(written.map((row) => rowKeyFor(table, row)));
    for (const row of rows) {
      const id = rowKeyFor(table, row);
      const stamp = row.updated_at;
      if (!id || stored.has(id) || typeof stamp !== 'string') continue;
      const live = outbox.get(id);
      const entry = live ? null : ledger.get(table, id);
      if (live) outbox.put({ ...live, heldBack: latest(live.heldBack, stamp) });
      if (entry) ledger.put({ ...entry, change: { ...entry.change, heldBack: stamp } });
    }
  }

  /** True when the mirror's sensor rows were reset and have to be downloaded from the start. */
  private applySensorPolicy(page: SyncPage): boolean {
    const { store } = this.core;
    store.applySensorMirrorPolicy(page);
    return store.consumeSensorMirrorFallback(page);
  }

  private withAbsentColumns(row: MirrorRow): MirrorRow {
    const { store, table } = this.core;
    if (!SYNC_DTO_ABSENT_COLUMNS[table]) return row;
    const key = rowKeyFor(table, row);
    return preserveAbsentColumns(table, row, key ? store.getRawRowById(table, key) : null);
  }

  /** A client who is taken over, a repair and a new installation bring rows that are long known. */
  private isNews(before: string | undefined, row: MirrorRow): boolean {
    if (!isLater(row.updated_at, this.knownUpTo)) return false;
    const step = FINISHED_BY[this.core.table];
    return before === undefined || (step !== undefined && !parseRow(before)[step]);
  }

  private announce(
    rows: readonly MirrorRow[],
    news: readonly string[],
    announce: PullOptions['announce'],
  ): void {
    if (rows.length === 0) return;
    if (announce) announce(this.core.table, this.reconciler.pulledChanges(rows, news));
    else this.reconciler.emitRendererChanges(rows, news);
  }
}
