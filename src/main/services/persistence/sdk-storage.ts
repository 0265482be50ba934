import type { DailyMirrorScope } from '@shared/metrics/daily-mirror';
import type { PagedResult, PageParams, PageQuery } from '@shared/mirror/page-query';
import { isTableName } from '@shared/sdk/schema/tables';
import { logger } from '../../logger';
import { desktop } from '../../platform/current';
import type { DailyMirror } from './daily-metrics/daily-mirror';
import { DailyMirrorOperations } from './daily-metrics/daily-mirror-operations';
import { HealthAdmission } from './mirror/health-admission';
import { MirrorConnection } from './mirror/mirror-connection';
import type { MirrorDatabase } from './mirror/mirror-database';
import { type PageCacheUse, resizePageCache } from './mirror/open-connection';
import { openMirrorDatabase } from './mirror/open-mirror';
import { OpenStore } from './mirror/open-store';
import type { SqlPage } from './query/page-query';
import { clearLocalReadCaches, sqliteReadRevision } from './query/read-caches';
import type { TableMetadata } from './store/bookkeeping';
import * as bookkeeping from './store/bookkeeping';
import type { ClientSummaries } from './store/client-summaries';
import type { SqlValue, StoreDatabase } from './store/connection';
import type { KeptRowFilter, TakenOutbox } from './store/kept-outbox';
import * as keptOutbox from './store/kept-outbox';
import { createMirrorTable, ensureExpressionIndexes, hasTable } from './store/layout';
import { PageItems } from './store/page-items';
import { Pruner } from './store/pruning';
import type { MirrorRow } from './store/rows';
import { clearMirror } from './store/wipe';

export type { SqlValue, StoreDatabase } from './store/connection';
export type { KeptRow } from './store/kept-outbox';
export type { MirrorRow } from './store/rows';

export type EmbeddedRowsListener = (table: string, rows: readonly MirrorRow[]) => void;

/**
 * The one encrypted database of the main process: the mirror of the server's tables, the queues of
 * unsent work and the bookkeeping of synchronisation. The instance outlives its connection; signing
 * out wipes the content. Everything but `initialize` runs synchronously.
 */
export class SdkStorageService extends DailyMirrorOperations {
  readonly #admission = new HealthAdmission();
  readonly #pruner = new Pruner();
  readonly #mirrorConnection: MirrorConnection;
  #replacing: Promise<void> | null = null;
  /** Changes whenever queries may run for another user, or with other rights, than before. */
  #scope = 0;
  #account: () => DailyMirrorScope | null = () => null;
  #embeddedRowsChanged: EmbeddedRowsListener | null = null;

