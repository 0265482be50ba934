import { randomUUID } from 'node:crypto';
import { isRecord, textOrNull } from '@shared/core/guards';
import { healthMediaFields, healthMediaReferences } from '@shared/health/health-redaction';
import { tableColumns } from '@shared/sdk/generated/tables';
import { logger } from '../../../logger';
import { guardAgainst, purgeHealthMediaCaches } from '../health/media-guard';
import { type MirrorRow, type SdkStorageService, sdkStorage } from '../sdk-storage';
import {
  PENDING_CHANGES,
  PENDING_DAY_OVERRIDES,
  PROGRAM_ADOPTIONS,
  STUDIO_COMMANDS,
  STUDIO_INSTANCE_DRAFTS,
  UNSENT_CHANGES,
} from '../store/queue-tables';
import { rowKeyFor } from '../store/rows';
import { closedScopeClients, openScopeMarkers, SCOPE_MARKER_TABLE } from './scope-markers';
import {
  COMPLETE_SCOPE_PURGE_PLAN,
  keysOf,
  matchesEntry,
  type ScopePlanEntry,
  type ScopeWalk,
} from './scope-plan';
import { isCovered, type Matches, withoutMatching } from './scoped-work';
import { contractOfStudioWork } from './studio-work';

/** The table name of a sync hint that orders a purge. */
export const SCOPE_PURGE_HINT = '__scope_purge';
const SCOPE_PURGE_LOG_TABLE = '_scope_purges';

type RowKeys = ReadonlyMap<string, readonly string[]>;
export type ScopePurgeListener = (table: string, matches: Matches) => void;
export type TableChanged = (table: string, keys: readonly string[]) => void;

export interface ScopePurgeResult {
  readonly deleted: RowKeys;
  /** Queued changes that were deleted with the rows. */
  readonly pendingDropped: number;
  /** Parked changes that were deleted with the rows. */
  readonly unsentDropped: number;
}

const listeners = new Set<ScopePurgeListener>();

/**
 * Called for every table that a purge touches, so that in-memory copies of its rows are dropped.
 */
export function onScopePurge(listener: ScopePurgeListener): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

/** The contracts table; reported at every purge, since listeners may know more of them. */
const CONTRACTS = 'client_contracts';

/** What belongs to some clients. */
interface ClientScope {
  /** Their rows in the mirror. */
  readonly found: RowKeys;
  /** Whether a row, or a change that waits for it, is theirs. */
  readonly matcherOf: (table: string) => Matches;
}

/** A listener that fails must not keep the others, and the windows, from forgetting the client. */
function tellListeners(tables: Iterable<string>, matcherOf: ClientScope['matcherOf']): void {
  for (const table of tables) {
    for (const listener of [...listeners]) {
      try {
        listener(table, matcherOf(table));
      } catch (error) {
        logger.error(`[ScopePurge] A listener failed on ${table}:`, error);
      }
    }
  }
}

export class ScopePurges {
  constructor(private readonly store: SdkStorageService) {}

  /** Deletes all that is cached of a client, together with the work still queued for them. */
  purge(
    clientId: string,
    selfId: string,
    contractIds: Iterable<string>,
    onTableChanged: TableChanged,
  ): ScopePurgeResult {
    const scope = this.scopeOf([clientId], contractIds);
    const { found, matcherOf } = scope;
    const touched = new Set([CONTRACTS, ...found.keys()]);
    const media = this.mediaOf(found);
    const dropped = this.store.atomicWrite(() => {
      const queued = this.dropQueued(matcherOf, touched);
      const parked = this.dropParked(matcherOf, touched);
      this.dropKept(selfId, matcherOf);
      this.store.purgeMetricDailyMirror(clientId);
      for (const [table, keys] of found) this.store.deleteRows(table, keys, false);
      if (found.size > 0) this.log(clientId, [...found.keys()]);
      return { pendingDropped: queued, unsentDropped: parked };
    });
    // Analytics that have read the rows must not end in a result.
    if (found.size > 0) this.store.moveAnalyticsScope();
    tellListeners(touched, matcherOf);
    // Their copies lie in the cache as ordinary files.
    if (media.length > 0) purgeHealthMediaCaches(guardAgainst(media));
    for (const [table, keys] of found) onTableChanged(table, keys);
    return { deleted: found, ...dropped };
  }

