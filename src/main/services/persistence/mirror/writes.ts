import { logger } from '@main/logger';
import { measureDesktopPerformance } from '@main/services/performance/telemetry';
import { jsonRecord } from '@shared/core/json-column';
import { subjectOf } from '@shared/health/health-scopes';
import { requiresHealthPolicy } from '@shared/health/health-tables';
import { feedOf } from '@shared/sdk/schema/references';
import { notifyMetricDailyRawChanges } from '../daily-metrics/raw-changes';
import type { AnalyticsInputRevisions, StoredChange } from '../store/analytics-revisions';
import { getPendingChangeTimestamps, updateMetadata } from '../store/bookkeeping';
import type { ClientSummaries } from '../store/client-summaries';
import { type Confirmation, ConfirmedWorkoutRows } from '../store/confirmed-workout-rows';
import type { StoreDatabase } from '../store/connection';
import {
  type ChildStore,
  extractEmbeddedKbModules,
  extractEmbeddedSupplementItems,
  extractEmbeddedWorkoutChildren,
  type ParentsOf,
} from '../store/embedded-children';
import { isMissingTable } from '../store/engine-errors';
import { isLater } from '../store/instants';
import { createMirrorTable, hasTable, isSafeTableName } from '../store/layout';
import { prepareOnce } from '../store/prepared-statements';
import {
  buildStorageRow,
  fingerprintRow,
  isNestedTooDeeply,
  type MirrorRow,
  parseRow,
  rowKeyFor,
  type StorageRow,
  withoutHiddenColumns,
} from '../store/rows';
import { partitionServerRows } from '../store/server-row-guards';
import { storedTexts } from '../store/stored-rows';
import { noticingDamage } from './damage';

const METRICS = 'metric_entries';
const HEALTH_STATE = '_legal_health_state';

/** What the store around a connection does when certain rows change. */
export interface WriteEffects {
  /** The consent state was stored: queries may return different results from now on. */
  healthStateStored(): void;
  /** The consent state was deleted: nothing derived from health data may stay either. */
  healthStateRemoved(): void;
  embeddedRowsChanged(table: string, rows: readonly MirrorRow[]): void;
  /** The outermost transaction of a write is over. */
  committed(): void;
}

/** The user whose consents a state holds, and the clients who ever changed what they share. */
const consentingPeople = ({ id, sharingVersions }: MirrorRow): string[] => [
  String(id),
  ...Object.keys(jsonRecord(sharingVersions)).map((key) => key.slice(0, key.indexOf('/'))),
];

/** What one open `atomicWrite` has gathered. */
interface WriteFrame {
  readonly metricChanges: StoredChange[];
  readonly childChanges: (readonly [table: string, rows: readonly MirrorRow[]])[];
  /** Confirmations that the write removed; a rollback restores them. */
  readonly released: Confirmation[];
}

/** One such row would fail its whole page, and with it every later pull of the table. */
function isStorable(table: string, row: MirrorRow): boolean {
  if (!isNestedTooDeeply(row)) return true;
  logger.warn(`[SdkStorage] Skipping ${table} row ${rowKeyFor(table, row)}: nested too deeply`);
  return false;
}

/**
 * Whether the child's own feed has brought a newer version while the response with its parent was
 * under way. That feed is past it and would not send it again.
 */
function isOvertaken(
  table: string,
  row: MirrorRow,
  storedText: string | undefined,
  parentsOf: ParentsOf,
): boolean {
  if (storedText === undefined || row.deleted_at || feedOf(table) !== table) return false;
  const stored = parseRow(storedText);
  // A restored parent brings its children back as they were before.
  const versions = stored.deleted_at ? [row, ...parentsOf(row)] : [row];
  return versions.every((version) => isLater(stored.updated_at, version?.updated_at));
}

/** Every write of one connection. Each operation is one transaction, or part of the open one. */
export class MirrorWrites implements ChildStore {
  readonly confirmed: ConfirmedWorkoutRows;
  /** How many rows of each table have changed. */
  readonly #changes = new Map<string, number>();
  /** How many health rows of each person were added or rewritten. */
  readonly #healthRows = new Map<string, number>();
  readonly #frames: WriteFrame[] = [];

  constructor(
    readonly db: StoreDatabase,
    private readonly revisions: AnalyticsInputRevisions,
    private readonly summaries: ClientSummaries,
    readonly getRawRowById: (table: string, id: string) => MirrorRow | null,
    private readonly effects: WriteEffects,
  ) {
    this.confirmed = new ConfirmedWorkoutRows(getRawRowById);
  }

