import { OUTAGE_MS } from '@shared/days/unknown-days';
import type { SyncPassOutcome, SyncProgress } from '@shared/mirror/sync-status';
import type { SyncChangeSet } from '@shared/sdk/change-set';
import { PermissionChecker } from '@shared/sdk/permission-checker';
import { people } from '@shared/sdk/schema/catalogue/people';
import { PERMISSIONS } from '@shared/sdk/schema/permissions';
import { tableConfigs } from '@shared/sdk/schema/tables';
import { logger } from '../../logger';
import { announceChanges, broadcast } from '../broadcast';
import { drainChatQueue } from '../chat/outbox/current-queue';
import { heavyTurn } from '../heavy-turn';
import { mirrorReader, RECORDS_FETCHED_MARK } from '../persistence/reader/mirror-reader';
import { type MirrorRow, sdkStorage } from '../persistence/sdk-storage';
import { sdkAuthService } from '../sdk/auth/sdk-auth-service';
import { captureIdentity } from '../sdk/identity-guard';
import { mainSdkService } from '../sdk/main-sdk-service';
import { CLIENT_RECORDS } from '../sdk/offline/clients-records';
import type { PullOptions } from '../sdk/offline/pull';
import { invalidateTablePulls, tablePullGeneration } from '../sdk/offline/pull-generation';
import { isPassing } from '../sdk/offline/server/failures';
import { serverTimeAt } from '../server-clock';
import { ChangeBuffer } from './change-buffer';
import { HINT_REPOLL_DELAY_MS } from './hint-repoll-scheduler';
import { restoreKeptOutbox } from './kept-outbox-restore';
import { offlineRepoManager, viewableTables } from './offline-repo-manager';
import { OrderedPurges } from './ordered-purges';
import { PassFailures } from './pass-failures';
import { type PullsOutcome, pullTables } from './pull-tables';
import { drainSideQueues } from './side-queues';
import { startWaitingPlans } from './start-waiting-plans';

const BACKGROUND_INTERVAL_MS = 300_000;
/** Stored with the tables' cursors and cleared with them: every table has been pulled once. */
const WHOLE_MIRROR_MARK = '_whole_mirror';
/** The same of one table, until all are there. Also of one that the server fails on again and again. */
const wholeMarkOf = (table: string): string => `_whole:${table}`;
/** Through these the windows find all that looks back from the last known day. */
const LOOKING_BACK = ['day_overrides', 'progress_metrics'];
/** People and their assignments: enough for a window to show its clients. */
const ROSTER_TABLES: ReadonlySet<string> = new Set(Object.keys(people));
/** Without it no screen can name anybody. */
const PEOPLE_TABLE = 'profiles';
/** No cursor and no rows here mean that this mirror was never filled. */
const MIRROR_PROBE_TABLE = 'exercises';

/** Fills the mirror at sign-in and keeps it current: decides when which table is pulled. */
export class SdkSyncService {
  /** Increases with every reset: work that began under an older one has no effect any more. */
  private syncGeneration = 0;
  private initialSync: Promise<void> | null = null;
  /** Resolves within the initial sync, which brings these tables first. */
  private roster: Promise<void> = Promise.resolve();
  private initialSyncCompleteFor: string | null = null;
  private backgroundSyncRunning = false;
  private backgroundLoop: NodeJS.Timeout | undefined;
  private startupCatchup: NodeJS.Timeout | undefined;
  private readonly buffer = new ChangeBuffer();
  /** For whole downloads, whose many pages reach the windows as one message. */
  private readonly buffered: PullOptions = {
    announce: (table, changes) => this.sendChanges(table, changes),
  };
  private readonly passFailures = new PassFailures();
  readonly purges = new OrderedPurges({
    announceDeletes: (table, keys) =>
      this.sendChanges(table, { inserts: [], updates: [], deletes: keys }),
    pull: (table) => this.syncSingleTable(table),
    requestCanonicalResync: (table) => this.requestCanonicalResync(table),
  });

  // --- the first pass of a session -------------------------------------------

