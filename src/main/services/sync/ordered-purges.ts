import { logger } from '../../logger';
import { broadcast } from '../broadcast';
import { heavyTurn } from '../heavy-turn';
import { SCOPE_MARKER_TABLE } from '../persistence/scope/scope-markers';
import { COMPLETE_SCOPE_PURGE_PLAN } from '../persistence/scope/scope-plan';
import {
  onScopePurge,
  purgeClientScope,
  reconcileScopeMarkers,
} from '../persistence/scope/scope-purge';
import { sdkStorage } from '../persistence/sdk-storage';
import { type CapturedIdentity, captureIdentity } from '../sdk/identity-guard';
import { mainSdkService } from '../sdk/main-sdk-service';
import { isDeletedHere, isPendingChange } from '../sdk/offline/change/pending-change';
import { byWhole, deadLetterOf } from '../sdk/offline/dead-letter';
import { invalidateTablePulls } from '../sdk/offline/pull-generation';
import { CoalescingRunner } from '../sdk/offline/queues/coalescing-runner';
import { notifyUnsentChanged } from '../sdk/offline/queues/unsent-ledger';
import { CLIENT_LOST } from '../sdk/offline/server/failures';
import { HealthPurges, type PurgeEngine } from './health-purges';
import { inTurns } from './in-turns';

const CONSENT_TABLE = 'health_data_consent';

/** The server would have refused them, had they been sent before the client was lost. */
onScopePurge((purged, _matches, dropped) => {
  if (purged !== 'client_contracts') return;
  const changes = dropped
    .flatMap(({ table, change }) => (isPendingChange(change) ? { ...change, table } : []))
    .filter((change) => !isDeletedHere(change));
  for (const [change, parts] of byWhole(changes))
    broadcast(
      'onSyncDeadLetter',
      deadLetterOf(sdkStorage, { change, parts, verdict: CLIENT_LOST }),
    );
});

/**
 * Forgets what the server orders this desktop to forget: health data that a client no longer shares,
 * and everything of a client whom this staff member may no longer see. Local only: nothing is
 * queued, and deleting too much merely costs a download.
 */
export class OrderedPurges {
  /** Tables whose next finished pull may have been in flight when a client was lost. */
  private readonly unsettled = new Set<string>();
  private readonly reconciliation = new CoalescingRunner<void>();
  readonly health: HealthPurges;

  constructor(private readonly engine: PurgeEngine) {
    this.health = new HealthPurges(engine);
  }

  purgeClientScopeFromHint(client: string, contract?: string): void {
    const account = captureIdentity();
    if (!account.userId || !client || client === account.userId) return;
    void this.purgeClient(client, account, contract ? [contract] : []);
  }

  private async purgeClient(
    client: string,
    { userId: self, isSame }: CapturedIdentity,
    contracts: string[],
  ): Promise<void> {
    // Hundreds of hints may arrive in one turn, as at the end of a substitution.
    await heavyTurn();
    if (!self || !isSame()) return;
    try {
      const steps = purgeClientScope(client, self, contracts, this.engine.announceDeletes);
      const result = await inTurns(steps, () => this.expectLatecomers());
      if (!result) return;
      this.expectLatecomers();
      if (result.pendingDropped + result.unsentDropped > 0) notifyUnsentChanged();
    } catch (error) {
      logger.error('[SdkSync] Scope purge from hint failed:', error);
    }
    // The marker shows when the client may be seen again.
    await this.engine
      .pull(SCOPE_MARKER_TABLE)
      .catch((error) => logger.error('[SdkSync] Marker pull after scope purge failed:', error));
  }

  /** Work that pulled markers and consents order. */
  followPull(table: string): void {
    const mayBringLostRows = this.unsettled.delete(table);
    if (table === SCOPE_MARKER_TABLE || mayBringLostRows) this.reconcileScopeRevocations();
    if (table === CONSENT_TABLE) this.health.reconcileConsents();
  }

  reconcileScopeRevocations(): void {
    this.reconciliation
      .take(() => this.reconcileMarkers())
      .catch((error) => logger.warn('[SdkSync] Scope-revocation reconcile failed:', error));
  }

  private async reconcileMarkers(): Promise<void> {
    const steps = reconcileScopeMarkers(mainSdkService.getUserId(), this.engine.announceDeletes);
    const result = await inTurns(steps, () => this.expectLatecomers());
    for (const table of result?.restoreTables ?? []) this.resyncPurgedTable(table);
    if (!result?.purged.length) return;
    this.expectLatecomers();
    notifyUnsentChanged();
  }

  /** Called as long as rows are going: a pull that began before may bring some of them back. */
  private expectLatecomers(): void {
    for (const { table } of COMPLETE_SCOPE_PURGE_PLAN) this.unsettled.add(table);
  }

  private resyncPurgedTable(table: string): void {
    invalidateTablePulls(table);
    sdkStorage.clearSyncCursor(table);
    this.engine.requestCanonicalResync(table);
  }
}
