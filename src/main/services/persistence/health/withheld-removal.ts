import { slices } from '@shared/core/slices';
import { healthMirrorTables } from '@shared/health/health-tables';
import type { SyncChangeSet } from '@shared/sdk/change-set';
import type { SdkStorageService } from '../sdk-storage';
import type { MirrorRow } from '../store/rows';
import { ROWS_PER_STEP } from '../store/rows-per-step';
import { mediaPolicyChanged } from './media-guard';
import { changeSetOf, changesRows, storeRedaction } from './redaction';
import { deniedBySubject, subjectOfKey, withSharingMedia } from './sharing';
import { sharingCandidates } from './sharing-candidates';
import type { StateBook } from './state-book';
import { withheldRows } from './withheld-rows';

/** Sharing keys denied of late, until every table has been searched for their rows. */
const NEWLY_WITHHELD = '_newly_withheld';
const CLIENTS_PER_SEARCH = 50;

/** Notifies the windows of the rows that are gone. */
export interface ChangeAnnouncer {
  changes(table: string, changes: SyncChangeSet): void;
}

/** Deletes what clients don't share. Queries hide it already, so it may take its time. */
export class WithheldRemoval {
  /** The health revisions at which clients' rows held nothing that is withheld. */
  readonly #cleared = new Map<string, string | null>();

  constructor(
    private readonly store: SdkStorageService,
    private readonly book: StateBook,
    private readonly announce: ChangeAnnouncer,
  ) {}

  /** To be called in the transaction that denies these sharing keys. */
  noteDenied(keys: readonly string[]): void {
    this.store.storeRows(
      NEWLY_WITHHELD,
      keys.map((id) => ({ id })),
    );
  }

  /**
   * Short steps between which other work may run. A step yields the table if it loses something to a
   * consent that was withdrawn since the last search. More may have gone than the server withholds, so
   * the table forgets its cursor in the same transaction and has to be downloaded again, if need be
   * after a restart. The other tables only lose what the server sent again since: one more download
   * would bring the same rows, time after time.
   */
  *steps(actor: string): Generator<string | null, void> {
    const clients = [...deniedBySubject(this.book.read(actor)).keys()].filter(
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
      const known = deniedBySubject(this.book.read(actor));
      const denied = new Map(clients.map((client) => [client, known.get(client) ?? []]));
      for (const rows of sharingCandidates(this.store, table, denied, ROWS_PER_STEP)) {
        yield this.#removeSome(actor, table, rows, newlyWithheld);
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

  #removeSome(
    actor: string,
    table: string,
    rows: readonly MirrorRow[],
    newlyWithheld: ReadonlySet<string>,
  ): string | null {
    // Read again, since clients may have shared it again meanwhile.
    const state = this.book.read(actor);
    const { redaction, keys, media } = withheldRows(table, rows, deniedBySubject(state));
    if (!changesRows(redaction)) return null;
    const isNews = [...keys].some((key) => newlyWithheld.has(key));
    const remove = () => {
      if (media.size > 0) this.book.save(actor, withSharingMedia(state, media));
      storeRedaction(this.store, redaction);
      if (isNews && !this.store.clearSyncCursor(table)) throw new Error(`Cannot rewind ${table}`);
    };
    // Whatever a power cut undoes is found again.
    this.store.atomicWrite(remove, { isRepeatable: true });
    if (media.size > 0) mediaPolicyChanged();
    this.announce.changes(table, changeSetOf(redaction));
    return isNews ? table : null;
  }
}
