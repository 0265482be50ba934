import { randomUUID } from 'node:crypto';
import { asArray, asRecord, textOrNull, type UnknownRecord } from '@shared/core/guards';
import { slices } from '@shared/core/slices';
import { healthMediaFields, healthMediaReferences } from '@shared/health/health-redaction';
import { tableColumns } from '@shared/sdk/schema/tables';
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
import { ROWS_PER_STEP } from '../store/rows-per-step';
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
/** `dropped` are the changes of whatever table that waited for the server and went with the rows. */
export type ScopePurgeListener = (
  table: string,
  matches: Matches,
  dropped: readonly DroppedChange[],
) => void;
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

/** Tells of each table whether a row, or a change that waits for it, belongs to some clients. */
type MatcherOf = (table: string) => Matches;

const parkedChange = ({ table, change }: MirrorRow): DroppedChange => ({
  table: String(table),
  change: asRecord(change),
});

const matcherFor =
  (walk: ScopeWalk, found: RowKeys): MatcherOf =>
  (table) => {
    const keys = table === CONTRACTS ? walk.contracts : new Set(found.get(table));
    const entries = COMPLETE_SCOPE_PURGE_PLAN.filter((entry) => entry.table === table);
    return (id, data = {}) =>
      keys.has(id) || entries.some((entry) => matchesEntry(entry, data, walk));
  };

export interface DroppedChange {
  readonly table: string;
  readonly change: UnknownRecord;
}

/** A listener that fails must not keep the others, and the windows, from forgetting the client. */
function tellListeners(
  tables: Iterable<string>,
  matcherOf: MatcherOf,
  dropped: readonly DroppedChange[] = [],
): void {
  for (const table of tables) {
    for (const listener of [...listeners]) {
      try {
        listener(table, matcherOf(table), dropped);
      } catch (error) {
        logger.error(`[ScopePurge] A listener failed on ${table}:`, error);
      }
    }
  }
}

export class ScopePurges {
  constructor(private readonly store: SdkStorageService) {}

