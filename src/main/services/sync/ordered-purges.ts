import { healthMirrorTables } from '@shared/health/health-tables';
import { HEALTH_CONSENT_MAP } from '@shared/metrics/catalogue';
import { EMPTY_CHANGE_SET } from '@shared/sdk/change-set';
import { tableConfigs } from '@shared/sdk/generated/tables';
import { logger } from '../../logger';
import { announceChanges } from '../broadcast';
import { heavyTurn } from '../heavy-turn';
import { healthErasureState } from '../persistence/health/erasure-state';
import { SCOPE_MARKER_TABLE } from '../persistence/scope/scope-markers';
import { COMPLETE_SCOPE_PURGE_PLAN } from '../persistence/scope/scope-plan';
import {
  purgeClientScope,
  reconcileScopeMarkers,
  type TableChanged,
} from '../persistence/scope/scope-purge';
import { sdkStorage } from '../persistence/sdk-storage';
import { captureIdentity } from '../sdk/identity-guard';
import { mainSdkService } from '../sdk/main-sdk-service';
import { invalidateTablePulls } from '../sdk/offline/pull-generation';
import { notifyUnsentChanged } from '../sdk/offline/unsent-ledger';

const CONSENT_TABLE = 'health_data_consent';
const WITHDRAWN_SCOPES = `SELECT json_extract(data, '$.user_id'), json_extract(data, '$.category')
  FROM ${CONSENT_TABLE}
  WHERE deleted_at IS NULL AND json_extract(data, '$.revoked_at') > ''`;
const CONSENTS_OF_CLIENTS = `SELECT data FROM ${CONSENT_TABLE}
  WHERE json_extract(data, '$.user_id') IN (SELECT value FROM json_each(?)) ORDER BY _rowid_`;
const consentsOf = (clients: readonly string[]) =>
  sdkStorage.getRowsSql(CONSENT_TABLE, CONSENTS_OF_CLIENTS, [JSON.stringify(clients)]);
/** After a start the rows come from the disk, and a step may take several times this. */
const TURN_MS = 5;
const CYCLE_TABLES = ['cycle_periods', 'cycle_logs', 'cycle_settings'];

/** What the purges need of the sync engine. */
export interface PurgeEngine {
  announceDeletes: TableChanged;
  canView(table: string): boolean;
  pull(table: string): Promise<unknown>;
  requestCanonicalResync(table: string): void;
}

/**
 * Forgets what the server orders this desktop to forget: health data of a client whose contract
 * has ended, and everything of a client whom this staff member may no longer see. Local only:
 * nothing is queued, and deleting too much merely costs a download.
 */
export class OrderedPurges {
  /** Tables whose next finished pull may have been in flight when a client was lost. */
  private readonly unsettled = new Set<string>();

  constructor(private readonly engine: PurgeEngine) {}

  /** Without categories every kind of health data is deleted. */
  purgeClientHealthData(client: string, categories: readonly string[] = []): void {
    const self = mainSdkService.getUserId();
    if (!client || client === self) return;
    const concerns = (category: unknown) =>
      categories.length === 0 || categories.some((each) => each === category);
    try {
      const gatedKeys = Object.keys(HEALTH_CONSENT_MAP).filter((key) =>
        concerns(HEALTH_CONSENT_MAP[key]),
      );
      sdkStorage.purgeMetricDailyMirror(client, categories.length > 0 ? gatedKeys : undefined);

      const purged = new Set(this.withdrawSharing(client, categories, concerns));
      const gated = [
        { table: 'metric_entries', metricKeys: gatedKeys },
        ...(concerns('reproductive') ? CYCLE_TABLES.map((table) => ({ table })) : []),
      ];
      for (const rows of gated) {
        if (this.applyLocalHealthPurge(client, rows)) purged.add(rows.table);
      }
      for (const table of purged) this.resyncPurgedTable(table);
    } catch (error) {
      logger.warn('[SdkSync] Targeted health-consent purge failed:', error);
    }
  }

  purgeClientScopeFromHint(client: string, contract?: string): void {
    const self = mainSdkService.getUserId();
    if (!self || !client || client === self) return;
    try {
      const { pendingDropped, unsentDropped } = purgeClientScope(
        client,
        self,
        contract ? [contract] : [],
        this.engine.announceDeletes,
      );
      this.expectLatecomers();
      if (pendingDropped + unsentDropped > 0) notifyUnsentChanged();
    } catch (error) {
      logger.error('[SdkSync] Scope purge from hint failed:', error);
    }
    // The marker shows when the client may be seen again.
    this.engine
      .pull(SCOPE_MARKER_TABLE)
      .catch((error) => logger.error('[SdkSync] Marker pull after scope purge failed:', error));
  }

  /** Work that pulled markers and consents order. */
  followPull(table: string): void {
    const mayBringLostRows = this.unsettled.delete(table);
    if (table === SCOPE_MARKER_TABLE || mayBringLostRows) this.reconcileScopeRevocations();
    if (table === CONSENT_TABLE) void this.reconcileConsents();
  }

