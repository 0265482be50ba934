import { textOrNull } from '@shared/core/guards';
import { slices } from '@shared/core/slices';
import { DAY_MS } from '@shared/days/civil-day';
import { instantMs } from '@shared/days/client-day';
import { healthMirrorTables } from '@shared/health/health-tables';
import { HEALTH_CONSENT_MAP } from '@shared/metrics/catalogue';
import { EMPTY_CHANGE_SET } from '@shared/sdk/change-set';
import { ALL_HEALTH_SCOPES } from '@shared/sdk/health-consent';
import { logger } from '../../logger';
import { announceChanges } from '../broadcast';
import { healthErasureState } from '../persistence/health/erasure-state';
import { changeSetOf, redactRows, storeRedaction } from '../persistence/health/redaction';
import {
  bySubject,
  namesScope,
  scopeOfKey,
  sharingKey,
  subjectOfKey,
} from '../persistence/health/sharing';
import { selectStoredRows } from '../persistence/health/stored-rows';
import { ReadMemo } from '../persistence/reader/read-memo';
import type { TableChanged } from '../persistence/scope/scope-purge';
import { type MirrorRow, sdkStorage } from '../persistence/sdk-storage';
import { ROWS_PER_STEP } from '../persistence/store/rows-per-step';
import { type CapturedIdentity, captureIdentity } from '../sdk/identity-guard';
import { mainSdkService } from '../sdk/main-sdk-service';
import { invalidateTablePulls } from '../sdk/offline/pull-generation';
import { CoalescingRunner } from '../sdk/offline/queues/coalescing-runner';
import { inTurns } from './in-turns';
import { viewableTables } from './offline-repo-manager';

const CONSENT_TABLE = 'health_data_consent';
const WITHDRAWN_SCOPES = `SELECT json_extract(data, '$.user_id'), json_extract(data, '$.category')
  FROM ${CONSENT_TABLE}
  WHERE deleted_at IS NULL AND json_extract(data, '$.revoked_at') > ''`;
const CONSENTS_OF_CLIENTS = `SELECT data FROM ${CONSENT_TABLE}
  WHERE json_extract(data, '$.user_id') IN (SELECT value FROM json_each(?)) ORDER BY _rowid_`;
/** A client may grant anew beside the consent that was withdrawn. */
const GRANTED_SINCE = `SELECT json_extract(data, '$.user_id'), json_extract(data, '$.category')
  FROM ${CONSENT_TABLE}
  WHERE updated_at > ? AND deleted_at IS NULL AND json_extract(data, '$.revoked_at') IS NULL`;
const NEWEST_CONSENT = `SELECT max(updated_at) FROM ${CONSENT_TABLE}`;
/** Stored among the sync cursors: up to when grants have been followed. */
const FOLLOWED_UP_TO = `_followed:${CONSENT_TABLE}`;
/** The server holds its youngest rows back for a moment, so older ones may still come. */
const LATECOMERS_MS = DAY_MS;
/** The server's orders that are not carried out yet, as sharing keys. */
const ORDERS = '_health_purges';
const GOALS = 'client_goals';
const CYCLE_TABLES = ['cycle_periods', 'cycle_logs', 'cycle_settings'];

/** What the purges need of the sync engine. */
export interface PurgeEngine {
  announceDeletes: TableChanged;
  pull(table: string): Promise<unknown>;
  requestCanonicalResync(table: string): void;
}

/** Nearly every check follows a download that has brought no consent. */
const news = new ReadMemo<readonly string[]>(sdkStorage, [CONSENT_TABLE]);

const openOrders = (): string[] =>
  sdkStorage.getRows(ORDERS, true, true).map(({ id }) => String(id));

/**
 * Removes the health data that clients no longer share, or that the server orders this desktop to
 * forget, and fetches them again once they are shared again. A quit only interrupts it: the next
 * check of the consents goes on.
 */
export class HealthPurges {
  readonly #removal = new CoalescingRunner<void>();
  /** Orders that have arrived in this turn of the event loop, as sharing keys. */
  readonly #arrived = new Set<string>();

  constructor(private readonly engine: PurgeEngine) {}

