import { asArray, isRecord, textOrNull } from '@shared/core/guards';
import { isPastRow } from '@shared/days/past-rows';
import { parseLinkedKeys } from '@shared/goals/progress';
import { feedOf, partsOf, wholeOf, withParts } from '@shared/sdk/generated/references';
import { computedColumnsOf, isTableName, TABLES } from '@shared/sdk/generated/tables';
import { isSameDocument } from '@shared/sdk/merge-documents';
import type { MirrorRow, SdkStorageService } from '../../persistence/sdk-storage';
import { isLater } from '../../persistence/store/instants';
import { rowKeyFor } from '../../persistence/store/rows';
import { statusOf } from './failures';
import { withoutEarlier } from './fold-change';
import type { Parking } from './parking';
import {
  formsIn,
  isDeletedHere,
  type PendingChange,
  revisionOf,
  waitingBase,
  waitingFields,
} from './pending-change';
import type { Reconciler } from './reconcile';
import { latest } from './stamps';
import type { AfterCommit, RemovalNews, TableCore } from './table-core';
import { CONFLICT_META_FIELDS } from './unsent-ledger';

/** Refusals of whoever may not see the rows. Whether they may remove them, the server decides. */
const UNSEEN: ReadonlySet<number | null> = new Set([403, 404]);

/** The column that shows a row to its client. */
const SHOWN = 'published_at';

const embedsOf = (table: string) => (isTableName(table) && TABLES[table].embeds) || {};

/** Whether the change deletes a row, or hides it from its client. */
export const isRemoval = (change: PendingChange): boolean =>
  isDeletedHere(change) || (change.operation === 'update' && waitingFields(change)[SHOWN] === null);

/**
 * Whether the stamp of a row tells that others have changed it: after a forced sign-out nothing here
 * shows any more what the user had seen.
 */
function isLaterThanKnown(change: PendingChange, row: MirrorRow): boolean {
  const known = waitingBase(change).updated_at ?? change.knownUntil;
  const { updated_at: _, ...own } = change.earlier?.data ?? {};
  const isOwn = Object.keys(own).every((name) => isSameDocument(own[name], row[name]));
  return isLater(row.updated_at, known) && !(change.earlier && isOwn);
}

const stampOf = ({ updated_at }: MirrorRow): string | undefined =>
  textOrNull(updated_at) ?? undefined;

const isOvertaken = (change: PendingChange): boolean =>
  isRemoval(change) && change.overtaken !== undefined;

/**
 * On the server a removal wins over whatever it meets, which may be what somebody else has made of the
 * row, or of a part of it, unseen by whoever removes it. So the newest versions are fetched before one is
 * sent: such a row stays, and the user decides.
 */
export class Removals implements RemovalNews {
  constructor(
    private readonly core: TableCore,
    private readonly reconciler: Reconciler,
    private readonly parking: Parking,
  ) {}

  /** Whether a row of the table, or one that it is a part of, waits to be removed. */
  isAnyWaiting(): boolean {
    this.core.ensureLoaded();
    return (
      this.core.outbox.all().some(isRemoval) || (this.whole()?.removals.isAnyWaiting() ?? false)
    );
  }

  private whole() {
    const whole = wholeOf(this.core.table);
    return whole && { ...whole, removals: this.core.account.getOfflineRepo(whole.table).removals };
  }

  /** Notes on the removals that wait what pulled versions bring of their rows, before those are stored. */
  meet(versions: readonly MirrorRow[]): void {
    const { account, outbox, store, table } = this.core;
    for (const [member, [part]] of Object.entries(embedsOf(table))) {
      const parts = versions.flatMap((version) => asArray(version[member]).filter(isRecord));
      if (parts.length > 0) account.getOfflineRepo(part).removals.meet(parts);
    }
    if (!this.isAnyWaiting()) return;
    for (const version of versions) {
      const id = rowKeyFor(table, version);
      if (!id) continue;
      if (this.isNews(id, version)) this.note(id, version);
      const live = outbox.get(id);
      if (!live?.overtaken) continue;
      // Whoever has deleted it, nothing of it is left to be kept.
      if (version.deleted_at) outbox.put({ ...live, overtaken: undefined });
      const stored = store.getRawRowById(table, id);
      const isOlder = isLater(stored?.updated_at, version.updated_at);
      if (!isDeletedHere(live) || version.deleted_at || isOlder) continue;
      // It stays hidden until it is certain that the deletion hasn't reached the server.
      const deleted_at = stored?.deleted_at ?? live.timestamp;
      store.storeRows(table, [{ ...version, deleted_at }]);
    }
  }

  /** Whether somebody else has made something of the row that isn't known here. */
  private isNews(id: string, version: MirrorRow): boolean {
    const { outbox, store, table } = this.core;
    const stored = store.getRawRowById(table, id);
    const live = outbox.get(id);
    // A copy of the past may be seen before its author's deletion of it has arrived.
    if (version.deleted_at || isPastRow(version)) return false;
    if (!stored) return !live || isLaterThanKnown(live, version);
    const [edited, base] = [waitingFields(live), waitingBase(live)];
    const isEdited = Object.keys(edited).length > 0;
    const known = base.updated_at ?? (isEdited ? undefined : stored.updated_at);
    if (known && !isLater(version.updated_at, known)) return false;
    const isNew = live?.operation === 'insert' || live?.compensatingInsertDelete === true;
    const isKnown = (name: string) =>
      // What the server fills in of a new row is nobody's. Of any other that is edited without a basis,
      // nothing tells the older value from a colleague's.
      (isNew ? !(name in edited) : name in edited && !(name in base)) ||
      // An own edit whose answer was lost comes back like any other version.
      [stored, ...formsIn(live)].some((row) =>
        isSameDocument(row[name] ?? null, version[name] ?? null),
      );
    const nobodys = [
      ...CONFLICT_META_FIELDS,
      ...computedColumnsOf(table),
      ...Object.keys(embedsOf(table)),
      // Measurements move a goal that is linked to them.
      ...(parseLinkedKeys(textOrNull(version.linked_metric_keys)).length > 0
        ? ['current_value']
        : []),
    ];
    return Object.keys(version).some((name) => !nobodys.includes(name) && !isKnown(name));
  }

