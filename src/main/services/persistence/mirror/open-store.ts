/*
 * Builds the objects that work on one database connection and closes them together. Reads go
 * through the daily mirror and the health admission; writes reach back into reads for stored rows,
 * and report to the surroundings and to the log. A new connection gets a new set, while the
 * admission and the callbacks come from outside and outlive it.
 */
import { DailyMirror } from '../daily-metrics/daily-mirror';
import type { DailyMirrorHost } from '../daily-metrics/daily-mirror-host';
import { AnalyticsInputRevisions } from '../store/analytics-revisions';
import { ClientSummaries } from '../store/client-summaries';
import type { StoreDatabase } from '../store/connection';
import { MirrorOwner } from '../store/mirror-owner';
import type { HealthAdmission } from './health-admission';
import type { MirrorDatabase, Successor, SuccessorPlace } from './mirror-database';
import { MirrorReads } from './reads';
import { ScanWarnings } from './scan-warnings';
import type { WriteAheadLog } from './write-ahead-log';
import { MirrorWrites, type WriteEffects } from './writes';

/** What an open connection needs of the store that outlives it. */
export interface StoreSurroundings
  extends Pick<WriteEffects, 'healthStateStored' | 'embeddedRowsChanged'>,
    Pick<DailyMirrorHost, 'account' | 'scopeRevision' | 'inputRevision'> {
  readonly admission: HealthAdmission;
  /**
   * When false, no `ScanWarnings` is made and `MirrorReads.warnIfScanning` does nothing.
   */
  readonly warnsOfScans: boolean;
}

/** Everything that lives and dies with one connection. */
export class OpenStore {
  readonly owner: MirrorOwner;
  readonly revisions: AnalyticsInputRevisions;
  readonly dailyMirror: DailyMirror;
  readonly reads: MirrorReads;
  readonly writes: MirrorWrites;
  readonly summaries: ClientSummaries;
  readonly db: StoreDatabase;
  readonly log: WriteAheadLog | undefined;
  readonly #prepareSuccessor: MirrorDatabase['prepareSuccessor'];

  constructor({ db, log, prepareSuccessor }: MirrorDatabase, around: StoreSurroundings) {
    this.db = db;
    this.log = log;
    this.#prepareSuccessor = prepareSuccessor;
    this.owner = new MirrorOwner(db);
    this.summaries = new ClientSummaries(db);
    // Takes the summaries, so they have to exist first.
    this.revisions = new AnalyticsInputRevisions(db, this.summaries);
    // Asked anew at each use instead of being read once, since the owner can be bound or cleared
    // while the connection stays open.
    const owner = () => this.owner.get();
    this.dailyMirror = new DailyMirror(db, {
      owner,
      account: around.account,
      scopeRevision: around.scopeRevision,
      inputRevision: around.inputRevision,
      recordDerivedClientChange: (...clients) =>
        this.revisions.recordDerivedClientChange(...clients),
      recordDerivedGlobalChange: () => this.revisions.recordDerivedGlobalChange(),
    });
    const scanWarnings = around.warnsOfScans ? new ScanWarnings(db) : null;
    this.reads = new MirrorReads(db, this.dailyMirror, around.admission, owner, scanWarnings);
    // `reads` hands over the row as stored, neither validated nor admitted, so that a merge
    // doesn't lose fields that admission would blank.
    this.writes = new MirrorWrites(
      db,
      this.revisions,
      this.summaries,
      (table, id) => this.reads.getRawRowById(table, id),
      {
        healthStateStored: around.healthStateStored,
        // The projected days are purged before the change is announced, so that whoever hears of
        // it doesn't find them still there. The surroundings have one callback for both a stored
        // and a removed state.
        healthStateRemoved: () => {
          this.dailyMirror.purgeMetricDailyMirror();
          around.healthStateStored();
        },
        embeddedRowsChanged: around.embeddedRowsChanged,
        // Without a log object SQLite checkpoints by itself, and there is nothing to tell.
        committed: () => log?.committed(),
      },
    );
  }

  /** Null when the database can only be emptied in place. */
  async prepareSuccessor(place: SuccessorPlace): Promise<Successor | null> {
    // Stays undefined for a database without a file, which becomes null at the end; the log is
    // copied in either case.
    const successor = await this.#prepareSuccessor?.(place);
    // Whoever closes the database last copies its log, and that had better be the log's own thread.
    await this.log?.copyNow();
    return successor ?? null;
  }

  /** Closed at once; resolves when no thread has the file open any more. */
  close(): Promise<void> | undefined {
    // The daily mirror works on this connection, so it is closed before it. The log comes last and
    // its promise is handed on, since its thread may still have the file open; without a log the
    // result is undefined.
    this.dailyMirror.close();
    this.db.close();
    return this.log?.close();
  }
}