  constructor(openDatabase: () => Promise<MirrorDatabase>, warnsOfScans = () => true) {
    super();
    this.#mirrorConnection = new MirrorConnection({
      openDatabase,
      connect: (database) =>
        new OpenStore(database, {
          admission: this.#admission,
          warnsOfScans: warnsOfScans(),
          account: () => this.#account(),
          scopeRevision: () => this.getAnalyticsScopeRevision(),
          inputRevision: (client) => this.getAnalyticsInputRevision(client),
          healthStateStored: () => this.#outdateReads(),
          embeddedRowsChanged: (table, rows) => this.#embeddedRowsChanged?.(table, rows),
        }),
      released: () => this.#outdateReads(),
    });
  }

  // --- the connection ------------------------------------------------------

  /** Opens the database once. Callers that arrive meanwhile wait for the same opening. */
  initialize(): Promise<void> {
    return this.#mirrorConnection.open();
  }

  close(): void {
    this.#mirrorConnection.close();
  }

  get #open(): OpenStore | null {
    return this.#mirrorConnection.store;
  }

  /** Null while the store is closed. Services that keep tables of their own here use `sdkOutboxDb`. */
  get connection(): StoreDatabase | null {
    return this.#open?.db ?? null;
  }

  setPageCache(use: PageCacheUse): void {
    resizePageCache(this.#store.db, use);
  }

  get #store(): OpenStore {
    if (!this.#open) throw new Error('Storage not initialized');
    return this.#open;
  }

  protected override get openDailyMirror(): DailyMirror | null {
    return this.#open?.dailyMirror ?? null;
  }

  // --- the account ---------------------------------------------------------

  /** Who is signed in, as the server client knows it. */
  setAccountSource(source: () => DailyMirrorScope | null): void {
    this.#account = source;
  }

  /**
   * Binds the mirror to the signed-in user, once per session and before its first query. A mirror
   * that an earlier session of somebody else left behind is wiped, but for their unsent work; then
   * this returns true.
   */
  bindOwner(userId: string | null | undefined): boolean {
    const { owner } = this.#store;
    const previous = owner.get();
    if (!userId || userId === previous) return false;
    this.#scope += 1;
    if (previous) {
      logger.warn(
        `[SdkStorage] Mirror owner mismatch (was ${previous}, now ${userId}) — wiping stale mirror`,
      );
      this.clearAll({ keepOutboxFor: previous });
    }
    owner.set(userId);
    return previous !== null;
  }

  getMirrorOwner(): string | null {
    return this.#open?.owner.get() ?? null;
  }

  setMirrorOwner(userId: string): void {
    this.#open?.owner.set(userId);
  }

  /**
   * Whether the rows are what this user may see. A pull brings changes only, so a mirror from before
   * a promotion would lack what is new, and one from before a demotion keep what is not theirs.
   */
  isMirrorFor(userId: string, rights: string): boolean {
    const owner = this.getMirrorOwner();
    if (owner === null) return true;
    return owner === userId && (this.#store.owner.rights() ?? rights) === rights;
  }

  /** Call once the mirror is bound to its owner. */
  setMirrorRights(rights: string): void {
    this.#store.owner.setRights(rights);
  }

  // --- tables --------------------------------------------------------------

  /** Always true of a catalogued table while the store is open, so it says nothing about rows. */
  hasTable(name: string): boolean {
    return this.#open !== null && (isTableName(name) || hasTable(this.#open.db, name));
  }

  /** Every mirrored table has the same layout; the sample only names the intent. */
  createTableFromData(table: string, _sampleRow?: MirrorRow): void {
    createMirrorTable(this.#store.db, table);
  }

  ensureExpressionIndexes(table: string): void {
    if (this.#open) ensureExpressionIndexes(this.#open.db, table);
  }

  getStats(): { readonly tables: readonly bookkeeping.TableStats[] } {
    return { tables: bookkeeping.listMetadata(this.#store.db) };
  }

  // --- reads ---------------------------------------------------------------

  getRows(table: string, includeSoftDeleted = false, bypassHealthAdmission = false): MirrorRow[] {
    return this.#store.reads.getRows(table, includeSoftDeleted, bypassHealthAdmission);
  }

  /** Live rows whose `updated_at` is after `since`, oldest first. */
  getRowsSince(table: string, since: string): MirrorRow[] {
    return this.#store.reads.getRowsSince(table, since);
  }

  getRowById(table: string, id: string): MirrorRow | null {
    return this.#store.reads.getRowById(table, id);
  }

  /** The row exactly as stored, tombstones included, for writers that merge into it. */
  getRawRowById(table: string, id: string): MirrorRow | null {
    return this.#store.reads.getRawRowById(table, id);
  }

  /** Rows of a SELECT whose result has a `data` column. */
  getRowsSql(table: string, sql: string, values: readonly SqlValue[] = []): MirrorRow[] {
    return this.#store.reads.getRowsSql(table, sql, values);
  }

  getPageSql(table: string, page: SqlPage): PagedResult<MirrorRow> {
    return this.#store.reads.getPageSql(table, page);
  }

  /** Null when the page must be computed from all rows. */
  getBasicPageSql(table: string, params: PageParams): PagedResult<MirrorRow> | null {
    return this.#store.reads.getBasicPageSql(table, params);
  }

  /** Column tuples of an aggregate or join, neither validated nor admitted: trust no value. */
  rawSelect(
    sql: string,
    values: readonly SqlValue[] = [],
    physicalMaintenance = false,
  ): unknown[][] {
    return this.#store.reads.rawSelect(sql, values, physicalMaintenance);
  }

  /** Like `rawSelect`, but keyed by column name, and the statement runs exactly as written. */
  selectRecords(sql: string, values: readonly SqlValue[]): unknown[] {
    return this.#store.reads.selectRecords(sql, values);
  }

  /** The table or view that `selectRecords` must name to see what other queries see. */
  readSourceOf(table: string, people?: readonly unknown[], leavesOutSensors?: boolean): string {
    return this.#store.reads.sourceOf(table, people, leavesOutSensors);
  }

  /** In an unpackaged build, logs a statement that scans a large table, once. */
  warnIfScanning(sql: string, values: readonly SqlValue[]): void {
    this.#store.reads.warnIfScanning(sql, values);
  }

  /** The people whose rows health admission may drop; null when it could be anybody. */
  subjectsLosingRows(table: string): readonly string[] | null {
    return this.#store.reads.subjectsLosingRows(table);
  }

  /** The rows as a query would return them: without what health consent withholds. */
  admitRows(table: string, rows: MirrorRow[]): MirrorRow[] {
    return this.#store.reads.admit(table, rows);
  }

  canPageBeforeHealthAdmission(table: string, query?: PageQuery): boolean {
    const { reads } = this.#store;
    return query ? reads.canPageBy(table, query) : reads.canPage(table);
  }

  canFilterBeforeHealthAdmission(table: string, fields: readonly string[]): boolean {
    return this.#store.reads.canFilter(table, fields);
  }

  setHealthAdmission(...rules: Parameters<HealthAdmission['install']>): void {
    this.#admission.install(...rules);
  }

  /**
   * Equal values mean that no query result has changed, or none of these tables. Null within a
   * transaction, whose writes may still be undone.
   */
  getLocalReadRevision(tables?: readonly string[]): string | null {
    if (!this.#open) return null;
    const { db, writes } = this.#open;
    if (!tables) return sqliteReadRevision(db);
    return db.inTransaction ? null : writes.revisionOf(tables);
  }

  // --- writes --------------------------------------------------------------

  storeRows(table: string, rows: readonly MirrorRow[]): void {
    this.#store.writes.storeRows(table, rows);
  }

  /** For every row that came from the server; returns those that were written. */
  storeServerRows(...given: Parameters<OpenStore['writes']['storeServerRows']>): MirrorRow[] {
    return this.#store.writes.storeServerRows(...given);
  }

  /** `isRepeatable`: it holds nothing that the server could not send again, so no disk is awaited. */
  atomicWrite<T>(write: () => T, { isRepeatable = false } = {}): T {
    return this.#store.writes.atomicWrite(write, isRepeatable);
  }

  /**
   * Await it before each of many long steps. Steps run one at a time across all callers, and the
   * windows' requests are served in between.
   */
  async nextTurn(): Promise<void> {
    await this.#open?.log?.nextTurn();
  }

  deleteRows(table: string, ids: readonly string[], soft = true): void {
    this.#store.writes.deleteRows(table, ids, soft);
  }

  clearTable(table: string): void {
    this.#store.writes.clearTable(table);
  }

  /** Wipes the mirror. `keepOutboxFor` names the account whose unsent work must survive. */
  clearAll({ keepOutboxFor }: { readonly keepOutboxFor?: string } = {}): void {
    const { db, writes, owner } = this.#store;
    this.#outdateReads();
    writes.confirmed.clear();
    clearMirror(db, keepOutboxFor);
    owner.forget();
  }

  /**
   * Like `clearAll`, which takes seconds for a large mirror: this one starts a new file and deletes
   * the old. The store is closed for a moment, in which `initialize` waits.
   */
  async replaceAll(options: { readonly keepOutboxFor?: string } = {}): Promise<void> {
    while (this.#replacing) await this.#replacing;
    this.#replacing = this.#replaceOrEmpty(options.keepOutboxFor).finally(() => {
      this.#replacing = null;
    });
    await this.#replacing;
  }

  async #replaceOrEmpty(keepOutboxFor?: string): Promise<void> {
    if (await this.#mirrorConnection.replace('disk', keepOutboxFor)) return;
    try {
      this.clearAll({ keepOutboxFor });
    } catch (error) {
      // On a full disk there is room for neither an empty mirror nor the log of the emptying.
      logger.warn('[SdkStorage] Could not empty the mirror; deleting it:', error);
      if (!(await this.#mirrorConnection.replace('memory', keepOutboxFor))) throw error;
    }
  }

  fingerprintStoredRows(table: string, rows: readonly MirrorRow[]): Map<string, string> {
    return this.#open?.writes.fingerprintStoredRows(table, rows) ?? new Map();
  }

  /** The server has committed these workout rows as they are stored: older copies lose to them. */
  confirmWorkoutRows(table: string, ids: readonly string[]): void {
    this.#store.writes.confirmed.confirm(table, ids);
  }

  newerConfirmedWorkoutRow(table: string, incoming: MirrorRow): MirrorRow | null {
    return this.#store.writes.confirmed.newerThan(table, incoming);
  }

  /** The one listener for child rows that arrived inside their parents and changed. */
  onEmbeddedRowsChanged(listener: EmbeddedRowsListener): () => void {
    this.#embeddedRowsChanged = listener;
    return () => {
      if (this.#embeddedRowsChanged === listener) this.#embeddedRowsChanged = null;
    };
  }

  // --- bookkeeping of synchronisation --------------------------------------

  getMetadata(table: string): TableMetadata {
    return bookkeeping.getMetadata(this.#store.db, table);
  }

  setSyncCursor(table: string, cursor: string): void {
    if (this.#open) bookkeeping.setSyncCursor(this.#open.db, table, cursor);
  }

  getSyncCursor(table: string): string | null {
    return this.#open && bookkeeping.getSyncCursor(this.#open.db, table);
  }

  getAllSyncCursors(): Map<string, string> {
    return this.#open ? bookkeeping.getAllSyncCursors(this.#open.db) : new Map();
  }

  /** False when the cursor is still there: a transaction that relies on it must not go on. */
  clearSyncCursor(table: string): boolean {
    return this.#open !== null && bookkeeping.clearSyncCursor(this.#open.db, table);
  }

  clearSyncCursors(): void {
    if (this.#open) bookkeeping.clearSyncCursors(this.#open.db);
  }

  /** By row key, the time of the latest edit that the server doesn't know. */
  getPendingChangeTimestamps(table: string): Map<string, string> {
    return this.#open ? bookkeeping.getPendingChangeTimestamps(this.#open.db, table) : new Map();
  }

  getPendingOutboxCounts(): Map<string, number> {
    return this.#open ? bookkeeping.getPendingOutboxCounts(this.#open.db) : new Map();
  }

  // --- work kept over a forced sign-out ------------------------------------

  keepRowsFor(owner: string, source: string, rows: readonly MirrorRow[]): number {
    if (!this.#open || !owner || rows.length === 0) return 0;
    return keptOutbox.keepRowsFor(this.#open.db, owner, source, rows);
  }

  countKeptWorkFor(owner: string): number {
    return this.#open && owner ? keptOutbox.countKeptWorkFor(this.#open.db, owner) : 0;
  }

  countKeptOutboxRows(owner?: string): number {
    return this.#open ? keptOutbox.countKeptOutboxRows(this.#open.db, owner) : 0;
  }

  filterKeptRowsFor(owner: string, filter: KeptRowFilter): void {
    if (this.#open) keptOutbox.filterKeptRowsFor(this.#open.db, owner, filter);
  }

  /** The rows stay kept until `releaseKeptRows`. */
  takeKeptOutbox(userId: string): TakenOutbox {
    if (!this.#open || !userId) return { rows: [], discarded: 0 };
    return keptOutbox.takeKeptOutbox(this.#open.db, userId);
  }

  /** Call once the rows are safe in their queue. */
  releaseKeptRows(rows: readonly { readonly id: string }[]): void {
    if (this.#open) keptOutbox.releaseKeptRows(this.#open.db, rows);
  }

  get pageItems(): PageItems {
    return new PageItems(this.#store.db);
  }

  // --- what read models keep and compare ----------------------------------

  /** What was computed of each client; null while the store is closed. */
  get summaries(): ClientSummaries | null {
    return this.#open?.summaries ?? null;
  }

  getAnalyticsScopeRevision(): string {
    return String(this.#scope);
  }

  /** For what the figures of all clients depend on beside the rows. */
  outdateAnalytics(): void {
    this.#open?.revisions.recordDerivedGlobalChange();
  }

  /** Without a client, it moves whenever anybody's does. */
  getAnalyticsInputRevision(client?: string): string | null {
    return this.#open && `${this.#scope}:${this.#open.revisions.inputRevision(client)}`;
  }

  /**
   * Equal values mean that nobody's consents have changed, and that no health row of this person was
   * added or rewritten. Null while the store is closed.
   */
  getHealthRevision(person: string): string | null {
    return this.#open && `${this.#scope}:${this.#open.writes.healthRevisionOf(person)}`;
  }

  getAnalyticsCatalogRevision(): string {
    return `${this.#scope}:${this.#open?.revisions.catalogueRevision() ?? ''}`;
  }

  /** Consent or the set of clients changed: work that began before must not end in a result. */
  moveAnalyticsScope(): void {
    this.#scope += 1;
  }

  #outdateReads(): void {
    this.moveAnalyticsScope();
    clearLocalReadCaches();
  }

  // --- upkeep --------------------------------------------------------------

  /** Safe to call after every pass of the synchronisation; never throws. */
  maybePrune(): void {
    if (this.#open) this.#pruner.maybePrune(this.#open.db);
  }
}

/** The store of this process. Its folder is chosen by the time it opens, not when it loads. */
export const sdkStorage = new SdkStorageService(
  () => openMirrorDatabase(desktop().app.userData),
  () => !desktop().app.packaged,
);
