/*
 * Plays a sync server in memory, with one map of rows for each table and time taken from the
 * injected clock. A pushed batch goes mutation by mutation through the remembered outcomes, the
 * replaceable judge and the built-in checks before a row changes under a fresh stamp. Pulls page
 * through the rows in the order of those stamps. Both directions share the last stamp: a pull
 * raises it to its cursor and the next write goes beyond it, so no cursor has already passed a
 * later write.
 */
import type { MirrorRow } from '../../../persistence/sdk-storage';
import type { Mutation } from '../../mutations';
import type { BatchResponse } from '../../send-batch';
import { SyncHttpError } from '../../sync-http-error';
import type { SyncOptions } from '../../sync-options';
import type { SyncPage } from '../../table-client';

/** Small pages, so that paging is part of every history. */
const PAGE_ROWS = 4;

export interface Refusal {
  readonly code: string;
  readonly message?: string;
  readonly permission_reason?: string;
}

/** Something that the server has really done. */
export interface AppliedMutation {
  readonly sequence: number;
  readonly mutation: Mutation;
  /** The computer that sent it, and when it arrived. */
  readonly from: string;
  readonly at: number;
}

type StoredOutcome =
  | { readonly applied: MirrorRow }
  | { readonly refused: Refusal & { readonly server_updated_at?: string } };

/**
 * Creates and updates of these tables are refused while the row named in the column is unknown to
 * the parent table.
 */
const PARENTS: Readonly<Record<string, readonly [column: string, table: string]>> = {
  goal_milestones: ['goal_id', 'client_goals'],
  workout_exercises: ['workout_id', 'workouts'],
};

/**
 * A missing row or unreadable stamp gives NaN, and every comparison with NaN is false: such a row
 * turns up in no pull and causes no conflict.
 */
const stampOf = (row: MirrorRow | undefined): number => Date.parse(String(row?.updated_at));

/** The coaching server, as far as one table after another is synchronised with it. */
export class ModelServer {
  readonly applied: AppliedMutation[] = [];
  /** Rows whose deletion found nothing left to delete. */
  readonly goneAlready = new Set<unknown>();
  /** What is refused beyond the rules below; `silence` applies nothing and returns nothing. */
  judge: (mutation: Mutation) => Refusal | 'silence' | null = () => null;
  /** More mutations than these are refused as a whole. */
  batchLimit = 200;
  /** Rows younger than this are left out of pulls, since writes may still be under way. */
  heldBackMs = 0;
  /** Called for every write, so that it can be hinted at. */
  onWrite: (table: string) => void = () => undefined;
  onRefusal: (mutation: Mutation, refusal: Refusal) => void = () => undefined;

  /** Which computer's edit got which stamp. A deletion may lie on top of anybody's. */
  private readonly writers = new Map<string, string>();
  private readonly tables = new Map<string, Map<string, MirrorRow>>();
  /**
   * Keyed by mutation id. The content tells a true repetition from an id that was used again for
   * something else.
   */
  private readonly remembered = new Map<string, { content: string; outcome: StoredOutcome }>();
  private lastStamp = 0;

  constructor(private readonly now: () => number) {}

  /**
   * Hands out the live map, not a copy, and stores a new one for an unknown table, so that callers
   * can write into the result.
   */
  rows(table: string): Map<string, MirrorRow> {
    const rows = this.tables.get(table) ?? new Map<string, MirrorRow>();
    this.tables.set(table, rows);
    return rows;
  }

  liveRows(table: string): MirrorRow[] {
    return [...this.rows(table).values()].filter((row) => !row.deleted_at);
  }

  /**
   * The stamp has to be the exact text that the row carries. The result is undefined where the
   * stamp came from a deletion or from another plan being switched on.
   */
  writerOf(rowId: string, stamp: unknown): string | undefined {
    return this.writers.get(`${rowId} ${stamp}`);
  }

  // --- pull -------------------------------------------------------------------------