  storeRows(table: string, rows: readonly MirrorRow[]): void {
    if (rows.length === 0) return;
    measureDesktopPerformance('storage.write', { table, count: rows.length }, () => {
      createMirrorTable(this.db, table);
      const changes = this.#operate(() => {
        const bindings = this.#bindings(table, rows);
        const changed = this.revisions.recordStores(table, bindings);
        this.#upsert(table, bindings);
        if (table === HEALTH_STATE) this.summaries.remove(rows.flatMap(consentingPeople));
        updateMetadata(this.db, table, rows);
        return changed;
      });
      this.#notifyMetricDailyChanges(changes);
      if (table === HEALTH_STATE) this.effects.healthStateStored();
      for (const row of rows) this.#releaseConfirmation(table, rowKeyFor(table, row));
    });
    logger.debug(`[SdkStorage] Stored ${rows.length} rows for ${table}`);
  }

  /**
   * Stores rows that came from the server, except where the local row is ahead: an edit that waits
   * to be sent, or a state that the server has confirmed since. Returns what was written. Of `merged`,
   * which is stored already, only what came inside is left to be stored.
   */
  storeServerRows(
    table: string,
    rows: readonly MirrorRow[],
    merged: Iterable<MirrorRow> = [],
  ): MirrorRow[] {
    const { applied } = partitionServerRows(
      rows.filter((row) => isStorable(table, row)).map((row) => withoutHiddenColumns(table, row)),
      getPendingChangeTimestamps(this.db, table),
      (key) => this.getRawRowById(table, key),
      (row) => rowKeyFor(table, row),
    );
    const written = applied.filter((row) => !this.confirmed.newerThan(table, row));
    this.storeRows(table, written);
    extractEmbeddedKbModules(this, table, [...written, ...merged]);
    if (table === 'workout_sessions') extractEmbeddedWorkoutChildren(this, written);
    if (table === 'supplement_plans') extractEmbeddedSupplementItems(this, written);
    return written;
  }

  storeChildren(table: string, rows: readonly MirrorRow[], parentsOf: ParentsOf = () => []): void {
    const before = this.fingerprintStoredRows(table, rows);
    const unsent = getPendingChangeTimestamps(this.db, table);
    const current = rows.filter((row) => {
      const stored = before.get(String(row.id));
      // A deletion that waits wins on the server, however new this version is.
      if (stored && unsent.has(String(row.id)) && parseRow(stored).deleted_at) return false;
      return !isOvertaken(table, row, stored, parentsOf);
    });
    const changed = this.storeServerRows(table, current).filter(
      (row) => before.get(String(row.id)) !== fingerprintRow(row),
    );
    if (changed.length > 0) this.#notifyChildChanges([[table, changed]]);
  }

  atomicWrite<T>(write: () => T, isRepeatable: boolean): T {
    const frame: WriteFrame = { metricChanges: [], childChanges: [], released: [] };
    this.#frames.push(frame);
    let result: T;
    try {
      result = isRepeatable ? this.#withoutFlush(write) : this.#transact(write);
    } catch (error) {
      this.#frames.pop();
      this.confirmed.restore(frame.released);
      throw error;
    }
    this.#frames.pop();
    this.#frames.at(-1)?.released.push(...frame.released);
    this.#notifyMetricDailyChanges(frame.metricChanges);
    this.#notifyChildChanges(frame.childChanges);
    return result;
  }

  deleteRows(table: string, ids: readonly string[], soft: boolean): void {
    for (const id of ids) this.#releaseConfirmation(table, id);
    if (ids.length === 0 || !isSafeTableName(table) || !hasTable(this.db, table)) return;
    const changes = this.#operate(() => {
      const changed = this.revisions.recordDeletes(table, ids, soft);
      if (soft) this.#markDeleted(table, ids);
      else {
        const remove = this.db.prepare(`DELETE FROM "${table}" WHERE id = ?`);
        for (const id of ids) remove.run(id);
      }
      this.#countChanges(table, ids.length);
      if (table === HEALTH_STATE) this.summaries.clear();
      return changed;
    });
    this.#notifyMetricDailyChanges(changes);
    if (table === HEALTH_STATE) this.effects.healthStateRemoved();
    logger.debug(`[SdkStorage] Deleted ${ids.length} rows from ${table} (soft=${soft})`);
  }

  /** Empties a table. A missing one is empty already; it never throws. */
  clearTable(table: string): void {
    this.confirmed.forgetTable(table);
    if (!isSafeTableName(table)) return;
    try {
      this.#transact(() => {
        this.revisions.recordClear(table);
        if (table === HEALTH_STATE) this.summaries.clear();
        this.db.exec(`DELETE FROM "${table}"`);
        this.#countChanges(table, 1);
        this.db.prepare('DELETE FROM _sync_metadata WHERE table_name = ?').run(table);
      });
      if (table === HEALTH_STATE) this.effects.healthStateRemoved();
      logger.info(`[SdkStorage] Cleared table: ${table}`);
    } catch (error) {
      if (!isMissingTable(error)) logger.error(`[SdkStorage] Could not clear ${table}:`, error);
    }
  }

  /** The stored text of the batch's rows; whatever can't be read counts as new. */
  fingerprintStoredRows(table: string, rows: readonly MirrorRow[]): Map<string, string> {
    const keys = rows.flatMap((row) => rowKeyFor(table, row) ?? []);
    if (keys.length === 0 || !isSafeTableName(table)) return new Map();
    try {
      return storedTexts(this.db, table, keys);
    } catch (error) {
      logger.warn(`[SdkStorage] Could not compare the stored rows of ${table}:`, error);
      return new Map();
    }
  }

  /** Equal values mean that no row of these tables has changed. */
  revisionOf(tables: readonly string[]): string {
    return tables.map((table) => this.#changes.get(table) ?? 0).join();
  }

  /** Equal values mean that no health row of this person was added or rewritten. */
  healthRevisionOf(person: string): number {
    return this.#healthRows.get(person) ?? 0;
  }

  /** Of an open `atomicWrite` it is a part: a savepoint of its own would copy every page that it changes. */
  #operate<T>(work: () => T): T {
    return this.#frames.length > 0 ? work() : this.#transact(work);
  }

  #transact<T>(work: () => T): T {
    const result = noticingDamage(() => this.db.transaction(work)());
    if (!this.db.inTransaction) this.effects.committed();
    return result;
  }

  /**
   * A power cut may lose such a write, as a whole and with it only others of its kind: the next
   * flushed commit makes all earlier ones durable, since they precede it in the log.
   */
  #withoutFlush<T>(work: () => T): T {
    if (this.db.inTransaction) return this.#transact(work);
    this.db.pragma('synchronous = NORMAL');
    try {
      return this.#transact(work);
    } finally {
      this.db.pragma('synchronous = FULL');
    }
  }

  #bindings(table: string, rows: readonly MirrorRow[]): StorageRow[] {
    return rows.flatMap((row) => {
      const binding = buildStorageRow(table, row);
      if (binding) return [binding];
      logger.warn(`[SdkStorage] Skipping ${table} row without a usable primary key`);
      return [];
    });
  }

  /**
   * In place: a replaced row would get a new row number, and pages read in that order. A row that
   * is stored already costs nothing, so that a whole download over a full table stays cheap.
   */
  #upsert(table: string, bindings: readonly StorageRow[]): void {
    const upsert = prepareOnce(
      this.db,
      `INSERT INTO "${table}" (id, data, updated_at, deleted_at) VALUES (?, ?, ?, ?)
        ON CONFLICT (id) DO UPDATE SET data = excluded.data, updated_at = excluded.updated_at,
          deleted_at = excluded.deleted_at, _indexed_at = datetime('now')
          WHERE (data, updated_at, deleted_at)
            IS NOT (excluded.data, excluded.updated_at, excluded.deleted_at)`,
    );
    const isHealth = requiresHealthPolicy(table);
    for (const { id, data, updatedAt, deletedAt, row } of bindings) {
      const { changes } = upsert.run(id, data, updatedAt, deletedAt);
      this.#countChanges(table, changes);
      if (!isHealth || changes === 0) continue;
      const person = subjectOf(table, row);
      this.#healthRows.set(person, this.healthRevisionOf(person) + 1);
    }
  }

  /** `updated_at` stays: it is the server's, and the delete has not reached it yet. */
  #markDeleted(table: string, ids: readonly string[]): void {
    const mark = this.db.prepare(
      `UPDATE "${table}" SET deleted_at = datetime('now'),
        data = json_set(data, '$.deleted_at', ?) WHERE id = ?`,
    );
    const now = new Date().toISOString();
    for (const id of ids) mark.run(now, id);
  }

  #countChanges(table: string, count: number): void {
    this.#changes.set(table, (this.#changes.get(table) ?? 0) + count);
  }

  #releaseConfirmation(table: string, id: string | null): void {
    const released = this.confirmed.release(table, id);
    if (released) this.#frames.at(-1)?.released.push(released);
  }

  /** Emitted once, after the outermost commit. */
  #notifyMetricDailyChanges(changes: readonly StoredChange[]): void {
    const frame = this.#frames.at(-1);
    if (frame) frame.metricChanges.push(...changes);
    else if (changes.length > 0) notifyMetricDailyRawChanges(METRICS, changes);
  }

  #notifyChildChanges(changes: WriteFrame['childChanges']): void {
    const frame = this.#frames.at(-1);
    if (frame) frame.childChanges.push(...changes);
    else for (const [table, rows] of changes) this.effects.embeddedRowsChanged(table, rows);
  }
}
