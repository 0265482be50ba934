import { type Release, releaseAll } from '@shared/core/release';
import { EMPTY_CHANGE_SET } from '@shared/sdk/change-set';
import { tableConfigs } from '@shared/sdk/schema/tables';
import { logger } from '../../logger';
import { Emitter } from '../../platform/emitter';
import { announceChanges, broadcast } from '../broadcast';
import { metricDailyMirrorService } from '../metrics/daily-mirror-service';
import { mainSdkService } from '../sdk/main-sdk-service';
import { HintRepollScheduler } from '../sync/hint-repoll-scheduler';
import { sdkSyncService } from '../sync/sdk-sync-service';
import type { MqttRealtimeService } from './mqtt-realtime-service';

export const HINT_SYNCABLE_TABLES: ReadonlySet<string> = new Set(
  tableConfigs.filter(({ fullMirror }) => fullMirror).map(({ table }) => table),
);

/** Pulled on a hint although the background pass does not walk them. */
const ALSO_PULLED: ReadonlySet<string> = new Set([
  'notifications',
  'chat_conversations',
  'chat_conversation_participants',
  'chat_message_reactions',
  'chat_message_read_receipts',
  'health_data_consent',
]);

/** Rows that live inside others: a hint for the parent is one for them too. */
const EMBEDDED_TABLES: Readonly<Record<string, readonly string[]>> = {
  workout_sessions: ['workout_session_exercises', 'workout_session_sets'],
};

/** Tables that are being pulled, and those that a hint has named again meanwhile. */
const noPulls = () => ({ inFlight: new Set<string>(), pending: new Set<string>() });

/** Each session has its own: what ends late must not touch the next one's. */
let current = noPulls();

const events = new Emitter<{ pulled: string }>();

/** Called for each table whose pull a hint started, once its rows are in the mirror. */
export const onHintPulled = (listener: (table: string) => void): Release =>
  events.on('pulled', listener);

export const hintRepollScheduler = new HintRepollScheduler(triggerHintDeltaSync);

/** One pull per table at a time; however many hints arrive meanwhile, one more follows. */
export async function triggerHintDeltaSync(table: string, isRetry = false): Promise<void> {
  if (table === 'body_photos') {
    if (mainSdkService.getUserId()) announceChanges(table, EMPTY_CHANGE_SET);
    return;
  }
  const pulls = current;
  if (pulls.inFlight.has(table)) {
    pulls.pending.add(table);
    return;
  }
  pulls.inFlight.add(table);
  try {
    const applied = await sdkSyncService.syncSingleTable(table);
    // The hint may be about readings that a pull leaves out, so it counts even when nothing came.
    if (table === 'metric_entries' && !isRetry) metricDailyMirrorService.invalidateReads();
    if (pulls === current) {
      hintRepollScheduler.onDeltaComplete(table, applied, isRetry);
      events.emit('pulled', table);
    }
  } catch (error) {
    logger.warn(`[SyncHint] Delta sync failed for ${table}:`, error);
    if (pulls === current && !isRetry) hintRepollScheduler.schedule(table);
  }
  pulls.inFlight.delete(table);
  if (pulls.pending.delete(table) && pulls === current) await triggerHintDeltaSync(table);
}

function handleHint(table: string): void {
  const actor = mainSdkService.getUserId();
  const companyId = mainSdkService.getEffectiveTenantId();
  const change = actor && companyId && { actor, companyId };
  if (change && table === 'companies') broadcast('onCompanySettingsChanged', change);
  if (table === 'company_recipes') {
    if (change) broadcast('onRecipesChanged', { ...change, kind: 'company' });
    return;
  }
  const pulled =
    table === 'body_photos' || ALSO_PULLED.has(table) || HINT_SYNCABLE_TABLES.has(table);
  if (!pulled) return;
  for (const each of [table, ...(EMBEDDED_TABLES[table] ?? [])]) void triggerHintDeltaSync(each);
}

let unsubscribe: (() => void) | null = null;

export function registerRealtimeSyncHints(realtime: MqttRealtimeService): () => void {
  releaseRealtimeSyncHints();
  unsubscribe = releaseAll([
    realtime.onSyncHint(handleHint),
    realtime.onHintsLost(() => sdkSyncService.catchUp()),
  ]);
  return releaseRealtimeSyncHints;
}

export function releaseRealtimeSyncHints(): void {
  unsubscribe?.();
  unsubscribe = null;
  current = noPulls();
}