  pull(table: string, { cursor, includeSoftDeleted }: SyncOptions): SyncPage {
    // A cursor is an instant and a running row count, joined by a bar. Only the instant selects
    // rows; the count is merely carried on.
    const [since = '', counted = '0'] = cursor?.split('|') ?? [];
    const from = cursor ? Date.parse(since) : Number.NEGATIVE_INFINITY;
    const until = this.heldBackMs > 0 ? this.now() - this.heldBackMs : Number.POSITIVE_INFINITY;
    const following = [...this.rows(table).values()]
      .filter((row) => stampOf(row) > from && stampOf(row) <= until)
      .filter((row) => includeSoftDeleted || !row.deleted_at)
      .sort((a, b) => stampOf(a) - stampOf(b));
    // Rows can share a stamp, as plans switched off beside a new one do. The next pull takes only
    // later stamps, so a divided group would lose its rest: stamps 1, 2, 3, 4, 4, 5 give a page of
    // five rows.
    let end = Math.min(PAGE_ROWS, following.length);
    // A page ends only between two different instants.
    while (end < following.length && stampOf(following[end]) === stampOf(following[end - 1])) end++;
    const data = following.slice(0, end);
    const more = end < following.length;
    const last = data.length > 0 ? stampOf(data.at(-1)) : 0;
    // The last page moves the cursor on to the present, or to the held-back limit. Stamps may run
    // ahead of the clock, hence the outer maximum: after writes stamped 1000 and 1001, a pull at
    // 1000 ends at 1001.
    const instant = more ? last : Math.max(Math.min(this.now(), until), last);
    // No later write may carry a stamp that this cursor has already passed.
    this.lastStamp = Math.max(this.lastStamp, instant);
    return {
      data: data.map((row) => ({ ...row })),
      next_cursor: `${new Date(instant).toISOString()}|${Number(counted) + data.length}`,
      has_more: more,
    };
  }

  // --- push -------------------------------------------------------------------------

  push(mutations: readonly Mutation[], from: string): BatchResponse {
    // Thrown before the first mutation is looked at, so nothing of an oversized batch is applied.
    if (mutations.length > this.batchLimit) throw new SyncHttpError('Too large', 413);
    const written: MirrorRow[] = [];
    const successes: { id: string }[] = [];
    const failures: { id: string; error: Refusal }[] = [];
    for (const mutation of mutations) {
      // A remembered outcome also reads as applied; only a longer list shows that the row was
      // written just now.
      const before = this.applied.length;
      const outcome = this.outcomeOf(mutation, from);
      // A silenced mutation appears in neither list, and it doesn't make the batch unsuccessful.
      if (!outcome) continue;
      if ('applied' in outcome) {
        const { id, updated_at: stamp } = outcome.applied;
        if (this.applied.length > before && mutation.operation !== 'delete')
          this.writers.set(`${id} ${stamp}`, from);
        successes.push({ id: mutation.id });
        written.push(outcome.applied);
      } else {
        this.onRefusal(mutation, outcome.refused);
        failures.push({ id: mutation.id, error: outcome.refused });
      }
    }
    return { success: failures.length === 0, successes, failures, data: written };
  }

  /** As after days: a change that is sent again is then judged like a new one. */
  forgetOutcomes(): void {
    this.remembered.clear();
  }

  /**
   * Makes repeated sending harmless: the same id with the same content gets its first outcome back
   * and changes nothing. With other content it is refused, and the first outcome stays remembered.
   * Silence isn't remembered, so the next attempt is judged afresh.
   */
  private outcomeOf(mutation: Mutation, from: string): StoredOutcome | null {
    const content = JSON.stringify([mutation.table, mutation.operation, mutation.payload]);
    const known = this.remembered.get(mutation.id);
    if (known?.content === content) return known.outcome;
    if (known) return { refused: { code: 'idempotency_mismatch' } };
    const judged = this.judge(mutation);
    if (judged === 'silence') return null;
    const outcome: StoredOutcome = judged ? { refused: judged } : this.apply(mutation, from);
    // This one code leaves the outcome open, so a repetition has to run through the judge and the
    // checks again.
    const unclear = 'refused' in outcome && outcome.refused.code === 'unknown_error';
    if (!unclear) this.remembered.set(mutation.id, { content, outcome });
    return outcome;
  }

