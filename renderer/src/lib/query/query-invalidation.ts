import { asRecord } from '@shared/core/guards';
import { releaseAll } from '@shared/core/release';
import type { SyncChangeSet } from '@shared/sdk/change-set';
import type { EntityName } from '@shared/sdk/entity-channels';
import { feedOf } from '@shared/sdk/schema/references';
import { syncRegistry, type TableConfig, tableConfigs } from '@shared/sdk/schema/tables';
import type { Query, QueryClient } from '@tanstack/react-query';
import { useAuthStore } from '@/stores/auth-store';
import { ACCOUNT, onIdentityChange } from '@/stores/identity-change';
import { followLookupChanges } from '@/stores/lookup-store';
import { onServerBack } from '@/stores/sync-store';
import { onNewLocalDay } from '../day-change';
import { ipc } from '../ipc';
import { cancelQueuedAnalyticsRefresh, queueAnalyticsRefresh } from './analytics-invalidation';
import { forgetLostClients, resetConsentedReads } from './consent-reset';
import { type QueryKey, queryKeys } from './keys';
import { RefreshBatch } from './refresh-batch';
import { refreshReads } from './refresh-reads';
import {
  analyticsReachOf,
  datedReads,
  entityInvalidationKeys,
  rowReadsOf,
  sensorReads,
} from './table-reads';

const announced: ReadonlySet<string> = new Set(syncRegistry.tables.map(({ table }) => table));

/** Refreshed by listeners of their own; the chat's runtime listens to its tables itself. */
const DEDICATED_LISTENER_TABLES: ReadonlySet<string> = new Set(['notifications', 'health_samples']);
const isChatTable = (table: string): boolean => table.startsWith('chat_');

/** What is mirrored whole, by a pull of its own or inside the rows of another table. */
const isMirrored = ({ fullMirror, table }: TableConfig) => fullMirror || feedOf(table) !== table;

export const SYNC_TABLES: readonly string[] = tableConfigs
  .filter((config) => isMirrored(config) && announced.has(config.table))
  .map(({ table }) => table)
  .filter((table) => !DEDICATED_LISTENER_TABLES.has(table) && !isChatTable(table));

const CONSENT_TABLE = 'health_data_consent';

interface OwnChange {
  readonly actor: string;
  readonly companyId: string;
}

/** Whether the server could not be asked for the data, for a part of them, or for the consent. */
function hasGap({ state }: Query): boolean {
  const { truncated, consent } = asRecord(state.data);
  return state.status === 'error' || truncated === true || consent === 'unknown';
}

/**
 * Keeps a page's queries in sync with the mirror: every change, from wherever it came, refreshes
 * exactly the queries that show it. Returns its teardown.
 */
export function setupSyncInvalidation(cache: QueryClient): () => void {
  const refresh = new RefreshBatch(cache);
  const discard = () => {
    refresh.discard();
    cancelQueuedAnalyticsRefresh(cache);
  };

  function applyChanges(table: string, changes: SyncChangeSet): void {
    followLookupChanges(table, changes);
    if (table === 'staff_scope_revocations') forgetLostClients(changes);
    if (table === CONSENT_TABLE) {
      cancelQueuedAnalyticsRefresh(cache);
      resetConsentedReads(cache, changes);
      const rest = rowReadsOf(table).filter(([root]) => root !== 'activity-energy');
      void refreshReads(cache, rest);
      return;
    }
    refresh.add(changes.sensorsOnly ? sensorReads : rowReadsOf(table));
    const reach = analyticsReachOf(table);
    if (reach !== 'none') queueAnalyticsRefresh(cache, reach === 'figures-and-exercises');
  }

  /** Something that this user changed in another window, outside the mirror. */
  const ownChange = (keysOf: (companyId: string) => readonly QueryKey[]) => (change: OwnChange) => {
    const { userId, companyId } = useAuthStore.getState();
    if (change.actor !== userId || change.companyId !== companyId) return;
    void refreshReads(cache, keysOf(change.companyId));
  };

  /** Some data are only on the server, and could not be loaded during an outage. */
  function fillGaps(): void {
    const hanging = cache.getQueryCache().findAll({ type: 'active', fetchStatus: 'fetching' });
    void cache.refetchQueries({ type: 'active', predicate: hasGap });
    // A request that began during the outage may fail only now.
    for (const query of hanging) {
      const predicate = (other: Query) => other === query && hasGap(other);
      const ended = query.fetch().catch(() => undefined);
      void ended.then(() => cache.refetchQueries({ type: 'active', predicate }));
    }
  }

  return releaseAll([
    discard,
    onIdentityChange(ACCOUNT, discard),
    // A window can stay open for days in which nothing is announced.
    onNewLocalDay(() => refresh.add(datedReads)),
    ipc.chat.onRealtimeConnected(fillGaps),
    // The broker's connection may outlive an outage of the server.
    onServerBack(fillGaps),
    ipc.payments.onChanged(
      ownChange(() => [queryKeys.payments.offers(), queryKeys.payments.purchases()]),
    ),
    ipc.recipes.onChanged(
      ({ companyId, kind }) => void refreshReads(cache, [queryKeys.recipes.list(companyId, kind)]),
    ),
    ipc.exerciseMetricOverrides.onChanged(
      ownChange(() => [queryKeys.exerciseMetricOverride.all()]),
    ),
    ipc.invitations.onChanged(ownChange((companyId) => [queryKeys.invitations.all(companyId)])),
    ipc.companySettings.onChanged(
      ownChange((companyId) => [queryKeys.companySettings.detail(companyId)]),
    ),
    ipc.templateLibraries.onFoldersChanged(({ actor, company, kind }) => {
      // Contract templates have no table whose changes would signal a copy or a deletion.
      const templates =
        kind === 'contract' ? [queryKeys.contractTemplates.list(actor, company)] : [];
      void refreshReads(cache, [
        queryKeys.templateFolders.list(actor, company, kind),
        ...templates,
      ]);
    }),
    ...SYNC_TABLES.map((table) =>
      ipc.sync.onChanges(table, ({ inserts = [], updates = [], deletes = [], sensorsOnly }) =>
        applyChanges(table, { inserts, updates, deletes, sensorsOnly }),
      ),
    ),
  ]);
}

/** For writes that don't go through the entity's own channels. */
export const invalidateEntityQueries = (
  cache: QueryClient,
  ...entities: readonly EntityName[]
): Promise<void> =>
  refreshReads(
    cache,
    entities.flatMap((entity) => entityInvalidationKeys(entity)),
  );