  /**
   * Deletes all that is cached of a client, together with the work still queued for them: the work at
   * once, the rows in short steps between which other work may run.
   */
  *purge(
    clientId: string,
    selfId: string,
    contractIds: Iterable<string>,
    onTableChanged: TableChanged,
  ): Generator<void, ScopePurgeResult> {
    const walk = this.walkFor([clientId], contractIds);
    const found = new Map<string, readonly string[]>();
    for (const [table, keys] of this.collectClientScopeRows(walk)) {
      if (keys.length > 0) found.set(table, keys);
      yield;
    }
    const matcherOf = matcherFor(walk, found);
    const touched = new Set([CONTRACTS, ...found.keys()]);
    const media = this.mediaOf(found);
    const { queued, parked, kept } = this.store.atomicWrite(() => {
      const work = {
        queued: this.dropQueued(matcherOf),
        parked: this.dropParked(matcherOf),
        kept: this.dropKept(selfId, matcherOf),
      };
      this.store.purgeMetricDailyMirror(clientId);
      if (found.size > 0) this.log(clientId, [...found.keys()]);
      return work;
    });
    const dropped = [...queued, ...parked, ...kept];
    for (const { table } of dropped) touched.add(table);
    tellListeners(touched, matcherOf, dropped);
    // Their copies lie in the cache as ordinary files.
    if (media.length > 0) purgeHealthMediaCaches(guardAgainst(media));
    // Parents last: without them, nothing would lead to what a quit has left of their children.
    for (const [table, keys] of [...found].reverse()) {
      for (const some of slices(keys, ROWS_PER_STEP)) {
        // The marker stays open, so whatever a power cut undoes is found again.
        this.store.atomicWrite(() => this.store.deleteRows(table, some, false), {
          isRepeatable: true,
        });
        onTableChanged(table, some);
        yield;
      }
    }
    // Analytics that have read the rows must not end in a result.
    if (found.size > 0) this.store.moveAnalyticsScope();
    return { deleted: found, pendingDropped: queued.length, unsentDropped: parked.length };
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

  /**
   * Acts on the markers: purges who was lost, in short steps, and names what to download for who came
   * back.
   */
  *reconcile(
    selfId: string | null,
    onTableChanged: TableChanged,
  ): Generator<void, { purged: string[]; restoreTables: string[] }> {
    if (!selfId) return { purged: [], restoreTables: [] };
    const markers = this.readAll(SCOPE_MARKER_TABLE);
    const open = openScopeMarkers(markers, selfId);
    const lost = this.holdsAny(selfId, open) ? [...open] : [];
    const purged: string[] = [];
    for (const [client, contracts] of lost) {
      const result = yield* this.purge(client, selfId, contracts, onTableChanged);
      if (result.deleted.size + result.pendingDropped + result.unsentDropped > 0)
        purged.push(client);
    }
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
      .flatMap((purge) => asArray(purge.tables))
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
    const walk = this.walkFor(open.keys(), contracts);
    for (const [, keys] of this.collectClientScopeRows(walk)) if (keys.length > 0) return true;
    // Work beside the mirror may have outlived an earlier purge.
    const matcherOf = matcherFor(walk, new Map());
    const dropped = this.dropKept(selfId, matcherOf);
    tellListeners(new Set([CONTRACTS, ...dropped.map(({ table }) => table)]), matcherOf, dropped);
    return (
      this.readAll(PENDING_CHANGES).some(
        (row) => withoutMatching(row, matcherOf).dropped.length > 0,
      ) || this.readAll(UNSENT_CHANGES).some((entry) => isCovered(entry, matcherOf))
    );
  }

  private walkFor(clientIds: Iterable<string>, extraContractIds: Iterable<string>): ScopeWalk {
    const clients = new Set(clientIds);
    const contracts = new Set([...extraContractIds, ...this.contractsOf(clients)]);
    return { clients, contracts, parentKeys: new Map() };
  }

  /** The keys of what the mirror holds of these clients, table by table. */
  private *collectClientScopeRows(walk: ScopeWalk): Generator<[table: string, keys: string[]]> {
    for (const entry of COMPLETE_SCOPE_PURGE_PLAN) {
      const keys = this.select(entry, walk);
      walk.parentKeys.set(entry.table, new Set(keys));
      yield [entry.table, keys];
    }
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

  /** `matchesEntry` for stored rows, of which a client may have thousands. */
  private select({ table, links, keepWhen }: ScopePlanEntry, walk: ScopeWalk): string[] {
    if (!this.store.hasTable(table)) return [];
    const isClients = keepWhen ? `AND json_type(data, '$.${keepWhen}') IS NOT 'true'` : '';
    const found = links.flatMap((link) => {
      const keys = [...keysOf(link, walk)];
      if (keys.length === 0) return [];
      return this.store.rawSelect(
        `SELECT id FROM "${table}"
          WHERE json_extract(data, '$.${link.column}') IN (SELECT value FROM json_each(?)) ${isClients}`,
        [JSON.stringify(keys)],
        true,
      );
    });
    return [...new Set(found.map(([id]) => String(id)))];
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

  private dropQueued(matcherOf: MatcherOf): DroppedChange[] {
    return this.readAll(PENDING_CHANGES).flatMap((row) => {
      const { row: left, dropped } = withoutMatching(row, matcherOf);
      if (dropped.length > 0) this.store.storeRows(PENDING_CHANGES, [left]);
      return dropped.map((change) => ({ table: String(row.table_name), change }));
    });
  }

  private dropParked(matcherOf: MatcherOf): DroppedChange[] {
    const parked = this.readAll(UNSENT_CHANGES).filter((entry) => isCovered(entry, matcherOf));
    this.store.deleteRows(
      UNSENT_CHANGES,
      parked.map(({ id }) => String(id)),
      false,
    );
    return parked.map(parkedChange);
  }

  /** Work that waits for this account's next sign-in follows the same rule. */
  private dropKept(selfId: string, matcherOf: MatcherOf): DroppedChange[] {
    const dropped: DroppedChange[] = [];
    this.store.filterKeptRowsFor(selfId, (source, row) => {
      if (source === UNSENT_CHANGES) {
        if (!isCovered(row, matcherOf)) return row;
        dropped.push(parkedChange(row));
        return null;
      }
      const isStudioWork = source === STUDIO_COMMANDS || source === STUDIO_INSTANCE_DRAFTS;
      if (isStudioWork || source === PROGRAM_ADOPTIONS) {
        const isLost = isStudioWork
          ? matcherOf(CONTRACTS)(contractOfStudioWork(row) ?? '')
          : matcherOf(source)(String(row.id), row);
        if (isLost) dropped.push({ table: source, change: row });
        return isLost ? null : row;
      }
      if (typeof row.changes !== 'string') return row;
      const table =
        source === PENDING_DAY_OVERRIDES ? 'day_overrides' : String(row.table_name ?? row.id);
      const left = withoutMatching(row, matcherOf, table);
      dropped.push(...left.dropped.map((change) => ({ table, change })));
      return left.row;
    });
    return dropped;
  }
}

const purges = new ScopePurges(sdkStorage);

export const purgeClientScope = (
  clientId: string,
  selfId: string,
  contractIds: Iterable<string>,
  onTableChanged: TableChanged,
): Generator<void, ScopePurgeResult> => purges.purge(clientId, selfId, contractIds, onTableChanged);

export const reconcileScopeMarkers = (selfId: string | null, onTableChanged: TableChanged) =>
  purges.reconcile(selfId, onTableChanged);