  private apply(mutation: Mutation, from: string): StoredOutcome {
    const { table, operation, payload } = mutation;
    const id = String(payload.id);
    const stored = this.rows(table).get(id);
    const restores = operation === 'update' && payload.deleted_at === null;
    // Updates and deletions need a live row, except that an update with an explicit null in
    // `deleted_at` brings a deleted one back. A create may meet a stored row and is then merged
    // into it.
    if (operation !== 'create' && (!stored || (stored.deleted_at && !restores))) {
      if (operation === 'delete') this.goneAlready.add(id);
      return { refused: { code: 'conflict_not_found' } };
    }
    // A deletion skips the version check, so it wins over a newer edit.
    const refused = operation === 'delete' ? null : this.refusalOf(mutation, stored);
    if (refused) return { refused };
    // Drawn only after every refusal, so a refused mutation uses up no stamp.
    const stamp = this.nextStamp();
    // The order of the spreads matters: the payload overrides stored columns, but the server's own
    // three come last, so a client's `updated_at` is never stored. A deletion keeps the row as a
    // marker and takes nothing else from the payload.
    const row: MirrorRow = {
      ...stored,
      ...(operation === 'delete' ? { deleted_at: stamp } : payload),
      created_at: stored?.created_at ?? payload.created_at ?? stamp,
      updated_at: stamp,
      sync_version: Number(stored?.sync_version ?? 0) + 1,
    };
    this.rows(table).set(id, row);
    if (table === 'nutrition_plans' && payload.is_active) this.switchOffBeside(row);
    this.applied.push({ sequence: this.applied.length, mutation, from, at: this.now() });
    this.onWrite(table);
    return { applied: { ...row } };
  }

  /** A contract has one nutrition plan switched on: the last one. */
  private switchOffBeside({ id, client_contract_id, updated_at, is_template }: MirrorRow): void {
    if (is_template || !client_contract_id) return;
    for (const other of this.liveRows('nutrition_plans')) {
      const isBeside = other.id !== id && other.client_contract_id === client_contract_id;
      if (isBeside && other.is_active && !other.is_template)
        this.rows('nutrition_plans').set(String(other.id), {
          ...other,
          ...{ is_active: false, updated_at },
        });
    }
  }

  private refusalOf(
    { table, payload }: Mutation,
    stored: MirrorRow | undefined,
  ): (Refusal & { server_updated_at?: string }) | null {
    // The client's claim is the version it edited at. Without a readable one the present counts,
    // which no stamp given out here exceeds, so there is no conflict. A stored 1000 refuses a
    // claim of 900 but accepts 1000.
    const claimed = Date.parse(String(payload.updated_at ?? ''));
    const time = Math.max(this.now(), this.lastStamp);
    const written = Number.isNaN(claimed) ? time : Math.min(claimed, time);
    if (stored && stampOf(stored) > written) {
      return {
        code: 'conflict_concurrent_update',
        message: 'A newer version exists',
        server_updated_at: String(stored.updated_at),
      };
    }
    const [column, parent] = PARENTS[table] ?? [];
    // An update that doesn't name its parent is checked against the stored one.
    const parentId = column ? (payload[column] ?? stored?.[column]) : undefined;
    if (table === 'kb_assignments' && this.isAssignedTwice(payload)) {
      return {
        code: 'unique_violation',
        message: 'duplicate key kb_assignments_course_id_assigned_to_key',
      };
    }
    // A parent that is only marked as deleted still counts as present.
    if (parent && parentId && !this.rows(parent).has(String(parentId)))
      return { code: 'fk_parent_missing' };
    return null;
  }

  /**
   * Deleted assignments count too, while the row's own id is left out so that it can be written
   * again.
   */
  private isAssignedTwice({ id, course_id: course, assigned_to: person }: MirrorRow): boolean {
    return [...this.rows('kb_assignments').values()].some(
      (row) => row.id !== id && row.course_id === course && row.assigned_to === person,
    );
  }

  private nextStamp(): string {
    // Strictly increasing even while the clock stands still: at 1000, with 1000 already used, the
    // next stamp is 1001.
    this.lastStamp = Math.max(this.now(), this.lastStamp + 1);
    return new Date(this.lastStamp).toISOString();
  }
}
