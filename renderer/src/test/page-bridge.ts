import type { EntityWrite } from '@shared/bridge/entity-access';
import type { SyncChangeSet } from '@shared/sdk/change-set';
import { afterEach, vi } from 'vitest';

type Listener = (payload: unknown) => void;

const EVENTS = [
  'onAuthLogout',
  'onAuthMagicLinkError',
  'onAuthRefreshDegraded',
  'onChatMessageDeleted',
  'onChatMessageUpdated',
  'onChatNewMessage',
  'onCompanySettingsChanged',
  'onEditorSaveRelease',
  'onEditorSaveRequest',
  'onExerciseMetricOverridesChanged',
  'onInvitationsChanged',
  'onLanguageChange',
  'onMediaWithdrawn',
  'onNotificationHint',
  'onNotificationNavigate',
  'onPaymentsChanged',
  'onProgramAssigned',
  'onRealtimeConnected',
  'onSessionExpired',
  'onSyncDeadLetter',
  'onSyncStatusChanged',
  'onSyncUnsentChanged',
  'onThemeChanged',
  'onUpdateStatus',
] as const;

/** A successful response of the main process. */
export const ok = <Data>(data: Data) => ({ success: true, data });

/**
 * A bridge object of these members, beside the events above, which can be sent to the page. What
 * the page stores is accepted and forgotten.
 */
export function stubBridge(members: Record<string, unknown> = {}) {
  const listeners = new Map<string, Set<Listener>>();
  const subscribe = (name: string, listener: Listener) => {
    const all = listeners.get(name) ?? new Set();
    listeners.set(name, all.add(listener));
    return () => void all.delete(listener);
  };
  const events = {
    onSyncChanges: (table: string, listener: Listener) => subscribe(`changes:${table}`, listener),
    ...Object.fromEntries(
      EVENTS.map((name) => [name, (listener: Listener) => subscribe(name, listener)]),
    ),
  };
  const setPageItem = async () => ({ success: true });
  vi.stubGlobal('desktopApi', { ...events, setPageItem, ...members });
  const send = (name: string, payload?: unknown) => {
    for (const listener of listeners.get(name) ?? []) listener(payload);
  };
  return {
    send,
    /** Announces a committed change of a table; without rows it means: refetch it. */
    announce: (table: string, changes: Partial<SyncChangeSet> = {}) =>
      send(`changes:${table}`, changes),
    subscriptions: () => [...listeners.values()].reduce((sum, { size }) => sum + size, 0),
  };
}

/** A bridge that takes what the page stores together, and lists it. */
export function stubWrites(members: Record<string, unknown> = {}): readonly EntityWrite[] {
  const taken: EntityWrite[] = [];
  const writeTogether = async (writes: readonly EntityWrite[]) => {
    taken.push(...writes);
    return ok(writes.map(({ id, fields }) => ({ ...fields, id })));
  };
  stubBridge({ writeTogether, ...members });
  return taken;
}

afterEach(() => vi.unstubAllGlobals());
