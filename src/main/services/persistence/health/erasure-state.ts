import { isDeepStrictEqual } from 'node:util';
import { announceChanges, broadcast } from '@main/services/broadcast';
import { groupBy } from '@shared/core/group-by';
import { slices } from '@shared/core/slices';
import {
  ALL_HEALTH_SCOPES,
  type ConsentEpochs,
  epochOf,
  type HealthScope,
} from '@shared/health/health-consent';
import { staleHealthIntent } from '@shared/health/health-scopes';
import { healthMirrorTables, requiresHealthPolicy } from '@shared/health/health-tables';
import { EMPTY_CHANGE_SET, type SyncChangeSet } from '@shared/sdk/change-set';
import { type SdkStorageService, sdkStorage } from '../sdk-storage';
import type { MirrorRow } from '../store/rows';
import {
  admitHealthRow,
  keepsFields,
  leavesEveryRow,
  type ReadSnapshot,
  refilterRows,
  subjectsLosingRows,
} from './admission';
import * as steps from './consent-steps';
import type { HealthState, PendingWithdrawal } from './health-state';
import {
  type ErasureManifest,
  type LegalAcceptance,
  type ManifestPage,
  parseLegalStatus,
  parseManifestPage,
} from './legal-status';
import { admitLoggedValues } from './logged-values';
import {
  advanceHealthMediaGeneration,
  type MediaGuard,
  mediaGuardOf,
  purgeHealthMediaCaches,
} from './media-guard';
import { notifyHealthPurge } from './purge-listeners';
import { planTableErasure, purgeDailyValues } from './purge-mirror';
import { QueuePurge } from './purge-queues';
import { withheldRows } from './reconcile-sharing';
import { changeSetOf, changesRows, storeRedaction } from './redaction';
import {
  deniedBySubject,
  deniedScopes,
  pendingSharingRecovery,
  scopeOfKey,
  subjectOfKey,
  withRecoveredSharing,
  withSharing,
  withSharingMedia,
} from './sharing';
import { sharingCandidates } from './sharing-candidates';
import { StateBook } from './state-book';

/** A write of health data whose consent moved, is withdrawn or is being erased. */
class HealthConsentChangedError extends Error {
  readonly status = 409;
  readonly code = 'health_consent_epoch_changed';

  constructor() {
    super('health_consent_epoch_changed');
  }
}

/** Sharing keys denied of late, until every table has been searched for their rows. */
const NEWLY_WITHHELD = '_newly_withheld';
const CLIENTS_PER_SEARCH = 50;
/** A deleted row also leaves every index of its table, which takes a good part of a millisecond. */
export const ROWS_PER_STEP = 50;

/** How the windows learn of what an erasure removed. */
export interface HealthAnnouncer {
  changes(table: string, changes: SyncChangeSet): void;
  /** Parked changes were removed, so the windows must refresh their list. */
  unsentChanged(): void;
}

/**
 * The health consents of each user who signs in here: what they allow to read and write, and
 * the erasures that follow when one is withdrawn.
 */
export class HealthErasureState {
  readonly #book: StateBook;
  /** The health revisions at which clients' rows held nothing that is withheld. */
  readonly #cleared = new Map<string, string | null>();

  constructor(
    private readonly store: SdkStorageService,
    private readonly announce: HealthAnnouncer,
  ) {
    this.#book = new StateBook(store);
  }

  // --- the user's own consents --------------------------------------------------