  reconcileScopeRevocations(): void {
    const self = mainSdkService.getUserId();
    if (!self) return;
    try {
      const { purged, restoreTables } = reconcileScopeMarkers(self, this.engine.announceDeletes);
      for (const table of restoreTables) this.resyncPurgedTable(table);
      if (purged.length === 0) return;
      this.expectLatecomers();
      notifyUnsentChanged();
    } catch (error) {
      logger.warn('[SdkSync] Scope-revocation reconcile failed:', error);
    }
  }

  private expectLatecomers(): void {
    for (const { table } of COMPLETE_SCOPE_PURGE_PLAN) this.unsettled.add(table);
  }

  /** Rows purged earlier are behind the cursors: a new grant needs the whole tables again. */
  recoverGrantedHealthHistory(actor: string): void {
    const versions = healthErasureState.pendingSharingRecovery(actor);
    if (Object.keys(versions).length === 0) return;
    const health = new Set(healthMirrorTables);
    const tables = tableConfigs
      .filter(({ table, fullMirror }) => fullMirror && health.has(table))
      .map(({ table }) => table)
      .filter((table) => this.engine.canView(table));
    if (tables.length === 0) return;
    for (const table of tables) invalidateTablePulls(table);
    sdkStorage.atomicWrite(() => {
      for (const table of tables)
        if (!sdkStorage.clearSyncCursor(table))
          throw new Error(`Cannot rewind health history: ${table}`);
      healthErasureState.acknowledgeSharingRecovery(actor, versions);
    });
    for (const table of tables) {
      // Rows that came during the withdrawal were only hidden: the download changes nothing in them.
      announceChanges(table, EMPTY_CHANGE_SET);
      this.engine.requestCanonicalResync(table);
    }
    logger.info(
      `[SdkSync] Restoring granted health history across ${tables.length} permitted tables`,
    );
  }

  /** Never rejects. What was withdrawn is hidden before anything else runs, and then removed. */
  private async reconcileConsents(): Promise<void> {
    const actor = mainSdkService.getUserId();
    const company = mainSdkService.getEffectiveTenantId();
    if (!actor || !company) return;
    const identity = captureIdentity();
    const tables = new Set<string>();
    let turnBegan = performance.now();
    try {
      const withheld = healthErasureState.withheldScopes(actor);
      const withdrawing = sdkStorage
        .rawSelect(WITHDRAWN_SCOPES, [], true)
        .filter(([client, scope]) => !withheld.get(String(client))?.includes(String(scope)))
        .map(([client]) => String(client));
      // Nobody else's consents can deny or grant anything.
      const others = [...withheld.keys()].filter((client) => !withdrawing.includes(client));
      for (const clients of [withdrawing, ...others.map((client) => [client])]) {
        const consentRows = consentsOf(clients);
        const news = { company, consentRows, subjects: new Set(clients) };
        for (const table of healthErasureState.sharingSteps(actor, news)) {
          if (table) tables.add(table);
          if (performance.now() - turnBegan < TURN_MS) continue;
          await heavyTurn();
          if (!identity.isSame()) return;
          turnBegan = performance.now();
        }
      }
      for (const table of tables) this.resyncPurgedTable(table);
      this.recoverGrantedHealthHistory(actor);
    } catch (error) {
      logger.warn('[SdkSync] Health consent reconcile failed:', error);
    }
  }

  /** The consents stay live on the server, so the loss of access is stamped on a copy. */
  private withdrawSharing(
    client: string,
    categories: readonly string[],
    concerns: (category: unknown) => boolean,
  ): readonly string[] {
    const self = mainSdkService.getUserId();
    const company = mainSdkService.getEffectiveTenantId();
    if (!self || !company) return [];
    const revokedAt = new Date().toISOString();
    const rows = consentsOf([client]).map((row) =>
      concerns(row.category) ? { ...row, revoked_at: revokedAt } : row,
    );
    return healthErasureState.reconcileSharing(
      self,
      company,
      rows,
      client,
      categories.length > 0 ? categories : undefined,
    );
  }

  /** Returns whether there was anything of the client; a mirror can hold a million readings. */
  private applyLocalHealthPurge(
    client: string,
    { table, metricKeys }: { readonly table: string; readonly metricKeys?: readonly string[] },
  ): boolean {
    if (!sdkStorage.hasTable(table)) return false;
    const ofMetrics = "AND json_extract(data, '$.metric_key') IN (SELECT value FROM json_each(?))";
    // Tombstones keep their data. Queried apart, because each kind of row has its own index.
    const keys = ['deleted_at IS NULL', "deleted_at > ''"]
      .flatMap((kind) =>
        sdkStorage.rawSelect(
          `SELECT id FROM ${table} WHERE json_extract(data, '$.user_id') = ? AND ${kind}
            ${metricKeys ? ofMetrics : ''}`,
          metricKeys ? [client, JSON.stringify(metricKeys)] : [client],
          true,
        ),
      )
      .map(([id]) => String(id));
    if (keys.length === 0) return false;
    sdkStorage.deleteRows(table, keys, false);
    this.engine.announceDeletes(table, keys);
    return true;
  }

  private resyncPurgedTable(table: string): void {
    invalidateTablePulls(table);
    sdkStorage.clearSyncCursor(table);
    this.engine.requestCanonicalResync(table);
  }
}
