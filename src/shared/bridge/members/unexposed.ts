/*
 * Gives types to channels that are kept apart from the members that pages call by name. Two of
 * them share a channel with a member declared elsewhere: relayPageLog uses `renderer:log` like
 * rendererLog, and loadMutationQueue uses `mutation-queue:load` like mutationQueueLoad, so a
 * change of payload has to be made in both places. The undo pair passes one shape both ways:
 * recordForUndo sends a RevertEntry and undoMutation returns the one that was reverted.
 */
import type { UnknownRecord } from '../../core/guards';
import type { IpcFailure } from '../../core/ipc-response';
import type { SyncProgress } from '../../mirror/sync-status';
import { bareRequest, event, message, request } from '../member';
import type { MediaCacheStats } from './files';

export type CaptchaState = 'solving' | 'solved' | 'cancelled' | 'unavailable' | 'failed';

/**
 * Narrow to the first arm before reading `tables`. An empty list is still a success and differs
 * from a failure.
 */
export type TableList = { readonly success: true; readonly tables: readonly string[] } | IpcFailure;

/**
 * The single record that rendererLog's separate arguments become: a call with 'warn', 'sync', 1
 * and 2 arrives with level 'warn', tag 'sync' and args [1, 2]. Every field is optional and `level`
 * may be any string, so a reader must not count on one of the three known levels.
 */
export interface PageLogLine {
  readonly level?: string;
  readonly tag?: string;
  readonly args?: readonly unknown[];
}

/**
 * Every field is optional because JavaScript can throw values that aren't errors and have neither
 * message nor stack.
 */
export interface PageError {
  readonly message?: string;
  readonly stack?: string;
  /** Names where the error was caught. */
  readonly handler?: string;
  readonly extra?: UnknownRecord;
}

/**
 * Names one row by table and id and holds its state before the change. Check `beforeState` for
 * null first: a created row has no earlier state to put back.
 */
export interface RevertEntry {
  readonly table: string;
  readonly entityId: string;
  /** Null when the change created the row. */
  readonly beforeState: UnknownRecord | null;
  readonly label?: string;
  readonly timestamp?: number;
}

/**
 * Only `id` is certain to be there. The other fields are unknown and need a check before use,
 * while removeQueuedMutations names records by id alone.
 */
export type StoredMutationRecord = UnknownRecord & { readonly id: string };

/**
 * An empty object is a valid query, though the argument itself can't be left out of
 * fetchHealthSamples.
 */
export interface HealthSampleQuery {
  readonly sessionId?: string;
  readonly start?: string;
  readonly end?: string;
  readonly limit?: number;
}

/**
 * Channels that have no method of their own on `desktopApi`: events that pages receive through
 * `api.on`, and requests that only the bridge script, or no page at all, can send.
 */
export const unexposedMembers = {
  onCaptchaState: event<CaptchaState>('auth:captcha-state'),
  onSyncProgress: event<SyncProgress>('sync:progress'),
  onRealtimeChange: event<{
    readonly table: string;
    readonly operation: 'INSERT' | 'UPDATE' | 'DELETE';
    readonly timestamp: number;
  }>('realtime:change'),
  onRealtimeClock: event<UnknownRecord>('realtime:clock'),
  onRealtimeHealth: event<UnknownRecord>('realtime:health'),
  onWindowMaximized: event('window-maximized'),
  onWindowUnmaximized: event('window-unmaximized'),
  onDevNavigation: event<{ readonly path: string }>('dev:nav'),

  relayPageLog: message<[line: PageLogLine]>('renderer:log'),
  relayPageError: message<[error: PageError]>('renderer:error'),

  authenticate: request<[email: string, password: string], { readonly userId?: string }>(
    'sync:authenticate',
  ),
  requestPasswordReset: request<[email: string]>('sync:requestPasswordReset'),
  refreshToken: bareRequest<[], boolean>('auth:refreshToken'),
  healthCheck: request('sync:healthCheck'),

  initializeSync: request('sync:initialize'),
  finalizeSessionAfterRedirect: request('sync:finalizeSessionAfterRedirect'),
  fetchHealthSamples: request<[query: HealthSampleQuery], readonly UnknownRecord[]>(
    'sync:fetchHealthSamples',
  ),
  recordForUndo: request<[entry: RevertEntry]>('mutations:recordForUndo'),
  undoMutation: request<[], { readonly revertedEntry: RevertEntry }>('mutations:undo'),

  loadMutationQueue: bareRequest<[], readonly StoredMutationRecord[]>('mutation-queue:load'),
  saveMutationQueue: bareRequest<[records: readonly StoredMutationRecord[]], boolean>(
    'mutation-queue:save',
  ),
  upsertQueuedMutation: bareRequest<[record: StoredMutationRecord], boolean>(
    'mutation-queue:upsert',
  ),
  removeQueuedMutations: bareRequest<[ids: readonly string[]], boolean>('mutation-queue:remove'),
  clearMutationQueue: bareRequest<[], boolean>('mutation-queue:clear'),

  openCameraSettings: request('app:openCameraSettings'),
  openInspector: bareRequest<[], { readonly ok: boolean; readonly error?: string }>(
    'dev:openInspector',
  ),

  isFileCached: request<[key: string], boolean>('file-storage:check-cached'),
  getFileCacheStats: request<[], MediaCacheStats>('file-storage:get-cache-stats'),
  clearFileCache: request('file-storage:clear-cache'),

  sdkGetToken: bareRequest<[], string | null>('sdk:getToken'),
  sdkGetRoles: bareRequest<[], readonly string[]>('sdk:getRoles'),
  sdkSync: request<[table: string, options?: UnknownRecord], object>('sdk:sync'),
  sdkGetAccessibleTables: bareRequest<[], TableList>('sdk:getAccessibleTables'),
  sdkGetCreatableTables: bareRequest<[], TableList>('sdk:getCreatableTables'),
};