  performInitialSync(forceRefresh = false): Promise<void> {
    if (this.initialSync) {
      logger.info('[SdkSync] Initial sync already in progress — awaiting existing promise');
      return this.initialSync;
    }
    if (this.isInitialSyncComplete() && !forceRefresh) {
      if (!this.isMirrorEmpty()) {
        logger.info('[SdkSync] Initial sync already completed');
        return Promise.resolve();
      }
      logger.warn('[SdkSync] Initial sync marked complete but the mirror is empty — re-running it');
      this.reset();
    }
    const pass = this.runInitialPass().finally(() => {
      // After a reset the field may already hold a newer session's pass.
      if (this.initialSync !== pass) return;
      this.initialSync = null;
      announceStatus();
    });
    this.initialSync = pass;
    announceStatus();
    return pass;
  }

  private async runInitialPass(): Promise<void> {
    const generation = this.syncGeneration;
    const userId = mainSdkService.getUserId();
    const beganAt = Date.now();
    if (!this.isMirrorWhole()) sdkStorage.setPageCache('downloading');
    // What the last session could not send any more is sent alongside the download.
    void mainSdkService.drainOutbox('initial sync');
    drainSideQueues();
    // Now, so that it also runs when this pass fails.
    this.startBackgroundSyncLoop();
    const outcome = await this.pullEveryTable(generation);
    // Also when it fails now, in which case the catch-up is the next attempt.
    if (generation === this.syncGeneration) this.scheduleStartupCatchup();
    if (outcome === 'unreachable' && !this.isMirrorWhole())
      throw new Error('No connection: the first synchronisation could not reach the server');
    if (outcome instanceof Error && !this.isMirrorWhole()) throw outcome;
    if (!this.markInitialSyncComplete(generation, userId)) return;
    this.markMirrorWhole(outcome === 'complete', beganAt);
    if (outcome === 'complete') this.markRecordsFetched(beganAt);
    try {
      restoreKeptOutbox(userId);
    } catch (error) {
      logger.error('[SdkSync] Kept work could not be restored and stays kept:', error);
    }
  }

  /** An error: the server was reached, but gave this reason for not sending the people. */
  private async pullEveryTable(generation: number): Promise<PullsOutcome | Error> {
    const tables = viewableTables();
    const rosterArrives = this.expectRoster(tables);
    let done = 0;
    let hasPeople = !tables.includes(PEOPLE_TABLE);
    let refusal = new Error('The first synchronisation could not download the people');
    const progress = (table: string, status: SyncProgress['status']) => {
      if (generation !== this.syncGeneration) return;
      this.sendProgress({ table, status, done, total: tables.length });
    };
    const outcome = await pullTables(
      tables,
      async (table) => {
        if (generation !== this.syncGeneration) return;
        progress(table, 'pulling');
        await this.syncSingleTable(table, this.buffered);
      },
      (table, error) => {
        done += 1;
        progress(table, error === null ? 'done' : 'failed');
        if (error instanceof Error) refusal = error;
        if (error !== null) return this.passFailures.note(table, error);
        hasPeople ||= table === PEOPLE_TABLE;
        rosterArrives(table);
        if (generation !== this.syncGeneration || this.isMirrorWhole()) return;
        markWhole(table);
        announceStatus();
      },
    );
    const isReached = outcome !== 'unreachable';
    this.passFailures.report('initial sync', isReached);
    return isReached && !hasPeople ? refusal : outcome;
  }

  /** Call the result with each table that has arrived. */
  private expectRoster(tables: readonly string[]): (table: string) => void {
    const missing = new Set(tables.filter((table) => ROSTER_TABLES.has(table)));
    let resolveRoster = () => {};
    this.roster = new Promise((resolve) => {
      resolveRoster = resolve;
    });
    return (table) => {
      missing.delete(table);
      if (missing.size === 0) resolveRoster();
    };
  }

  /**
   * What a new window waits for: the people, the first time. A mirror that was complete once is
   * shown as it is. All the rest reaches the windows as it arrives.
   */
  async awaitMirror(): Promise<void> {
    const lacksPeople = this.missingTables().some((table) => ROSTER_TABLES.has(table));
    if (lacksPeople) await Promise.race([this.performInitialSync(), this.roster]);
    // After a restart, since the last session was interrupted.
    else if (!this.isInitialSyncComplete()) void this.finishInitialSync();
  }

