import { asArray, isRecord, textOrNull } from '@shared/core/guards';
import { embedsOf, feedOf, wholeOf, withParts } from '@shared/sdk/schema/references';
import type { MirrorRow, SdkStorageService } from '../../persistence/sdk-storage';
import { instantOf, isLater } from '../../persistence/store/instants';
import { rowKeyFor } from '../../persistence/store/rows';
import { believableWait } from '../retry-delay';
import { isForeign, isNewer } from './change/foreign-version';
import {
  isDeletedHere,
  isRemoval,
  type PendingChange,
  waitingFields,
} from './change/pending-change';
import type { Parking } from './parking';
import type { Reconciler } from './reconcile';
import { LOST_CONFLICT, PARENT_DROPPED, statusOf } from './server/failures';
import type { AfterCommit, RemovalNews, TableCore } from './table-core';

/** Who may not see a table, or for whom the server fails on it, would wait for ever. */
const CLOSED: ReadonlySet<number | null> = new Set([403, 404, 500]);

/** So many edits of parts are remembered once stored: a pull may yet tell that their whole was gone. */
const REMEMBERED = 500;

const waitOf = ({ timestamp }: PendingChange, settled: number): number =>
  believableWait(instantOf(timestamp) - settled);

/**
 * On the server a removal wins over whatever it meets, which may be what somebody else has made of the
 * row, or of a part of it, unseen by whoever removes it. So the newest versions are fetched before one is
 * sent, and one that they have overtaken ends as if the server had refused it: the user decides.
 */
export class Removals implements RemovalNews {
  private stored: readonly { readonly change: PendingChange; readonly stamp: unknown }[] = [];

  constructor(
    private readonly core: TableCore,
    private readonly reconciler: Reconciler,
    private readonly parking: Parking,
  ) {}

  /** Whether a row of the table, or one that it is a part of, waits to be removed. */
  isAnyWaiting(): boolean {
    this.core.ensureLoaded();
    return (
      this.core.outbox.all().some(isRemoval) ||
      (this.wholeTable()?.repo.removals.isAnyWaiting() ?? false)
    );
  }

  private wholeTable() {
    const whole = wholeOf(this.core.table);
    return whole && { ...whole, repo: this.core.account.getOfflineRepo(whole.table) };
  }

  isDeletionWaiting(id: string): boolean {
    this.core.ensureLoaded();
    return isDeletedHere(this.core.outbox.get(id));
  }

  /** Whether it was made before the given instant, or goes with a row that is gone already. */
  maySend(change: PendingChange, settled: number | null): boolean {
    const whole = this.wholeRowOf(change);
    if (whole?.deleted_at)
      return !this.wholeTable()?.repo.removals.isDeletionWaiting(String(whole.id));
    return settled !== null && waitOf(change, settled) <= 0;
  }

  /** How long it takes until the youngest may be sent. */
  waitAfter(settled: number | null): number {
    if (settled === null) return 0;
    const removals = this.core.outbox.all().filter(isRemoval);
    return Math.max(0, ...removals.map((change) => waitOf(change, settled)));
  }

  private wholeRowOf({ id }: PendingChange): MirrorRow | null {
    const { store, table } = this.core;
    const whole = this.wholeTable();
    const wholeId = whole && textOrNull(store.getRawRowById(table, id)?.[whole.column]);
    return wholeId ? store.getRawRowById(whole.table, wholeId) : null;
  }

  /**
   * Takes back those that would destroy somebody's work. What was removed until the returned instant may
   * be sent: all that others had stored by then is known. Null when nothing is certain.
   */
  async settle(isAwaited: boolean): Promise<number | null> {
    const whole = this.wholeTable()?.repo;
    // What is deleted within a whole goes after it.
    if (whole?.removals.isAnyWaiting()) await whole.pushPendingChanges(isAwaited);
    const known = await this.fetchNewest();
    if (known === null || this.core.isDisposed()) return null;
    const overtaken = this.core.outbox.all().filter((change) => change.overtaken);
    const asked = overtaken.filter((each) => isRemoval(each) && !this.wholeRowOf(each)?.deleted_at);
    this.takeBack(asked, (change, after) => {
      const verdict = { code: LOST_CONFLICT, message: '', server_updated_at: change.overtaken };
      this.parking.parkConflict(withoutEdits(change), verdict, after);
    });
    // The server holds its youngest rows back for longer than anybody would wait.
    return isAwaited ? Number.POSITIVE_INFINITY : known;
  }

  /** Fetches the newest versions of all that a removal takes away. Returns until when they are known. */
  private async fetchNewest(): Promise<number | null> {
    const { account, deps, table } = this.core;
    const feeds = [...new Set(withParts(table).map(feedOf))];
    const generations = () => feeds.map((feed) => deps.pullGenerations.of(feed)).join();
    const before = generations();
    const pulls = feeds.map((feed) => account.getOfflineRepo(feed).pullFromServer());
    const known: number[] = [];
    for (const [at, pull] of (await Promise.allSettled(pulls)).entries()) {
      if (pull.status === 'fulfilled') known.push(instantOf(this.core.pulledUpTo(feeds[at])));
      else if (!CLOSED.has(statusOf(pull.reason))) throw pull.reason;
    }
    // An empty table has no cursor.
    return generations() === before ? Math.min(...known.filter(Number.isFinite)) : null;
  }