  /** The photos and videos that these rows show. */
  private mediaOf(found: RowKeys): string[] {
    return [...found].flatMap(([table, keys]) => {
      const columns = (tableColumns.get(table) ?? []).map(({ name }) => name);
      const shown = healthMediaFields.filter((field) => columns.includes(field));
      if (shown.length === 0) return [];
      const rows = this.store.rawSelect(
        `SELECT ${shown.map((field) => `json_extract(data, '$.${field}')`).join(', ')}
          FROM "${table}" WHERE id IN (SELECT value FROM json_each(?))`,
        [JSON.stringify(keys)],
        true,
      );
      return healthMediaReferences(rows);
    });
  }

  /** Acts on the markers: purges who was lost, and names what to download for who came back. */
  reconcile(
    selfId: string | null,
    onTableChanged: TableChanged,
  ): { purged: string[]; restoreTables: string[] } {
    if (!selfId) return { purged: [], restoreTables: [] };
    const markers = this.readAll(SCOPE_MARKER_TABLE);
    const open = openScopeMarkers(markers, selfId);
    const lost = this.holdsAny(selfId, open) ? [...open] : [];
    const purged = lost.flatMap(([client, contracts]) => {
      const result = this.purge(client, selfId, contracts, onTableChanged);
      const any = result.deleted.size + result.pendingDropped + result.unsentDropped > 0;
      return any ? [client] : [];
    });
    const closed = closedScopeClients(markers, selfId);
    const done = this.readAll(SCOPE_PURGE_LOG_TABLE).filter(({ client_id: client }) => {
      const id = textOrNull(client);
      return id !== null && closed.has(id) && !open.has(id);
    });
    return { purged, restoreTables: this.restore(done) };
  }

  /**
   * Names the tables that these purges emptied. Their cursors go with the entries of the log: a
   * table that forgets only the purge would never be whole again.
   */
  private restore(purges: readonly MirrorRow[]): string[] {
    const tables = purges
      .flatMap((purge): unknown[] => (Array.isArray(purge.tables) ? purge.tables : []))
      .filter((table): table is string => typeof table === 'string' && !table.startsWith('_'));
    const restored = [...new Set(tables)];
    if (purges.length === 0) return restored;
    this.store.atomicWrite(() => {
      for (const table of restored) {
        if (!this.store.clearSyncCursor(table)) throw new Error(`Cannot rewind ${table}`);
      }
      this.store.deleteRows(
        SCOPE_PURGE_LOG_TABLE,
        purges.map(({ id }) => String(id)),
        false,
      );
    });
    return restored;
  }

  /**
   * Markers stay open for as long as a client is lost, so nearly always there is nothing left to
   * purge; one walk for all of them is enough to find out.
   */
  private holdsAny(selfId: string, open: ReadonlyMap<string, ReadonlySet<string>>): boolean {
    if (open.size === 0) return false;
    const contracts = [...open.values()].flatMap((named) => [...named]);
    const { found, matcherOf } = this.scopeOf(open.keys(), contracts);
    // Work beside the mirror may have outlived an earlier purge.
    this.dropKept(selfId, matcherOf);
    tellListeners([CONTRACTS], matcherOf);
    return (
      found.size > 0 ||
      this.readAll(PENDING_CHANGES).some((row) => withoutMatching(row, matcherOf).dropped > 0) ||
      this.readAll(UNSENT_CHANGES).some((entry) => isCovered(entry, matcherOf))
    );
  }

  private scopeOf(clientIds: Iterable<string>, contractIds: Iterable<string>): ClientScope {
    const { found, walk } = this.collectClientScopeRows(new Set(clientIds), contractIds);
    const matcherOf = (table: string): Matches => {
      const keys = table === CONTRACTS ? walk.contracts : new Set(found.get(table));
      const entries = COMPLETE_SCOPE_PURGE_PLAN.filter((entry) => entry.table === table);
      return (id, data = {}) =>
        keys.has(id) || entries.some((entry) => matchesEntry(entry, data, walk));
    };
    return { found, matcherOf };
  }

  /** What the mirror holds of these clients. */
  private collectClientScopeRows(
    clients: ReadonlySet<string>,
    extraContractIds: Iterable<string>,
  ): { found: Map<string, string[]>; walk: ScopeWalk } {
    const walk: ScopeWalk = {
      clients,
      contracts: new Set([...extraContractIds, ...this.contractsOf(clients)]),
      parentKeys: new Map(),
    };
    const found = new Map<string, string[]>();
    for (const entry of COMPLETE_SCOPE_PURGE_PLAN) {
      const keys = this.select(entry, walk);
      walk.parentKeys.set(entry.table, new Set(keys));
      if (keys.length > 0) found.set(entry.table, keys);
    }
    return { found, walk };
  }

