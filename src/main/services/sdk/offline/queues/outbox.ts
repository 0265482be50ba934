import { logger } from '../../../../logger';
import type { MirrorRow, SdkStorageService } from '../../../persistence/sdk-storage';
import { PENDING_CHANGES } from '../../../persistence/store/queue-tables';
import { foldPendingChange, foldUnder } from '../change/fold-change';
import { isPendingChange, type PendingChange } from '../change/pending-change';

const UNREADABLE_TABLE = '_unreadable_changes';

/**
 * How many changes one stored row holds. An edit rewrites the row that holds its change, so its
 * cost must not grow with all that waits beside it.
 */
const CHANGES_PER_ROW = 10;

/** The part of a queue that one stored row holds; never altered, only replaced. */
interface Segment {
  readonly number: number;
  readonly changes: ReadonlyMap<string, PendingChange>;
}

const EMPTY: readonly Segment[] = [{ number: 1, changes: new Map() }];

/** What `restore` needs to roll an outbox back. */
export interface OutboxState {
  readonly segments: readonly Segment[];
  /** The segments as their rows hold them. */
  readonly stored: readonly Segment[];
}

const rowIdOf = (table: string, { number }: Segment): string =>
  number === 1 ? table : `${table}#${number}`;

const numberOf = (row: MirrorRow): number => Number(String(row.id).split('#')[1] ?? 1);

/** The stored rows of a table's queue, in order: `<table>`, `<table>#2`, `<table>#3` and so on. */
export function queueRowsOf(store: SdkStorageService, table: string): MirrorRow[] {
  if (!store.hasTable(PENDING_CHANGES)) return [];
  return store
    .getRowsSql(
      PENDING_CHANGES,
      `SELECT data FROM ${PENDING_CHANGES} WHERE deleted_at IS NULL AND (id = ? OR (id > ? AND id < ?))`,
      [table, `${table}#`, `${table}$`],
    )
    .sort((a, b) => numberOf(a) - numberOf(b));
}

/** Whether a change of another table that waits names the row. */
export const isNamedBeyond = (store: SdkStorageService, table: string, id: string): boolean =>
  store
    .getRowsSql(
      PENDING_CHANGES,
      `SELECT data FROM ${PENDING_CHANGES} WHERE deleted_at IS NULL AND instr(data, ?)`,
      [id],
    )
    .some((row) => row.table_name !== table);

/**
 * The changes of one table that the server doesn't have yet, at most one for each row, in the
 * order in which the rows were first edited. The stored queue is the truth and this is its copy:
 * whoever changes it saves it in the same step.
 */
export class Outbox {
  private state: OutboxState = { segments: EMPTY, stored: [] };

  constructor(
    private readonly table: string,
    private readonly store: SdkStorageService,
    private readonly now: () => number,
  ) {}

  get size(): number {
    return this.state.segments.reduce((sum, { changes }) => sum + changes.size, 0);
  }

  get(id: string): PendingChange | undefined {
    return this.segmentOf(id)?.changes.get(id);
  }

  all(): PendingChange[] {
    return this.state.segments.flatMap(({ changes }) => [...changes.values()]);
  }

  put(change: PendingChange): void {
    const home = this.segmentOf(change.id) ?? this.openSegment();
    this.replace({ ...home, changes: new Map(home.changes).set(change.id, change) });
  }

  remove(id: string): void {
    const home = this.segmentOf(id);
    if (!home) return;
    const changes = new Map(home.changes);
    changes.delete(id);
    this.replace({ ...home, changes });
  }

  /** Puts a change on top of what waits for its row; null when both cancel each other. */
  fold(change: PendingChange): PendingChange | null {
    const live = this.get(change.id);
    return this.settle(change.id, live ? foldPendingChange(live, change) : change);
  }

  /** Puts an older change under what waits for its row. */
  foldUnder(change: PendingChange): PendingChange | null {
    const live = this.get(change.id);
    return this.settle(change.id, live ? foldUnder(change, live) : change);
  }

  private settle(id: string, folded: PendingChange | null): PendingChange | null {
    if (folded) this.put(folded);
    else this.remove(id);
    return folded;
  }

  // --- rollback ---------------------------------------------------------------

  snapshot(): OutboxState {
    return this.state;
  }

  restore(state: OutboxState): void {
    this.state = state;
  }

  /** Forgets the copy and leaves the stored queue as it is. */
  forget(): void {
    this.state = { segments: EMPTY, stored: [] };
  }

  // --- storage ------------------------------------------------------------------

  /** Writes the rows whose changes moved since the last save. */
  save(): void {
    const { segments, stored } = this.state;
    const known = new Set(stored);
    const moved = segments.filter((segment) => !known.has(segment));
    const left = new Set(segments.map(({ number }) => number));
    const emptied = stored.filter(({ number }) => !left.has(number));
    if (moved.length > 0) {
      this.store.storeRows(
        PENDING_CHANGES,
        moved.map((segment) => ({
          id: rowIdOf(this.table, segment),
          table_name: this.table,
          changes: JSON.stringify([...segment.changes.values()]),
          updated_at: new Date(this.now()).toISOString(),
        })),
      );
    }
    if (emptied.length > 0) {
      this.store.deleteRows(
        PENDING_CHANGES,
        emptied.map((segment) => rowIdOf(this.table, segment)),
        false,
      );
    }
    this.state = { segments, stored: segments };
  }

  /** Replaces the copy by the stored queue. Returns how many changes were stored. */
  load(): number {
    const rows = queueRowsOf(this.store, this.table);
    const changes = rows.flatMap((row) => this.readChanges(row));
    this.state = {
      segments: EMPTY,
      stored: rows.map((row) => ({ number: numberOf(row), changes: new Map() })),
    };
    // A queue that was put back after a forced sign-out may name a row twice.
    for (const change of changes) this.fold(change);
    return changes.length;
  }

  private readChanges(row: MirrorRow): PendingChange[] {
    if (typeof row.changes !== 'string' || row.changes === '') return [];
    try {
      const changes: unknown = JSON.parse(row.changes);
      if (Array.isArray(changes)) return changes.filter(isPendingChange);
    } catch {
      // Handled below like any other text that isn't a list.
    }
    const id = `${row.id}@${this.now()}`;
    logger.error(`[SdkOfflineRepo] Unreadable queue of ${this.table} set aside as ${id}`);
    this.store.storeRows(UNREADABLE_TABLE, [{ ...row, id }]);
    return [];
  }

  // --- segments -----------------------------------------------------------------

  private segmentOf(id: string): Segment | undefined {
    return this.state.segments.find(({ changes }) => changes.has(id));
  }

  private openSegment(): Segment {
    const last = this.state.segments.at(-1);
    if (last && last.changes.size < CHANGES_PER_ROW) return last;
    return { number: (last?.number ?? 0) + 1, changes: new Map() };
  }

  private replace(segment: Segment): void {
    const { segments, stored } = this.state;
    const others = segments.filter(({ number }) => number !== segment.number);
    const at = others.findIndex(({ number }) => number > segment.number);
    // The first row stays when it is empty: it says that the table has a queue.
    if (segment.changes.size > 0 || segment.number === 1) {
      others.splice(at === -1 ? others.length : at, 0, segment);
    }
    this.state = { segments: others, stored };
  }
}