  /** Notes on the removals that wait what pulled versions bring of their rows, before those are stored. */
  meet(versions: readonly MirrorRow[]): void {
    const { account, outbox, store, table } = this.core;
    for (const [member, [part]] of Object.entries(embedsOf(table))) {
      const parts = versions.flatMap((version) => asArray(version[member]).filter(isRecord));
      if (parts.length > 0) account.getOfflineRepo(part).removals.meet(parts);
    }
    this.endPartsOfDeleted(versions);
    if (!this.isAnyWaiting()) return;
    for (const version of versions) {
      const id = rowKeyFor(table, version);
      const live = id ? outbox.get(id) : undefined;
      // Whoever has deleted it, nothing of it is left to be kept.
      if (live?.overtaken && version.deleted_at)
        this.core.commit(() => outbox.put({ ...live, overtaken: undefined }));
      if (!id || !isForeign(table, version, store.getRawRowById(table, id), live)) continue;
      this.note(id, version);
      // It stays hidden until it is certain that the deletion hasn't reached the server.
      if (live && isDeletedHere(live))
        store.storeRows(table, [{ ...version, deleted_at: live.timestamp }]);
    }
  }

  noteStored(change: PendingChange, stamp: unknown): void {
    const whole = this.wholeTable();
    if (!whole) return;
    const stored = { change: { ...change, insertAttempted: true }, stamp };
    this.stored = [...this.stored, stored].slice(-REMEMBERED);
    const id = textOrNull(change.data?.[whole.column]);
    if (id) whole.repo.removals.lookFor(id);
  }

  /** After a forced sign-out, the mirror was filled without what others had deleted by then. */
  lookFor(id: string): void {
    const { store, table } = this.core;
    if (!store.getRawRowById(table, id))
      this.core.commit((after) => this.reconciler.requestCanonicalReconcile(after));
  }

  private endPartsOfDeleted(versions: readonly MirrorRow[]): void {
    const { account, outbox, store, table } = this.core;
    this.core.ensureLoaded();
    const deletions = new Map<string, MirrorRow>();
    for (const version of versions) {
      const id = rowKeyFor(table, version);
      if (!id || !version.deleted_at) continue;
      const stored = store.getRawRowById(table, id);
      const isNews = !stored?.deleted_at && isNewer(version, stored, outbox.get(id));
      if (isNews) deletions.set(id, version);
    }
    if (deletions.size === 0) return;
    const [, ...parts] = withParts(table);
    // The innermost first, while it can be seen what they are parts of.
    for (const part of parts.toReversed())
      account.getOfflineRepo(part).removals.endPartsOf(deletions);
  }

  /**
   * The server takes a part also where others have deleted the whole, and nobody would ever see it. So
   * what it has taken since ends like what still waits: its author is told, and gets the words back.
   */
  endPartsOf(deletions: ReadonlyMap<string, MirrorRow>, isTold = true): readonly PendingChange[] {
    this.core.ensureLoaded();
    const { ledger, outbox, store, table } = this.core;
    const deletionOver = (change: PendingChange) => {
      const row = { ...store.getRawRowById(table, change.id), ...waitingFields(change) };
      return row.deleted_at ? undefined : wholeAmong(deletions, store, table, row);
    };
    const inVain = this.stored.filter(({ change, stamp }) =>
      isLater(stamp, deletionOver(change)?.deleted_at),
    );
    this.stored = this.stored.filter((each) => !inVain.includes(each));
    const parked = ledger
      .list(table)
      .filter(({ change, operation }) => operation !== 'delete' && deletionOver(change));
    for (const { row_id } of parked) ledger.take(table, row_id);
    for (const { change } of [...parked, ...inVain].toReversed()) outbox.foldUnder(change);
    const verdict = { code: PARENT_DROPPED, message: '' };
    const ended = outbox.all().filter(deletionOver);
    this.takeBack(ended, (change, after) => {
      if (isTold) this.reconciler.giveUp(change, verdict, after);
      else this.reconciler.reconcileTerminalFailure(change, after);
      this.core.ledgerChanged(after);
    });
    return ended;
  }

  /** Others have changed the row, or a part of it. */
  note(id: string, version: MirrorRow): void {
    const { outbox, store, table } = this.core;
    const { updated_at } = version;
    const live = outbox.get(id);
    if (live && isRemoval(live)) {
      const overtaken = textOrNull(updated_at) ?? live.timestamp;
      this.core.commit(() => outbox.put({ ...live, overtaken }));
    }
    const whole = this.wholeTable();
    const row = { ...store.getRawRowById(table, id), ...version };
    const wholeId = whole && textOrNull(row[whole.column]);
    if (wholeId) whole.repo.removals.note(wholeId, { updated_at });
  }

  private takeBack(
    changes: readonly PendingChange[],
    end: (change: PendingChange, after: AfterCommit) => void,
  ): void {
    const { outbox } = this.core;
    if (changes.length === 0) return;
    this.core.commit((after) => {
      for (const change of changes) {
        outbox.remove(change.id);
        end(change, after);
        if (change.data) this.reconciler.markUnconfirmed(change.id);
        this.core.figuresMoved(after, change.id);
      }
    });
  }
}

/** The one of these rows that another is a part of, be it over others. */
function wholeAmong(
  rows: ReadonlyMap<string, MirrorRow>,
  store: SdkStorageService,
  table: string,
  part: MirrorRow | null,
): MirrorRow | undefined {
  const whole = wholeOf(table);
  const id = whole && textOrNull(part?.[whole.column]);
  if (!id) return undefined;
  return rows.get(id) ?? wholeAmong(rows, store, whole.table, store.getRawRowById(whole.table, id));
}

/** Edits that were made before a deletion are of the row as it was then. */
function withoutEdits(change: PendingChange): PendingChange {
  if (!isDeletedHere(change)) return change;
  const { data: _, earlier: __, ...deletion } = change;
  return { ...deletion, operation: 'delete', base: { updated_at: change.base?.updated_at } };
}
