/*
 * Routes one realtime message by its topic: the fourth segment picks a handler from a fixed table,
 * and the fifth goes along as a detail that each handler may use or ignore. Handlers keep no state
 * here; they act through the targets passed in, the local storage or the sync service. Hints about
 * data end in a purge or in a call to the targets' hint, while the other kinds go to the chat
 * handlers or out as named events. A topic with no handler is logged and dropped.
 */
import { asArray, isText, type UnknownRecord } from '@shared/core/guards';
import { ownEntry } from '@shared/core/own-entry';
import { logger } from '../../logger';
import { announceChanges, type SendEvent } from '../broadcast';
import { SCOPE_PURGE_HINT } from '../persistence/scope/scope-purge';
import { sdkStorage } from '../persistence/sdk-storage';
import { invalidateTablePulls } from '../sdk/offline/pull-generation';
import { sdkSyncService } from '../sync/sdk-sync-service';
import type { IncomingChat } from './chat/incoming-chat';
import { handlePresenceEvent, handleTypingIndicator } from './chat/peer-notices';
import { type HintOperation, hintOperation } from './sync-hints';

export interface RouterTargets {
  readonly send: SendEvent;
  readonly chat: IncomingChat;
  hint(table: string, operation: HintOperation): void;
}

type Route = (message: UnknownRecord, subEvent: string, targets: RouterTargets) => void;

const HEALTH_PURGE_HINT = '__health_purge';

/**
 * Missing and mistyped fields both become '', so the handlers can test for absence by comparing
 * with ''.
 */
const text = (value: unknown): string => (isText(value) ? value : '');

/**
 * The server deletes these rows outright: a pull, which only brings rows that exist, would
 * leave the row in the mirror, where it went on counting as a dose taken.
 */
function applyLocalSupplementCompletionDeletion(id: string): void {
  try {
    // The order matters: pulls are invalidated before the row goes, and the deletion is announced
    // after deleteRows has returned, so a listener that rereads on the announcement no longer
    // finds the row. If deleting throws, nothing is announced.
    invalidateTablePulls('supplement_completions');
    sdkStorage.deleteRows('supplement_completions', [id], false);
    announceChanges('supplement_completions', { inserts: [], updates: [], deletes: [id] });
    logger.info('[MqttRealtime] Hard-deleted local supplement_completions row on delete hint:', id);
  } catch (error) {
    // The error stops here, so the route that called this still passes the hint on.
    logger.error('[MqttRealtime] Failed to hard-delete supplement_completion locally:', error, id);
  }
}

/** By the fourth segment of the topic. */
const ROUTES: Readonly<Record<string, Route>> = {
  'sync-hints': (message, _subEvent, { hint }) => {
    const table = text(message.t);
    const operation = hintOperation(message.op);
    const deleted = text(message.did);
    if (table === '') return;
    const client = text(message.puid);
    // A purge travels as a hint with a marker in place of the table name. Both purge branches
    // return, because the marker is no table that could be pulled.
    if (table === HEALTH_PURGE_HINT) {
      const categories = asArray(message.pcats).filter(isText);
      sdkSyncService.purges.health.purgeClientHealthData(client, categories);
      return;
    }
    if (table === SCOPE_PURGE_HINT) {
      sdkSyncService.purges.purgeClientScopeFromHint(client, text(message.pcid) || undefined);
      return;
    }
    // With operation 'd' and did 'a1', row a1 is deleted here and the hint still goes out below.
    // Without an id there is nothing to delete directly, and the hint alone is sent.
    if (table === 'supplement_completions' && operation === 'd' && deleted !== '')
      applyLocalSupplementCompletionDeletion(deleted);
    hint(table, operation);
  },
  // Any fifth segment other than 'events', even a missing one, is treated as a chat message.
  chat: (message, subEvent, { chat }) =>
    subEvent === 'events'
      ? chat.events.handleChatEventEnvelope(message)
      : chat.messages.handleChatMessage(message),
  typing: (message, _subEvent, { send }) => handleTypingIndicator(message, send),
  presence: (message, _subEvent, { send }) => handlePresenceEvent(message, send),
  clock: (message, _subEvent, { send }) => send('onRealtimeClock', message),
  notifications: (message, _subEvent, { send, hint }) => {
    const notificationId = text(message.notification_id);
    logger.info('[MqttRealtime] Notification hint received:', notificationId);
    hint('notifications', 'c');
    send('onNotificationHint', { notificationId });
  },
  // On this topic the fifth segment is a session id, not a kind of event.
  health: (message, sessionId, { send }) =>
    send('onRealtimeHealth', heartRateSample(message, sessionId)),
};

function heartRateSample(message: UnknownRecord, sessionId: string) {
  // Leaves the key out entirely when the type is wrong: avg_bpm 72 gives { avgBpm: 72 }, while
  // '72' gives {}.
  const optional = (name: string, field: string, kind: 'number' | 'string') =>
    typeof message[field] === kind ? { [name]: message[field] } : {};
  // The session id from the topic wins over the one in the message. The ids, value and timestamp
  // are passed on unchecked.
  return {
    type: text(message.type) || 'heart_rate',
    sessionId: sessionId || message.session_id,
    userId: message.user_id,
    value: message.value,
    timestamp: message.timestamp,
    ...optional('zone', 'zone', 'number'),
    ...optional('avgBpm', 'avg_bpm', 'number'),
    ...optional('maxBpm', 'max_bpm', 'number'),
    ...optional('minBpm', 'min_bpm', 'number'),
    ...optional('sourceType', 'source_type', 'string'),
  };
}

export function routeMessage(topic: string, message: UnknownRecord, targets: RouterTargets): void {
  // 'a/b/c/health/s1' gives event 'health' and subEvent 's1'. A shorter topic leaves '' for what
  // is missing, and segments after the fifth are ignored.
  const [, , , event = '', subEvent = ''] = topic.split('/');
  // The segment comes from outside: plain indexing with a word such as 'constructor' would find an
  // inherited member instead of a route.
  const route = ownEntry(ROUTES, event);
  if (route) route(message, subEvent, targets);
  else logger.info('[MqttRealtime] Unhandled topic:', topic);
}