  /** Others have changed the row, or a part of it. */
  note(id: string, { updated_at: stamp, ...row }: MirrorRow): void {
    const { outbox, store, table } = this.core;
    const live = outbox.get(id);
    const isUnseen = !live?.knownUntil || isLater(stamp, live.knownUntil);
    if (live && isRemoval(live) && isUnseen)
      this.core.commit(() =>
        outbox.put({ ...live, overtaken: textOrNull(stamp) ?? live.timestamp }),
      );
    const whole = this.whole();
    const wholeId =
      whole && textOrNull({ ...store.getRawRowById(table, id), ...row }[whole.column]);
    if (whole && wholeId) whole.removals.note(wholeId, { updated_at: stamp });
  }

  /** Takes back those that would destroy somebody's work. True when the others may be sent. */
  async settle(): Promise<boolean> {
    const whole = this.whole()?.removals;
    // What was deleted with a whole stays with it.
    const isFetched = whole?.isAnyWaiting() ? await whole.settle() : await this.fetchNewest();
    if (!isFetched || this.core.isDisposed()) return false;
    this.takeBackAll(this.core.outbox.all().filter(isOvertaken), true);
    return true;
  }

  private async fetchNewest(): Promise<boolean> {
    const { account, deps, table } = this.core;
    const feeds = [...new Set(withParts(table).map(feedOf))];
    const generations = () => feeds.map((feed) => deps.pullGenerations.of(feed)).join();
    const before = generations();
    const pulls = feeds.map((feed) =>
      account
        .getOfflineRepo(feed)
        .pullFromServer()
        .catch((error) => {
          // Who may not see the rows would wait for ever. Whether they may remove them, the server decides.
          if (!UNSEEN.has(statusOf(error))) throw error;
        }),
    );
    await Promise.all(pulls);
    return generations() === before;
  }

  /** The question about a whole is also that about the parts that were deleted with it. */
  keepPartsOf(wholes: readonly unknown[]): void {
    this.core.ensureLoaded();
    const { outbox, store, table } = this.core;
    const column = wholeOf(table)?.column ?? '';
    const isPart = ({ id }: PendingChange) =>
      wholes.includes(store.getRawRowById(table, id)?.[column]);
    this.takeBackAll(outbox.all().filter(isDeletedHere).filter(isPart), false);
  }

  private takeBackAll(changes: readonly PendingChange[], isAsked: boolean): void {
    const { account, table } = this.core;
    if (changes.length === 0) return;
    const ids = changes.filter(isDeletedHere).map(({ id }) => id);
    for (const part of partsOf(table)) account.getOfflineRepo(part).removals.keepPartsOf(ids);
    this.core.commit((after) => {
      for (const change of changes) this.takeBack(change, after, isAsked);
    });
  }

  private takeBack(change: PendingChange, after: AfterCommit, isAsked: boolean): void {
    const { outbox, store, table } = this.core;
    const { id, overtaken: updated_at } = change;
    // Edits that were made before a deletion are of the row as it was then.
    const { data, earlier: _, overtaken: __, ...removal } = withoutEarlier(change) ?? change;
    outbox.remove(id);
    // Not every version is stored that has come meanwhile, and a lost request may have got through.
    this.reconciler.requestCanonicalReconcile(after);
    if (isDeletedHere(change)) {
      this.reconciler.undelete(id);
      if (data) this.reconciler.markUnconfirmed(id);
      if (isAsked)
        this.parking.parkClash({ ...removal, operation: 'delete', base: { updated_at } }, after);
      this.core.figuresMoved(after, id);
    } else {
      const { [SHOWN]: hidden, ...rest } = data ?? {};
      const { [SHOWN]: shown, ...base } = removal.base ?? {};
      const left = { ...removal, data: rest, base, sent: false, revision: revisionOf(removal) + 1 };
      if (Object.keys(rest).some((name) => name !== 'updated_at')) outbox.put(left);
      store.storeRows(table, [{ ...store.getRawRowById(table, id), id, [SHOWN]: shown }]);
      const lost = { data: { [SHOWN]: hidden }, base: { [SHOWN]: shown, updated_at } };
      this.parking.parkClash({ ...removal, ...lost }, after);
    }
    this.core.rowChanged(after, id);
  }
}

/** The latest stamp among the parts of a row. */
const newestPart = (store: SdkStorageService, table: string, id: unknown): string | undefined =>
  partsOf(table)
    .flatMap((part) => {
      const sql = `SELECT data FROM "${part}" WHERE deleted_at IS NULL AND json_extract(data, '$.${wholeOf(part)?.column}') = ?`;
      const rows = store.getRowsSql(part, sql, [String(id)]);
      return rows.map((row) => latest(stampOf(row), newestPart(store, part, row.id)));
    })
    .reduce(latest, undefined);

/** A change that was kept over a forced sign-out, since which the mirror was downloaded anew. */
export function besideMirror(
  store: SdkStorageService,
  change: PendingChange,
  row: MirrorRow,
): PendingChange {
  if (!isRemoval(change)) return change;
  const part = newestPart(store, change.table, change.id);
  const overtaken = isLaterThanKnown(change, row) ? stampOf(row) : part;
  return isLater(overtaken, change.knownUntil) ? { ...change, overtaken } : change;
}