  private contractsOf(clients: ReadonlySet<string>): string[] {
    if (!this.store.hasTable(CONTRACTS)) return [];
    return this.store
      .rawSelect(
        `SELECT id FROM ${CONTRACTS}
          WHERE json_extract(data, '$.client_id') IN (SELECT value FROM json_each(?))`,
        [JSON.stringify([...clients])],
        true,
      )
      .map(([id]) => String(id));
  }

  /** SQLite finds the candidates by their links; the plan's own rule decides about each. */
  private select(entry: ScopePlanEntry, walk: ScopeWalk): string[] {
    const links = entry.links
      .map((link) => ({ column: link.column, keys: [...keysOf(link, walk)] }))
      .filter(({ keys }) => keys.length > 0);
    if (links.length === 0 || !this.store.hasTable(entry.table)) return [];
    const candidates = links.flatMap(({ column, keys }) =>
      this.store.rawSelect(
        `SELECT data FROM "${entry.table}"
          WHERE json_extract(data, '$.${column}') IN (SELECT value FROM json_each(?))`,
        [JSON.stringify(keys)],
        true,
      ),
    );
    const keys = candidates.flatMap(([data]) => {
      const row: unknown = JSON.parse(String(data));
      return isRecord(row) && matchesEntry(entry, row, walk) ? [rowKeyFor(entry.table, row)] : [];
    });
    return [...new Set(keys)].filter((key) => key !== null);
  }

  /** Every stored row, deleted ones too: a closed marker is a deleted row. */
  private readAll(table: string): MirrorRow[] {
    return this.store.hasTable(table) ? this.store.getRows(table, true, true) : [];
  }

  private log(clientId: string, tables: readonly string[]): void {
    this.store.storeRows(SCOPE_PURGE_LOG_TABLE, [
      { id: randomUUID(), client_id: clientId, tables },
    ]);
  }

  private dropQueued(matcherOf: (table: string) => Matches, touched: Set<string>): number {
    let dropped = 0;
    for (const row of this.readAll(PENDING_CHANGES)) {
      const left = withoutMatching(row, matcherOf);
      if (left.dropped === 0) continue;
      dropped += left.dropped;
      touched.add(String(row.table_name));
      this.store.storeRows(PENDING_CHANGES, [left.row]);
    }
    return dropped;
  }

  private dropParked(matcherOf: (table: string) => Matches, touched: Set<string>): number {
    const parked = this.readAll(UNSENT_CHANGES).filter((entry) => isCovered(entry, matcherOf));
    this.store.deleteRows(
      UNSENT_CHANGES,
      parked.map(({ id }) => String(id)),
      false,
    );
    for (const { table } of parked) touched.add(String(table));
    return parked.length;
  }

  /** Work that waits for this account's next sign-in follows the same rule. */
  private dropKept(selfId: string, matcherOf: (table: string) => Matches): void {
    this.store.filterKeptRowsFor(selfId, (source, row) => {
      if (source === UNSENT_CHANGES) return isCovered(row, matcherOf) ? null : row;
      if (source === PROGRAM_ADOPTIONS) return matcherOf(source)(String(row.id), row) ? null : row;
      if (source === STUDIO_COMMANDS || source === STUDIO_INSTANCE_DRAFTS) {
        return matcherOf(CONTRACTS)(contractOfStudioWork(row) ?? '') ? null : row;
      }
      if (typeof row.changes !== 'string') return row;
      const table = source === PENDING_DAY_OVERRIDES ? 'day_overrides' : undefined;
      return withoutMatching(row, matcherOf, table).row;
    });
  }
}

const purges = new ScopePurges(sdkStorage);

export const purgeClientScope = (
  clientId: string,
  selfId: string,
  contractIds: Iterable<string>,
  onTableChanged: TableChanged,
): ScopePurgeResult => purges.purge(clientId, selfId, contractIds, onTableChanged);

export const reconcileScopeMarkers = (selfId: string | null, onTableChanged: TableChanged) =>
  purges.reconcile(selfId, onTableChanged);