  /**
   * Merges the server's legal status and carries out its erasures. One that is still running there
   * is repeated with every status; the first status that finds it completed ends it.
   */
  async apply(
    actor: string,
    status: unknown,
    manifest: ErasureManifest,
    stillActor: () => boolean,
  ): Promise<void> {
    const assertActor = () => {
      if (!stillActor()) throw new Error('Identity changed');
    };
    assertActor();
    const latest = parseLegalStatus(status);
    this.#change(actor, (state) => steps.takeStatus(state, actor, latest));
    for (const { id, scope, cutoff_at: cutoff, status: progress } of latest.erasures) {
      if (this.#book.read(actor).completed.includes(id)) continue;
      assertActor();
      this.purgeScope(actor, scope, cutoff);
      await this.#eraseListedRows(actor, (cursor) => manifest(id, cursor), assertActor);
      if (progress === 'completed') {
        this.#change(actor, (state) => steps.withCompletedErasure(state, id));
      }
    }
  }

  remember(actor: string, receipts: readonly LegalAcceptance[]): void {
    this.#change(actor, (state) => steps.rememberReceipts(state, actor, receipts));
  }

  /** Erases at once and without waiting for the server. */
  beginWithdrawal(actor: string, acceptanceId: string, requestId: string): void {
    const { receipts, withdrawals } = this.#book.read(actor);
    const pending = withdrawals.find((withdrawal) => withdrawal.acceptanceId === acceptanceId);
    const scope = pending?.scope ?? receipts[acceptanceId];
    if (scope === undefined) throw new Error('Health receipt unavailable');
    if (!pending) {
      const withdrawal = { acceptanceId, requestId, scope, sequence: requestId };
      this.#change(actor, (state) => steps.withPendingWithdrawal(state, withdrawal));
    }
    this.purgeScope(actor, scope);
  }

  confirmWithdrawal(actor: string, acceptanceId: string): void {
    this.#change(actor, (state) => steps.confirmedWithdrawal(state, acceptanceId));
  }

  confirmGrant(actor: string, scope: HealthScope, previous: readonly string[]): void {
    this.#change(actor, (state) => steps.confirmedGrant(state, scope, previous));
  }

  withdrawals(actor: string): readonly PendingWithdrawal[] {
    return this.#book.read(actor).withdrawals;
  }

  /** Whether the server still has to confirm a withdrawal or to finish an erasure. */
  isUnsettled(actor: string): boolean {
    const { processing, withdrawals } = this.#book.read(actor);
    return processing || withdrawals.length > 0;
  }

  /** The consents under which a change of this table is queued now. */
  snapshot(actor: string, table?: string): ConsentEpochs {
    return requiresHealthPolicy(table) ? this.#book.read(actor).epochs : {};
  }

  assertIntent(actor: string, table: string, row: MirrorRow, epochs: ConsentEpochs): void {
    if (!requiresHealthPolicy(table)) return;
    const { processing, blocked, withdrawals, epochs: current } = this.#book.read(actor);
    const paused = [
      ...(processing ? [ALL_HEALTH_SCOPES] : []),
      ...blocked,
      ...withdrawals.map(({ scope }) => scope),
    ];
    if (staleHealthIntent(table, row, actor, epochs, current, paused)) {
      throw new HealthConsentChangedError();
    }
  }

  // --- erasing --------------------------------------------------------------------

  blockMedia(actor: string, references: readonly string[]): void {
    if (references.length === 0) return;
    this.#change(actor, (state) => steps.withDeniedMedia(state, references));
    mediaPolicyChanged();
  }

  /** Erases one scope of the actor's own data on this machine, up to the cutoff if there is one. */
  purgeScope(actor: string, scope: HealthScope, cutoff?: string): void {
    const epoch = epochOf(this.#book.read(actor).epochs, scope);
    const order = { actor, scope, epoch, cutoff };
    purgeDailyValues(this.store, [actor], scope);
    notifyHealthPurge(actor, scope, cutoff, epoch);
    if (new QueuePurge(this.store, order).run()) this.announce.unsentChanged();
    for (const table of healthMirrorTables) {
      const { redaction, media } = planTableErasure(this.store, table, order);
      // Before the rows are deleted: afterwards there is no way to find their media.
      this.blockMedia(actor, media);
      if (!changesRows(redaction)) continue;
      this.store.atomicWrite(() => storeRedaction(this.store, redaction));
      this.announce.changes(table, changeSetOf(redaction));
    }
  }

  async #eraseListedRows(
    actor: string,
    readPage: (cursor: string) => Promise<unknown>,
    assertActor: () => void,
  ): Promise<void> {
    const used = new Set<string>();
    let cursor = '';
    while (true) {
      used.add(cursor);
      const response = await readPage(cursor);
      assertActor();
      const { items, has_more: hasMore, next_cursor: next } = parseManifestPage(response);
      this.#eraseRows(actor, items);
      if (!hasMore) return;
      if (!next || used.has(next)) throw new Error('Invalid erasure cursor');
      cursor = next;
    }
  }

  #eraseRows(actor: string, items: ManifestPage['items']): void {
    for (const table of new Set(items.map((item) => item.table))) {
      const ids = items.filter((item) => item.table === table).map(({ id }) => id);
      if (table === 'media_items') this.blockMedia(actor, ids);
      if (!this.store.hasTable(table)) continue;
      this.store.deleteRows(table, ids, false);
      this.announce.changes(table, { ...EMPTY_CHANGE_SET, deletes: ids });
    }
  }

