import type { ServerRow, SyncChangeSet } from '@shared/sdk/change-set';
import { PermissionChecker } from '@shared/sdk/permission-checker';
import { logger } from '../../../logger';
import type { MirrorRow } from '../../persistence/sdk-storage';
import { fingerprintRow, rowKeyFor } from '../../persistence/store/rows';
import {
  preserveAbsentColumns,
  SYNC_DTO_ABSENT_COLUMNS,
} from '../../persistence/store/server-row-guards';
import { SENSOR_MIRROR_SYNC_OPTIONS } from '../sync-options';
import type { SyncPage } from '../table-client';
import type { ChangeQueue } from './change-queue';
import { observeExchange } from './observations';
import { isDeletedHere } from './pending-change';
import { pulledChanges, type Reconciler } from './reconcile';
import { RESTORABLE_TABLES } from './restorable';
import { selectMarked } from './row-marks';
import { latest } from './stamps';
import type { AfterCommit, TableCore } from './table-core';
import { Turns } from './turns';

export interface PullResult {
  /** Rows that the server sent. */
  readonly received: number;
  readonly newCount: number;
  readonly updatedCount: number;
}

export interface PullOptions {
  /** Takes the place of the repository's own announcement to the windows. */
  readonly announce?: (table: string, changes: SyncChangeSet) => void;
}

const PAGE_SIZE = 1000;
const SENSOR_TABLE = 'metric_entries';

/** Tables whose deleted rows mean something: the recycle bin, and revocations that were lifted. */
const NEEDS_DELETED_ROWS: ReadonlySet<string> = new Set([
  ...RESTORABLE_TABLES,
  'staff_scope_revocations',
]);

const NOTHING: PullResult = { received: 0, newCount: 0, updatedCount: 0 };

/** Downloads a table's changes page by page, one download at a time. */
export class Puller {
  private readonly turns = new Turns<PullResult>();

  constructor(
    private readonly core: TableCore,
    private readonly reconciler: Reconciler,
    private readonly queue: ChangeQueue,
  ) {}

  /** Answers what the server held at the time of the call, or later. */
  pull(options: PullOptions = {}): Promise<PullResult> {
    return this.turns.take(() => this.run(options));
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
    let cursor = store.getSyncCursor(table) ?? undefined;
    const isWhole = cursor === undefined;
    const needsDeletedRows = this.needsDeletedRows();
    for (;;) {
      // A row of the first page may be deleted before the last one has come.
      const page = await this.request(cursor, needsDeletedRows || cursor !== undefined);
      if (isStale()) return total;
      const applied = this.apply(page, options);
      total.received += page.data.length;
      total.newCount += applied.newCount;
      total.updatedCount += applied.updatedCount;
      const following = page.next_cursor || page.cursor;
      if (applied.startOver) {
        cursor = undefined;
      } else if (page.has_more && following && following !== cursor) {
        cursor = following;
      } else {
        break;
      }
    }
    if (isWhole) this.removeUnconfirmed();
    observeExchange('download', account.getUserId(), account.getEffectiveTenantId());
    this.runAfterPull();
    return total;
  }

  /** Rows that a whole download has not brought, after one of their changes was refused. */
  private removeUnconfirmed(): void {
    const { outbox, store, table } = this.core;
    if (!store.hasTable(table)) return;
    const ids = store
      .rawSelect(selectMarked(table, 'unconfirmed'), [], true)
      .map(([id]) => String(id));
    const gone = ids.filter((id) => !outbox.get(id));
    if (gone.length === 0) return;
    store.deleteRows(table, gone, false);
    this.core.announce({ inserts: [], updates: [], deletes: gone });
  }

  /** Not waited for: what follows a pull may well ask for the next one. */
  private runAfterPull(): void {
    const { deps, table } = this.core;
    Promise.resolve(deps.hooks.afterPull?.(table)).catch((error) =>
      logger.error(`[SdkOfflineRepo] Work after the pull of ${table} failed:`, error),
    );
  }

  /** A full download over rows that are there already has to bring the deletions too. */
  private needsDeletedRows(): boolean {
    const { store, table } = this.core;
    return (
      NEEDS_DELETED_ROWS.has(table) ||
      (store.hasTable(table) &&
        store.rawSelect(`SELECT 1 FROM "${table}" LIMIT 1`, [], true).length > 0)
    );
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

  /** Stores one page and moves the cursor, both or neither. */
  private apply(
    page: SyncPage,
    { announce }: PullOptions,
  ): { newCount: number; updatedCount: number; startOver: boolean } {
    const { store, table } = this.core;
    const rows = page.data.map((row) => this.withAbsentColumns({ ...row }));
    return this.core.commit((after) => {
      const known = store.fingerprintStoredRows(table, rows);
      const wanted = rows.filter((row) => !this.isAheadHere(row));
      const written = wanted.length > 0 ? store.storeServerRows(table, wanted) : [];
      this.noteHeldBack(rows, written);
      const changed = written.filter(
        (row) => known.get(rowKeyFor(table, row) ?? '') !== fingerprintRow(row),
      );
      after.once('pulled', () => this.announce(changed, announce));
      this.keepEditsOnTop(written, after);
      const startOver = table === SENSOR_TABLE && this.applySensorPolicy(page);
      const cursor = page.next_cursor || page.cursor;
      if (cursor && !startOver) store.setSyncCursor(table, cursor);
      const isNew = (row: MirrorRow) => !known.has(rowKeyFor(table, row) ?? '');
      const newCount = changed.filter(isNew).length;
      return { newCount, updatedCount: changed.length - newCount, startOver };
    });
  }

  /**
   * Versions that must not be shown whatever their stamp: of a row whose deletion waits, since a
   * deletion wins on the server, and our own earlier edit coming back while newer ones wait.
   */
  private isAheadHere(row: MirrorRow): boolean {
    const { outbox, table } = this.core;
    const live = outbox.get(rowKeyFor(table, row) ?? '');
    return isDeletedHere(live) || live?.earlier !== undefined;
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

  /** A row that was not here yet comes without the edits that wait for it. */
  private keepEditsOnTop(written: readonly MirrorRow[], after: AfterCommit): void {
    const { outbox, table } = this.core;
    if (outbox.size === 0) return;
    for (const row of written) {
      const id = rowKeyFor(table, row);
      if (id && outbox.get(id)) this.queue.showAgain(id, after);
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

  private announce(rows: readonly ServerRow[], announce: PullOptions['announce']): void {
    if (rows.length === 0) return;
    if (announce) announce(this.core.table, pulledChanges(rows));
    else this.reconciler.emitRendererChanges(rows);
  }
}
