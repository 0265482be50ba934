import { isDeepStrictEqual } from 'node:util';
import { announceChanges, broadcast } from '@main/services/broadcast';
import { groupBy } from '@shared/core/group-by';
import { formOnDay } from '@shared/days/past-rows';
import { staleHealthIntent } from '@shared/health/health-scopes';
import {
  healthMirrorTables,
  repeatsReadings,
  requiresHealthPolicy,
} from '@shared/health/health-tables';
import { EMPTY_CHANGE_SET } from '@shared/sdk/change-set';
import {
  ALL_HEALTH_SCOPES,
  type ConsentEpochs,
  epochOf,
  type HealthScope,
} from '@shared/sdk/health-consent';
import { type SdkStorageService, sdkStorage } from '../sdk-storage';
import type { MirrorRow } from '../store/rows';
import {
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
import { type MediaGuard, mediaGuardOf, mediaPolicyChanged } from './media-guard';
import { notifyHealthPurge } from './purge-listeners';
import { planTableErasure, purgeDailyValues } from './purge-mirror';
import { QueuePurge } from './purge-queues';
import { changeSetOf, changesRows, storeRedaction } from './redaction';
import { admitRow, type StoredRow } from './repeated-readings';
import {
  deniedScopes,
  pendingSharingRecovery,
  scopeOfKey,
  subjectOfKey,
  withRecoveredSharing,
  withSharing,
} from './sharing';
import { StateBook } from './state-book';
import { selectStoredRows, subjectColumn } from './stored-rows';
import { type ChangeAnnouncer, WithheldRemoval } from './withheld-removal';

/** A write of health data whose consent moved, is withdrawn or is being erased. */
class HealthConsentChangedError extends Error {
  readonly status = 409;
  readonly code = 'health_consent_epoch_changed';

  constructor() {
    super('health_consent_epoch_changed');
  }
}

/** How the windows learn of what an erasure removed. */
export interface HealthAnnouncer extends ChangeAnnouncer {
  /** Parked changes were removed, so the windows must refresh their list. */
  unsentChanged(): void;
}

/**
 * The health consents of each user who signs in here: what they allow to read and write, and
 * the erasures that follow when one is withdrawn.
 */
export class HealthErasureState {
  readonly #book: StateBook;
  readonly #removal: WithheldRemoval;

  constructor(
    private readonly store: SdkStorageService,
    private readonly announce: HealthAnnouncer,
  ) {
    this.#book = new StateBook(store);
    this.#removal = new WithheldRemoval(store, this.#book, announce);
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
    const formsOf = new Map<string, readonly MirrorRow[]>();
    const storedRow: StoredRow = (table, id, day) => {
      const row = this.store.getRawRowById(table, id);
      if (!row || !day) return row;
      const client = String(row.user_id);
      const forms =
        formsOf.get(client) ??
        selectStoredRows(this.store, table, `${subjectColumn(table)} = ?`, [client]);
      formsOf.set(client, forms);
      return formOnDay(forms, id, day) ?? row;
    };
    return (table, row) => {
      const isLog = table === 'audit_log';
      const holdsReadings = requiresHealthPolicy(table) || repeatsReadings(table);
      if (!isLog && (!holdsReadings || row.deleted_at)) return row;
      state ??= this.#book.read(actor);
      if (isLog) return admitLoggedValues(state, row, actor, storedRow);
      return admitRow(state, table, row, actor, storedRow);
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
   * Follows the consents of the clients whose rows are given, or only what some sharing keys name.
   * What was withdrawn is hidden from every query at once; `removeWithheld` deletes it.
   */
  reconcileSharing(
    actor: string,
    company: string,
    consentRows: readonly MirrorRow[],
    only?: readonly string[],
  ): void {
    const before = this.#book.read(actor);
    const state = withSharing(before, { company, consentRows, only });
    if (state === before) return;
    const [known, denied] = [new Set(before.sharingDenied), new Set(state.sharingDenied)];
    const added = state.sharingDenied.filter((key) => !known.has(key));
    const granted = before.sharingDenied.filter((key) => !denied.has(key));
    this.store.atomicWrite(() => {
      this.#book.save(actor, state);
      this.#removal.noteDenied(added);
      // With them go the server's refusals, which would go on hiding what is shared again.
      for (const [scope, keys] of groupBy([...added, ...granted], scopeOfKey))
        purgeDailyValues(this.store, keys.map(subjectOfKey), scope);
    });
    if (state.sharingMedia !== before.sharingMedia) mediaPolicyChanged();
  }

  /** Takes short steps, each of which yields the table that has to be downloaded again after it. */
  removeWithheld(actor: string): Generator<string | null, void> {
    return this.#removal.steps(actor);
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

export const healthErasureState = new HealthErasureState(sdkStorage, {
  changes: announceChanges,
  unsentChanged: () => broadcast('onSyncUnsentChanged'),
});