  /**
   * The order that follows when a client's contract has ended, or a consent. Without categories every
   * kind of health data is deleted. Hundreds of orders may arrive at once. They are followed together,
   * still in the same turn, so that no window is served in between.
   */
  purgeClientHealthData(client: string, categories: readonly string[] = []): void {
    const account = captureIdentity();
    if (!account.userId || !client || client === account.userId) return;
    if (this.#arrived.size === 0) queueMicrotask(() => this.#followArrived(account));
    for (const scope of categories.length > 0 ? categories : [ALL_HEALTH_SCOPES])
      this.#arrived.add(sharingKey(client, scope));
  }

  #followArrived({ userId: self, companyId: company, isSame }: CapturedIdentity): void {
    const orders = [...this.#arrived];
    this.#arrived.clear();
    if (!self || !isSame()) return;
    try {
      sdkStorage.storeRows(
        ORDERS,
        orders.map((id) => ({ id })),
      );
      const consents = underOrders(consentsOf([...bySubject(orders).keys()]));
      // The mirror may not know yet what else was withdrawn or granted.
      if (company) healthErasureState.reconcileSharing(self, company, consents, orders);
      announceChanges(CONSENT_TABLE, EMPTY_CHANGE_SET);
      this.#startRemoval();
    } catch (error) {
      logger.warn('[SdkSync] Targeted health-consent purge failed:', error);
    }
  }

  /** What was withdrawn is hidden when this returns, and then removed in the background. */
  reconcileConsents(): void {
    const actor = mainSdkService.getUserId();
    const company = mainSdkService.getEffectiveTenantId();
    if (!actor || !company) return;
    try {
      const clients = news.read(actor, Date.now(), () => clientsWithNews(actor));
      const consents = underOrders(consentsOf(clients));
      healthErasureState.reconcileSharing(actor, company, consents);
      noteFollowed();
      this.#startRemoval();
    } catch (error) {
      logger.warn('[SdkSync] Health consent reconcile failed:', error);
    }
  }

  #startRemoval(): void {
    this.#removal
      .take(() => this.#remove())
      .catch((error) => logger.warn('[SdkSync] Removing withheld health data failed:', error));
  }

  async #remove(): Promise<void> {
    const actor = mainSdkService.getUserId();
    if (!actor) return;
    const orders = openOrders();
    const tables = new Set<string>();
    const isDone = await inTurns(this.#removalSteps(actor, orders), (table) => {
      if (!table) return;
      // A download that runs would store a cursor that is past what has just gone.
      invalidateTablePulls(table);
      tables.add(table);
    });
    if (!isDone) return;
    sdkStorage.deleteRows(ORDERS, orders, false);
    for (const table of tables) this.engine.requestCanonicalResync(table);
    this.recoverGrantedHealthHistory(actor);
  }

  /** A step yields the table that has to be downloaded again after it. */
  *#removalSteps(actor: string, orders: readonly string[]): Generator<string | null, true> {
    for (const [client, keys] of bySubject(orders)) {
      lockGoals(actor, client);
      yield* this.#purgeSteps(client, keys.map(scopeOfKey));
    }
    yield* healthErasureState.removeWithheld(actor);
    return true;
  }

  /** Also what no consent row covers, and what was deleted already: tombstones keep their data. */
  *#purgeSteps(client: string, scopes: readonly string[]): Generator<string | null, void> {
    const isWhole = scopes.includes(ALL_HEALTH_SCOPES);
    const concerns = (category = '') => isWhole || scopes.includes(category);
    const metricKeys = Object.keys(HEALTH_CONSENT_MAP).filter((key) =>
      concerns(HEALTH_CONSENT_MAP[key]),
    );
    sdkStorage.purgeMetricDailyMirror(client, isWhole ? undefined : metricKeys);
    yield null;
    yield* this.#deletionSteps('metric_entries', rowsOf('metric_entries', client, metricKeys));
    if (!concerns('reproductive')) return;
    for (const table of CYCLE_TABLES) yield* this.#deletionSteps(table, rowsOf(table, client));
  }

  *#deletionSteps(table: string, keys: readonly string[]): Generator<string | null, void> {
    for (const some of slices(keys, ROWS_PER_STEP)) {
      const remove = () => {
        sdkStorage.deleteRows(table, some, false);
        rewind(table);
      };
      sdkStorage.atomicWrite(remove, { isRepeatable: true });
      this.engine.announceDeletes(table, some);
      yield table;
    }
  }

  /** Rows purged earlier are behind the cursors: a new grant needs the whole tables again. */
  recoverGrantedHealthHistory(actor: string): void {
    const versions = healthErasureState.pendingSharingRecovery(actor);
    if (Object.keys(versions).length === 0) return;
    const health = new Set(healthMirrorTables);
    const tables = viewableTables().filter((table) => health.has(table));
    if (tables.length === 0) return;
    for (const table of tables) invalidateTablePulls(table);
    sdkStorage.atomicWrite(() => {
      for (const table of tables) rewind(table);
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
}

/** The server locks a goal when a consent is withdrawn, but not at the end of a contract. */
function lockGoals(actor: string, client: string): void {
  const condition = "deleted_at IS NULL AND json_extract(data, '$.user_id') = ?";
  const goals = selectStoredRows(sdkStorage, GOALS, condition, [client]);
  const locked = redactRows(GOALS, goals, (row) => healthErasureState.admit(GOALS, row, actor));
  sdkStorage.atomicWrite(() => storeRedaction(sdkStorage, locked), { isRepeatable: true });
  announceChanges(GOALS, changeSetOf(locked));
}

function rewind(table: string): void {
  if (!sdkStorage.clearSyncCursor(table)) throw new Error(`Cannot rewind health history: ${table}`);
}

const consentsOf = (clients: readonly string[]): MirrorRow[] =>
  clients.length === 0
    ? []
    : sdkStorage.getRowsSql(CONSENT_TABLE, CONSENTS_OF_CLIENTS, [JSON.stringify(clients)]);

/** The clients whose consents say something else than what is known of them. */
function clientsWithNews(actor: string): string[] {
  const known = new Set(
    [...healthErasureState.withheldScopes(actor)].flatMap(([client, scopes]) =>
      scopes.map((scope) => sharingKey(client, scope)),
    ),
  );
  const keysOf = (sql: string, ...values: string[]) =>
    new Set(
      sdkStorage
        .rawSelect(sql, values, true)
        .map(([client, scope]) => sharingKey(String(client), String(scope))),
    );
  const withdrawn = keysOf(WITHDRAWN_SCOPES);
  const granted =
    known.size > 0 ? keysOf(GRANTED_SINCE, sdkStorage.getSyncCursor(FOLLOWED_UP_TO) ?? '') : null;
  const changed = [
    ...[...withdrawn].filter((key) => !known.has(key)),
    ...[...known].filter((key) => !withdrawn.has(key) || granted?.has(key)),
  ];
  return [...new Set(changed.map(subjectOfKey))];
}

function noteFollowed(): void {
  const [[newest] = []] = sdkStorage.rawSelect(NEWEST_CONSENT, [], true);
  const at = instantMs(textOrNull(newest));
  if (at === null) return;
  const mark = new Date(at - LATECOMERS_MS).toISOString();
  if (mark !== sdkStorage.getSyncCursor(FOLLOWED_UP_TO))
    sdkStorage.setSyncCursor(FOLLOWED_UP_TO, mark);
}

/**
 * The consents stay live on the server when a contract ends, so the loss of access is stamped on a
 * copy.
 */
function underOrders(consents: readonly MirrorRow[]): readonly MirrorRow[] {
  const orders = new Set(openOrders());
  if (orders.size === 0) return consents;
  const revoked_at = new Date().toISOString();
  return consents.map((row) =>
    namesScope(orders, String(row.user_id), String(row.category)) ? { ...row, revoked_at } : row,
  );
}

/** The keys of a client's rows; queried by kind, because deleted and live rows have own indexes. */
function rowsOf(table: string, client: string, metricKeys?: readonly string[]): string[] {
  if (!sdkStorage.hasTable(table)) return [];
  const ofMetrics = "AND json_extract(data, '$.metric_key') IN (SELECT value FROM json_each(?))";
  return ['deleted_at IS NULL', "deleted_at > ''"]
    .flatMap((kind) =>
      sdkStorage.rawSelect(
        `SELECT id FROM ${table} WHERE json_extract(data, '$.user_id') = ? AND ${kind}
          ${metricKeys ? ofMetrics : ''}`,
        metricKeys ? [client, JSON.stringify(metricKeys)] : [client],
        true,
      ),
    )
    .map(([id]) => String(id));
}