  isMirrorWhole(): boolean {
    return this.mirrorAsOf() !== null;
  }

  /** When a pass last reached all tables: null until then, and kept while the server is away. */
  mirrorAsOf(): string | null {
    return sdkStorage.getSyncCursor(WHOLE_MIRROR_MARK);
  }

  /** Dated by the beginning of the pass: the machine may have slept for weeks in the middle of it. */
  private markMirrorWhole(isCurrent: boolean, beganAt: number): void {
    const wasWhole = this.isMirrorWhole();
    if (wasWhole ? !isCurrent : this.missingTables().length > 0) return;
    sdkStorage.setSyncCursor(WHOLE_MIRROR_MARK, new Date(serverTimeAt(beganAt)).toISOString());
    if (!wasWhole) sdkStorage.setPageCache('reading');
  }

  private markRecordsFetched(beganAt: number): void {
    const [before, now] = [mirrorReader.recordsFetchedAt(), serverTimeAt(beganAt)];
    sdkStorage.setSyncCursor(RECORDS_FETCHED_MARK, new Date(now).toISOString());
    // Otherwise days may have been unknown, and all clients are judged anew, also those of whom no row
    // has come.
    if (before === null || now - Date.parse(before) <= OUTAGE_MS) return;
    sdkStorage.outdateAnalytics();
    for (const table of LOOKING_BACK) this.buffer.notifyTableAvailable(table);
  }

  markInitialSyncComplete(generation: number, userId: string | null): userId is string {
    if (generation !== this.syncGeneration) {
      logger.warn(
        '[SdkSync] Initial sync pass outlived its session (reset in between) — not marking it complete',
      );
      return false;
    }
    if (!userId || userId !== mainSdkService.getUserId()) {
      logger.warn(
        '[SdkSync] Initial sync pass has no matching signed-in user — not marking it complete',
      );
      return false;
    }
    this.initialSyncCompleteFor = userId;
    return true;
  }

  isSyncing(): boolean {
    return this.initialSync !== null || this.backgroundSyncRunning;
  }

  isInitialSyncComplete(): boolean {
    const userId = mainSdkService.getUserId();
    return userId !== null && this.initialSyncCompleteFor === userId;
  }

  /** What the windows must not take for empty yet: tables that have never been pulled. */
  missingTables(): readonly string[] {
    if (this.isMirrorWhole()) return [];
    const marks = sdkStorage.getAllSyncCursors();
    return viewableTables().filter((table) => !marks.has(wholeMarkOf(table)));
  }

  isMirrorEmpty(): boolean {
    try {
      if (!this.canUserViewTable(MIRROR_PROBE_TABLE, mainSdkService.getUserRoles())) return false;
      // A table that synced empty has a cursor too.
      if (sdkStorage.getSyncCursor(MIRROR_PROBE_TABLE) !== null) return false;
      if (!sdkStorage.hasTable(MIRROR_PROBE_TABLE)) return true;
      return sdkStorage.rawSelect(`SELECT 1 FROM ${MIRROR_PROBE_TABLE} LIMIT 1`).length === 0;
    } catch (error) {
      logger.warn('[SdkSync] Mirror probe failed:', error);
      return false;
    }
  }

  canUserViewTable(table: string, roles: readonly string[]): boolean {
    const permissions = PERMISSIONS[table];
    if (!permissions) {
      logger.warn(`[SdkSync] No permissions defined for table: ${table}`);
      return false;
    }
    if (roles.some((role) => permissions[role]?.canView === true)) return true;
    if (roles.length === 1)
      logger.info(`[SdkSync] Role '${roles[0]}' cannot view table '${table}'`);
    return false;
  }

  // --- single tables ---------------------------------------------------------

  /**
   * One delta pull; returns how many rows the server sent. The windows are notified immediately.
   */
  async syncSingleTable(table: string, options?: PullOptions): Promise<number> {
    const { received } = await mainSdkService.getOfflineRepo(table).pullFromServer(options);
    return received;
  }

  /** Stores and shows the rows that a server route has committed for this user. */
  async applyCommittedRows(table: string, rows: readonly MirrorRow[]): Promise<void> {
    if (rows.length === 0) return;
    this.announceRows(table, sdkStorage.storeServerRows(table, rows));
  }