  // --- reading --------------------------------------------------------------------

  admit(table: string, row: MirrorRow, actor: string): MirrorRow | null {
    return this.admitBatch(actor)(table, row);
  }

  /** One checker for a whole query: it loads the state once, and only when a row needs it. */
  admitBatch(actor: string): (table: string, row: MirrorRow) => MirrorRow | null {
    let state: HealthState | undefined;
    const currentRow = (table: string, id: string) => this.store.getRawRowById(table, id);
    return (table, row) => {
      const isLog = table === 'audit_log';
      if (!isLog && (!requiresHealthPolicy(table) || row.deleted_at)) return row;
      state ??= this.#book.read(actor);
      if (isLog) return admitLoggedValues(state, row, actor, currentRow);
      return admitHealthRow(state, table, row, actor);
    };
  }

  canPageBeforeHealthAdmission(actor: string, table: string): boolean {
    if (!requiresHealthPolicy(table)) return true;
    try {
      return leavesEveryRow(this.#book.read(actor));
    } catch {
      return false;
    }
  }

  canFilterBeforeHealthAdmission(
    _actor: string,
    table: string,
    fields: readonly string[],
  ): boolean {
    return keepsFields(table, fields);
  }

  subjectsLosingRows(actor: string, table: string): readonly string[] {
    return subjectsLosingRows(this.#book.read(actor), table, actor);
  }

  /** To be kept beside rows that are returned later, for `filterRead`. */
  readSnapshot(actor: string, table?: string): ReadSnapshot {
    if (!requiresHealthPolicy(table)) return { epochs: {}, sharing: {} };
    const { epochs, sharingVersions } = this.#book.read(actor);
    return { epochs, sharing: sharingVersions };
  }

  filterRead(
    actor: string,
    table: string,
    rows: readonly MirrorRow[],
    captured: ReadSnapshot,
  ): readonly MirrorRow[] {
    if (!requiresHealthPolicy(table)) return rows;
    return refilterRows(this.#book.read(actor), actor, table, rows, captured);
  }

  mediaGuard(actor: string): MediaGuard {
    return mediaGuardOf(this.#book.read(actor));
  }

  // --- what clients share with the company ------------------------------------------

  /** Sharing keys that were granted again, with the version whose history is still missing. */
  pendingSharingRecovery(actor: string): Readonly<Record<string, number>> {
    return pendingSharingRecovery(this.#book.read(actor));
  }

  acknowledgeSharingRecovery(actor: string, versions: Readonly<Record<string, number>>): void {
    this.#change(actor, (state) => withRecoveredSharing(state, versions));
  }

  /**
   * Follows the consents of the clients whose rows are given, or of one of them and some categories.
   * What was withdrawn is hidden from every query at once; `removeWithheld` deletes it.
   */
  reconcileSharing(
    actor: string,
    company: string,
    consentRows: readonly MirrorRow[],
    subject?: string,
    categories?: readonly HealthScope[],
  ): void {
    const before = this.#book.read(actor);
    const state = withSharing(before, { company, consentRows, subject, categories });
    if (state === before) return;
    const [known, denied] = [new Set(before.sharingDenied), new Set(state.sharingDenied)];
    const added = state.sharingDenied.filter((key) => !known.has(key));
    const granted = before.sharingDenied.filter((key) => !denied.has(key));
    this.store.atomicWrite(() => {
      this.#book.save(actor, state);
      this.store.storeRows(
        NEWLY_WITHHELD,
        added.map((id) => ({ id })),
      );
      // With them go the server's refusals, which would go on hiding what is shared again.
      for (const [scope, keys] of groupBy([...added, ...granted], scopeOfKey))
        purgeDailyValues(this.store, keys.map(subjectOfKey), scope);
    });
    if (state.sharingMedia !== before.sharingMedia) mediaPolicyChanged();
  }

  /**
   * Deletes what clients don't share, in short steps between which other work may run. A step yields
   * the table if it loses something to a consent that was withdrawn since the last search. More may
   * have gone than the server withholds, so the table forgets its cursor in the same transaction and
   * has to be downloaded again, if need be after a restart. The other tables only lose what the
   * server sent again since: one more download would bring the same rows, time after time.
   */
  *removeWithheld(actor: string): Generator<string | null, void> {
    const clients = [...this.withheldScopes(actor).keys()].filter(
      (client) =>
        client !== actor && this.#cleared.get(client) !== this.store.getHealthRevision(client),
    );
    for (const some of slices(clients, CLIENTS_PER_SEARCH)) yield* this.#removeFrom(actor, some);
  }

  *#removeFrom(actor: string, clients: readonly string[]): Generator<string | null, void> {
    const revisions = clients.map((client) => this.store.getHealthRevision(client));
    const newlyWithheld = new Set(
      this.store
        .getRows(NEWLY_WITHHELD, true, true)
        .map(({ id }) => String(id))
        .filter((key) => clients.includes(subjectOfKey(key))),
    );
    for (const table of healthMirrorTables) {
      const known = deniedBySubject(this.#book.read(actor));
      const denied = new Map(clients.map((client) => [client, known.get(client) ?? []]));
      for (const rows of sharingCandidates(this.store, table, denied, ROWS_PER_STEP)) {
        yield this.#removeWithheldOf(actor, table, rows, newlyWithheld);
      }
      yield null;
    }
    this.store.deleteRows(NEWLY_WITHHELD, [...newlyWithheld], false);
    // Otherwise something came, or was shared or withdrawn, between the steps.
    clients.forEach((client, index) => {
      const revision = revisions[index] ?? null;
      if (this.store.getHealthRevision(client) === revision) this.#cleared.set(client, revision);
    });
  }

  #removeWithheldOf(
    actor: string,
    table: string,
    rows: readonly MirrorRow[],
    newlyWithheld: ReadonlySet<string>,
  ): string | null {
    // Read again, since clients may have shared it again meanwhile.
    const state = this.#book.read(actor);
    const { redaction, keys, media } = withheldRows(table, rows, deniedBySubject(state));
    if (!changesRows(redaction)) return null;
    const isNews = [...keys].some((key) => newlyWithheld.has(key));
    const remove = () => {
      if (media.size > 0) this.#book.save(actor, withSharingMedia(state, media));
      storeRedaction(this.store, redaction);
      if (isNews && !this.store.clearSyncCursor(table)) throw new Error(`Cannot rewind ${table}`);
    };
    // Whatever a power cut undoes is found again.
    this.store.atomicWrite(remove, { isRepeatable: true });
    if (media.size > 0) mediaPolicyChanged();
    this.announce.changes(table, changeSetOf(redaction));
    return isNews ? table : null;
  }

  /** What each client withholds from the company. */
  withheldScopes(actor: string): ReadonlyMap<string, readonly HealthScope[]> {
    return deniedScopes(this.#book.read(actor));
  }

  /** Saves only what differs: each save empties every read cache and ends running analytics. */
  #change(actor: string, step: (state: HealthState) => HealthState): void {
    const state = this.#book.read(actor);
    const next = step(state);
    if (!isDeepStrictEqual(next, state)) this.#book.save(actor, next);
  }
}

/** Called when the new state is saved: listeners call the guard, which reads it. */
function mediaPolicyChanged(): void {
  advanceHealthMediaGeneration();
  purgeHealthMediaCaches();
}

export const healthErasureState = new HealthErasureState(sdkStorage, {
  changes: announceChanges,
  unsentChanged: () => broadcast('onSyncUnsentChanged'),
});