  /** Live rows count as inserts, without what consent withholds; tombstones by their ids as deletes. */
  announceRows(table: string, rows: readonly MirrorRow[]): void {
    announceChanges(table, {
      inserts: sdkStorage.admitRows(
        table,
        rows.filter((row) => !row.deleted_at),
      ),
      updates: [],
      deletes: rows.filter((row) => row.deleted_at).map((row) => String(row.id)),
      news: [],
    });
  }

  async rewindAndResyncTable(table: string): Promise<void> {
    sdkStorage.clearSyncCursor(table);
    invalidateTablePulls(table);
    this.requestCanonicalResync(table);
  }

  requestCanonicalResync(table: string): void {
    const generation = this.syncGeneration;
    const pulls = tablePullGeneration(table);
    const identity = captureIdentity();
    queueMicrotask(() => {
      const current =
        generation === this.syncGeneration &&
        pulls === tablePullGeneration(table) &&
        identity.isSame();
      if (!current) return;
      this.syncSingleTable(table, this.buffered).catch((error) =>
        logger.error(`[SdkSync] Canonical resync of ${table} failed:`, error),
      );
    });
  }

  /** Counts what the windows could show and makes them refetch it. */
  async rehydrateLocal(): Promise<Readonly<Record<string, number>>> {
    if (!mainSdkService.getUserId()) return {};
    const { isSame } = captureIdentity();
    const roles = mainSdkService.getUserRoles();
    const counts: Record<string, number> = {};
    for (const { table, hydrate } of tableConfigs) {
      if (!hydrate || !this.canUserViewTable(table, roles)) continue;
      await heavyTurn();
      if (!isSame()) return {};
      try {
        counts[table] = mirrorReader.count(table);
        this.buffer.notifyTableAvailable(table);
      } catch (error) {
        counts[table] = -1;
        logger.warn('[SdkSync] rehydrateLocal table failed', table, error);
      }
    }
    return counts;
  }

  sendChanges(table: string, changes: SyncChangeSet): void {
    this.buffer.send(table, changes);
  }

  sendProgress(progress: SyncProgress): void {
    broadcast('onSyncProgress', progress);
  }

  // --- the background loop ---------------------------------------------------

  startBackgroundSyncLoop(): void {
    this.stopBackgroundSyncLoop();
    this.backgroundLoop = setInterval(() => void this.runBackgroundSync(), BACKGROUND_INTERVAL_MS);
    this.backgroundLoop.unref();
  }

  stopBackgroundSyncLoop(): void {
    clearInterval(this.backgroundLoop);
    this.backgroundLoop = undefined;
  }

  async runBackgroundSync(): Promise<SyncPassOutcome> {
    if (this.backgroundSyncRunning || !mainSdkService.isAuthenticated()) return 'skipped';
    if (!this.isInitialSyncComplete()) return this.finishInitialSync();
    this.backgroundSyncRunning = true;
    announceStatus();
    const generation = this.syncGeneration;
    const beganAt = Date.now();
    try {
      void drainChatQueue();
      drainSideQueues();
      await mainSdkService.drainOutbox('background');
      if (generation !== this.syncGeneration) return 'skipped';
      const broken = new Set<string>();
      const { synced, failed } = await offlineRepoManager.syncAllCommonTables((table, error) => {
        this.passFailures.note(table, error);
        if (!isPassing(error)) broken.add(table);
      });
      this.passFailures.report('background sync', synced.length > 0 || failed.length === 0);
      if (failed.length > 0) logger.warn('[SdkSync] Background sync encountered failures:', failed);
      else if (synced.length > 0)
        logger.info(`[SdkSync] Background sync updated tables: ${synced.join(', ')}`);
      if (generation !== this.syncGeneration) return 'skipped';
      if (!failed.includes('nutrition_plans')) await this.startWaitingPlans();
      // A table that the server fails on a second time must not keep all that shows it loading.
      for (const table of this.missingTables())
        if (broken.has(table) || !failed.includes(table)) markWhole(table);
      this.markMirrorWhole(failed.length === 0, beganAt);
      // What the server fails on for weeks, as in the first pass, must not hide what clients have missed.
      const isYetToCome = (table: string) => CLIENT_RECORDS.has(table) && !broken.has(table);
      if (!failed.some(isYetToCome)) this.markRecordsFetched(beganAt);
      sdkStorage.maybePrune();
      return failed.length > 0 ? 'failed' : 'complete';
    } catch (error) {
      logger.warn('[SdkSync] Background sync error:', error);
      if (/401|unauthorized|token/i.test(String(error))) await this.refreshAfterRefusal();
      return 'failed';
    } finally {
      if (generation === this.syncGeneration) {
        this.backgroundSyncRunning = false;
        announceStatus();
      }
    }
  }

  private async startWaitingPlans(): Promise<void> {
    const table = 'nutrition_plans';
    const mayEdit = (role: string) => PermissionChecker.hasPermission(table, role, 'edit');
    if (!mainSdkService.getUserRoles().some(mayEdit)) return;
    await startWaitingPlans(mainSdkService.getOfflineRepo(table));
  }

  /** Nothing else restores the work that was kept over a forced sign-out. */
  private async finishInitialSync(): Promise<SyncPassOutcome> {
    try {
      await this.performInitialSync();
      return 'complete';
    } catch (error) {
      logger.warn('[SdkSync] The first synchronisation still fails:', error);
      return 'failed';
    }
  }

  private async refreshAfterRefusal(): Promise<void> {
    const outcome = await sdkAuthService.refreshTokenOutcome();
    if (outcome.kind === 'rejected') {
      logger.error('[SdkSync] Refresh token rejected during background sync, stopping the loop');
      this.stopBackgroundSyncLoop();
    } else if (outcome.kind === 'unavailable') {
      logger.warn(
        `[SdkSync] Token refresh unavailable (${outcome.reason}); background sync continues`,
      );
    }
  }

  /** Changes went unannounced: finds them now instead of within five minutes. */
  catchUp(): void {
    // The session's first pass is still to come, or ends with a catch-up of its own.
    if (!this.backgroundLoop || this.initialSync) return;
    void this.runBackgroundSync();
    this.scheduleStartupCatchup();
  }

  /** Picks up the rows that were too recent for the first pass, or repeats a failed one. */
  scheduleStartupCatchup(): void {
    clearTimeout(this.startupCatchup);
    const generation = this.syncGeneration;
    const identity = captureIdentity();
    this.startupCatchup = setTimeout(() => {
      if (generation !== this.syncGeneration || !identity.isSame()) return;
      logger.info('[SdkSync] Running startup watermark catch-up');
      void this.runBackgroundSync();
    }, HINT_REPOLL_DELAY_MS);
    this.startupCatchup.unref();
  }

  reset({ clearData = false }: { readonly clearData?: boolean } = {}): void {
    this.syncGeneration += 1;
    for (const { table } of tableConfigs) invalidateTablePulls(table);
    this.initialSync = null;
    this.initialSyncCompleteFor = null;
    sdkStorage.clearSyncCursors();
    if (clearData) for (const { table } of tableConfigs) clearTable(table);
    this.stopBackgroundSyncLoop();
    this.backgroundSyncRunning = false;
    announceStatus();
    logger.info(`[SdkSync] Sync state reset${clearData ? ' (synced table data cleared)' : ''}`);
  }
}

const announceStatus = (): void => broadcast('onSyncStatusChanged');

/** Waits for no disk: a table whose mark is lost is only asked for once more. */
function markWhole(table: string): void {
  const mark = () => sdkStorage.setSyncCursor(wholeMarkOf(table), new Date().toISOString());
  try {
    sdkStorage.atomicWrite(mark, { isRepeatable: true });
  } catch (error) {
    logger.warn(`[SdkSync] Could not mark ${table} as complete:`, error);
  }
}

/** One table that can't be emptied must not keep the others' rows, or the reset from ending. */
function clearTable(table: string): void {
  try {
    sdkStorage.clearTable(table);
  } catch (error) {
    logger.warn(`[SdkSync] Could not clear ${table}:`, error);
  }
}

export const sdkSyncService = new SdkSyncService();
